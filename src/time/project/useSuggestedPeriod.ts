import { DateTime } from 'luxon'
import { useState } from 'react'
import { useUser } from '../../core/user.tsx'
import { writeMoment } from '../../i18n/dates.ts'
import type { MaskConfig } from '../../masks/mask.tsx'
import { COMING } from '../../masks/record/form.ts'
import { useTimeTracker } from '../tracker/useTimeTracker.ts'
import { suggestProjectTimeStart, timeSinceLastEntry, useTimeTrackingDay } from './projectTimeDay.ts'

/**
 * When a new entry begins, where whoever opens its form does not say so. He can name the `day` and the `userId` it is
 * for, or ask for a `period`: "sinceLastEntry" is the time that has not been booked yet.
 */
export function useSuggestedPeriod({ day, userId, period }: MaskConfig['params'], skip: boolean) {
  const me = useUser()?.benutzerCode
  const person = userId ? Number(userId) : me
  // "Now" is when the form was opened.
  const [now] = useState(() => DateTime.now())
  const { entries, pending } = useTimeTrackingDay(day ?? now.toISODate(), skip ? undefined : person)
  const { result } = useTimeTracker('')
  const presence = person === me ? result : null
  if (period === 'sinceLastEntry') {
    const { start, end } = timeSinceLastEntry(entries, presence, now)
    return {
      startDateTime: writeMoment(start),
      endDateTime: writeMoment(end),
      amount: pending ? COMING : end.diff(start).as('hours'),
    }
  }
  const start = suggestProjectTimeStart(day ? DateTime.fromISO(day) : now, entries, presence, now)
  return { startDateTime: writeMoment(start) }
}
