import { act, renderHook, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { afterAll, beforeAll, expect, it, vi } from 'vitest'
import { useNotices } from '../core/notify.ts'
import { startTestSession, type TestSession } from '../data/testSession.tsx'
import { createTable } from '../tables/grid/table.ts'
import { DialogsProvider } from '../ui/layers/dialogs.tsx'
import { OpenMaskProvider } from '../ui/screens/openMask.tsx'
import type { Screens } from '../ui/screens/screens.tsx'
import { ScreensProvider } from '../ui/screens/screens.tsx'
import { ForcedShareBaseUrlContext } from '../ui/screens/shellState.ts'
import { useEntityTableActions } from './useEntityTableActions.ts'

let session: TestSession
beforeAll(async () => {
  session = await startTestSession()
})
afterAll(() => session.stop())

const screens = { masks: {} } as Screens
const onOpenMask = { handler: () => {}, getHref: () => '/more/entity/task/details/7?fullscreen=true' }
const table = createTable({ entity: 'task' })

async function openList(forcedShareBaseUrl?: string) {
  userEvent.setup()
  const { result } = renderHook(() => ({ ...useEntityTableActions(table, []), notices: useNotices() }), {
    wrapper: ({ children }) => (
      <session.wrapper>
        <ScreensProvider screens={screens}>
          <OpenMaskProvider onOpenMask={onOpenMask}>
            <ForcedShareBaseUrlContext value={forcedShareBaseUrl}>
              <DialogsProvider>{children}</DialogsProvider>
            </ForcedShareBaseUrlContext>
          </OpenMaskProvider>
        </ScreensProvider>
      </session.wrapper>
    ),
  })
  await waitFor(() => expect(result.current).toBeTruthy())
  return result
}

it.each([
  ['with the address of the page in a browser', undefined, location.origin],
  ['with the public address in the phone app', 'https://office.example', 'https://office.example'],
])('shares a link %s', async (_, forcedShareBaseUrl, origin) => {
  const list = await openList(forcedShareBaseUrl)
  await act(() => list.current.share())
  expect(await navigator.clipboard.readText()).toBe(`${origin}/t-1/more/entity/task/details/7?fullscreen=true`)
})

it('shows an error if the browser refuses access to the clipboard', async () => {
  const list = await openList()
  vi.spyOn(navigator.clipboard, 'writeText').mockRejectedValue(new DOMException('Write permission denied.'))
  await act(() => list.current.share())
  expect(list.current.notices.at(-1)?.variant).toBe('error')
})
