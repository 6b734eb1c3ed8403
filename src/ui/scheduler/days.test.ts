import { act, renderHook } from '@testing-library/react'
import { DateTime, Settings } from 'luxon'
import { afterAll, beforeAll, expect, it } from 'vitest'
import { eventsByPlace } from './days.ts'
import { useMoves } from './useMoves.ts'

beforeAll(() => void (Settings.defaultZone = 'Europe/Berlin'))
afterAll(() => void (Settings.defaultZone = 'system'))

const event = (id: string, start: string, end: string, personId = '1') => ({
  id,
  start: DateTime.fromISO(start),
  end: DateTime.fromISO(end),
  isWholeDay: false,
  personId,
  isMovable: true,
})

it('lists an event on each day that it touches', () => {
  const week = { start: DateTime.fromISO('2026-03-23'), end: DateTime.fromISO('2026-03-30') }
  const places = eventsByPlace(
    [
      event('a month', '2026-03-10T08:00', '2026-04-10T17:00'),
      event('until the first midnight', '2026-03-22T22:00', '2026-03-23T00:00'),
      event('the week before', '2026-03-17T08:00', '2026-03-17T09:00'),
      event('over midnight', '2026-03-28T22:00', '2026-03-29T04:00'),
      event('until midnight', '2026-03-25T22:00', '2026-03-26T00:00'),
      event('ends before it begins', '2026-03-27T10:00', '2026-03-20T10:00'),
      event('in no time at midnight', '2026-03-24T00:00', '2026-03-24T00:00'),
    ],
    week,
    false,
  )
  const month = 'a month'
  expect(Object.fromEntries([...places].map(([place, all]) => [place.trim(), all.map(({ id }) => id)]))).toEqual({
    '2026-03-23': [month],
    '2026-03-24': [month, 'in no time at midnight'],
    '2026-03-25': [month, 'until midnight'],
    '2026-03-26': [month],
    '2026-03-27': [month, 'ends before it begins'],
    '2026-03-28': [month, 'over midnight'],
    '2026-03-29': [month, 'over midnight'],
  })
})

it('separates people if each has their own days', () => {
  const day = { start: DateTime.fromISO('2026-03-23'), end: DateTime.fromISO('2026-03-24') }
  const events = [event('a', '2026-03-23T08:00', '2026-03-23T09:00', '1'), event('b', '2026-03-23', '2026-03-24', '2')]
  expect([...eventsByPlace(events, day, true).keys()]).toEqual(['2026-03-23 1', '2026-03-23 2'])
})

it('shows a moved event in its new order while it is being saved', () => {
  const noon = event('noon', '2026-03-23T12:00', '2026-03-23T13:00')
  const morning = event('morning', '2026-03-24T06:00', '2026-03-24T07:00')
  const events = [noon, morning]
  const { result } = renderHook(() => useMoves(events, () => new Promise<boolean>(() => {})))
  const nextDay = { start: noon.start.plus({ days: 1 }), end: noon.end.plus({ days: 1 }) }
  act(() => void result.current.move(noon, nextDay))
  expect(result.current.shown).toEqual([morning, { ...noon, ...nextDay }])
})
