/*
 * Draws a year as a grid for each month and marks the days that have absences. The absences are
 * grouped by day once, and every month looks its dates up in that shared map instead of searching
 * the list. A marked day either takes the colours of its absence or, when several people are
 * shown, gets a tooltip with the colleagues who are away. The month that contains today scrolls
 * itself into view.
 */
import { DateTime } from 'luxon'
import { useEffect, useRef } from 'react'
import type { Absence } from '../../data/absences.ts'
import { useLanguage } from '../../i18n/texts.ts'
import { groupedBy } from '../../lib/groupedBy.ts'
import { ColleaguesTooltip } from '../../ui/layers/ColleaguesTooltip.tsx'
import css from './AbsenceYear.module.css'
import { absenceColor, absenceFill } from './absenceKinds.ts'

interface Props {
  year: number
  absences: readonly Absence[]
  /** For one person the days show the kind of absence, otherwise who is away. */
  isOfOne: boolean
}

/** Twelve months in which days with absences are marked. */
export function AbsenceYear({ year, absences, isOfOne }: Props) {
  const byDay = groupedBy(absences, ({ day }) => day)
  return (
    // Focusable, so that the arrow keys scroll it.
    // biome-ignore lint/a11y/noNoninteractiveTabindex: as above
    <section className={css.year} aria-label={String(year)} tabIndex={0}>
      {Array.from({ length: 12 }, (_, index) => (
        <Month key={index} month={DateTime.local(year, index + 1)} byDay={byDay} isOfOne={isOfOne} />
      ))}
    </section>
  )
}

interface MonthProps {
  month: DateTime
  byDay: ReadonlyMap<string, readonly Absence[]>
  isOfOne: boolean
}

function Month({ month: first, byDay, isOfOne }: MonthProps) {
  const month = first.setLocale(useLanguage())
  // Needed only for the weekday names. Luxon weeks begin on Monday, so the header columns agree
  // with `weekday`, which runs from 1 to 7.
  const monday = month.startOf('week')
  const section = useRef<HTMLElement>(null)
  const isCurrent = month.hasSame(DateTime.now(), 'month')
  useEffect(() => {
    // With `nearest` the page moves only as far as needed, and not at all if the month is already
    // visible.
    if (isCurrent) section.current?.scrollIntoView({ block: 'nearest' })
  }, [isCurrent])
  return (
    <section ref={section}>
      <h2>{month.toFormat('LLLL')}</h2>
      <div className={css.days}>
        {Array.from({ length: 7 }, (_, index) => (
          <small key={index}>{monday.plus({ days: index }).toFormat('ccc')}</small>
        ))}
        {Array.from({ length: month.daysInMonth! }, (_, index) => {
          const day = month.plus({ days: index }).toISODate()!
          // Only the first day needs a column, the others follow it in the grid. 1 March 2026 is a
          // Sunday, so it starts in column 7.
          const style = index ? undefined : { gridColumnStart: month.weekday }
          return (
            <div key={day} style={style}>
              <Day number={index + 1} absences={byDay.get(day)} isOfOne={isOfOne} />
            </div>
          )
        })}
      </div>
    </section>
  )
}

function Day({ number, absences, isOfOne }: { number: number; absences?: readonly Absence[]; isOfOne: boolean }) {
  // For one person, the first absence of a day alone decides its fill and border.
  const [first] = absences ?? []
  if (!first) return number
  if (isOfOne)
    return (
      <b
        data-whole={first.slot === 'full-day' || undefined}
        style={{ background: absenceFill(first), borderColor: absenceColor(first) }}
      >
        {number}
      </b>
    )
  // Keyed by user id, so that a colleague with two entries on one day, such as a morning and an
  // afternoon, is listed once.
  const away = [...new Map(absences!.map(({ user }) => [user.id, user])).values()]
  return (
    <ColleaguesTooltip colleagues={away}>
      <b tabIndex={0}>{number}</b>
    </ColleaguesTooltip>
  )
}
