import type { PopoverProps } from '@mui/material/Popover'
import { type ReactNode, useId, useState } from 'react'
import { useT } from '../../i18n/texts.ts'
import { MaskForm } from '../../masks/frame/MaskForm.tsx'
import { SUBMIT_KEYS } from '../../masks/frame/MaskSaveButton.tsx'
import { GuardedClose } from '../../masks/saving/GuardedClose.tsx'
import { BaseActionButton } from '../../ui/buttons/BaseActionButton.tsx'
import button from '../../ui/buttons/button.module.css'
import { CloseButton } from '../../ui/buttons/CloseButton.tsx'
import { createOpenEntries } from '../../ui/fields/openEntry.ts'
import { Popover } from '../../ui/layers/Popover.tsx'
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
export function MaskPopoverForm({ title, cancel, submit, anchorEl, open, children }: Props) {
  const t = useT()
  const id = useId()
  const [isTyped, setTyped] = useState(false)
  const [openEntries] = useState(createOpenEntries)
  if (isTyped && !open) setTyped(false)
  const no = named(cancel, t('ALERTS.BTN_ABORT'))
  const yes = named(submit, t('MASK.TAKE_OVER'))
  return (
    <GuardedClose isDirty={isTyped} onClose={no.onClicked}>
      {(close) => (
        <Popover
          open={open}
          anchorEl={anchorEl ?? document.body}
          anchorOrigin={{ vertical: 'top', horizontal: 'right' }}
          transformOrigin={{ vertical: 'top', horizontal: 'right' }}
          onClose={close}
          slotProps={{ paper: { className: css.paper, role: 'dialog', 'aria-labelledby': id } }}
        >
          <MaskForm
            openEntries={openEntries}
            className={css.form}
            onChange={() => setTyped(true)}
            // The second click of a double click arrives while the form is closing.
            onSubmit={async () => open && (await openEntries.settle()) && yes.onClicked()}
          >
            <header className={css.head}>
              <h2 id={id}>{title}</h2>
              <CloseButton hideTooltip onClick={close} />
            </header>
            {children}
            <footer className={css.actions}>
              <BaseActionButton title={no.name} onClick={no.onClicked} />
              <button type="submit" aria-keyshortcuts={SUBMIT_KEYS} className={button.primary}>
                {yes.name}
              </button>
            </footer>
          </MaskForm>
        </Popover>
      )}
    </GuardedClose>
  )
}

const named = (action: Action, name: string) => (typeof action === 'function' ? { name, onClicked: action } : action)
