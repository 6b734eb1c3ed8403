import { act, render, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { startTestSession, type TestSession } from '../../data/testSession.tsx'
import { MaskContextProvider, useMaskConfig } from '../../masks/mask.tsx'
import { DialogsProvider } from '../../ui/layers/dialogs.tsx'
import { ScreensProvider } from '../../ui/screens/screens.tsx'
import { RelationPopover } from './RelationPopover.tsx'

let session: TestSession
beforeAll(async () => {
  session = await startTestSession()
})
afterAll(() => session.stop())

test('a typed company that is not found or comes late is never left out of a relation', async () => {
  const { wrapper: Session, sandbox } = session
  const onClose = vi.fn()
  const [relation] = sandbox.store(1).all('addressConnection')
  const { code, sdObjMemberCodeA, sdObjTypeA } = relation!
  const Page = () => (
    <MaskContextProvider value={useMaskConfig({ entity: 'customer' })}>
      <RelationPopover
        open
        isCreateMode={false}
        relationId={code as number}
        businessPartnerId={sdObjMemberCodeA as number}
        businessPartnerType={sdObjTypeA as 'KUNDE'}
        onClose={onClose}
      />
    </MaskContextProvider>
  )
  render(
    <Session>
      <ScreensProvider screens={{ masks: {}, lists: {}, recordPath: () => undefined } as never}>
        <DialogsProvider>
          <Page />
        </DialogsProvider>
      </ScreensProvider>
    </Session>,
  )
  const user = userEvent.setup({ delay: null })
  const type = async (name: RegExp, keys: string) => {
    const [field] = (await screen.findAllByRole('button', { name })).slice(-1)
    act(() => field!.focus())
    await user.keyboard(keys)
  }
  const apply = () => user.click(screen.getByRole('button', { name: 'Anwenden' }))
  await type(/gesellschaft/, 'Architekt{Enter}')
  await screen.findByRole('button', { name: 'Architekt' })
  await type(/^Kunde/, 'Zzyx{Tab}')
  await screen.findByText('Nichts gefunden')
  await apply()
  await new Promise((resolve) => setTimeout(resolve, 100))
  expect(onClose).not.toHaveBeenCalled()

  sandbox.controls.fault({ on: 'getKunden', delay: 400, times: 5 })
  await type(/^Kunde/, '{Control>}a{/Control}10022{Tab}')
  await apply()
  await waitFor(() => expect(onClose).toHaveBeenCalled(), { timeout: 3000 })
  expect(sandbox.store(1).get('addressConnection', code as number)).toMatchObject({ sdObjMemberCodeB: 22 })
})
