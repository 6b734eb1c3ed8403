import { fireEvent, render, screen, waitFor } from '@testing-library/react'
import { MemoryRouter } from 'react-router'
import { expect, test, vi } from 'vitest'
import { SettingsContextProvider } from '../../core/settings/SettingsProvider.tsx'
import { DialogsProvider } from '../layers/dialogs.tsx'
import { MaskModal } from './MaskModal.tsx'
import { useOpenMask } from './openMask.tsx'
import { type MaskProps, type Screens, ScreensProvider } from './screens.tsx'
import { useMaskModal } from './useMaskModal.tsx'

const Mask = ({ id, params, onAfterSave, onCreated }: MaskProps) => (
  <>
    <input aria-label="note" defaultValue={params?.presetFields ?? `record ${id}`} />
    <button type="button" onClick={() => onAfterSave?.({ id: 9 })}>
      save
    </button>
    <button type="button" onClick={() => onCreated?.({ id: 9 })}>
      save and stay
    </button>
  </>
)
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
const stored = { user: new Map(), tenant: new Map() }
const settings = { subscribe: () => () => {}, getValue: () => stored }
const page = (children: React.ReactNode) => (
  <MemoryRouter>
    <SettingsContextProvider value={settings as never}>
      <ScreensProvider screens={screens}>
        <DialogsProvider>{children}</DialogsProvider>
      </ScreensProvider>
    </SettingsContextProvider>
  </MemoryRouter>
)
const input = () => screen.getByLabelText<HTMLInputElement>('note')

test('new callbacks do not affect the open form, and reopening it starts from scratch', async () => {
  const modal = (open: boolean, onAfterSave = () => {}) =>
    page(<MaskModal open={open} entity="note" id={3} onClose={() => {}} onAfterSave={onAfterSave} />)
  const { rerender } = render(modal(true))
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
  ['saving', []],
  ['saving without closing, and then closing', ['and stay']],
])('a form opens from any screen with presets, and reports its record after %s', async (_, [stay]) => {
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
  fireEvent.click(screen.getByText('open'))
  expect(input().value).toBe('{"title":"A"}')
  fireEvent.click(screen.getByText(stay ? 'save and stay' : 'save'))
  if (stay) {
    expect(onSaved).not.toHaveBeenCalled()
    fireEvent.keyDown(input(), { key: 'Escape' })
  }
  expect(onSaved).toHaveBeenCalledWith({ id: 9 })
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
  fireEvent.click(screen.getByText('open'))
  fireEvent.click(screen.getByText('record 1'))
  expect(screen.getByText('record 2')).toBeDefined()
  expect(screen.getByText('record 1')).toBeDefined()
})
