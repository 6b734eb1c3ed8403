import { DateTime } from 'luxon'
import { useMemo } from 'react'
import { useDataProvider } from './useDataProvider.ts'

interface Period {
  from: DateTime
  /** The first moment after it. */
  to: DateTime
}

/** The public holidays of all years that a period touches, as days: 2026-12-25. */
export function usePublicHolidays({ from, to }: Period) {
  const { data } = useDataProvider({
    operationName: 'GetPublicHolidays',
    entity: 'holiday',
    data: { id: null, date: null, name: null },
    vars: { from: from.startOf('year').toISODate(), to: to.endOf('year').toISODate() },
    once: true,
  })
  return useMemo(() => data.flatMap(({ date }) => DateTime.fromISO(date).toISODate() ?? []), [data])
}
