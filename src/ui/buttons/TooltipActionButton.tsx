import { Tooltip } from '../layers/Tooltip.tsx'
import { BaseActionButton, type BaseActionButtonProps } from './BaseActionButton.tsx'
import css from './button.module.css'

/** An entry of a list of actions that says why it cannot be used. */
export function TooltipActionButton({
  disableReason,
  className = '',
  ...button
}: BaseActionButtonProps & { disableReason?: string }) {
  const { disabled, title } = button
  return (
    <Tooltip title={disabled && disableReason ? disableReason : title} activateForDisabled>
      <BaseActionButton alignment="left" {...button} className={`${css.wide} ${className}`} />
    </Tooltip>
  )
}
