import type { LucideIcon } from 'lucide-react'
import type { ReactNode } from 'react'
import css from './MaskHeader.module.css'

interface Props {
  title?: string
  text?: string
  /** Set for information about the record. Without an icon the banner is a warning. */
  Icon?: LucideIcon
  /** Buttons at the end. */
  children?: ReactNode
}

/** A strip below the head of a mask that says something about the whole record. */
export function MaskBanner({ title, text, Icon, children }: Props) {
  return (
    <div className={css.banner} role="status" data-state={Icon && ''}>
      {Icon && <Icon size={16} aria-hidden />}
      {title && <b>{title}</b>}
      {text && <span>{text}</span>}
      {children}
    </div>
  )
}
