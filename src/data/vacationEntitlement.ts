import { useDataProvider } from './useDataProvider.ts'

/** In days, of one calendar year. */
export interface VacationStats {
  year: number
  base: number
  /** From the year before. */
  carriedOver: number
  total: number
  used: number
  remaining: number
}

/** How much leave somebody has in a year, and how much of it is left. */
export function useVacationEntitlement({ userId, year }: { userId: number; year: number }) {
  const user = useDataProvider(
    {
      live: true,
      entity: 'user',
      operationName: 'GetUserVacationEntitlement',
      data: { id: null, vactationEntitlement: [{ id: null, jahr: null, anspruch: null, vorjahr: null }] },
      filter: [{ id: { $eq: userId } }],
    },
    false,
    1,
  )
  const vacations = useDataProvider(
    {
      live: true,
      entity: 'vacation',
      operationName: 'GetVacationsOfUser',
      data: { id: null, amount: null, simpleVacationKind: { id: null } },
      filter: [
        { userId: { $eq: userId } },
        { date: { $gte: `${year}-01-01` } },
        { date: { $lt: `${year + 1}-01-01` } },
      ],
    },
    false,
    // A long leave of a special kind must not push the ordinary days out.
    1000,
  )
  const { anspruch: base = 0, vorjahr: carriedOver = 0 } =
    user.data[0]?.vactationEntitlement?.find(({ jahr }) => jahr === year) ?? {}
  const used = vacations.data.reduce(
    (sum, vacation) => sum + (vacation && !vacation.simpleVacationKind ? Number(vacation.amount) : 0),
    0,
  )
  const total = base + carriedOver
  const stats: VacationStats = { year, base, carriedOver, total, used, remaining: total - used }
  return { stats, pending: user.pending || vacations.pending, failed: user.failed || vacations.failed }
}
