import { render, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { afterAll, beforeAll, beforeEach, expect, it, vi } from 'vitest'
import { uuid } from '../../sandbox/seed/choices.ts'
import { SettingsProvider } from '../core/settings/SettingsProvider.tsx'
import { startTestSession, type TestSession } from '../data/testSession.tsx'
import { DialogsProvider } from '../ui/layers/dialogs.tsx'
import { type MaskProps, type PickFromListProps, type Screens, ScreensProvider } from '../ui/screens/screens.tsx'
import { PickerFooter } from './PickerFooter.tsx'
import { TypedTextContext } from './typedText.tsx'

let session: TestSession
const onChange = vi.fn()
beforeAll(async () => {
  session = await startTestSession({ customers: 20 })
})
afterAll(() => session.stop())
beforeEach(() => void onChange.mockClear())

const Form = ({ template, params, onAfterSave }: MaskProps) => (
  <button
    type="button"
    title={params?.presetFields}
    data-typed={params?.isTyped}
    onClick={() => onAfterSave?.({ id: 7 })}
  >
    save for {template?.id ?? 'nobody'}
  </button>
)
const service = uuid(9, 2)
const PickFromListDialog = ({ open, entity, onConfirm }: PickFromListProps) =>
  open && (
    <button type="button" onClick={() => onConfirm(entity === 'eMailSignature' ? [service] : [3, 4])}>
      apply
    </button>
  )
const screens = {
  masks: { customer: Form, contact: Form, supplier: undefined },
  lists: { customer: () => null, eMailSignature: () => null },
  PickFromListDialog,
} as unknown as Screens

function open(footer: React.ReactNode) {
  const { wrapper: Session } = session
  render(
    <Session>
      <SettingsProvider>
        <ScreensProvider screens={screens}>
          <DialogsProvider>{footer}</DialogsProvider>
        </ScreensProvider>
      </SettingsProvider>
    </Session>,
  )
  return userEvent.setup()
}

it('creates a record and picks it, with the fields that the picker needs', async () => {
  const user = open(<PickerFooter entity="customer" data={{ city: null }} onChange={onChange} />)
  await user.click(await screen.findByRole('button', { name: 'Neu' }))
  await user.click(await screen.findByRole('button', { name: 'save for nobody' }))
  await waitFor(() => expect(onChange).toHaveBeenCalledOnce())
  expect(onChange).toHaveBeenCalledWith(
    expect.objectContaining({ id: 7, name: expect.any(String), city: expect.any(String) }),
  )
})

it.each([
  ['Eva Maria Müller', 'Müller', 'Eva Maria'],
  ['von Berg, Eva Maria', 'von Berg', 'Eva Maria'],
  ['Müller', 'Müller', ''],
])('presets the name of a new contact from the search text "%s"', async (typed, name, firstName) => {
  const text = { get: () => typed, keep: () => {} }
  const user = open(
    <TypedTextContext value={text}>
      <PickerFooter entity="contact" template={{ entity: 'customer', id: 3 }} />
    </TypedTextContext>,
  )
  await user.click(await screen.findByRole('button', { name: 'Neu' }))
  const form = await screen.findByRole('button', { name: 'save for 3' })
  expect(JSON.parse(form.title)).toEqual({ name, firstName })
  expect(form.dataset.typed, 'the form asks before the text is lost').toBe('true')
})

it('finds the created record in a list that the server cannot filter', async () => {
  const user = open(<PickerFooter entity="eMailSignature" onChange={onChange} />)
  await user.click(await screen.findByRole('button', { name: 'Liste' }))
  await user.click(await screen.findByRole('button', { name: 'apply' }))
  await waitFor(() => expect(onChange).toHaveBeenCalledOnce())
  expect(onChange).toHaveBeenCalledWith(expect.objectContaining({ id: service, name: 'Service' }))
})

it('picks from the list of the entity', async () => {
  const user = open(<PickerFooter multiple entity="customer" onChange={onChange} />)
  await user.click(await screen.findByRole('button', { name: 'Liste' }))
  await user.click(await screen.findByRole('button', { name: 'apply' }))
  await waitFor(() => expect(onChange.mock.lastCall?.[0]).toHaveLength(2))
  expect(screen.queryByRole('button', { name: 'apply' })).toBeNull()
})

it('only shows buttons for existing forms and lists', async () => {
  open(
    <>
      <p>ready</p>
      <PickerFooter entity="supplier" />
    </>,
  )
  await screen.findByText('ready')
  expect(screen.queryByRole('button')).toBeNull()
})
