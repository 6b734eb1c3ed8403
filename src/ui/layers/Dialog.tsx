import KitDialog, { type DialogProps as KitDialogProps } from '@mui/material/Dialog'
import type { PaperProps } from '@mui/material/Paper'
import { Check } from 'lucide-react'
import { type KeyboardEvent, type ReactNode, useId, useRef } from 'react'
import { useT } from '../../i18n/texts.ts'
import button from '../buttons/button.module.css'
import { CloseButton } from '../buttons/CloseButton.tsx'
import { storeText } from '../fields/fieldEntry.ts'
import css from './Dialog.module.css'
import { layered, useOpenWhenUncovered } from './layers.tsx'

interface DialogProps {
  open: boolean
  title?: ReactNode
  icon?: ReactNode
  onClose: (event: unknown, reason: 'backdropClick' | 'escapeKeyDown' | 'closeButtonClick') => void
  /** Shows a confirm button in the header. */
  onConfirm?: () => void
  confirmDisabled?: boolean
  /** Enter in a field applies the values, also the suggested ones. */
  confirmsWithEnter?: boolean
  closeButton?: boolean
  className?: string
  paperClass?: string
  children?: ReactNode
}

/** The kit puts the label on the backdrop, where screen readers ignore it. This puts it on the dialog. */
function NamedDialog({ 'aria-label': name, className = '', slotProps, ...props }: BareDialogProps) {
  return (
    <KitDialog
      {...props}
      className={`${css.screen} ${className}`}
      slotProps={{ paper: { 'aria-label': name, ...slotProps?.paper } }}
    />
  )
}
type BareDialogProps = Omit<KitDialogProps, 'slotProps'> & { slotProps?: { paper?: Partial<PaperProps> } }

/** A dialog without a frame, for content that has its own or fills the screen. */
export const BareDialog = layered(NamedDialog)
/**
 * Covers the page on a phone. After a form that opens from it, the user returns to it. A window that becomes as narrow as a
 * phone creates the preview anew, possibly while a form or dialog is open, which it must not cover.
 */
export const PreviewDialog = (props: BareDialogProps) => (
  <DialogBelowForms {...props} open={useOpenWhenUncovered(props.open)} />
)
const DialogBelowForms = layered(NamedDialog, { staysBelowForms: true })

/** The frame of every question, message and small form that blocks the rest of the page. */
export function Dialog({
  open,
  title,
  icon,
  onClose,
  onConfirm,
  confirmDisabled,
  confirmsWithEnter,
  closeButton = true,
  className,
  paperClass = '',
  children,
}: DialogProps) {
  const t = useT()
  const id = useId()
  const confirmButton = useRef<HTMLButtonElement>(null)
  const confirmWithEnter = (event: KeyboardEvent) => {
    if (event.key !== 'Enter' || !(event.target instanceof HTMLInputElement)) return
    event.preventDefault()
    event.stopPropagation()
    storeText(event.target)
    // The button knows the stored text with the next render.
    setTimeout(() => confirmButton.current?.click())
  }
  return (
    <BareDialog
      open={open}
      onClose={onClose}
      className={className}
      aria-labelledby={id}
      slotProps={{
        paper: {
          className: `${css.paper} ${paperClass}`,
          onKeyDownCapture: confirmsWithEnter ? confirmWithEnter : undefined,
        },
      }}
    >
      <header className={css.head}>
        <h2 id={id} className={css.title}>
          {icon}
          {title}
        </h2>
        {onConfirm && (
          <button
            ref={confirmButton}
            type="button"
            className={button.primary}
            disabled={confirmDisabled}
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
