import type { ReactNode, Ref } from 'react'
import css from './InputGroup.module.css'

interface GroupProps {
  isColumnDirection?: boolean
  /** The fields are parts of one value. */
  isJoined?: boolean
  children: ReactNode
}

export function InputGroup({ isColumnDirection, isJoined, children }: GroupProps) {
  return (
    <div className={css.group} data-column={isColumnDirection ? '' : undefined} data-joined={isJoined ? '' : undefined}>
      {children}
    </div>
  )
}

interface ItemProps {
  /** Inactive items are hidden, and ignored when the corners are drawn. */
  active?: boolean
  className?: string
  ref?: Ref<HTMLDivElement>
  /** One field. */
  children: ReactNode
}

export function InputGroupItem({ active = true, className = '', ref, children }: ItemProps) {
  return (
    active &&
    children && (
      <div ref={ref} className={`${css.item} ${className}`}>
        {children}
      </div>
    )
  )
}
