import { DateTime } from 'luxon'
import { useToday } from '../lib/useToday.ts'
import { useDataProvider } from './useDataProvider.ts'

/** The number of a user's appointments today. */
export function useAppointmentsToday(userId: number | undefined, skip = false) {
  const today = DateTime.fromISO(useToday())
  return useDataProvider(
    {
      live: true,
      entity: 'appointment',
      operationName: 'CountAppointmentsOfToday',
      data: { id: null },
      filter: [
        { startDate: { $lt: today.plus({ days: 1 }).toISO() } },
        // An appointment that ends at midnight belongs to yesterday.
        { endDate: { $gte: today.plus({ milliseconds: 1 }).toISO() } },
        { userId: { $eq: userId } },
      ],
    },
    skip || !userId,
    1,
  )
}
