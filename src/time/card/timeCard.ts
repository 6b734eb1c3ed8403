import { DateTime } from 'luxon'
import { useCallback, useMemo } from 'react'
import { isApprovedAbsence } from '../../data/absences.ts'
import { useEntityChangedRefetch } from '../../data/events.tsx'
import { useReadRecords } from '../../data/readRecords.ts'
import { useDataProvider } from '../../data/useDataProvider.ts'
import { dayOf } from '../../i18n/dates.ts'
import { t } from '../../i18n/texts.ts'
import { useMidnight } from '../../lib/useToday.ts'
import type { RecordOf } from '../../model/fields.ts'

const dayFields = {
  date: null,
  amountHoliday: null,
  amountSickness: null,
  amountVacation: null,
  differenceminutes: null,
  isGrossMinutes: null,
  pauseAmountMinutes: null,
  targetMinutes: null,
  timeAccountMinutes: null,
  projectTimeTotal: null,
  sicknessList: [{ id: null, sicknessType: { id: null, name: null } }],
  vacationList: [{ id: null, applicationDate: null, approveDate: null, vacationKind: { id: null, name: null } }],
  presenceList: [{ start: null, end: null, items: [{ id: null, timestamp: null, kind: null }] }],
} as const
type DayRecord = RecordOf<'workingTimeTimeCardDayInfo', typeof dayFields>

/** The kinds of stamps that users set. The server adds further kinds itself. */
type StampKind = 'MANUELL' | 'PAUSENBEGINN' | 'PAUSENENDE' | 'TAG_BEENDET'
export interface CardStamp {
  id: number
  kind: StampKind | (string & {})
  at: DateTime
}

/** A day of the time card as a table row. Times are in whole minutes. */
export interface CardDay {
  /** An ISO date, such as 2026-03-29. */
  id: string
  /** The reason for a day off. */
  absence?: { kind: 'sickness' | 'holiday' | 'vacation' | 'requested'; name: string }
  /** Start and end of each presence. Either can be unknown. */
  presences: { start?: DateTime; end?: DateTime }[]
  /** The stamps of each presence. */
  blocks: CardStamp[][]
  pause: number
  target: number
  gross: number
  paid: number
  difference: number
  balance: number
  projectTime: number
  /** The difference between booked project time and paid time, also on days of absence: the columns must add up. */
  deviation: number
}

/** The middle of the month is in the same month in every time zone. */
const varsOf = (userId: number, month: DateTime) => ({
  benutzerCode: userId,
  datum: month.set({ day: 15, hour: 12 }).toISO(),
})

/** Returns a function that reads the newest days of a month, without a message if that fails. */
export function useReadDays() {
  const read = useReadRecords()
  return useCallback(
    async (userId: number, month: DateTime) => {
      const data = { timeCardDays: [dayFields] } as const
      const [card] = await read({
        untyped: true,
        entity: 'timeCard',
        data,
        vars: varsOf(userId, month),
        background: true,
      })
      return ((card?.timeCardDays ?? []) as DayRecord[]).flatMap(readDay)
    },
    [read],
  )
}

/** A person's working time in a month, as calculated by the server. */
export function useTimeCard(userId: number, month: DateTime) {
  const { data, ...answer } = useDataProvider({
    operationName: 'GetTimeCard',
    entity: 'timeCard',
    data: {
      date: null,
      user: { id: null, displayName: null },
      maxTargetTimeMinutes: null,
      timeCardDays: [dayFields],
      targetTotalMinutes: null,
      isNetTotalMinutes: null,
      timeAccountAtMonthEnd: null,
      timeAccountAtPreviousMonthEnd: null,
      lastInterimBalanceDate: null,
    },
    vars: varsOf(userId, month),
    skip: !userId,
  })
  useEntityChangedRefetch({
    entity: ['userPresenceTimeInfoItem', 'vacation', 'sickness', 'timeTracking'],
    refetch: answer.refetch,
  })
  // The server counts the working hours until today.
  useMidnight(() => void answer.refetch())
  const card = data[0]
  const days = useMemo(() => (card?.timeCardDays ?? []).flatMap(readDay), [card])
  return { card, days, ...answer }
}

/** The server's value for a missing time. */
const isEmptyServerDate = (text: string) => text === '0001-01-01T00:00:00'
const momentOf = (text: string | null) => {
  const moment = DateTime.fromISO(text ?? '')
  return moment.isValid && !isEmptyServerDate(text!) ? moment : undefined
}

const stampsOf = ({ items }: DayRecord['presenceList'][number]): CardStamp[] =>
  (items ?? []).flatMap(({ id, kind, timestamp }) => {
    const at = momentOf(timestamp)
    return at ? [{ id, kind, at }] : []
  })

export function readDay(record: DayRecord): CardDay[] {
  const id = dayOf(record.date)
  if (!id) return []
  const presences = record.presenceList ?? []
  const absence = absenceOf(record)
  const [gross, pause] = [Number(record.isGrossMinutes), Number(record.pauseAmountMinutes)]
  const projectTime = 60 * Number(record.projectTimeTotal)
  return [
    {
      id,
      absence,
      presences: presences.map(({ start, end }) => ({ start: momentOf(start), end: momentOf(end) })),
      blocks: presences.map(stampsOf).filter(({ length }) => length),
      pause,
      target: Number(record.targetMinutes),
      gross,
      paid: gross - pause,
      difference: Number(record.differenceminutes),
      balance: Number(record.timeAccountMinutes),
      projectTime,
      deviation: projectTime - (gross - pause),
    },
  ]
}

function absenceOf({ amountSickness, amountHoliday, amountVacation, ...day }: DayRecord): CardDay['absence'] {
  if (amountSickness > 0)
    return { kind: 'sickness', name: day.sicknessList?.[0]?.sicknessType?.name ?? t('COMMON.SICKNESSDAY') }
  if (amountHoliday > 0) return { kind: 'holiday', name: t('COMMON.HOLIDAY') }
  if (!(amountVacation > 0)) return undefined
  const vacations = day.vacationList ?? []
  return {
    kind: !vacations.length || vacations.some(isApprovedAbsence) ? 'vacation' : 'requested',
    name: vacations[0]?.vacationKind?.name ?? t('COMMON.VACATIONDAY'),
  }
}

/** The columns with a sum. */
const summed = ['pause', 'target', 'gross', 'paid', 'difference', 'projectTime', 'deviation'] as const

export const sumOfDays = (days: readonly CardDay[]) =>
  Object.fromEntries(summed.map((field) => [field, days.reduce((sum, day) => sum + day[field], 0)]))
