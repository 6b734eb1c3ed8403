import { Tooltip } from '../layers/Tooltip.tsx'
import { BaseActionButton, type BaseActionButtonProps } from './BaseActionButton.tsx'
import css from './button.module.css'

/** An entry in a list of actions that explains why it is disabled. */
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
