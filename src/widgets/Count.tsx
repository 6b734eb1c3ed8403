import { ComingValue } from '../ui/waiting/Coming.tsx'
import css from './Count.module.css'

interface Props {
  of: number
  /** The number is not known yet. */
  pending?: boolean
}

/** The number of records after a title. Hidden if it is 0. */
export const Count = ({ of: count, pending }: Props) =>
  count > 0 ? <span className={css.count}>{count}</span> : pending && <ComingValue width="1.25rem" />
