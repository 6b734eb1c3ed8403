import { expect, test, vi } from 'vitest'
import { installDeveloperSwitch } from './developerSwitch.ts'

const read = () => (window as unknown as { dev: { batchModeDisabled: boolean; toggleBatchMode: () => void } }).dev

test('turns the developer switch off after a day', () => {
  vi.useFakeTimers({ now: new Date('2026-03-02T12:00:00Z') })
  installDeveloperSwitch()
  expect(read().batchModeDisabled).toBe(false)
  read().toggleBatchMode()
  vi.setSystemTime(new Date('2026-03-03T12:00:00Z'))
  installDeveloperSwitch()
  expect(read().batchModeDisabled).toBe(true)
  vi.setSystemTime(new Date('2026-03-03T12:00:01Z'))
  installDeveloperSwitch()
  expect(read().batchModeDisabled).toBe(false)
  expect(localStorage.getItem('tnw-dev-batchmode-enabled-timestamp')).toBeNull()

  // Without a timestamp the switch stays on.
  localStorage.setItem('tnw-dev-batchmode-enabled', 'on')
  installDeveloperSwitch()
  expect(read().batchModeDisabled).toBe(true)
  vi.useRealTimers()
})
