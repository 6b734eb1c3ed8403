import { act, render, screen } from '@testing-library/react'
import { Suspense } from 'react'
import { expect, test, vi } from 'vitest'
import { HEAD_START, lazyImport, loadInAdvance, MissingUnseen, screenImport } from './lazy.tsx'

test('screens load in advance one after another, and after the one that the user opens', async () => {
  vi.useFakeTimers()
  vi.stubGlobal('requestIdleCallback', (run: () => void) => setTimeout(run))
  const requested: string[] = []
  const arrive: Record<string, () => void> = {}
  const [Opened] = ['opened', 'second', 'third'].map((name) =>
    screenImport(
      () =>
        new Promise<{ Page: () => string }>((resolve) => {
          requested.push(name)
          arrive[name] = () => resolve({ Page: () => name })
        }),
      'Page',
    ),
  )
  const pass = () => act(() => vi.advanceTimersByTimeAsync(HEAD_START * 2))
  await act(async () => render(<Suspense>{Opened && <Opened />}</Suspense>))
  await pass()
  expect(requested).toEqual(['opened'])
  arrive.opened!()
  await pass()
  expect(requested).toEqual(['opened', 'second'])
  expect(screen.getByText('opened')).toBeTruthy()
  arrive.second!()
  await pass()
  expect(requested).toEqual(['opened', 'second', 'third'])
  const loadList = vi.fn(async () => {})
  loadInAdvance(loadList)
  await pass()
  expect(loadList).not.toHaveBeenCalled()
  arrive.third!()
  await pass()
  expect(loadList).toHaveBeenCalled()
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

test('a part without a place on the page says nothing while it is missing, and loads when the network is back', async () => {
  const load = vi
    .fn<() => Promise<{ Part: () => string }>>()
    .mockRejectedValueOnce(new TypeError('Failed to fetch dynamically imported module: /assets/part.js'))
    .mockResolvedValue({ Part: () => 'here' })
  const Part = lazyImport(load, 'Part', MissingUnseen)
  const { container } = await act(async () => render(<Suspense>{<Part />}</Suspense>))
  expect(load).toHaveBeenCalledTimes(1)
  expect(container.textContent).toBe('')
  await act(async () => void window.dispatchEvent(new Event('online')))
  expect(container.textContent).toBe('here')
})
