import { BaseActionButton, type BaseActionButtonProps } from './BaseActionButton.tsx'
import css from './button.module.css'

interface Props extends Omit<BaseActionButtonProps, 'href' | 'rootRef'> {
  orientation?: 'vertical' | 'horizontal'
}

/** A button at the edge of an area that is folded away: its title runs along the edge. */
export function VerticalActionButton({ orientation = 'vertical', color = 'text03', className = '', ...button }: Props) {
  const classes = [orientation === 'vertical' && css.vertical, className]
  return <BaseActionButton {...button} color={color} className={classes.filter(Boolean).join(' ')} />
}
