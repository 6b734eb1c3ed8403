import { useId, useState } from 'react'
import { useT } from '../../i18n/texts.ts'
import { GuardedClose } from '../../masks/saving/GuardedClose.tsx'
import button from '../../ui/buttons/button.module.css'
import { LabeledInput } from '../../ui/fields/LabeledInput.tsx'
import { Dialog, DialogActions, DialogContent } from '../../ui/layers/Dialog.tsx'
import { useDialogs } from '../../ui/layers/dialogs.tsx'

interface Props {
  open: boolean
  /** The names of the existing views. */
  options: readonly string[]
  onClose: () => void
  onConfirm: (name: string) => void
}

/** Saves the current view under a new name, or replaces the view with an existing name. */
export function SaveCalendarViewDialog({ open, options, onClose, onConfirm }: Props) {
  const t = useT()
  const id = useId()
  const { confirm } = useDialogs()
  const [text, setText] = useState('')
  const name = text.trim()
  const save = async () => {
    const isMeant =
      !options.includes(name) ||
      (await confirm({
        title: t('ALERTS.CONFIRM'),
        description: t('CALENDAR.VIEWS.OVERWRITE_VIEW'),
        confirmLabel: t('ALERTS.BTN_SAVE'),
        cancelLabel: t('ALERTS.BTN_ABORT'),
      }))
    if (isMeant) onConfirm(name)
  }
  return (
    <GuardedClose isDirty={open && !!name} onClose={onClose}>
      {(close) => (
        <Dialog open={open} title={t('CALENDAR.VIEWS.SAVE_VIEW')} onClose={close}>
          <form
            onSubmit={(event) => {
              event.preventDefault()
              if (name) void save()
            }}
          >
            <DialogContent>
              <LabeledInput
                label={t('COMMON.NAME')}
                // biome-ignore lint/a11y/noAutofocus: it is the only field of the dialog
                autoFocus
                list={id}
                value={text}
                onChange={(event) => setText(event.target.value)}
              />
              <datalist id={id}>
                {options.map((option) => (
                  <option key={option} value={option} />
                ))}
              </datalist>
            </DialogContent>
            <DialogActions>
              <button type="submit" className={button.primary} disabled={!name}>
                {t('INPUTS.SAVE')}
              </button>
            </DialogActions>
          </form>
        </Dialog>
      )}
    </GuardedClose>
  )
}
