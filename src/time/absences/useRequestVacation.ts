import { trackEvent } from '../../core/analytics.ts'
import { vacationDaySlots } from '../../data/absences.ts'
import { useEntityEventsContext } from '../../data/events.tsx'
import { useDataMutation } from '../../data/save.ts'
import type { PlannedDay, VacationPeriod } from './dayPlan.ts'

export interface VacationRequest extends VacationPeriod {
  /** Null or id 0 for ordinary vacation. */
  vacationKind: { id: number; name: string } | null
  user: { id: number; displayName: string }
  /** Null until the user chooses another approver than their usual one. */
  approver: { id: number; displayName: string } | null
}

/** Sends all days of a request at once. */
export function useRequestVacation() {
  const { emit } = useEntityEventsContext()
  const [save] = useDataMutation({ entity: 'vacationRequest', responseData: {}, includeNonPrimitveValues: true })
  return async (days: readonly PlannedDay[], { user, approver, vacationKind }: VacationRequest) => {
    const result = await save({
      // These are the server's field names, because a request is not a record of our model.
      vacationDays: days.map(({ day, slot }) => ({
        datum: day,
        vacationDayPosition: vacationDaySlots[slot].position,
        menge: vacationDaySlots[slot].amount,
        benutzerCode: user.id,
        benutzerCodeGenehmigung: approver?.id ?? 0,
        urlaubsArtCode: vacationKind?.id ?? 0,
      })),
    })
    // Without an answer, the server may have stored the days all the same.
    emit({ type: 'upsert', entity: 'vacation' })
    if (result.saved) trackEvent('AddVacation')
    return result
  }
}
