import { trackEvent } from '../../core/analytics.ts'
import { vacationDaySlots } from '../../data/absences.ts'
import { useEntityEventsContext } from '../../data/events.tsx'
import { useDataMutation } from '../../data/save.ts'
import type { PlannedDay } from './dayPlan.ts'
import type { VacationRequest } from './VacationRequestDialog.tsx'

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
    if (result.saved) {
      emit({ type: 'upsert', entity: 'vacation' })
      trackEvent('AddVacation')
    }
    return result
  }
}
