import type { DateTime } from 'luxon'
import { useMemo } from 'react'
import { dayOf } from '../i18n/dates.ts'
import { useDataProvider } from './useDataProvider.ts'

interface Period {
  from: DateTime
  /** The first moment after it. */
  to: DateTime
}

/** The public holidays of all years that a period touches, as days: 2026-12-25. */
export const usePublicHolidays = (period: Period) => usePublicHolidayAnswer(period).holidays

/** The same for whoever must not take an ordinary day for one. */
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
