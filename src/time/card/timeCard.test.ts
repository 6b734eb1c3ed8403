import { DateTime } from 'luxon'
import { expect, test } from 'vitest'
import { momentOfStamp, nextStampTime, placeOfStamp, possibleStamps } from './stamps.ts'
import { type CardStamp, readDay, sumOfDays } from './timeCard.ts'

const day = DateTime.fromISO('2026-03-18')
const kinds = { '+': 'MANUELL', '(': 'PAUSENBEGINN', ')': 'PAUSENENDE', '-': 'TAG_BEENDET' }

/** Parses stamps: "+08:00 (12:00 )12:30 -16:00" is start, break, end of break, end. Hours from 24 are on the next day. */
const stamped = (text: string): CardStamp[] =>
  text
    .split(' ')
    .filter(Boolean)
    .map((stamp, index) => ({
      id: index + 1,
      kind: kinds[stamp[0] as keyof typeof kinds],
      at: day.plus({ hours: Number(stamp.slice(1, 3)), minutes: Number(stamp.slice(4)) }),
    }))

test.each([
  ['', ['start']],
  ['+08:00', ['pause', 'stop']],
  ['+08:00 (12:00', ['resume']],
  ['+08:00 (12:00 )12:30', ['pause', 'stop']],
  ['+08:00 -16:00', ['start']],
  ['', [], '2026-03-17'],
])('after "%s" the possible stamps are %j', (stamps, expected, today = '2026-03-18') => {
  expect(possibleStamps({ id: '2026-03-18', blocks: stamps ? [stamped(stamps)] : [] }, today)).toEqual(expected)
})

const later = '2026-03-20T10:00'
test.each([
  ['start', '', later, '09:00:00'],
  ['start', '+08:00 -16:00', later, '16:01:00'],
  ['pause', '+08:00', later, '08:01:00'],
  ['stop', '+08:00', later, '16:00:00'],
  ['stop', '+08:00 (15:30 )16:30', later, '16:31:00'],
  ['stop', '+08:00 -12:00 +13:00', later, '13:01:00'],
  ['stop', '+17:00', later, '23:59:59'],
  ['stop', '+17:00 (23:58 )23:59', later, undefined],
  ['start', '+08:00 -23:59', later, undefined],
  // The night shift has a break on the next day.
  ['stop', '+22:00 (26:00 )26:30', later, '06:00:00 on 19'],
  ['stop', '+22:00 (26:00 )26:30', '2026-03-19T04:10', '04:10:00 on 19'],
  ['pause', '+22:00 (26:00 )26:30', later, '02:31:00 on 19'],
  ['resume', '+22:00 (26:00', later, '02:01:00 on 19'],
  ['start', '+22:00 -30:00', later, undefined],
  // The break was forgotten and only ended on the next day.
  ['stop', '+08:00 (12:00 )32:00', later, '16:00:00'],
  // On the same day, stamps take the present time: a break that began two hours ago was no work.
  ['resume', '+08:00 (12:00', '2026-03-18T14:20:30', '14:20:00'],
  ['pause', '+08:00', '2026-03-18T14:20', '14:20:00'],
  ['start', '+08:00 -12:00', '2026-03-18T14:20', '14:20:00'],
  ['stop', '+08:00', '2026-03-18T17:30', '17:30:00'],
  ['resume', '+22:00 (26:00', '2026-03-19T02:30', '02:30:00 on 19'],
  ['start', '', '2026-03-18T07:40:20', '07:40:00'],
  ['start', '', '2026-03-17T07:40', '09:00:00'],
  ['stop', '+08:00', '2026-03-18T14:20', '14:20:00'],
  ['stop', '+08:00', '2026-03-18T08:00', '08:01:00'],
] as const)('proposes %s after "%s", seen at %s, at %s', (stamp, stamps, now, expected) => {
  const time = nextStampTime(stamp, day, stamped(stamps), DateTime.fromISO(now))
  expect(time?.toFormat(time.hasSame(day, 'day') ? 'HH:mm:ss' : "HH:mm:ss 'on' d")).toBe(expected)
})

test('a stamp must stay between its neighbours, even if they belong to another presence', () => {
  const stamps = stamped('+08:00 -12:00 +13:00 -17:00')
  const days = [{ blocks: [stamps.slice(0, 2)] }, { blocks: [stamps.slice(2)] }]
  const { isFirst, before, after } = placeOfStamp(stamps[2]!, days)
  expect([isFirst, before?.hour, after?.hour]).toEqual([true, 12, 17])
  expect(placeOfStamp(stamps[0]!, days).before).toBeUndefined()
})

test.each([
  ['06:00', '22:00', undefined, '19 06:00'],
  ['23:30', '22:00', undefined, '18 23:30'],
  ['16:30', '08:00', undefined, '18 16:30'],
  // Not possible, so the user is told.
  ['01:30', '08:00', undefined, '18 01:30'],
  ['21:00', '22:00', undefined, '18 21:00'],
  ['06:00', '22:00', '2026-03-19T05:00', '18 06:00'],
])('the end %s after %s, before %s, is at %s', (typed, before, after, expected) => {
  const place = { isFirst: false, before: day.set({ hour: Number(before.slice(0, 2)) }) }
  const time = DateTime.fromISO(typed)
  const moment = momentOfStamp(time, day.endOf('day'), { ...place, after: after ? DateTime.fromISO(after) : undefined })
  expect(moment.toFormat('dd HH:mm')).toBe(expected)
  expect(momentOfStamp(time, day, { ...place, isFirst: true }).hasSame(day, 'day')).toBe(true)
})

const record = {
  date: '2026-03-18T00:00:00.000Z',
  amountHoliday: 0,
  amountSickness: 0,
  amountVacation: 0,
  differenceminutes: -15,
  isGrossMinutes: 495,
  pauseAmountMinutes: 30,
  targetMinutes: 480,
  timeAccountMinutes: 100,
  projectTimeTotal: 7.5,
  sicknessList: [],
  vacationList: [],
  presenceList: [{ start: '2026-03-18T08:00:00', end: '0001-01-01T00:00:00', items: [] }],
}
type DayRecord = Parameters<typeof readDay>[0]
const read = (changes: object) => readDay({ ...record, ...changes } as unknown as DayRecord)[0]!

test('converts hours to minutes, and leaves the end undefined for people who are still present', () => {
  const { presences, ...figures } = read({})
  expect(figures).toMatchObject({ id: '2026-03-18', paid: 465, projectTime: 450, deviation: -15 })
  expect([presences[0]?.start?.hour, presences[0]?.end]).toEqual([8, undefined])
})

test('sickness takes precedence over holidays, and holidays over vacation', () => {
  const away = { amountVacation: 1, vacationList: [{ vacationKind: { name: 'Sonderurlaub' } }] }
  expect(read(away).absence).toEqual({ kind: 'vacation', name: 'Sonderurlaub' })
  expect(read({ ...away, amountHoliday: 1 }).absence?.kind).toBe('holiday')
  expect(read({ ...away, amountHoliday: 1, amountSickness: 0.5 }).absence?.kind).toBe('sickness')
})

test('vacation that nobody has approved yet is only requested', () => {
  const kindOf = (...vacationList: object[]) => read({ amountVacation: 1, vacationList }).absence?.kind
  const requested = { applicationDate: '2026-03-01T00:00:00Z', approveDate: null }
  const approved = { ...requested, approveDate: '2026-03-02T00:00:00Z' }
  expect([kindOf(requested), kindOf(approved), kindOf(requested, approved), kindOf({}), kindOf()]).toEqual([
    'requested',
    'vacation',
    'vacation',
    'vacation',
    'vacation',
  ])
})

test('the sums add up, also if project time was booked on a day of absence', () => {
  const away = read({ amountVacation: 1, presenceList: [], isGrossMinutes: 0, pauseAmountMinutes: 0 })
  expect(sumOfDays([read({}), away])).toMatchObject({ projectTime: 900, paid: 465, deviation: 900 - 465 })
})
