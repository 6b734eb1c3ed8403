import { DateTime } from 'luxon'
import { dayOf } from '../i18n/dates.ts'
import { together } from './answers.ts'
import { useDataProvider, WHOLE_LIST } from './useDataProvider.ts'

/** The days of vacation in one calendar year. */
export interface VacationStats {
  year: number
  base: number
  /** From the previous year. */
  carriedOver: number
  total: number
  /** Includes days that are not approved yet. */
  used: number
  remaining: number
  /** A future year without an entitlement yet. */
  isOpen: boolean
  /** The data has not loaded, so none of the numbers is valid. */
  isUnknown: boolean
  pending: boolean
}

/** A user's vacation entitlement in consecutive years, and the remaining days. */
export function useVacationEntitlement({ userId = 0, years }: { userId?: number; years: readonly number[] }) {
  const user = useDataProvider(
    {
      live: true,
      entity: 'user',
      operationName: 'GetUserVacationEntitlement',
      data: { id: null, vactationEntitlement: [{ id: null, jahr: null, anspruch: null, vorjahr: null }] },
      filter: [{ id: { $eq: userId } }],
      skip: !userId,
    },
    1,
  )
  const vacations = useDataProvider(
    {
      live: true,
      entity: 'vacation',
      operationName: 'GetVacationsOfUser',
      data: { id: null, date: null, amount: null, simpleVacationKind: { id: null } },
      filter: [
        { userId: { $eq: userId } },
        // One more day on both sides, because midnight can be stored in another time zone. `statsOf` removes it.
        { date: { $gte: `${years[0]! - 1}-12-31` } },
        { date: { $lt: `${years.at(-1)! + 1}-01-02` } },
      ],
      skip: !userId,
    },
    WHOLE_LIST,
  )
  const isUnknown = user.failed || vacations.failed || !user.data.length || (vacations.pending && !vacations.total)
  const entitlements = user.data[0]?.vactationEntitlement ?? []
  const answer = together(user, vacations)
  const { pending } = answer
  const stats = years.map((year) => ({ ...statsOf(year, entitlements, vacations.data), isUnknown, pending }))
  return { stats, ...answer }
}

type Entitlement = Record<'jahr' | 'anspruch' | 'vorjahr', number>
interface VacationDay {
  date: string
  amount: number
  simpleVacationKind?: object | null
}

/** Special leave does not reduce the ordinary vacation. */
export function statsOf(year: number, entitlements: readonly Entitlement[], days: readonly (VacationDay | null)[]) {
  const entitlement = entitlements.find(({ jahr }) => jahr === year)
  const { anspruch: base = 0, vorjahr: carriedOver = 0 } = entitlement ?? {}
  const used = days
    .filter((day) => day && !day.simpleVacationKind && dayOf(day.date)?.startsWith(`${year}-`))
    .reduce((sum, day) => sum + Number(day?.amount), 0)
  const total = base + carriedOver
  const isOpen = !entitlement && year > DateTime.now().year
  return { year, base, carriedOver, total, used, remaining: total - used, isOpen }
}
