import { DateTime } from 'luxon'
import { useMemo } from 'react'
import { type Absence, useVacations } from '../../data/absences.ts'
import { together } from '../../data/answers.ts'
import { usePublicHolidayAnswer } from '../../data/publicHolidays.ts'
import { sortedByName } from '../../i18n/sorting.ts'
import { groupedBy } from '../../lib/groupedBy.ts'
import { daysFromTo, isWeekend, planDays, type VacationPeriod } from './dayPlan.ts'

interface Options {
  period: VacationPeriod
  /** The first and last day that the calendar shows. */
  shown: { first: string; last: string }
  userId: number
  /** Stored absences are shown unchanged, even on free days. */
  isStored: boolean
}

export type VacationDayPlan = ReturnType<typeof useVacationDayPlan>

/**
 * The days that a request costs, and what the calendar shows on each day: holidays, the user's own vacation and absent
 * colleagues.
 */
export function useVacationDayPlan({ period, shown, userId, isStored }: Options) {
  const range = useMemo(() => daysFromTo(period.start, period.end), [period.start, period.end])
  const years = [range[0], range.at(-1), shown.first, shown.last]
    .flatMap((day) => (day ? [day.slice(0, 4)] : []))
    .sort()
  const from = DateTime.fromISO(years[0]!).startOf('year')
  const to = DateTime.fromISO(years.at(-1)!).startOf('year').plus({ years: 1 })
  const { holidays, ...holidayAnswer } = usePublicHolidayAnswer({ from, to: to.minus({ days: 1 }) })
  const { vacations, ...vacationAnswer } = useVacations({ from, to })

  const byDay = useMemo(() => groupedBy(vacations, ({ day }) => day), [vacations])
  const isDayOff = (day: string) => isWeekend(day) || holidays.includes(day)
  const ownOn = (day: string) => byDay.get(day)?.find(({ user }) => user.id === userId)
  const days = planDays(period, (day) => !isStored && (isDayOff(day) || !!ownOn(day)))
  return {
    days,
    /** While this is pending, `days` can include days that are already free. */
    ...together(holidayAnswer, vacationAnswer),
    infoOf: (day: string) => ({
      isDayOff: isDayOff(day),
      own: ownOn(day),
      colleagues: colleaguesOf(byDay.get(day) ?? [], userId),
      isChosen: range.includes(day),
      slot: days.find((planned) => planned.day === day)?.slot,
    }),
  }
}

/** The other absent people, each once, sorted by name. */
const colleaguesOf = (absences: readonly Absence[], userId: number) =>
  sortedByName(
    [...new Map(absences.map(({ user }) => [user.id, user])).values()].filter(({ id }) => id !== userId),
    ({ displayName }) => displayName,
  )
