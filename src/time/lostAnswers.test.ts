import { act, waitFor } from '@testing-library/react'
import { DateTime } from 'luxon'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { useDataMutation } from '../data/save.ts'
import { startTestSession, type TestSession } from '../data/testSession.tsx'
import { useTimeTrackingDay } from './project/projectTimeDay.ts'
import { useSuggestedPeriod } from './project/useSuggestedPeriod.ts'
import { useTimeTracker } from './tracker/useTimeTracker.ts'

let session: TestSession
beforeAll(async () => {
  session = await startTestSession({ today: DateTime.now().toISODate() })
})
afterAll(() => session.stop())

test('a break has begun although its answer was lost', async () => {
  const { result } = await session.open(() => useTimeTracker(''))
  await waitFor(() => expect(result.current.tools.result?.state).toBe('running'))
  session.sandbox.controls.fault({ on: 'setUserPresenceTimestamp', lost: true })
  expect(await act(() => result.current.tools.stamp('pause'))).toBe(true)
  expect(result.current.tools.result?.state).toBe('paused')
  expect(result.current.messages).toEqual([])
})

test('the proposed start stays when the day already contains the new entry', async () => {
  const day = '2026-03-12'
  const { result } = await session.open(() => ({
    day: useTimeTrackingDay(day, 1),
    proposed: useSuggestedPeriod({ day }, { skip: false }),
    save: useDataMutation({ entity: 'timeTracking', responseData: { id: null } })[0],
  }))
  await waitFor(() => expect(result.current.tools.day.isKnown).toBe(true))
  const { proposed, save } = result.current.tools
  const times = { startDateTime: `${day}T08:00:00Z`, endDateTime: `${day}T23:00:00Z` }
  await act(() => save({ timeTrackingKind: 'VON_BIS', date: day, userId: 1, ...times }))
  await waitFor(() => expect(result.current.tools.day.entries.at(-1)).toMatchObject(times))
  expect(result.current.tools.proposed).toEqual(proposed)
})
