import { act, fireEvent, render, screen } from '@testing-library/react'
import { createMemoryRouter, RouterProvider } from 'react-router'
import { afterEach, expect, test, vi } from 'vitest'
import { PageScroller } from './keptPlaces.tsx'

afterEach(() => vi.useRealTimers())

test('Back returns to the place while content loads, until the user scrolls', async () => {
  vi.useFakeTimers()
  const router = createMemoryRouter([
    { path: '/', element: <PageScroller data-testid="page" /> },
    { path: '/other', element: null },
  ])
  render(<RouterProvider router={router} />)
  const page = () => screen.getByTestId('page')
  const go = (to: string | number) => act(() => router.navigate(to as string))
  /** The test page has no layout, so this limits the position as a browser does. */
  const load = (height: number) => {
    let top = Math.min(page().scrollTop, height)
    Object.defineProperties(page(), {
      scrollHeight: { value: height, configurable: true },
      scrollTop: {
        get: () => top,
        set: (wanted) => {
          top = Math.min(wanted, height)
        },
        configurable: true,
      },
    })
    vi.advanceTimersByTime(50)
  }
  const scroll = (top: number) => {
    fireEvent.wheel(page())
    page().scrollTop = top
    fireEvent.scroll(page())
  }
  load(1000)
  scroll(700)
  await go('/other')
  await go(-1)
  load(300)
  expect(page().scrollTop).toBe(300)
  // Leaving before everything has loaded does not lose the place.
  fireEvent.scroll(page())
  await go('/other')
  await go(-1)
  load(800)
  expect(page().scrollTop).toBe(700)
  scroll(500)
  load(1000)
  expect(page().scrollTop).toBe(500)

  await go('/other')
  await go('/')
  load(1000)
  expect(page().scrollTop, 'a new visit starts at the top').toBe(0)
})
