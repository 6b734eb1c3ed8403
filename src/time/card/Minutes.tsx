import { formatMinutes } from '../hours.ts'
import css from './Minutes.module.css'

/** Shows minutes as hours, such as 01:15 for 75, and nothing for 0. */
export const Minutes = ({ value }: { value?: number | null }) => <>{value ? formatMinutes(value) : '\u00a0'}</>

/** The result of a day or a month: it stands out, and is red if time is missing. */
export const Result = ({ value }: { value?: number | null }) => (
  <span className={css.result} data-minus={Number(value) < 0 || undefined}>
    <Minutes value={value} />
  </span>
)
