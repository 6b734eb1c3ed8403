import { formatMinutes } from '../hours.ts'
import css from './Minutes.module.css'

/** Shows minutes as hours, such as 01:15 for 75, and nothing for 0. */
export const Minutes = ({ value }: { value?: number | null }) => (
  <span className={Number(value) < 0 ? css.minus : undefined}>{value ? formatMinutes(value) : '\u00a0'}</span>
)
