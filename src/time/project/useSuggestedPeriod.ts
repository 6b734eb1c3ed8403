import { DateTime } from 'luxon'
import { useState } from 'react'
import { useUser } from '../../core/user.tsx'
import { writeMoment } from '../../i18n/dates.ts'
import type { MaskConfig } from '../../masks/mask.tsx'
import { COMING } from '../../masks/record/form.ts'
import { useTimeTracker } from '../tracker/useTimeTracker.ts'
import { suggestProjectTimeStart, timeSinceLastEntry, useTimeTrackingDay } from './projectTimeDay.ts'

/**
 * The proposed times of a new entry, unless the caller presets them. The parameters `day` and `userId` name its day and
 * person. With the `period` "sinceLastEntry" it covers the time that is not booked yet.
 */
export function useSuggestedPeriod({ day, userId, period }: MaskConfig['params'], { skip }: { skip: boolean }) {
  const me = useUser()?.benutzerCode
  const person = userId ? Number(userId) : me
  // Fixed when the form opens, so that the times do not change afterwards. The day could already contain this entry, if
  // the answer to its save was lost.
  const [now] = useState(() => DateTime.now())
  const { entries, pending } = useTimeTrackingDay(day ?? now.toISODate(), skip ? undefined : person, { live: false })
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
