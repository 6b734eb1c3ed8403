import { DateTime } from 'luxon'
import { afterEach, describe, expect, it, vi } from 'vitest'
import { dayOf, fixWholeDayAppointmentDates, formatDateTime, mapWithDateSections, parseLocaleDate } from './dates.ts'

afterEach(() => void vi.useRealTimers())

it.each([
  ['2024-05-06T10:00', 'DATE_SIMPLE_2YEAR', {}, '06.05.24'],
  ['2024-05-06T10:00', 'DATE_SIMPLE_4YEAR', {}, '06.05.2024'],
  ['2024-05-06T10:00', 'DATE_TIME_SIMPLE', {}, '06.05.24 10:00'],
  ['2024-05-06T10:00', 'TIME_SIMPLE', {}, '10:00'],
  ['2024-05-06T10:00', 'DATE', { isWholeDay: true }, '06.05.24'],
  ['2024-05-06T10:00', 'DATE', {}, '06.05.24 10:00'],
  ['2024-05-06T10:00', 'd. MMMM', {}, '6. Mai'],
  ['1970-01-01T00:00:00Z', 'DATE', {}, undefined],
  ['', 'DATE', {}, undefined],
  [null, 'DATE', {}, undefined],
  ['2024-05-06T10:00', 'PERIOD', { periodEnd: '2024-05-06T11:30' }, '06.05.24 10:00 - 11:30'],
  ['2024-05-06T10:00', 'PERIOD', { periodEnd: '2024-05-07T11:30' }, '06.05.24 10:00 - 07.05.24 11:30'],
  ['2024-05-06', 'PERIOD', { periodEnd: '2024-05-06', isWholeDay: true }, '06.05.24'],
  ['2024-05-06', 'PERIOD', { periodEnd: '2024-06-06', isWholeDay: true }, '06.05.24 - 06.06.24'],
  ['2024-05-06', 'PERIOD', {}, '[invalid period]'],
  ['2024-05-06', 'DIFF', { periodEnd: '2024-05-09', isWholeDay: true }, '1 Tag'],
  ['2024-05-06T10:00:00', 'DIFF', { periodEnd: '2024-05-06T10:00:59' }, '0'],
  ['2024-05-06T10:00', 'DIFF', { periodEnd: '2024-05-07T10:00' }, '1 Tag'],
  ['2024-05-06T10:00', 'DIFF', { periodEnd: '2024-05-06T11:30' }, '1 Stunde, und 30 Minuten'],
  ['2024-05-06T10:00', 'DIFF', { periodEnd: '2024-05-08T12:01' }, '2 Tage, 2 Stunden, und 1 Minute'],
])('writes %s as %s %o: %s', (date, format, options, text) => expect(formatDateTime(date, format, options)).toBe(text))

it.each([
  ['1980-01-17T00:00:00.000+01:00', '1980-01-17'],
  // The same moment, written in the time zones of London and New York.
  ['1980-01-16T23:00:00.000+00:00', '1980-01-17'],
  ['1980-01-16T18:00:00.000-05:00', '1980-01-17'],
  ['1980-01-17', '1980-01-17'],
  ['1980-01-17T12:00:00.000Z', '1980-01-17'],
  ['', null],
])('the birthday %s is on %s', (date, day) => expect(dayOf(date)).toBe(day))

it.each([
  ['de', '06.05.2024', '2024-05-06'],
  ['en-US', '5/6/2024', '2024-05-06'],
  ['EN-GB', '06/05/2024', '2024-05-06'],
  ['de', '31.02.2024', null],
  ['de', '6.5.2024', null],
  ['de', 'bald', null],
])('reads a typed date in the format of "%s": %s', (language, text, iso) => {
  vi.spyOn(navigator, 'language', 'get').mockReturnValue(language)
  expect(parseLocaleDate(text).toISODate()).toBe(iso)
})

it('groups dated items under headings', () => {
  vi.useFakeTimers({ now: new Date(2024, 4, 6, 15) })
  const items = ['2024-05-07', '2024-05-06', '2024-05-01', '2024-02-01', '2023-06-01', '2019-01-01', '2018-01-01', 'x']
  const sections = mapWithDateSections({ items, getDate: (item) => item, mapFn: (_, section) => section })
  expect(sections.map(({ sectionName }) => sectionName)).toEqual([
    'future',
    'thisMonth',
    'thisMonth',
    'thisYear',
    'lastYear',
    'before',
    'before',
    'unknown',
  ])
  expect(sections.filter(({ isSectionStart }) => isSectionStart).map(({ sectionLabel }) => sectionLabel)).toEqual([
    'Zukunft',
    'Dieser Monat',
    'Dieses Jahr',
    '2023',
    '2019',
    '2018',
    'Unbekannt',
  ])
})

describe('a whole-day appointment', () => {
  const at = (day: number) => DateTime.local(2024, 5, day).toISO()
  it.each([
    [6, 8, 7],
    [6, 6, 6],
  ])('from day %i to the start of day %i ends on day %i', (from, to, last) => {
    const appointment = { isWholeDay: true, fromAbsolute: at(from), toAbsolute: at(to), startDate: at(from) }
    expect(fixWholeDayAppointmentDates(appointment)).toMatchObject({
      startDate: at(from),
      endDate: DateTime.local(2024, 5, last).endOf('day').toISO(),
    })
  })
  it('with hours is not changed', () => {
    const appointment = { isWholeDay: false, startDate: at(6) }
    expect(fixWholeDayAppointmentDates(appointment)).toBe(appointment)
  })
})
