import type { ReactNode } from 'react'
import css from './InputGroup.module.css'

interface GroupProps {
  /** The fields are parts of one value. */
  isJoined?: boolean
  children: ReactNode
}

export function InputGroup({ isJoined, children }: GroupProps) {
  return (
    <div className={css.group} data-joined={isJoined ? '' : undefined}>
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
