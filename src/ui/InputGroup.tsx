import type { ReactNode, Ref } from 'react'
import css from './InputGroup.module.css'

export function InputGroup({ isColumnDirection, children }: { isColumnDirection?: boolean; children: ReactNode }) {
  return (
    <div className={css.group} data-column={isColumnDirection ? '' : undefined}>
      {children}
    </div>
  )
}

interface ItemProps {
  /** Only active ones are shown, and count for the corners. */
  active: boolean
  className?: string
  ref?: Ref<HTMLDivElement>
  /** One field. */
  children: ReactNode
}

export function InputGroupItem({ active, className = '', ref, children }: ItemProps) {
  return (
    active &&
    children && (
      <div ref={ref} className={`${css.item} ${className}`}>
        {children}
      </div>
    )
  )
}
