import { expect, test, vi } from 'vitest'

const init = vi.fn()
vi.mock('@amplitude/analytics-browser', () => ({ init }))

test.each([
  ['sends events to the address of the installation', 'https://analytics.example/usage', 1],
  ['sends nothing if the address is missing or was refused', undefined, 0],
])('%s', async (_, analyticsAddress, times) => {
  vi.resetModules()
  vi.doMock('./deployment.ts', () => ({ deployment: { analyticsKey: 'a'.repeat(32), analyticsAddress } }))
  const { initAnalytics } = await import('./analytics.ts')
  initAnalytics({})
  await import('@amplitude/analytics-browser')
  await new Promise((resolve) => setTimeout(resolve))
  expect(init).toHaveBeenCalledTimes(times)
  init.mockClear()
})
