/*
 * Checks the calendar's pure functions without rendering anything: reading and writing the
 * address, resolving options that exclude each other, saving views, and computing the shown days
 * and the period of a drawn appointment. Many of them read the current time, so every test runs at
 * the same fixed moment in the same zone. The expected dates below all follow from that moment, a
 * Wednesday.
 */
import { DateTime, Settings } from 'luxon'
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import type { DrawnPeriod } from '../../ui/scheduler/types.ts'
import type { AppointmentCard } from '../data/appointments.ts'
import { shortTimeText } from './AppointmentTile.tsx'
import { toShownAppointment } from './appointmentCards.ts'
import { changed, paramsOf, parseCalendarSearchParams, toCalendarSearchParams, viewOf } from './calendarAddress.ts'
import { periodOfDrawn } from './newAppointment.ts'
import { withView } from './savedViews.ts'
import { shownDays } from './shownDays.ts'

// The minutes matter too: at 09:20 the next full hour is 10:00, which the drawn appointment on
// today expects.
beforeEach(() => {
  Settings.defaultZone = 'Europe/Berlin'
  vi.setSystemTime('2026-12-23T09:20:00+01:00')
})
// Both are global, so they are reset to keep the fixed zone and clock from leaking into other
// tests.
afterEach(() => {
  Settings.defaultZone = 'system'
  vi.useRealTimers()
})

const read = (query: string) => parseCalendarSearchParams(new URLSearchParams(query))

describe('the address', () => {
  // Ids are sorted as text in the address, so 10 comes before 9, and reading keeps that order. The
  // same selection thus gives the same address, whatever the order of clicks.
  it('contains the view, always in the same order', () => {
    const view = viewOf({ userIds: [9, 10], range: 'month' })
    expect(decodeURIComponent(`${toCalendarSearchParams(view)}`)).toBe(
      'users=10,9&focused-users=&date=2026-12-23&view=month&display-mode=grouped&categories=',
    )
    expect(read(`${toCalendarSearchParams(view)}`)).toEqual({ ...view, userIds: [10, 9] })
  })

  // Parts that are blank or not a number are dropped and duplicates merged, so 3,x,,7,3 becomes 3
  // and 7. A date that does not exist falls back to today, an unknown option to its default.
  it.each([
    ['invalid ids', 'users=3,x,,7,3', { userIds: [3, 7] }],
    ['an invalid date', 'date=2026-02-31', { date: '2026-12-23' }],
    ['unknown views', 'view=year&display-mode=diagonal', { range: 'week-5', groupMode: 'grouped' }],
    ['a day with rows', 'view=day&display-mode=vertical', { range: 'week-5', groupMode: 'vertical' }],
    ['an agenda with columns', 'view=agenda&display-mode=horizontal', { range: 'agenda', groupMode: 'grouped' }],
    ['no users', 'view=month', { userIds: [], appointmentStates: [] }],
  ])('is corrected if it contains %s', (_, query, expected) => expect(read(query)).toMatchObject(expected))

  // The option being changed wins here: asking for rows turns a day into a week, and asking for an
  // agenda turns rows into the grouped mode.
  it('changes the other option if two exclude each other', () => {
    const day = read('view=day')
    expect(changed(day, { groupMode: 'vertical' }).range).toBe('week-5')
    expect(changed(read('view=week-7&display-mode=vertical'), { range: 'agenda' }).groupMode).toBe('grouped')
  })
})

// Saved ids are sorted as numbers, unlike those in the address, so 10,9 becomes 9, 10.
it('saves a view sorted and without its date, and replaces one with the same name', () => {
  const params = paramsOf(read('users=10,9&date=2026-03-01&view=month'))
  expect(params).toEqual({
    userIds: [9, 10],
    focusedUserIds: [],
    appointmentStates: [],
    range: 'month',
    groupMode: 'grouped',
  })
  // The index serves as id, which shows which view survives: the second Vertrieb (2) replaces the
  // first (0), and Montage sorts before it.
  const views = ['Vertrieb', 'Montage', 'Vertrieb'].reduce<Parameters<typeof withView>[0]>(
    (all, name, index) => withView(all, { id: `${index}`, name, params }),
    [],
  )
  expect(views.map(({ id, name }) => `${id} ${name}`)).toEqual(['1 Montage', '2 Vertrieb'])
})

// The end is exclusive. December 2026 starts on a Tuesday and ends on a Thursday, so a month drawn
// as weeks runs from Monday, 30 November, up to Monday, 4 January. With rows, it keeps to the
// month itself.
it.each([
  ['day', 'grouped', false, '2026-12-23', '2026-12-24'],
  ['week-5', 'vertical', false, '2026-12-21', '2026-12-28'],
  ['month', 'grouped', false, '2026-11-30', '2027-01-04'],
  ['month', 'vertical', false, '2026-12-01', '2027-01-01'],
  ['agenda', 'grouped', false, '2026-12-21', '2026-12-28'],
  ['agenda', 'grouped', true, '2026-11-30', '2027-01-04'],
] as const)(
  '%s, %s shows complete days, weeks and months (expanded agenda: %s)',
  (range, groupMode, isExpanded, from, to) => {
    const days = shownDays({ date: '2026-12-23', range, groupMode }, isExpanded)
    expect([days.from.toISO(), days.to.toISO()]).toEqual([from, to].map((day) => DateTime.fromISO(day).toISO()))
  },
)

describe('an appointment drawn into the calendar', () => {
  const workDay = { start: '08:00', end: '17:00' }
  // For whole days the end is the midnight after the last day: 23 to 24 December means the 23rd
  // alone.
  const drawn = (start: string, end: string, isOnDays = true): DrawnPeriod => ({
    start: DateTime.fromISO(start),
    end: DateTime.fromISO(end),
    isOnDays,
  })
  const text = ({ start, end, isWholeDay }: ReturnType<typeof periodOfDrawn>) =>
    `${start.toFormat('dd.MM. HH:mm')} - ${end.toFormat('dd.MM. HH:mm')}${isWholeDay ? ' whole' : ''}`

  // Today starts at 10:00, since the next full hour is later than the start of work at 08:00;
  // another day starts at 08:00. Two days without a time scale span 08:00 to 17:00. Layouts
  // outside that group give whole days, and a period drawn on hours stays as it is.
  it.each([
    ['on today', 'week', drawn('2026-12-23', '2026-12-24'), '23.12. 10:00 - 23.12. 11:00'],
    ['on another day', 'week', drawn('2026-12-24', '2026-12-25'), '24.12. 08:00 - 24.12. 09:00'],
    ['over two days', 'weekByColumns', drawn('2026-12-28', '2026-12-30'), '28.12. 08:00 - 29.12. 17:00'],
    ['in a month', 'month', drawn('2026-12-28', '2026-12-30'), '28.12. 00:00 - 29.12. 23:59 whole'],
    ['in a row', 'weekByRows', drawn('2026-12-28', '2026-12-29'), '28.12. 00:00 - 28.12. 23:59 whole'],
    ['on hours', 'day', drawn('2026-12-23T14:00', '2026-12-23T15:30', false), '23.12. 14:00 - 23.12. 15:30'],
  ] as const)('%s', (_, arrangement, period, expected) =>
    expect(text(periodOfDrawn(period, arrangement, workDay))).toBe(expected),
  )
})

// The middle day has no text, because the appointment neither starts nor ends on it.
it('shows in a narrow column when an appointment starts or ends on that day', () => {
  const times = (startDate: string, endDate: string) => {
    const shown = toShownAppointment({ id: 1, startDate, endDate } as AppointmentCard, true)
    return [22, 23, 24].map((day) => shortTimeText(shown, DateTime.local(2026, 12, day)))
  }
  expect(times('2026-12-22T14:00', '2026-12-24T10:00')).toEqual(['14:00', undefined, '- 10:00'])
})
