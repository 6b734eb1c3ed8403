/*
 * Tests the status request, the snooze on phones and the steps of the web update against a mocked
 * `fetch`, a fake clock and the real `localStorage` functions. Stored entries are not cleared
 * between tests, which works because the snooze and the offers use different keys.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { APP_VERSION } from '../../core/version.ts'
import {
  fetchSoftwareStatus,
  isUpdateReminderSnoozed,
  nextStepOfUpdate,
  snoozeUpdateReminder,
} from './softwareStatus.ts'

afterEach(() => vi.useRealTimers())

test('asks for updates of this client, and only reports an available one', async () => {
  const fetching = vi.spyOn(globalThis, 'fetch')
  const user = { baseUrl: 'https://server.example', token: 'abc' }
  for (const [versionStatus, isUpdateAvailable] of [
    [2, true],
    [1, false],
    [undefined, false],
  ]) {
    fetching.mockResolvedValueOnce(Response.json({ versionStatus }))
    expect(await fetchSoftwareStatus(user)).toEqual({ isUpdateAvailable })
  }
  // The client appends `.0` to its own version, and without a native shell the platform is web,
  // hence `BrowserApp`.
  expect(fetching.mock.calls[0]![0]).toBe(
    `https://server.example/api/status/software?applicationType=BrowserApp&currentVersion=${APP_VERSION}.0`,
  )
  fetching.mockResolvedValueOnce(new Response('', { status: 500 }))
  await expect(fetchSoftwareStatus(user)).rejects.toThrow('Could not fetch app version info')
})

test('"remind me later" applies for seven days, or until the app is updated', () => {
  vi.useFakeTimers({ now: new Date('2026-03-02T12:00:00Z') })
  expect(isUpdateReminderSnoozed()).toBe(false)
  snoozeUpdateReminder()
  // Exactly seven days later still counts as snoozed, one second more does not.
  vi.setSystemTime(new Date('2026-03-09T12:00:00Z'))
  expect(isUpdateReminderSnoozed()).toBe(true)
  vi.setSystemTime(new Date('2026-03-09T12:00:01Z'))
  expect(isUpdateReminderSnoozed()).toBe(false)
  snoozeUpdateReminder()
  // Stands for an app update: the stored version no longer equals the running one, although the
  // time is fresh.
  localStorage.setItem('appUpdates.version', '1.0.0')
  expect(isUpdateReminderSnoozed()).toBe(false)
})

test('each version of the server offers a reload, and says once that it has not helped', () => {
  vi.useFakeTimers()
  // Simulates a page load: the time origin falls one second after earlier offers and one second
  // before later ones.
  const load = () => {
    vi.advanceTimersByTime(1000)
    vi.spyOn(performance, 'timeOrigin', 'get').mockReturnValue(Date.now())
    vi.advanceTimersByTime(1000)
  }
  const steps = (...versions: string[]) => versions.map(nextStepOfUpdate)
  load()
  expect(steps('5.2.0.0', '5.2.0.0')).toEqual(['offer', 'offer'])
  load()
  expect(steps('5.2.0.0', '5.2.0.0', '5.3.0.0')).toEqual(['explain', undefined, 'offer'])
  load()
  expect(steps('5.2.0.0', '5.3.0.0', '5.3.0.0')).toEqual([undefined, 'explain', undefined])
})
