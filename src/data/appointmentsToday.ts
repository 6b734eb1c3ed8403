import { DateTime } from 'luxon'
import { useToday } from '../lib/useToday.ts'
import { inPeriod, periodFields, periodFilter } from './appointmentPeriod.ts'
import { useDataProvider, WHOLE_LIST } from './useDataProvider.ts'

export function useAppointmentsToday(userId: number | undefined) {
  const from = DateTime.fromISO(useToday())
  const today = { from, to: from.plus({ days: 1 }) }
  const { data, ...answer } = useDataProvider(
    {
      live: true,
      entity: 'appointment',
      operationName: 'CountAppointmentsOfToday',
      data: { id: null, ...periodFields },
      filter: [...periodFilter(today), { userId: { $eq: userId } }],
      skip: !userId,
    },
    WHOLE_LIST,
  )
  return { ...answer, total: inPeriod(data, today).length }
}
