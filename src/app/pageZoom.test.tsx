import { act, renderHook, waitFor } from '@testing-library/react'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { PageZoomProvider, usePageZoom } from '../core/pageZoom.tsx'
import { SettingsProvider } from '../core/settings/SettingsProvider.tsx'
import { startTestSession, type TestSession } from '../data/testSession.tsx'

let session: TestSession
beforeAll(async () => {
  session = await startTestSession()
})
afterAll(() => session.stop())

test('applies the zoom level that the user has chosen', async () => {
  const { result } = renderHook(usePageZoom, {
    wrapper: ({ children }) => (
      <session.wrapper>
        <SettingsProvider>
          <PageZoomProvider>{children}</PageZoomProvider>
        </SettingsProvider>
      </session.wrapper>
    ),
  })
  await waitFor(() => expect(result.current?.zoomLevel).toBe(100))
  for (const [zoom, fontSize] of [
    [90, '12.8px'],
    [110, '15.2px'],
    [0, '15.2px'],
    [75, '14px'],
  ] as const) {
    await act(() => result.current.setZoomLevel(zoom))
    expect(document.documentElement.style.fontSize).toBe(fontSize)
    expect(document.body.style.fontSize).toBe(fontSize)
  }
})
