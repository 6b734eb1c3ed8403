import { renderHook } from '@testing-library/react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { missingRanges, useRangeLoader } from './useRangeLoader.ts'

beforeEach(() => vi.useFakeTimers())
afterEach(() => vi.useRealTimers())

test.each([
  { name: 'nothing near', visible: [0, 20], loaded: 100, count: 103, ranges: [] },
  { name: 'the end comes near', visible: [50, 72], loaded: 100, count: 103, ranges: [[100, 102]] },
  { name: 'a whole page at once', visible: [60, 80], loaded: 100, count: 5000, ranges: [[100, 199]] },
  { name: 'backwards after a jump', visible: [4970, 4999], loaded: 100, count: 5000, ranges: [[4900, 4999]] },
] as const)('asks for the rows that are missing: $name', ({ visible, loaded, count, ranges }) => {
  const isLoaded = (index: number) => index < loaded
  expect(missingRanges([...visible], { count, isLoaded, threshold: 30, minimumBatchSize: 100 })).toEqual(ranges)
})

test('asks at once from a standstill, in a rush once it ends, and again after a failure', async () => {
  const load = vi.fn().mockRejectedValue(new Error('offline'))
  const rows = [1]
  const { result } = renderHook(() => useRangeLoader({ count: 1000, rows, isLoaded: (index) => index < 100, load }))
  const scrollTo = (first: number) => result.current(first, first + 20)

  scrollTo(60)
  expect(load.mock.calls).toEqual([[100, 199]])
  for (const first of [300, 400, 500]) {
    await vi.advanceTimersByTimeAsync(40)
    scrollTo(first)
  }
  expect(load).toHaveBeenCalledTimes(1)
  await vi.advanceTimersByTimeAsync(80)
  expect(load.mock.calls.slice(1)).toEqual([[470, 569]])

  await vi.advanceTimersByTimeAsync(80)
  scrollTo(500)
  expect(load).toHaveBeenCalledTimes(3)
})
