/*
 * Shows a month as full weeks and lets the user choose a period with two clicks. The chosen period
 * belongs to the parent: clicks leave through `onChoose` and come back as `start` and as the marks
 * that `plan.infoOf` gives for each day. The only state kept here is which day a period was begun
 * with. The arrow keys move the focus between the day buttons, because just one of them is in the
 * Tab order.
 */
import { TreePalm, UsersRound } from 'lucide-react'
import { DateTime } from 'luxon'
import { type KeyboardEvent, useState } from 'react'
import { useLanguage, useT } from '../../i18n/texts.ts'
import { useToday } from '../../lib/useToday.ts'
import { PeriodSwitcher } from '../../ui/fields/PeriodSwitcher.tsx'
import { ColleaguesTooltip } from '../../ui/layers/ColleaguesTooltip.tsx'
import { daysOfMonthPage } from './dayPlan.ts'
import type { VacationDayPlan } from './useVacationDayPlan.ts'
import css from './VacationCalendar.module.css'

interface Props {
  month: DateTime
  onMonth: (month: DateTime) => void
  plan: VacationDayPlan
  /** The first chosen day. It is the one that Tab reaches. */
  start: string
  /** Undefined if the period cannot be changed. */
  onChoose?: (start: string, end: string) => void
}

/** A month in which the user chooses a period. It also shows holidays and absences. */
export function VacationCalendar({ month, onMonth, plan, start, onChoose }: Props) {
  const t = useT()
  const today = useToday()
  const days = daysOfMonthPage(month)
  // After the user turns the page, `start` may not be on it. The date of `month` then takes its
  // place, otherwise no button would have a `tabIndex` of 0 and Tab would skip the calendar.
  const reached = days.includes(start) ? start : month.toISODate()
  // The first click starts a period, the second ends it.
  const [begun, setBegun] = useState<string>()
  const choose = (day: string) => {
    // ISO dates compare correctly as strings. A click on 10 March gives 10 to 10, a second one on
    // 12 March gives 10 to 12, and the third begins anew. An earlier day also begins anew, and so
    // does any click after `start` was changed elsewhere, because `begun` no longer equals it.
    const isEnd = begun === start && day >= begun
    setBegun(isEnd ? undefined : day)
    onChoose?.(isEnd ? begun : day, day)
  }
  return (
    <section className={css.calendar} aria-label={t('COMMON.CALENDAR')}>
      <PeriodSwitcher timeUnit="month" initialTime={month} onChange={onMonth} />
      <div className={css.days} onKeyDown={moveFocus}>
        {days.map((day) => (
          <Day
            key={day}
            day={day}
            isToday={day === today}
            isOutside={!month.hasSame(DateTime.fromISO(day), 'month')}
            isReached={day === reached}
            info={plan.infoOf(day)}
            onChoose={onChoose && choose}
          />
        ))}
      </div>
    </section>
  )
}

interface DayProps {
  onChoose?: (day: string) => void
  day: string
  isToday: boolean
  isOutside: boolean
  isReached: boolean
  info: ReturnType<VacationDayPlan['infoOf']>
}

function Day({ day, isToday, isOutside, isReached, info, onChoose }: DayProps) {
  const t = useT()
  const language = useLanguage()
  const { own, colleagues, isChosen, isDayOff, slot } = info
  const date = DateTime.fromISO(day).setLocale(language)
  // Without an own absence the second entry is undefined, and the filter in the label removes it.
  const whatIs = [
    date.toLocaleString(DateTime.DATE_FULL),
    own && `${t('VACATION.TITLE')}: ${t(own.isApproved ? 'VACATION.APPROVED' : 'VACATION.REQUESTED')}`,
  ]
  // An own absence takes precedence: its day shows the palm tree, and both the number of
  // colleagues and their tooltip are left out.
  const showsColleagues = colleagues.length > 0 && !own
  return (
    <ColleaguesTooltip colleagues={colleagues} hideTooltip={!showsColleagues}>
      <button
        type="button"
        aria-label={whatIs.filter(Boolean).join(', ')}
        aria-pressed={isChosen}
        // Not `disabled`: the tooltip with absent colleagues must work in stored requests, too.
        aria-disabled={!onChoose}
        tabIndex={isReached ? 0 : -1}
        data-today={isToday || undefined}
        data-outside={isOutside || undefined}
        data-free={isDayOff || undefined}
        data-own={own && (own.isApproved ? 'approved' : 'pending')}
        data-left-out={(isChosen && !slot) || undefined}
        data-slot={slot}
        onClick={() => onChoose?.(day)}
      >
        {date.day}
        <small>{date.toFormat('ccc')}</small>
        {own && <TreePalm size={12} aria-hidden />}
        {showsColleagues && (
          <em>
            <UsersRound size={12} aria-hidden />
            {colleagues.length}
          </em>
        )}
      </button>
    </ColleaguesTooltip>
  )
}

/**
 * A row has seven days, so up and down move by a week.
 */
const steps: Record<string, number> = { ArrowLeft: -1, ArrowRight: 1, ArrowUp: -7, ArrowDown: 7 }

function moveFocus(event: KeyboardEvent<HTMLElement>) {
  const step = steps[event.key]
  const days = [...event.currentTarget.children]
  // Only direct children are counted, so the day buttons must not get a wrapper element. Other
  // keys have no step, and a step beyond the page finds no element: up from the fourth day looks
  // for index 3 - 7 = -4. In both cases the key keeps its usual effect.
  const next = step && days[days.indexOf(event.target as Element) + step]
  if (!next) return
  // Otherwise the arrow key would also scroll the page.
  event.preventDefault()
  ;(next as HTMLElement).focus()
}
