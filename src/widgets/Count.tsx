import { ComingValue } from '../ui/waiting/Coming.tsx'
import { NotLoaded } from '../ui/waiting/FailedAlert.tsx'
import css from './Count.module.css'

interface Props {
  of: number
  /** The number is not known yet. */
  pending?: boolean
  /** The number could not be loaded. */
  failed?: boolean
  onTryAgain?: () => unknown
}

/** The number of records after a title. It is hidden if it is 0, but a failed request is shown. */
export function Count({ of: count, pending, failed, onTryAgain }: Props) {
  // The number of an earlier choice stays until the answer arrives.
  if (pending && !failed) return <ComingValue width="1.25rem" />
  if (count > 0 && !pending) return <span className={css.count}>{count}</span>
  if (!failed) return null
  return (
    <span className={css.count}>
      <NotLoaded onTryAgain={onTryAgain} />
    </span>
  )
}
