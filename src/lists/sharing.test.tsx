import { act, renderHook, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { afterAll, beforeAll, expect, it } from 'vitest'
import { startTestSession, type TestSession } from '../data/testSession.tsx'
import type { Screens } from '../ui/screens.tsx'
import { ScreensProvider } from '../ui/screens.tsx'
import { ForcedShareBaseUrlContext } from '../ui/shellState.ts'
import { useEntityTableActions } from './useEntityTableActions.ts'

let session: TestSession
beforeAll(async () => {
  session = await startTestSession()
})
afterAll(() => session.stop())

const screens = { masks: {} } as Screens
const openMask = { handler: () => {}, getHref: () => '/more/entity/task/details/7?fullscreen=true' }

it.each([
  ['in a browser, with the address of its page', undefined, location.origin],
  ['in the phone app, with the address that others can open', 'https://office.example', 'https://office.example'],
])('a link is shared %s', async (_, forcedShareBaseUrl, origin) => {
  userEvent.setup()
  const { result } = renderHook(() => useEntityTableActions('task', openMask), {
    wrapper: ({ children }) => (
      <session.wrapper>
        <ScreensProvider screens={screens}>
          <ForcedShareBaseUrlContext value={forcedShareBaseUrl}>{children}</ForcedShareBaseUrlContext>
        </ScreensProvider>
      </session.wrapper>
    ),
  })
  await waitFor(() => expect(result.current).toBeTruthy())
  await act(() => result.current.share())
  expect(await navigator.clipboard.readText()).toBe(`${origin}/t-1/more/entity/task/details/7?fullscreen=true`)
})
