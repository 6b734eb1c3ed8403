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

async function openRelation() {
  const { wrapper: Session, sandbox } = session
  const onClose = vi.fn()
  const [relation] = sandbox.store(1).all('addressConnection')
  const { sdObjMemberCodeA, sdObjTypeA } = relation!
  const code = relation!.code as number
  const Page = () => (
    <MaskContextProvider value={useMaskConfig({ entity: 'customer' })}>
      <RelationPopover
        open
        isCreateMode={false}
        relationId={code}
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
  return { sandbox, code, onClose, type, apply, stored: () => sandbox.store(1).get('addressConnection', code) }
}

test('a typed company that is not found or comes late is never left out of a relation', async () => {
  const { sandbox, onClose, type, apply, stored } = await openRelation()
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
  expect(stored()).toMatchObject({ sdObjMemberCodeB: 22 })
})

test("a colleague's choice of the same type is only replaced after the user has seen it", async () => {
  const { sandbox, code, onClose, type, apply, stored } = await openRelation()
  await type(/Tochtergesellschaft/, 'Steuerberater{Enter}')
  await screen.findByRole('button', { name: 'Steuerberater' })
  sandbox.controls.put('addressConnection', { code, verknuepfungCode: 23 })
  await apply()
  await screen.findByText(/gerade von jemand anderem geändert/)
  expect(onClose).not.toHaveBeenCalled()
  expect(stored()).toMatchObject({ verknuepfungCode: 23 })
  vi.setSystemTime(Date.now() + 1000)
  await apply()
  await waitFor(() => expect(onClose).toHaveBeenCalled())
  vi.useRealTimers()
  expect(stored()).toMatchObject({ verknuepfungCode: 22 })
})
