import type { ClipboardEventHandler, ReactNode } from 'react'
import css from './InputGroup.module.css'

interface GroupProps {
  /** The fields are parts of one value. */
  isJoined?: boolean
  onPaste?: ClipboardEventHandler
  children: ReactNode
}

export function InputGroup({ isJoined, onPaste, children }: GroupProps) {
  return (
    <div className={css.group} data-joined={isJoined ? '' : undefined} onPaste={onPaste}>
      {children}
    </div>
  )
}

interface ItemProps {
  /** Inactive items are hidden, and ignored when the corners are drawn. */
  active?: boolean
  /** One field. */
  children: ReactNode
}

export function InputGroupItem({ active = true, children }: ItemProps) {
  return active && children && <div className={css.item}>{children}</div>
}
