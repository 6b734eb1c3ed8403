import type { ComponentProps, KeyboardEventHandler, MouseEventHandler, ReactNode, Ref } from 'react'
import css from './button.module.css'
import { ButtonOrLink } from './link.tsx'

export interface BaseActionButtonProps {
  icon?: ReactNode
  title?: ReactNode
  color?: 'primary' | 'text01' | 'text03' | 'error'
  alignment?: 'left'
  /** .5rem or 1rem. */
  horizontalPadding?: 'xs' | 's'
  /** Makes the button a link. */
  href?: string
  disabled?: boolean
  type?: 'button' | 'submit' | 'reset'
  onClick?: MouseEventHandler<HTMLElement>
  onKeyDown?: KeyboardEventHandler<HTMLElement>
  autoFocus?: boolean
  tabIndex?: number
  className?: string
  children?: ReactNode
  rootRef?: Ref<HTMLElement>
  'aria-label'?: string
  'aria-expanded'?: boolean
  'aria-haspopup'?: ComponentProps<'button'>['aria-haspopup']
  'data-test-id'?: string
}

/** The flat text button of toolbars, footers, dialogs and lists. */
export function BaseActionButton({
  icon,
  title,
  color,
  alignment,
  horizontalPadding,
  className = '',
  children,
  rootRef,
  ...button
}: BaseActionButtonProps) {
  return (
    <ButtonOrLink
      {...button}
      ref={rootRef as Ref<HTMLAnchorElement>}
      className={`${css.text} ${className}`}
      data-color={color}
      data-align={alignment}
      data-padding={horizontalPadding}
    >
      {icon}
      {title && <span className={css.title}>{title}</span>}
      {children}
    </ButtonOrLink>
  )
}
