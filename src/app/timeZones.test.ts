import { DateTime, Settings } from 'luxon'
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { toShownAppointment } from '../calendar/page/appointmentCards.ts'
import { periodOfDrawn } from '../calendar/page/newAppointment.ts'
import { shownDays } from '../calendar/page/shownDays.ts'
import { timeOf } from '../core/settings/workDayHours.ts'
import { absencesOf } from '../data/absences.ts'
import { datesToSend, inPeriod } from '../data/appointmentPeriod.ts'
import { dayOf, formatDateTime } from '../i18n/dates.ts'
import { consequencesOf, objectionTo } from '../masks/record/record.ts'
import { taskRecord } from '../records/activities.ts'
import { opportunityRecord } from '../records/salesOpportunity.ts'
import { nextStampTime } from '../time/card/stamps.ts'
import { readDay } from '../time/card/timeCard.ts'
import { suggestProjectTimeFromAppointment } from '../time/project/suggestions.ts'
import { eventsByPlace } from '../ui/scheduler/days.ts'

// On the day itself, a new appointment begins at the next full hour.
beforeEach(() => void vi.useFakeTimers({ now: Date.parse('2026-06-15T10:00Z'), toFake: ['Date'] }))
afterEach(() => {
  vi.useRealTimers()
  Settings.defaultZone = 'system'
})

const zones = ['Europe/Berlin', 'Europe/London', 'America/New_York', 'Asia/Tokyo']
const days = [
  ['an ordinary day', '2026-05-12'],
  ['the first of a month', '2026-12-01'],
  ['new year', '2027-01-01'],
  ['the spring clock change in Europe', '2026-03-29'],
  ['the day after it', '2026-03-30'],
  ['the autumn clock change in Europe', '2026-10-25'],
  ['the day after it', '2026-10-26'],
  ['the spring clock change in New York', '2026-03-08'],
  ['the autumn clock change in New York', '2026-11-01'],
] as const

/** The server's office is in Berlin. */
const midnight = (day: string, plus = 0) =>
  DateTime.fromISO(day, { zone: 'Europe/Berlin' }).plus({ days: plus }).toUTC().toISO()!
/** A moment at a local time of the user. */
const at = (day: string, time: string) => DateTime.fromISO(`${day}T${time}`).toUTC().toISO()!

describe.each(zones)('in %s', (zone) => {
  it.each(days)('%s (%s) has its own appointments, absences and times', (_, day) => {
    Settings.defaultZone = zone
    const date = DateTime.fromISO(day)
    const shown = (stored: object, period = shownDays({ date: day, range: 'week-7', groupMode: 'grouped' }, false)) => {
      const cards = inPeriod([{ id: 1, userId: 1, ...stored } as never], period)
      const events = cards.map((card) => toShownAppointment(card, true))
      return [...eventsByPlace(events, { start: period.from, end: period.to }, false).keys()].map((key) => key.trim())
    }
    const wholeDay = {
      isWholeDay: true,
      startDate: midnight(day),
      endDate: midnight(day, 1),
      fromAbsolute: midnight(day),
      toAbsolute: midnight(day, 1),
    }
    expect(shown(wholeDay), 'a whole day').toEqual([day])
    expect(shown(wholeDay, shownDays({ date: day, range: 'day', groupMode: 'grouped' }, false))).toEqual([day])
    const next = date.plus({ days: 1 }).toISODate()!
    expect(shown(wholeDay, shownDays({ date: next, range: 'day', groupMode: 'grouped' }, false))).toEqual([])

    const sent = datesToSend({ start: date, end: date.endOf('day'), isWholeDay: true })
    for (const text of [sent.startDate, sent.endDate]) expect(text.slice(0, 10), 'the day as written').toBe(day)
    expect(+DateTime.fromISO(sent.startDate), 'midnight of the office').toBe(+DateTime.fromISO(midnight(day)))

    const meeting = { isWholeDay: false, startDate: at(day, '09:00'), endDate: at(day, '10:30') }
    expect(shown(meeting), 'a meeting').toEqual([day])
    const { start, end, amount } = suggestProjectTimeFromAppointment(meeting, day)
    expect([start.toFormat('HH:mm'), end.toFormat('HH:mm'), amount]).toEqual(['09:00', '10:30', 1.5])

    const workDay = { start: '08:00', end: '17:00' }
    const drawn = periodOfDrawn({ start: date, end: date.plus({ days: 1 }), isOnDays: true }, 'week', workDay)
    expect(drawn.start.toFormat('yyyy-MM-dd HH:mm')).toBe(`${day} 08:00`)

    const month = { from: date.startOf('month'), to: date.startOf('month').plus({ months: 1 }) }
    for (const stored of [midnight(day), `${day}T00:00:00.000Z`]) {
      const record = { id: 1, date: stored, user: { id: 1, displayName: 'Huber' } } as never
      expect(absencesOf([record], false, month), stored).toMatchObject([{ day }])
      const dayRecord = { date: stored, presenceList: [{ start: at(day, '08:00'), end: at(day, '16:30'), items: [] }] }
      const [card] = readDay(dayRecord as never)
      expect(card?.id).toBe(day)
      expect(card?.presences[0]?.start?.toFormat('HH:mm')).toBe('08:00')
    }
    const stamp = { id: 1, kind: 'MANUELL', at: DateTime.fromISO(at(day, '08:00')) }
    expect(nextStampTime('stop', date, [stamp], date.plus({ days: 9 }))?.toFormat('HH:mm')).toBe('16:00')
  })

  it('a stored day is the same day in lists, a moment is on its local day', () => {
    Settings.defaultZone = zone
    for (const [, day] of days) {
      const short = DateTime.fromISO(day).toFormat('dd.MM.yy')
      for (const stored of [midnight(day), `${day}T00:00:00.000Z`, at(day, '07:05'), at(day, '23:17')])
        expect([formatDateTime(stored, 'DATE_SIMPLE_2YEAR'), dayOf(stored)], stored).toEqual([short, day])
      const evening = DateTime.fromISO(`${day}T18:00`)
      expect(formatDateTime(evening, 'DATE_SIMPLE_2YEAR')).toBe(short)
    }
  })

  it('a stored day of today is not in the past', () => {
    Settings.defaultZone = zone
    const [yesterday, today] = [-1, 0].map((days) => midnight(DateTime.now().toISODate(), days))
    const reviewed = (dateNextReview?: string) => objectionTo(opportunityRecord, { dateNextReview }, {})
    expect([reviewed(yesterday), reviewed(today)]).toEqual([expect.any(String), undefined])
    const dueAfterStart = (date?: string) => consequencesOf(taskRecord, { date }, { endDate: midnight('2020-05-12') })
    expect([dueAfterStart(yesterday), dueAfterStart(today)]).toEqual([{}, { endDate: today }])
  })

  it('the work day begins at the hour that the user has set', () => {
    Settings.defaultZone = zone
    expect(timeOf(DateTime.fromISO('2026-03-29T08:00').toISO(), '')).toBe('08:00')
    expect(timeOf('2026-07-01T08:00:00.000+02:00', ''), 'set in another office').toBe('08:00')
  })
})
