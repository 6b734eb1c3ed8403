import { BaseActionButton, type BaseActionButtonProps } from './BaseActionButton.tsx'
import css from './button.module.css'

interface Props extends Omit<BaseActionButtonProps, 'href' | 'rootRef'> {
  orientation?: 'vertical' | 'horizontal'
}

/** The button that opens a collapsed area. Its title runs along the edge of the area. */
export function VerticalActionButton({ orientation = 'vertical', color = 'text03', className = '', ...button }: Props) {
  const classes = [orientation === 'vertical' && css.vertical, className]
  return <BaseActionButton {...button} color={color} className={classes.filter(Boolean).join(' ')} />
}
