import { formatMinutes } from '../hours.ts'
import css from './Minutes.module.css'

/** Minutes as hours: 75 are 01:15. There is nothing to read where there are none. */
export const Minutes = ({ value }: { value?: number | null }) => (
  <span className={Number(value) < 0 ? css.minus : undefined}>{value ? formatMinutes(value) : '\u00a0'}</span>
)
