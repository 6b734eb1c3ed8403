import type { ComponentProps, MouseEvent, ReactNode, Ref } from 'react'
import { Tooltip } from '../layers/Tooltip.tsx'
import css from './button.module.css'
import { ButtonOrLink } from './link.tsx'

export interface IconButtonProps extends Omit<ComponentProps<'a'>, 'ref' | 'children' | 'type'> {
  icon: ReactNode
  /** Also the accessible name of the button. */
  tooltip?: string
  /** The record to which the button belongs, if a list repeats it in every row. Part of the accessible name. */
  of?: string | null
  /** Replaces the tooltip while the button is disabled. */
  disableReason?: string
  hideTooltip?: boolean
  disabled?: boolean
  size?: 'small' | 'medium' | 'large'
  /** Grey, for buttons that only leave or clear something. */
  quiet?: boolean
  /** Filled, for the most important action. */
  strong?: boolean
  type?: 'button' | 'submit'
  rootRef?: Ref<HTMLElement>
  dataTestId?: string
}

/** An icon button with a tooltip. It stays focusable while it is disabled, so that the tooltip can give the reason. */
export function IconButtonWithTooltip({
  icon,
  tooltip,
  of,
  disableReason,
  hideTooltip,
  disabled,
  size,
  quiet,
  strong,
  rootRef,
  className = '',
  dataTestId,
  onClick,
  ...button
}: IconButtonProps) {
  return (
    <Tooltip title={disabled && disableReason ? disableReason : tooltip} hide={hideTooltip}>
      <ButtonOrLink
        aria-label={of ? `${tooltip}: ${of}` : tooltip}
        {...button}
        ref={rootRef as Ref<HTMLAnchorElement>}
        aria-disabled={disabled || undefined}
        onClick={disabled ? (event: MouseEvent) => event.preventDefault() : onClick}
        className={`${css.icon} ${className}`}
        data-size={size}
        data-quiet={quiet ? '' : undefined}
        data-strong={strong ? '' : undefined}
        data-test-id={dataTestId}
      >
        {icon}
      </ButtonOrLink>
    </Tooltip>
  )
}
