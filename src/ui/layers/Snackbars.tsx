import { CircleAlert, CircleCheck, Info } from 'lucide-react'
import { type ComponentType, type ReactNode, useEffect, useState } from 'react'
import { createPortal } from 'react-dom'
import { closeNotice, type Notice, useNotices } from '../../core/notify.ts'
import { CloseButton } from '../buttons/CloseButton.tsx'
import css from './Snackbars.module.css'

const ICONS = { error: CircleAlert, success: CircleCheck, info: Info }
/** In ms. An action takes longer to read and to reach. */
const [HIDE_AFTER, HIDE_ACTION_AFTER] = [5000, 9000] as const

interface Props {
  /**
   * Adds a reference for support to an error message. Renders its children, the close button, until the reference is
   * known.
   */
  ErrorAction?: ComponentType<{ error: Error; onClose: () => void; children: ReactNode }>
}

/** Draws the messages of `notify`. Render it once in the application. */
export function Snackbars({ ErrorAction = PlainAction }: Props) {
  const notices = useNotices()
  // Signing out unmounts this component and must close the user's messages.
  useEffect(() => () => closeNotice(), [])
  // In a portal, because an open dialog hides the page from screen readers.
  return (
    notices.length > 0 &&
    createPortal(
      <div className={css.stack}>
        {notices.map((notice) => (
          <Snackbar key={notice.key} notice={notice} ErrorAction={ErrorAction} />
        ))}
      </div>,
      document.body,
    )
  )
}

const PlainAction = ({ children }: { children: ReactNode }) => children

function Snackbar({ notice, ErrorAction }: { notice: Notice } & Required<Props>) {
  const { key, text, variant = 'info', action, error } = notice
  const { autoHideDuration = action ? HIDE_ACTION_AFTER : HIDE_AFTER } = notice
  const [held, setHeld] = useState(false)
  useEffect(() => {
    if (autoHideDuration === null || held) return
    const timer = setTimeout(closeNotice, autoHideDuration, key)
    return () => clearTimeout(timer)
  }, [key, autoHideDuration, held])
  const Icon = ICONS[variant]
  const onClose = () => closeNotice(key)
  const closeButton = <CloseButton quiet={false} hideTooltip onClick={onClose} />
  return (
    <div
      className={css.message}
      data-kind={variant}
      role={variant === 'error' ? 'alert' : 'status'}
      // The message stays open while the pointer or the focus is on it.
      onPointerEnter={() => setHeld(true)}
      onPointerLeave={() => setHeld(false)}
      onFocus={() => setHeld(true)}
      onBlur={() => setHeld(false)}
    >
      <Icon size={20} strokeWidth={1.75} aria-hidden />
      <span className={css.text}>{text}</span>
      {action?.(key)}
      {error ? <ErrorAction {...{ error, onClose }}>{closeButton}</ErrorAction> : closeButton}
    </div>
  )
}
