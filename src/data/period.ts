import type { DateTime } from 'luxon'

export interface Period {
  from: DateTime
  /** The end of the period, exclusive. */
  to: DateTime
}
