import { useEffect, useMemo } from 'react'
import { dayOf } from '../i18n/dates.ts'
import type { Period } from './period.ts'
import type { DataFilter } from './request.ts'
import { useDataProvider } from './useDataProvider.ts'

/** The parts of a day in the server's words, and the share of a vacation day that each uses. */
export const vacationDaySlots = {
  'full-day': { position: 'GANZTAGS', amount: 1 },
  'first-half': { position: 'HALBTAGS_VORMITTAG', amount: 0.5 },
  'second-half': { position: 'HALBTAGS_NACHMITTAG', amount: 0.5 },
} as const
export type VacationDaySlot = keyof typeof vacationDaySlots

const slotOf = (position: unknown) =>
  (Object.keys(vacationDaySlots) as VacationDaySlot[]).find((slot) => vacationDaySlots[slot].position === position) ??
  'full-day'

interface Named {
  id: number
  name: string
}
interface Person {
  id: number
  displayName: string
}

/** An absence of one day or half a day. */
export interface Absence {
  id: number
  isSickness: boolean
  /** An ISO date, such as 2026-03-29. */
  day: string
  slot: VacationDaySlot
  isApproved: boolean
  user: Person
  approver?: Person | null
  vacationKind?: Named | null
  /** Null for ordinary vacation. */
  simpleVacationKind?: (Named & { color: string | null }) | null
}

interface Approval {
  applicationDate?: string | null
  approveDate?: string | null
}
/** An absence that was entered without an application needs no approval. */
export const isApprovedAbsence = ({ applicationDate, approveDate }: Approval) => !applicationDate || !!approveDate

/** The maximum number of days to load. */
const MOST = 10_000

interface AbsencesOptions extends Period {
  /** Without it, the absences of all users. */
  userIds?: readonly number[]
  skip?: boolean
}

const fields = {
  id: null,
  user: { id: null, displayName: null },
  date: null,
  applicationDate: null,
  approveDate: null,
} as const

/** The vacation days of users in a period. */
export function useVacations({ from, to, userIds = [], skip }: AbsencesOptions) {
  const theirs: DataFilter = userIds.length ? [{ userId: { $in: userIds } }] : []
  const { data, total, ...answer } = useDataProvider(
    {
      operationName: 'GetVacations',
      entity: 'vacation',
      data: {
        ...fields,
        vacationDayPosition: null,
        vacationApprover: { id: null, displayName: null },
        vacationKind: { id: null, name: null },
        simpleVacationKind: { id: null, name: null, color: null },
      },
      filter: [
        ...daysFilter({ from, to }),
        { 'user.id': { $ne: null } },
        { 'user.hasLeft': { $eq: false } },
        ...theirs,
      ],
      live: true,
      skip,
    },
    MOST,
  )
  useEffect(() => {
    if (total > MOST)
      console.warn(
        `Loaded ${total} out of ${MOST} vacations because of page size limit. Some of the vacations might be missing.`,
      )
  }, [total])
  return { vacations: useMemo(() => absencesOf(data, false, { from, to }), [data, from, to]), ...answer }
}

/** The sick days of users in a period. */
export function useSicknesses({ from, to, userIds = [], skip }: AbsencesOptions) {
  const theirs: DataFilter = userIds.length ? [{ userId: { $in: userIds } }] : []
  const { data, ...answer } = useDataProvider(
    {
      operationName: 'GetSicknesses',
      entity: 'sickness',
      data: fields,
      filter: [...daysFilter({ from, to }), { 'user.id': { $ne: null } }, ...theirs],
      live: true,
      skip,
    },
    MOST,
  )
  return { sicknesses: useMemo(() => absencesOf(data, true, { from, to }), [data, from, to]), ...answer }
}

interface AbsenceRecord extends Approval, Pick<Absence, 'id' | 'vacationKind' | 'simpleVacationKind'> {
  user: Person | null
  date: string | null
  vacationDayPosition?: unknown
  vacationApprover?: Person | null
}

/**
 * Days are stored as midnights, which can be those of another time zone. So this includes one more day on both sides,
 * which `absencesOf` removes.
 */
const daysFilter = ({ from, to }: Period) => [
  { date: { $gte: from.minus({ days: 1 }).toISODate() } },
  { date: { $lt: to.plus({ days: 1 }).toISODate() } },
]

export const absencesOf = (records: readonly (AbsenceRecord | null)[], isSickness: boolean, { from, to }: Period) =>
  records.flatMap((record): Absence[] => {
    const day = dayOf(record?.date)
    if (!record?.user || !day || day < from.toISODate()! || day >= to.toISODate()!) return []
    const { id, user, vacationApprover: approver, vacationKind, simpleVacationKind } = record
    const about = { isSickness, isApproved: isApprovedAbsence(record), slot: slotOf(record.vacationDayPosition) }
    return [{ id, user, day, approver, vacationKind, simpleVacationKind, ...about }]
  })
