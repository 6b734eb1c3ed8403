import type { PopoverProps } from '@mui/material/Popover'
import { type ReactNode, useId, useState } from 'react'
import { useT } from '../../i18n/texts.ts'
import { useUnsavedChangesGuard } from '../../masks/saving/useUnsavedChangesGuard.tsx'
import { BaseActionButton } from '../../ui/buttons/BaseActionButton.tsx'
import button from '../../ui/buttons/button.module.css'
import { CloseButton } from '../../ui/buttons/CloseButton.tsx'
import { Popover } from '../../ui/layers/Popover.tsx'
import { StackProvider, useHistoryStack } from '../../ui/stack/StackProvider.tsx'
import css from './MaskPopoverForm.module.css'

type Action = (() => void) | { name: string; onClicked: () => void }

interface Props extends Pick<PopoverProps, 'open' | 'anchorEl'> {
  title: string
  /** Also called by the close button, Escape and a click outside, which first ask if there is unsaved input. */
  cancel: Action
  submit: Action
  children: ReactNode
}

/** A small form in a popover. Its values only apply when the user submits it. */
export function MaskPopoverForm({ cancel, ...form }: Props) {
  const t = useT()
  const [isTyped, setTyped] = useState(false)
  if (isTyped && !form.open) setTyped(false)
  const no = named(cancel, t('ALERTS.BTN_ABORT'))
  return (
    <StackProvider onClose={no.onClicked}>
      <PopoverForm {...form} no={no} isTyped={isTyped} onType={() => setTyped(true)} />
    </StackProvider>
  )
}

interface FormProps extends Omit<Props, 'cancel'> {
  no: Exclude<Action, () => void>
  isTyped: boolean
  onType: () => void
}

function PopoverForm({ title, no, submit, anchorEl, open, isTyped, onType, children }: FormProps) {
  const t = useT()
  const id = useId()
  const { close } = useHistoryStack()
  useUnsavedChangesGuard(isTyped)
  const yes = named(submit, t('MASK.TAKE_OVER'))
  return (
    <Popover
      open={open}
      anchorEl={anchorEl ?? document.body}
      anchorOrigin={{ vertical: 'top', horizontal: 'right' }}
      transformOrigin={{ vertical: 'top', horizontal: 'right' }}
      onClose={() => void close()}
      slotProps={{ paper: { className: css.paper, role: 'dialog', 'aria-labelledby': id } }}
    >
      <form
        className={css.form}
        onChange={onType}
        onSubmit={(event) => {
          // Must not submit the surrounding form.
          event.preventDefault()
          event.stopPropagation()
          // The second click of a double click arrives while the form is closing.
          if (open) yes.onClicked()
        }}
      >
        <header className={css.head}>
          <h2 id={id}>{title}</h2>
          <CloseButton hideTooltip onClick={() => void close()} />
        </header>
        {children}
        <footer className={css.actions}>
          <BaseActionButton title={no.name} onClick={no.onClicked} />
          <button type="submit" className={button.primary}>
            {yes.name}
          </button>
        </footer>
      </form>
    </Popover>
  )
}

const named = (action: Action, name: string) => (typeof action === 'function' ? { name, onClicked: action } : action)
