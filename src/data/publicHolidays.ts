import { useMemo } from 'react'
import { dayOf } from '../i18n/dates.ts'
import type { Period } from './period.ts'
import { useDataProvider } from './useDataProvider.ts'

/** The public holidays in all years that a period touches, as dates: 2026-12-25. */
export const usePublicHolidays = (period: Period) => usePublicHolidayAnswer(period).holidays

/**
 * Returns the public holidays with the state of the request, for code that must not treat a holiday as a working day.
 */
export function usePublicHolidayAnswer({ from, to }: Period) {
  const { data, pending, failed, refetch } = useDataProvider({
    operationName: 'GetPublicHolidays',
    entity: 'holiday',
    data: { id: null, date: null, name: null },
    vars: { from: from.startOf('year').toISODate(), to: to.endOf('year').toISODate() },
    once: true,
  })
  const holidays = useMemo(() => data.flatMap(({ date }) => dayOf(date) ?? []), [data])
  return { holidays, pending, failed, refetch }
}
