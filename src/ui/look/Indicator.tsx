import type { ReactNode } from 'react'
import css from './layout.module.css'

/** A number with a coloured background. */
export const Indicator = ({ value, variant }: { value: ReactNode; variant?: 'primary' | 'secondary' }) => (
  <span className={css.indicator} data-variant={variant}>
    {value}
  </span>
)
