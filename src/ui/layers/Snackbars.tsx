import { CircleAlert, CircleCheck, Info } from 'lucide-react'
import { type ComponentType, type ReactNode, useEffect, useState } from 'react'
import { createPortal } from 'react-dom'
import { closeNotice, type Notice, useNotices } from '../../core/notify.ts'
import { CloseButton } from '../buttons/CloseButton.tsx'
import css from './Snackbars.module.css'

const ICONS = { error: CircleAlert, success: CircleCheck, info: Info }
const HIDE_AFTER = 5000

interface Props {
  /** Offers a reference for support in a message about an error; shows its children, the close button, until there is one. */
  ErrorAction?: ComponentType<{ error: Error; onClose: () => void; children: ReactNode }>
}

/** Draws what the program has to say; stands once in the application. */
export function Snackbars({ ErrorAction = PlainAction }: Props) {
  const notices = useNotices()
  // Whoever signs out takes his messages with him.
  useEffect(() => () => closeNotice(), [])
  // Outside the page: an open dialog hides the page from screen readers, but not what went wrong.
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
  const { key, text, variant = 'info', action, error, autoHideDuration = HIDE_AFTER } = notice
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
      // Who is still reading, or on the way to the button, gets the time.
      onPointerEnter={() => setHeld(true)}
      onPointerLeave={() => setHeld(false)}
      onFocus={() => setHeld(true)}
      onBlur={() => setHeld(false)}
    >
      <Icon size={20} strokeWidth={1.75} aria-hidden />
      <span className={css.text}>{text}</span>
      {action?.(key) ?? (error ? <ErrorAction {...{ error, onClose }}>{closeButton}</ErrorAction> : closeButton)}
    </div>
  )
}
