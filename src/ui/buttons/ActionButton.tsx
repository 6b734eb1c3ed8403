import type { MouseEventHandler, ReactNode } from 'react'
import css from './button.module.css'
import { ButtonOrLink } from './link.tsx'

interface Props {
  icon?: ReactNode
  title?: ReactNode
  classes?: { title?: string }
  className?: string
  onClick?: MouseEventHandler<HTMLElement>
  disabled?: boolean
  href?: string
  /** Renders further content, which can use the style of the title. */
  render?: (titleClass: string) => ReactNode
}

/** The strong uppercase button of sheets, prompts and attachment bars. */
export function ActionButton({ icon, title, classes, className = '', render, ...button }: Props) {
  const titleClass = `${css.strong} ${classes?.title ?? ''}`
  return (
    <ButtonOrLink {...button} className={`${css.text} ${css.action} ${className}`}>
      {icon}
      {title && <span className={titleClass}>{title}</span>}
      {render?.(titleClass)}
    </ButtonOrLink>
  )
}
