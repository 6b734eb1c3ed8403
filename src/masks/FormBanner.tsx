import type { ReactNode } from 'react'
import css from './MaskHeader.module.css'

interface Props {
  title?: string
  text?: string
  /** Buttons at the end. */
  children?: ReactNode
}

/** A strip below the head of a form that says something about the whole record. */
export function FormBanner({ title, text, children }: Props) {
  return (
    <div className={css.banner} role="status">
      {title && <b>{title}</b>}
      {text && <span>{text}</span>}
      {children}
    </div>
  )
}
