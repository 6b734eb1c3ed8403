import type { DateTime } from 'luxon'
import { useMemo } from 'react'
import { dayOf } from '../i18n/dates.ts'
import { useDataProvider } from './useDataProvider.ts'

interface Period {
  from: DateTime
  /** The end of the period, exclusive. */
  to: DateTime
}

/** The public holidays in all years that a period touches, as dates: 2026-12-25. */
export const usePublicHolidays = (period: Period) => usePublicHolidayAnswer(period).holidays

/** The same with the state of the request, for code that must not treat a holiday as a working day. */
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
