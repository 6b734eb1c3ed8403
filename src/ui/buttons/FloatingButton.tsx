import type { ReactNode } from 'react'
import css from './FloatingButton.module.css'
import { type IconButtonProps, IconButtonWithTooltip } from './IconButtonWithTooltip.tsx'

interface Props extends IconButtonProps {
  /** Shown beside the icon. */
  label?: ReactNode
}

/** A round button that floats over a list. Use `quiet` for buttons that only close or go back. */
export function FloatingButton({ icon, label, quiet, className = '', ...button }: Props) {
  return (
    <IconButtonWithTooltip
      {...button}
      hideTooltip={!!label}
      className={`${css.floating} ${quiet ? css.quiet : ''} ${className}`}
      icon={
        label ? (
          <span className={css.labeled}>
            {icon}
            {label}
          </span>
        ) : (
          icon
        )
      }
    />
  )
}
