import type { ComponentProps } from 'react'
import css from './layout.module.css'
import text from './text.module.css'

interface Props extends ComponentProps<'div'> {
  title?: string
  /** "part" names a part of a panel. */
  size?: 'caption' | 'body' | 'part'
  orientation?: 'horizontal' | 'vertical'
  horizontalPadding?: boolean
}

export function TitledDivider({
  title,
  size = 'caption',
  orientation,
  horizontalPadding,
  className = '',
  ...root
}: Props) {
  if (orientation === 'vertical') return <div className={`${css.upright} ${className}`} {...root} />
  return (
    <div
      className={`${css.divider} ${text[size]} ${className}`}
      data-part={size === 'part' || undefined}
      data-inset={horizontalPadding ? '' : undefined}
      {...root}
    >
      {title}
    </div>
  )
}
