import { DateTime, Settings } from 'luxon'
import { describe, expect, test } from 'vitest'
import { bookedDay, bookedHours, meantBreak } from './bookedTime.ts'
import { dayItems, presetsOf } from './dayItems.ts'
import { type ProjectTime, suggestProjectTimeStart, timeSinceLastEntry } from './projectTimeDay.ts'
import { type DayAppointment, suggestProjectTimeFromAppointment } from './suggestions.ts'

// Some cases test daylight saving time in this zone.
Settings.defaultZone = 'Europe/Berlin'

const DAY = '2026-03-12'
const at = (time: string, day = DAY) => DateTime.fromISO(`${day}T${time}`)
const fromTo = (start: string, end: string, more = {}) =>
  ({
    timeTrackingKind: 'VON_BIS',
    startDateTime: at(start).toISO(),
    endDateTime: at(end).toISO(),
    ...more,
  }) as unknown as ProjectTime
const amount = (hours: number, more = {}) =>
  ({ timeTrackingKind: 'ANZAHL', amount: hours, date: DAY, ...more }) as unknown as ProjectTime

describe('the booked time', () => {
  test.each([
    ['a period without its break', fromTo('08:00', '12:30', { pause: 30 }), 4],
    ['whole minutes', fromTo('10:15:40', '11:45:10'), 1.5],
    ['an amount, regardless of start and end', amount(1.25, { startDateTime: at('08:00').toISO() }), 1.25],
    [
      'no hour that daylight saving time skips',
      { ...fromTo('08:00', '09:00'), startDateTime: '2026-03-29T01:00+01:00', endDateTime: '2026-03-29T04:00+02:00' },
      2,
    ],
  ])('%s', (_, entry, hours) => expect(bookedHours(entry)).toBe(hours))

  test.each([
    ['30 hours mean 30 minutes', 1800, 30],
    ['two hours fit', 120, 120],
    ['nine and a half hours stay until the end is later', 570, 570],
  ])('a typed break in nine hours: %s', (_, pause, minutes) =>
    expect(meantBreak(fromTo('08:00', '17:00', { pause }))).toBe(minutes),
  )

  test('counts on its day in every time zone that the server uses', () => {
    expect(bookedDay({ timeTrackingKind: 'ANZAHL', date: '2026-03-12T00:00:00Z' })).toBe(DAY)
    expect(bookedDay(fromTo('00:30', '01:00'))).toBe(DAY)
  })
})

describe('the proposal for an appointment', () => {
  const appointment = (startDate: string, endDate: string, isWholeDay = false) =>
    ({ startDate, endDate, isWholeDay }) as DayAppointment
  test.each([
    ['a working day for a whole one', `${DAY}T00:00`, `${DAY}T23:59`, true, ['ANZAHL', '09:00', '17:00', 8]],
    ['its share of a working day', `${DAY}T07:00`, `${DAY}T18:00`, false, ['ANZAHL', '09:00', '17:00', 8]],
    ['its share of a working day', `${DAY}T14:00`, `${DAY}T23:00`, false, ['ANZAHL', '09:00', '17:00', 3]],
    ['its own time', `${DAY}T10:15:40`, `${DAY}T11:45:10`, false, ['VON_BIS', '10:15', '11:45', 1.5]],
    ['the part that lies on the day', '2026-03-11T22:00', `${DAY}T01:00`, false, ['VON_BIS', '00:00', '01:00', 1]],
    ['the evening of a night shift', `${DAY}T22:00`, '2026-03-13T06:00', false, ['VON_BIS', '22:00', '00:00', 2]],
    ['the morning of a night shift', '2026-03-11T22:00', `${DAY}T06:00`, false, ['VON_BIS', '00:00', '06:00', 6]],
    ['a long night', '2026-03-11T23:00', `${DAY}T08:30`, false, ['VON_BIS', '00:00', '08:30', 8.5]],
    ['a day of a journey', '2026-03-11T14:00', '2026-03-13T12:00', false, ['ANZAHL', '09:00', '17:00', 8]],
    ['the last day of a journey', '2026-03-10T14:00', `${DAY}T12:00`, false, ['ANZAHL', '09:00', '17:00', 3]],
  ])('%s', (_, start, end, isWholeDay, expected) => {
    const suggested = suggestProjectTimeFromAppointment(appointment(start, end, isWholeDay), DAY)
    const { timeTrackingKind, amount } = suggested
    const times = [suggested.start, suggested.end].map((moment) => moment.toFormat('HH:mm'))
    expect([timeTrackingKind, ...times, amount]).toEqual(expected)
  })

  test('does not copy values that would save another record, such as ids of suppliers', () => {
    const supplier = { id: 5, businessPartnerType: 'LIEFERANT', data: { id: 5, name: 'Liefer GmbH' } }
    const proposal = {
      ...appointment(`${DAY}T10:00`, `${DAY}T11:00`),
      id: 17,
      title: 'Abnahme',
      businessPartner: supplier,
    }
    const [item] = dayItems(DAY, [], [proposal as unknown as DayAppointment])
    const presets = presetsOf(item!)
    expect(presets).toMatchObject({ comment: 'Abnahme', customer: null, amount: 1 })
    expect(presets).not.toHaveProperty('id')
  })
})

test('lists amounts by length, then entries with times by start', () => {
  const entries = [
    amount(2, { id: 1 }),
    fromTo('13:00', '14:00', { id: 2 }),
    amount(0.5, { id: 3 }),
    fromTo('08:00', '09:00', { id: 4 }),
  ]
  expect(dayItems(DAY, entries, []).map(({ entryId }) => entryId)).toEqual([3, 1, 4, 2])
})

test('shows a stopwatch entry at its measured times, but counts its amount', () => {
  const measured = fromTo('09:00', '10:00', { id: 1, timeTrackingKind: 'STOPUHR', amount: 0.75 })
  const [item] = dayItems(DAY, [measured], [])
  expect(item).toMatchObject({ isAmount: false, minutes: 45 })
  expect(item!.end.toFormat('HH:mm')).toBe('10:00')
})

test('starts the next entry after the last one, else at the start of work, else now', () => {
  const presence = { presentSince: at('07:52'), state: 'running' } as const
  const start = (entries: ProjectTime[], came: typeof presence | null, day = DAY) =>
    suggestProjectTimeStart(DateTime.fromISO(day), entries, came, at('15:20:30')).toFormat("yyyy-MM-dd'T'HH:mm:ss")
  const booked = [fromTo('09:00', '10:30'), fromTo('11:00', '12:15'), amount(3)]
  expect(start(booked, presence)).toBe(`${DAY}T12:15:00`)
  const untilMidnight = { ...fromTo('22:00', '22:00'), endDateTime: at('00:00', '2026-03-13').toISO() }
  expect(start([untilMidnight], presence)).toBe(`${DAY}T23:59:00`)
  expect(start([amount(3)], presence)).toBe(`${DAY}T07:52:00`)
  expect(start([], null)).toBe(`${DAY}T15:20:00`)
  expect(start([], presence, '2026-03-10')).toBe('2026-03-10T15:20:00')
})

test.each([
  ['after the last entry', [fromTo('09:00', '10:00')], 'running', ['10:00', '10:37']],
  ['never before now', [fromTo('09:00', '11:00')], 'running', ['09:30', '10:37']],
  ['at the start of work', [], 'running', ['08:00', '10:37']],
  ['an hour ago', [], 'initial', ['09:30', '10:37']],
  ['an hour ago, not yesterday', [], 'stopped', ['09:30', '10:37'], '2026-03-11'],
] as const)('the unbooked time begins %s', (_, entries, state, expected, day: string = DAY) => {
  const { start, end } = timeSinceLastEntry([...entries], { presentSince: at('08:00', day), state }, at('10:37:42'))
  expect([start, end].map((moment) => moment.toFormat('HH:mm'))).toEqual(expected)
  expect(start.hasSame(end, 'day')).toBe(true)
})
