// How the probability of a sales opportunity, its named rating and its status follow one another.

import { clamp } from '../lib/numbers.ts'
import { isUuid, NIL_UUID } from '../lib/text.ts'
import type { SalesOpportunityStatus } from './enums.ts'

export interface RatingStatus {
  id: string
  name?: string | null
  ratingValue: number
}

export interface Rating {
  probabilityPercent?: number | null
  /** `NIL_UUID` takes the named rating away. */
  ratingStatusId?: string | null
  status?: SalesOpportunityStatus | null
}

/** In whole tens. */
export const roundProbability = (probability: number) => clamp(Math.round(probability / 10) * 10, 0, 100)

/** What is expected, worth by its chances. */
export const ratedValue = (value?: number | null, probability?: number | null) =>
  (roundProbability(probability ?? 0) * (value ?? 0)) / 100

/** What cannot be won any more is lost, and what can be is not. An opportunity that became an offer is neither. */
export function statusForProbability(status: Rating['status'], probability: number | string) {
  const typed = typeof probability === 'number' ? probability : Number.parseInt(probability, 10)
  const probabilityPercent = typed || 0
  if (typed === 0 && status !== 'CONVERTED_TO_OFFER') return { probabilityPercent, status: 'LOST' as const }
  return { probabilityPercent, status: typed !== 0 && status === 'LOST' ? 'ACTIVE' : status }
}

/** What a chosen rating says. */
export const buildRatingUpdate = (id: string, ratingValue: number, status?: Rating['status']): Rating => ({
  probabilityPercent: ratingValue,
  ...(isUuid(id) && { ratingStatusId: id }),
  ...(status && { status: statusForProbability(status, ratingValue).status }),
})

const decided: Partial<Record<SalesOpportunityStatus, number>> = {
  LOST: 0,
  CONVERTED_TO_OFFER: 0,
  CONVERTED_TO_INVOICE: 100,
  CONVERTED_TO_DELIVERY_NOTE: 100,
  CONVERTED_TO_ORDER: 100,
}

/** What a chosen status says; nothing where all is open. */
export function probabilityForStatus(status: SalesOpportunityStatus): Rating | undefined {
  const probabilityPercent = decided[status]
  return probabilityPercent === undefined ? undefined : { probabilityPercent, ratingStatusId: NIL_UUID }
}

/** A named rating is shown only as long as nobody has typed another probability. */
export const matchRatingStatus = (
  probability: { value?: number | null },
  ratingStatus: { value?: RatingStatus | null },
) => (ratingStatus.value && ratingStatus.value.ratingValue !== probability.value ? null : ratingStatus.value)
