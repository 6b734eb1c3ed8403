import { expect, test, vi } from 'vitest'
import { upload } from './upload.ts'

test('without a network, an upload fails, so that a mail does not open minutes later', async () => {
  vi.useFakeTimers()
  vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false)
  const client = { post: () => Promise.reject(new TypeError('Failed to fetch')) }
  const failing = expect(upload(client as never, { url: '/api/file' })).rejects.toThrow('Failed to fetch')
  await vi.runAllTimersAsync()
  await failing
})
