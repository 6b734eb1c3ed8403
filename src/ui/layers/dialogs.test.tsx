import { act, render, renderHook, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { type ReactNode, useState } from 'react'
import { beforeEach, describe, expect, it, vi } from 'vitest'
import { DateInput } from '../fields/DateInput.tsx'
import { TextEditDialog } from '../fields/TextEditDialog.tsx'
import { TimeInput } from '../fields/TimeInput.tsx'
import { Dialog } from './Dialog.tsx'
import { type DeleteDialogConfig, useDeleteDialog } from './deleteDialog.ts'
import { type DialogsApi, DialogsProvider, useDialogs } from './dialogs.tsx'

const Page = ({ children }: { children: ReactNode }) => (
  <DialogsProvider>
    <button type="button">page</button>
    {children}
  </DialogsProvider>
)
const question = { title: 'Sicher?', description: 'Wirklich?' }
const open = async <T,>(start: () => Promise<T>) => {
  let answer!: Promise<T>
  await act(async () => void (answer = start()))
  return { answer }
}

describe('questions from any screen', () => {
  let dialogs: DialogsApi
  let ask: ReturnType<typeof useDeleteDialog>['showDeleteDialog']
  beforeEach(() => {
    const { result } = renderHook(() => ({ dialogs: useDialogs(), ...useDeleteDialog() }), { wrapper: Page })
    dialogs = result.current.dialogs
    ask = result.current.showDeleteDialog
  })

  it.each([
    ['the cross', () => userEvent.click(screen.getByRole('button', { name: 'Schließen' }))],
    ['Escape', () => userEvent.keyboard('{Escape}')],
    ['a click beside the dialog', () => userEvent.click(document.querySelector('.MuiDialog-container')!)],
    ['"no"', () => userEvent.click(screen.getByRole('button', { name: 'Nein' }))],
  ])('%s cancels', async (_, cancel) => {
    const onCancel = vi.fn()
    const { answer } = await open(() => dialogs.confirm({ ...question, onCancel }))
    await cancel()
    expect(await answer).toBe(false)
    expect(onCancel).toHaveBeenCalledOnce()
  })

  it('can be answered with the keyboard only and returns the focus', async () => {
    screen.getByText('page').focus()
    const { answer } = await open(() => dialogs.confirm({ ...question, confirmFocused: true }))
    expect(screen.getByRole('dialog', { name: 'Sicher?' }).contains(document.activeElement)).toBe(true)
    await userEvent.keyboard('{Enter}')
    expect(await answer).toBe(true)
    await waitFor(() => expect(document.activeElement).toBe(screen.getByText('page')))
  })

  it('ignores Enter unless the confirm button is focused on purpose', async () => {
    const { answer } = await open(() => dialogs.confirm(question))
    await userEvent.keyboard('{Enter}')
    expect(await answer).toBe(false)
  })

  it('shows a second question over the first, each with its own answer', async () => {
    const first = await open(() => dialogs.confirm(question))
    const second = await open(() => dialogs.alert({ title: 'Zweite', description: '' }))
    await userEvent.keyboard('{Escape}')
    await second.answer
    await waitFor(() => expect(screen.queryByText('Zweite')).toBeNull())
    await userEvent.click(screen.getByRole('button', { name: 'Ja' }))
    expect(await first.answer).toBe(true)
  })

  it.each<[DeleteDialogConfig, string, string, string]>([
    [{ type: 'confirm', ids: [1] }, 'Hierdurch wird der markierte Eintrag', 'Löschen', 'delete'],
    [{ type: 'confirm', ids: [1, 2, 3] }, 'markierten 3 Einträge', 'Abbrechen', 'close'],
    [{ type: 'prevent', preventMessage: 'In Verwendung' }, 'In Verwendung', 'OK', 'close'],
    [{ type: 'tooMany', maxCount: 50 }, 'maximal 50', 'OK', 'close'],
  ])('before deleting: %j', async (config, text, button, result) => {
    const { answer } = await open(() => ask(config))
    screen.getByText(text, { exact: false })
    await userEvent.click(screen.getByRole('button', { name: button }))
    expect(await answer).toBe(result)
  })
})

it("the text dialog always starts with the caller's text", async () => {
  const onConfirm = vi.fn()
  const Editor = () => {
    const [isOpen, setOpen] = useState(true)
    return (
      <>
        <button type="button" onClick={() => setOpen(true)}>
          again
        </button>
        <TextEditDialog title="Notiz" value="alt" open={isOpen} onClose={() => setOpen(false)} onConfirm={onConfirm} />
      </>
    )
  }
  render(<Editor />)
  await userEvent.type(screen.getByRole('textbox'), ' neu')
  await userEvent.click(screen.getByText('Speichern'))
  expect(onConfirm).toHaveBeenCalledWith('alt neu')
  await userEvent.keyboard('{Escape}')
  await userEvent.click(screen.getByText('Verwerfen'))
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  await userEvent.click(screen.getByText('again'))
  expect(screen.getByRole('textbox')).toHaveProperty('value', 'alt')
})

it('a click that closes a time list also reaches a button, but no text that opens on a click', async () => {
  const onClick = vi.fn()
  render(
    <>
      <TimeInput label="Ende" />
      <div onClick={onClick}>Beschreibung</div>
      <button type="button" onClick={onClick}>
        Weiter
      </button>
    </>,
  )
  for (const [beneath, clicks] of [
    ['Beschreibung', 0],
    ['Weiter', 1],
  ] as const) {
    await userEvent.click(screen.getByRole('textbox'))
    screen.getByRole('dialog', { name: 'Uhrzeit' })
    await userEvent.click(screen.getByText(beneath))
    expect(screen.queryByRole('dialog', { name: 'Uhrzeit' })).toBeNull()
    expect(onClick).toHaveBeenCalledTimes(clicks)
  }
  await userEvent.click(screen.getByText('Beschreibung'))
  expect(onClick).toHaveBeenCalledTimes(2)
})

it('the first tap on a date opens the calendar, the second one the keyboard of the phone', async () => {
  vi.stubGlobal('matchMedia', (query: string) =>
    Object.assign(new EventTarget(), { matches: query === '(pointer: coarse)' }),
  )
  render(<DateInput label="Beginn" />)
  const field = screen.getByRole('textbox')
  for (const opens of ['calendar', 'keyboard', 'calendar']) {
    await userEvent.click(field)
    expect(!!screen.queryByRole('dialog', { name: 'Datum' })).toBe(opens === 'calendar')
    expect(field.inputMode).toBe(opens === 'keyboard' ? 'numeric' : 'none')
  }
  vi.unstubAllGlobals()
})

it.each([
  ['a field', 1, <button key="1" type="button" aria-haspopup="dialog" title="x" />],
  [
    'a button',
    1,
    <button key="2" type="button" title="x">
      Senden
    </button>,
  ],
  ['a box', 1, <input key="3" type="checkbox" title="x" />],
  [
    'the text beside a box',
    0,
    <label key="4" title="x">
      <input type="checkbox" />
    </label>,
  ],
  [
    'a heading',
    0,
    <button key="5" type="button" aria-expanded title="x">
      Zuordnung
    </button>,
  ],
  ['a small icon', 0, <button key="6" type="button" title="x" />],
])('a tap on %s that closes a time list', async (_, clicks, control) => {
  vi.stubGlobal('matchMedia', (query: string) =>
    Object.assign(new EventTarget(), { matches: query === '(pointer: coarse)' }),
  )
  const onClick = vi.fn()
  render(
    <>
      <TimeInput label="Ende" />
      <div onClick={onClick}>{control}</div>
    </>,
  )
  await userEvent.click(screen.getByRole('textbox'))
  await userEvent.click(screen.getByTitle('x'))
  expect(onClick).toHaveBeenCalledTimes(clicks)
  expect(screen.queryByRole('dialog', { name: 'Uhrzeit' })).toBeNull()
  vi.unstubAllGlobals()
})

it.each([
  ['with the focus in the field', async () => {}],
  ['after an hour was chosen', async () => userEvent.click((await screen.findAllByRole('option'))[9]!)],
])('a click beside an open time list closes the list and keeps the dialog, %s', async (_, prepare) => {
  const onClose = vi.fn()
  render(
    <Dialog open title="Arbeitsende" onClose={onClose}>
      <TimeInput label="Ende" />
    </Dialog>,
  )
  const clickBeside = () => userEvent.click(document.querySelector('.MuiDialog-container')!)
  await userEvent.click(screen.getByRole('textbox'))
  screen.getByRole('dialog', { name: 'Uhrzeit' })
  await prepare()
  await clickBeside()
  expect(screen.queryByRole('dialog', { name: 'Uhrzeit' })).toBeNull()
  expect(onClose).not.toHaveBeenCalled()
  await clickBeside()
  expect(onClose).toHaveBeenCalledOnce()
})
