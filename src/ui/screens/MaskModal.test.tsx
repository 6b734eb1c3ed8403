import { fireEvent, render, screen, waitFor } from '@testing-library/react'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { useEntityEventsContext } from '../../data/events.tsx'
import { startTestSession, type TestSession } from '../../data/testSession.tsx'
import { DialogsProvider } from '../layers/dialogs.tsx'
import { MaskModal } from './MaskModal.tsx'
import { useOpenMask } from './openMask.tsx'
import { type MaskProps, type Screens, ScreensProvider } from './screens.tsx'
import { useMaskModal } from './useMaskModal.tsx'

let session: TestSession
beforeAll(async () => {
  session = await startTestSession()
})
afterAll(() => session.stop())

function Mask({ id, params, onAfterSave, onCreated }: MaskProps) {
  const { emit } = useEntityEventsContext()
  const actions = {
    save: () => onAfterSave?.({ id: 9 }),
    'save and stay': () => onCreated?.({ id: 9 }),
    delete: () => emit({ type: 'delete', entity: 'note', ids: [9] }),
  }
  return (
    <>
      <input aria-label="note" defaultValue={params?.presetFields ?? `record ${id}`} />
      {Object.entries(actions).map(([name, act]) => (
        <button key={name} type="button" onClick={act}>
          {name}
        </button>
      ))}
    </>
  )
}
function MaskWithNext({ entity, id }: MaskProps) {
  const { handler } = useOpenMask()
  return (
    <button type="button" onClick={() => handler({ entity, id: Number(id) + 1 })}>
      record {id}
    </button>
  )
}
const screens = {
  masks: { note: Mask, task: MaskWithNext },
  lists: {},
  MaskPlaceholder: () => 'no form',
} as unknown as Screens
const page = (children: React.ReactNode) => (
  <session.wrapper>
    <ScreensProvider screens={screens}>
      <DialogsProvider>{children}</DialogsProvider>
    </ScreensProvider>
  </session.wrapper>
)
const input = () => screen.getByLabelText<HTMLInputElement>('note')

test('new callbacks do not affect the open form, and reopening it starts from scratch', async () => {
  const modal = (open: boolean, onAfterSave = () => {}) =>
    page(<MaskModal open={open} entity="note" id={3} onClose={() => {}} onAfterSave={onAfterSave} />)
  const { rerender } = render(modal(true))
  await screen.findByLabelText('note')
  fireEvent.change(input(), { target: { value: 'typed' } })
  const saved = vi.fn()
  rerender(modal(true, saved))
  expect(input().value).toBe('typed')
  fireEvent.click(screen.getByText('save'))
  expect(saved).toHaveBeenCalledWith({ id: 9 })

  rerender(modal(false))
  await waitFor(() => expect(screen.queryByLabelText('note')).toBeNull())
  rerender(modal(true))
  expect(input().value).toBe('record 3')
})

test.each([
  ['its record after saving', ['save'], [{ id: 9 }]],
  ['its record after saving without closing, and then closing', ['save and stay'], [{ id: 9 }]],
  ['no record that was deleted again', ['save and stay', 'delete'], []],
])('a form opens from any screen with presets, and reports %s', async (_, actions, reported) => {
  const onSaved = vi.fn()
  function Opener() {
    const openMask = useMaskModal()
    return (
      <button type="button" onClick={() => openMask({ entity: 'note', presets: { title: 'A' }, onSaved })}>
        open
      </button>
    )
  }
  render(page(<Opener />))
  fireEvent.click(await screen.findByText('open'))
  expect(input().value).toBe('{"title":"A"}')
  for (const action of actions) fireEvent.click(screen.getByText(action))
  if (!actions.includes('save')) {
    expect(onSaved).not.toHaveBeenCalled()
    fireEvent.keyDown(input(), { key: 'Escape' })
  }
  expect(onSaved.mock.calls.flat()).toEqual(reported)
  await waitFor(() => expect(screen.queryByLabelText('note')).toBeNull())
})

test('a form without an address opens the next form above itself', async () => {
  function Opener() {
    const openMask = useMaskModal()
    return (
      <button type="button" onClick={() => openMask({ entity: 'task', id: 1 })}>
        open
      </button>
    )
  }
  render(page(<Opener />))
  fireEvent.click(await screen.findByText('open'))
  fireEvent.click(screen.getByText('record 1'))
  expect(screen.getByText('record 2')).toBeDefined()
  expect(screen.getByText('record 1')).toBeDefined()
})
