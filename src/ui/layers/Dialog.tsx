import KitDialog, { type DialogProps as KitDialogProps } from '@mui/material/Dialog'
import type { PaperProps } from '@mui/material/Paper'
import { Check } from 'lucide-react'
import { type ReactNode, useId } from 'react'
import { useT } from '../../i18n/texts.ts'
import button from '../buttons/button.module.css'
import { CloseButton } from '../buttons/CloseButton.tsx'
import css from './Dialog.module.css'
import { layered } from './layers.tsx'

interface DialogProps {
  open: boolean
  title?: ReactNode
  icon?: ReactNode
  onClose: (event: unknown, reason: 'backdropClick' | 'escapeKeyDown' | 'closeButtonClick') => void
  /** Shows a button in the header that applies what was entered. */
  onConfirm?: () => void
  confirmDisabled?: boolean
  /** What the dialog proposes is mostly right: Enter applies it. */
  confirmFocused?: boolean
  closeButton?: boolean
  classes?: { dialog?: { paper?: string } }
  children?: ReactNode
}

/** The kit puts a name on the backdrop, where no screen reader looks for it. */
const NamedDialog = ({ 'aria-label': name, slotProps, ...props }: BareDialogProps) => (
  <KitDialog {...props} slotProps={{ paper: { 'aria-label': name, ...slotProps?.paper } }} />
)
type BareDialogProps = Omit<KitDialogProps, 'slotProps'> & { slotProps?: { paper?: Partial<PaperProps> } }

/** A dialog without a frame, for what brings its own or takes the whole screen. */
export const BareDialog = layered(NamedDialog)

/** The frame of every question, notice and small form that the rest of the page waits for. */
export function Dialog({
  open,
  title,
  icon,
  onClose,
  onConfirm,
  confirmDisabled,
  confirmFocused,
  closeButton = true,
  classes,
  children,
}: DialogProps) {
  const t = useT()
  const id = useId()
  return (
    <BareDialog
      open={open}
      onClose={onClose}
      aria-labelledby={id}
      slotProps={{ paper: { className: `${css.paper} ${classes?.dialog?.paper ?? ''}` } }}
    >
      <header className={css.head}>
        <h2 id={id} className={css.title}>
          {icon}
          {title}
        </h2>
        {onConfirm && (
          <button
            type="button"
            className={button.primary}
            disabled={confirmDisabled}
            autoFocus={confirmFocused}
            onClick={onConfirm}
          >
            <Check size={20} aria-hidden />
            {t('ALERTS.BTN_APPLY')}
          </button>
        )}
        {closeButton && <CloseButton hideTooltip onClick={(event) => onClose(event, 'closeButtonClick')} />}
      </header>
      {children}
    </BareDialog>
  )
}

export const DialogContent = ({ children }: { children: ReactNode }) => <div className={css.content}>{children}</div>

export const DialogActions = ({ children }: { children: ReactNode }) => <div className={css.actions}>{children}</div>
