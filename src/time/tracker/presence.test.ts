import { DateTime } from 'luxon'
import { expect, test } from 'vitest'
import { earliestStamp, minutesOfDay, type PresenceRecord, readPresence, suggestTrackerDialogTime } from './presence.ts'
import { trackerLabel } from './trackerLabel.ts'

const at = (time: string, day = '2026-03-18') => DateTime.fromISO(`${day}T${time}`)
const presence = (record: Partial<PresenceRecord>, now = at('12:00:45')) =>
  readPresence({ userId: 1, ...record } as PresenceRecord, now)

const present = { isPresent: true, presentSinceDate: '2026-03-18T07:58:30' }

test.each([
  ['without a record', undefined, 'initial', [0, 0, 0]],
  ['never checked out', { isPresent: false, presentSinceDate: '2026-03-18T07:58:30' }, 'initial', [0, 0, 0]],
  ['at work', { ...present, workTimeInfo: { breakTime: 30 } }, 'running', [242, 30, 212]],
  ['on a break', { ...present, pause: true, pauseSince: '2026-03-18T11:42:10' }, 'paused', [242, 18, 224]],
  [
    'gone',
    { ...present, isPresent: false, closingTime: '2026-03-18T11:00', workTimeInfo: { breakTime: 30 } },
    'stopped',
    [0, 30, 0],
  ],
  [
    'back after breaks longer than the current presence',
    { isPresent: true, presentSinceDate: '2026-03-18T11:50', workTimeInfo: { breakTime: 30 } },
    'running',
    [10, 30, 0],
  ],
  ['just arrived', { isPresent: true, presentSinceDate: '2026-03-18T12:00:30' }, 'running', [0, 0, 0]],
])('%s', (_, record, state, minutes) => {
  const result = readPresence(record as PresenceRecord | undefined, at('12:00:45'))
  const { present, paused, worked } = minutesOfDay(result, { presences: [], pause: 0 })
  expect([result.state, present, paused, worked]).toEqual([state, ...minutes])
})

test('the hours of a day include the presences before the last check-in and the deducted break', () => {
  const result = presence({ isPresent: true, presentSinceDate: '2026-03-18T11:50', workTimeInfo: { breakTime: 10 } })
  const presences = [{ start: at('07:00'), end: at('11:00') }, { start: at('11:50') }]
  expect(minutesOfDay(result, { presences, pause: 30 })).toEqual({ present: 250, paused: 30, worked: 220 })
})

test.each([
  ['now if it was today', '2026-03-18T08:10', undefined],
  ['the end of work if it was yesterday', '2026-03-17T08:10', '2026-03-17T17:00'],
  ['a minute later if it was after the end of work', '2026-03-17T18:30', '2026-03-17T18:31'],
])('after a check-in, the proposed check-out is %s', (_, presentSinceDate, expected) => {
  const result = presence({ isPresent: true, presentSinceDate }, at('16:00'))
  expect(suggestTrackerDialogTime(result, '17:00')?.toFormat("yyyy-MM-dd'T'HH:mm")).toBe(expected)
})

test('a stamp cannot be earlier than the previous one', () => {
  const after = (record: Partial<PresenceRecord>) => earliestStamp(presence(record))?.toFormat('HH:mm')
  expect(after({ ...present, lastPauseFinished: '2026-03-18T11:30' })).toBe('11:30')
  expect(after({ ...present, lastPauseFinished: '2026-03-17T11:30' })).toBe('07:58')
  expect(after({ ...present, isPresent: false, closingTime: '2026-03-18T10:00' })).toBe('10:00')
  expect(after({})).toBeUndefined()
})

test('a presence that began on another day is shown with its date', () => {
  const since = (start: DateTime) =>
    trackerLabel(readPresence({ isPresent: true, presentSinceDate: start.toISO() } as PresenceRecord, DateTime.now()))
  const today = DateTime.now().startOf('day')
  expect(since(today)).toBe('Anwesend seit 00:00 Uhr')
  const yesterday = today.minus({ days: 1 }).set({ hour: 8 })
  expect(since(yesterday)).toBe(`Anwesend seit ${yesterday.toFormat('dd.MM.')} 08:00 Uhr`)
})
