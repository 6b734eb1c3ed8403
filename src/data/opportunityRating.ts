// The rules that connect the probability of a sales opportunity with its rating and its status.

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
  /** `NIL_UUID` removes the rating. */
  ratingStatusId?: string | null
  status?: SalesOpportunityStatus | null
}

/** Rounds to tens. */
export const roundProbability = (probability: number) => clamp(Math.round(probability / 10) * 10, 0, 100)

/** The expected value, weighted by the probability. */
export const ratedValue = (value?: number | null, probability?: number | null) =>
  (roundProbability(probability ?? 0) * (value ?? 0)) / 100

/**
 * A probability of 0 sets the status to lost, any other one reopens a lost opportunity. Neither applies to one that was
 * converted to an offer.
 */
export function statusForProbability(status: Rating['status'], probability: number | string) {
  const typed = typeof probability === 'number' ? probability : Number.parseInt(probability, 10)
  const probabilityPercent = typed || 0
  if (typed === 0 && status !== 'CONVERTED_TO_OFFER') return { probabilityPercent, status: 'LOST' as const }
  return { probabilityPercent, status: typed !== 0 && status === 'LOST' ? 'ACTIVE' : status }
}

/** The changes after the user has chosen a rating. */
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

/** The changes after the user has chosen a status; undefined for an open one. */
export function probabilityForStatus(status: SalesOpportunityStatus): Rating | undefined {
  const probabilityPercent = decided[status]
  return probabilityPercent === undefined ? undefined : { probabilityPercent, ratingStatusId: NIL_UUID }
}

/** Returns the rating only if it matches the probability, which the user may have changed since. */
export const matchRatingStatus = (
  probability: { value?: number | null },
  ratingStatus: { value?: RatingStatus | null },
) => (ratingStatus.value && ratingStatus.value.ratingValue !== probability.value ? null : ratingStatus.value)
