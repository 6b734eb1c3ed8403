import { useState } from 'react'
import { useT } from '../../i18n/texts.ts'
import { BaseActionButton } from '../buttons/BaseActionButton.tsx'
import { Dialog, DialogActions, DialogContent } from '../layers/Dialog.tsx'
import { useOpening } from '../layers/layers.tsx'
import { UnsavedChangesDialog } from '../stack/UnsavedChangesDialog.tsx'
import { LabeledInput } from './LabeledInput.tsx'

interface Props {
  title: string
  value: string
  open: boolean
  onClose: () => void
  /** Without it the text can only be read. The text cannot be changed until the returned promise resolves. */
  onConfirm?: (value: string) => void | Promise<void>
}

/** A dialog that edits a single text. The caller closes it. */
export function TextEditDialog({ open, ...props }: Props) {
  // Each opening starts from the caller's text.
  const opening = useOpening(open)
  return <Editor key={opening} open={open} {...props} />
}

function Editor({ title, value, open, onClose, onConfirm }: Props) {
  const t = useT()
  const [text, setText] = useState(value)
  const [isAsking, ask] = useState(false)
  const [isSaving, setSaving] = useState(false)
  const confirm = async () => {
    setSaving(true)
    await onConfirm?.(text)
    setSaving(false)
  }
  const close = () => (text === value ? onClose() : ask(true))
  return (
    <>
      <Dialog open={open} title={title} onClose={close}>
        <DialogContent>
          <LabeledInput
            aria-label={title}
            autoFocus
            multilineWithDynamicHeight
            minRows={3}
            maxRows={16}
            value={text}
            readOnly={!onConfirm || isSaving}
            onChange={(event) => setText(event.target.value)}
          />
        </DialogContent>
        {onConfirm && (
          <DialogActions>
            <BaseActionButton title={t('INPUTS.SAVE')} disabled={isSaving} onClick={() => void confirm()} />
          </DialogActions>
        )}
      </Dialog>
      <UnsavedChangesDialog
        open={isAsking}
        onAnswer={(discard) => {
          ask(false)
          if (discard) onClose()
        }}
      />
    </>
  )
}
