/*
 * Draws absences on a grid with one column per day. The list of day texts is made once and handed
 * to the head, the backdrop and every lane, so a day's index gives its column in each of them.
 * Absences are grouped twice, first by person for the rows and then by day within a lane. Only the
 * user's own row receives the callbacks; adding and removing people goes through the shared people
 * choice instead.
 */
import type { DateTime } from 'luxon'
import type { CSSProperties, ReactNode } from 'react'
import { useUser } from '../../core/user.tsx'
import type { Absence } from '../../data/absences.ts'
import { formatDateTime } from '../../i18n/dates.ts'
import { useLanguage, useT } from '../../i18n/texts.ts'
import { groupedBy } from '../../lib/groupedBy.ts'
import { useToday } from '../../lib/useToday.ts'
import { PeopleActions } from '../../pickers/people/PeopleActions.tsx'
import { type ShownPerson, usePeopleChoice } from '../../pickers/people/shownPeople.ts'
import { useAddPeople } from '../../pickers/people/useAddPeople.tsx'
import { IconButtonWithTooltip } from '../../ui/buttons/IconButtonWithTooltip.tsx'
import { CloseIcon } from '../../ui/look/icons.tsx'
import { UserAvatar } from '../../ui/look/UserAvatar.tsx'
import css from './AbsenceTimeline.module.css'
import { absenceColor, absenceFill } from './absenceKinds.ts'
import { daysFromTo, isWeekend } from './dayPlan.ts'

interface Props {
  from: DateTime
  /** The day after the last one shown. */
  to: DateTime
  /**
   * Their order is the order of the rows. An absence of somebody who is not in this list is not
   * drawn.
   */
  people: readonly ShownPerson[]
  absences: readonly Absence[]
  /**
   * Compared as text with the days of the grid, so they must have the same form, such as
   * 2024-05-01.
   */
  holidays: readonly string[]
  isAlone: boolean
  onRequest: (day: string) => void
  onOpen: (absence: Absence) => void
}

/** Several months from left to right, with a row for each person. */
export function AbsenceTimeline({ from, to, people, absences, holidays, isAlone, onRequest, onOpen }: Props) {
  // Undefined without a user; then no row matches, and none reacts to clicks.
  const me = useUser()?.benutzerCode
  // `to` is exclusive, hence the day less: from 1 March to 1 May, the last column is 30 April,
  // which makes 61 columns.
  const days = daysFromTo(from.toISODate()!, to.minus({ days: 1 }).toISODate()!)
  const byPerson = groupedBy(absences, ({ user }) => user.id)
  return (
    <div className={css.timeline} style={{ '--days': days.length, '--people': people.length } as CSSProperties}>
      <div className={css.corner}>{!isAlone && <Actions />}</div>
      <Days days={days} from={from} />
      <Backdrop days={days} holidays={holidays} />
      {people.map((person, index) => (
        <div
          key={person.id}
          className={css.row}
          style={{ '--row': index + 2 } as CSSProperties}
          data-self={person.id === me || undefined}
        >
          <Person person={person} isAlone={isAlone} />
          <Lane
            days={days}
            absences={byPerson.get(person.id) ?? []}
            own={person.id === me ? { onRequest, onOpen } : undefined}
          />
        </div>
      ))}
    </div>
  )
}

function Actions() {
  const { add, dialog } = useAddPeople()
  return (
    <>
      <PeopleActions onAdd={add} />
      {dialog}
    </>
  )
}

function Days({ days, from }: { days: readonly string[]; from: DateTime }) {
  const language = useLanguage()
  const today = useToday()
  // The first seven characters name the month, so 2024-03-01 falls under 2024-03. The groups keep
  // the order of the days, which is why a group's index can be added to `from` to get its month,
  // and its length is the number of columns that the title spans.
  const months = [...groupedBy(days, (day) => day.slice(0, 7)).values()]
  return (
    <div className={css.head}>
      {months.map((monthDays, index) => (
        <b key={monthDays[0]} style={{ gridColumn: `span ${monthDays.length}` }}>
          {from.plus({ months: index }).setLocale(language).toFormat('LLLL yyyy')}
        </b>
      ))}
      {days.map((day) => (
        <span key={day} aria-current={day === today ? 'date' : undefined}>
          {Number(day.slice(8))}
        </span>
      ))}
    </div>
  )
}

/** Marks free days, first days of months and today once for all rows. */
function Backdrop({ days, holidays }: { days: readonly string[]; holidays: readonly string[] }) {
  const today = useToday()
  return (
    <div className={css.backdrop} aria-hidden>
      {days.map((day, index) => {
        const isFree = isWeekend(day) || holidays.includes(day)
        // The very first column gets no mark, as no month precedes it.
        const isFirst = index > 0 && day.endsWith('-01')
        // Ordinary days add no element. The others keep their place because each names its grid
        // column.
        if (!isFree && !isFirst && day !== today) return null
        return (
          <i
            key={day}
            style={{ gridColumn: index + 1 }}
            data-free={isFree || undefined}
            data-first={isFirst || undefined}
            data-today={day === today || undefined}
          />
        )
      })}
    </div>
  )
}

function Person({ person: { id, label }, isAlone }: { person: ShownPerson; isAlone: boolean }) {
  const t = useT()
  // Removing somebody changes the shared choice, not this row: the new list comes back from above
  // through `people`.
  const { userIds, change } = usePeopleChoice()
  return (
    <div className={css.person}>
      <UserAvatar userId={id} size="m" />
      <span className={css.name} title={label}>
        {label}
      </span>
      {!isAlone && (
        <IconButtonWithTooltip
          quiet
          size="small"
          className={css.remove}
          icon={<CloseIcon size={16} />}
          tooltip={t('COMMON.REMOVE')}
          onClick={() => change({ userIds: userIds.filter((one) => one !== id) })}
        />
      )}
    </div>
  )
}

interface LaneProps {
  days: readonly string[]
  absences: readonly Absence[]
  /** Only set for the user's own row, which reacts to clicks. */
  own?: Pick<Props, 'onRequest' | 'onOpen'>
}

function Lane({ days, absences, own }: LaneProps) {
  const t = useT()
  const byDay = groupedBy(absences, ({ day }) => day)
  /** The colour of a whole-day absence. Neighbouring days of the same colour are joined to one bar. */
  const barOf = (day: string | undefined) => {
    // A missing neighbour and a day without absences both end in an empty list, so neither has a
    // bar. A second absence on the same day also rules the bar out, even if the first lasts all
    // day.
    const [only, second] = (day && byDay.get(day)) || []
    return only?.slot === 'full-day' && !second ? absenceColor(only) : undefined
  }
  // The first test is needed because two days without a bar would otherwise count as equal, both
  // being undefined.
  const continues = (day: string, neighbour?: string) => !!barOf(day) && barOf(day) === barOf(neighbour)
  return (
    <div className={css.lane}>
      {days.map((day, index): ReactNode => {
        const there = byDay.get(day)
        const date = formatDateTime(day, 'DATE_SIMPLE_4YEAR')
        // A free day is a button in the user's own row and nothing at all in other rows. Gaps do
        // no harm, since each day sets its column itself. The buttons are left out of the tab
        // order, which would otherwise stop at every free day.
        if (!there)
          return (
            own && (
              <button
                key={day}
                type="button"
                className={css.free}
                style={{ gridColumn: index + 1 }}
                tabIndex={-1}
                aria-label={`${t('VACATION.REQUEST_VACATION')}: ${date}`}
                onClick={() => own.onRequest(day)}
              />
            )
          )
        return (
          <div key={day} className={css.day} style={{ gridColumn: index + 1 }}>
            {there.map((absence) => {
              // Sickness is decided first; only other absences are asked for their kind, and those
              // without one get a general label.
              const kind = absence.isSickness
                ? t('COMMON.SICKNESS')
                : (absence.simpleVacationKind?.name ?? t('COMMON.VACATION_KIND_NULL_LABEL'))
              // If Monday and Tuesday share a colour, Monday gets `data-before` and Tuesday
              // `data-after`. At both ends of the range the neighbour is undefined, so a bar ends
              // there even if the absence goes on.
              const look = {
                'aria-label': `${kind}: ${date}`,
                'data-after': continues(day, days[index - 1]) || undefined,
                'data-before': continues(day, days[index + 1]) || undefined,
                style: { background: absenceFill(absence) },
              }
              // The kind is part of the key because vacations and sicknesses share this list, and
              // the same id in both would otherwise clash.
              const key = `${kind} ${absence.id}`
              return own ? (
                <button key={key} type="button" {...look} onClick={() => own.onOpen(absence)} />
              ) : (
                <span key={key} role="img" {...look} />
              )
            })}
          </div>
        )
      })}
    </div>
  )
}
