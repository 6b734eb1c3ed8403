import { fireEvent, render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { DateTime, Settings } from 'luxon'
import { useState } from 'react'
import { afterEach, expect, test, vi } from 'vitest'
import { createTable } from '../../tables/grid/table.ts'
import { EditableCell } from './EditableCell.tsx'

afterEach(() => void (Settings.defaultZone = 'system'))

test('formats numbers the German way and reports every change', async () => {
  const table = createTable({
    columns: [{ id: 'price', title: 'Preis', cell: { type: 'Number', maximumFractionDigits: 2 }, editor: 'number' }],
  })
  const [edit, next] = [vi.fn(), vi.fn()]
  const control = { row: { id: '7', original: {} }, column: table.columnsById.price!, onNext: next, onExit: vi.fn() }
  const Owner = () => {
    const [value, setValue] = useState<unknown>(0)
    return <EditableCell {...control} value={value} onEdit={edit.mockImplementation(setValue)} />
  }
  render(<Owner />)
  const input = screen.getByRole('textbox', { name: 'Preis' })
  expect(input).toHaveProperty('value', '')
  await userEvent.type(input, '1234,5')
  expect(edit).toHaveBeenLastCalledWith(1234.5)
  await userEvent.tab()
  expect(next).toHaveBeenCalledOnce()
  expect(input).toHaveProperty('value', '1.234,5')
})

test.each(['12,,50', '1.5.0', '10-12', '2x4', '45 Tsd', '5 €'])(
  'keeps and marks %s, which is not one number',
  async (typed) => {
    const table = createTable({ columns: [{ id: 'vat', title: '%', editor: 'number', typedUnit: () => '%' }] })
    const control = { row: { id: '7', original: {} }, column: table.columnsById.vat!, onNext: vi.fn(), onExit: vi.fn() }
    const Owner = () => {
      const [value, setValue] = useState<unknown>(5)
      return <EditableCell {...control} value={value} onEdit={setValue} />
    }
    render(<Owner />)
    const input = screen.getByRole<HTMLInputElement>('textbox')
    await userEvent.type(input, typed, { initialSelectionStart: 0, initialSelectionEnd: 1 })
    await userEvent.tab()
    expect([input.value, input.ariaInvalid]).toEqual([typed, 'true'])
    await userEvent.clear(input)
    await userEvent.type(input, '7')
    await userEvent.tab()
    expect([input.value, input.ariaInvalid]).toEqual(['7', null])
  },
)

test('a typed unit must be that of the row, which can change afterwards', async () => {
  const typedUnit = ({ unit }: { unit?: string }) => unit
  const table = createTable({ columns: [{ id: 'amount', title: 'Menge', editor: 'number', typedUnit }] })
  const control = { column: table.columnsById.amount!, onNext: vi.fn(), onExit: vi.fn() }
  const Owner = () => {
    const [value, setValue] = useState<unknown>(5)
    const [unit, setUnit] = useState('Std.')
    return (
      <>
        <EditableCell {...control} row={{ id: '7', original: { unit } }} value={value} onEdit={setValue} />
        <button type="button" onClick={() => setUnit('Tage')}>
          {String(value)}
        </button>
      </>
    )
  }
  render(<Owner />)
  const input = screen.getByRole<HTMLInputElement>('textbox')
  const state = () => [input.value, input.ariaInvalid, screen.getByRole('button').textContent]
  const type = async (text: string) => {
    await userEvent.clear(input)
    await userEvent.type(input, text)
    await userEvent.tab()
  }
  await type('2 days')
  expect(state()).toEqual(['2 days', 'true', '2 days'])
  await type('2 hours')
  expect(state()).toEqual(['2', null, '2'])
  await userEvent.click(screen.getByRole('button'))
  expect(state()).toEqual(['2', null, '2'])
})

test.each(['America/New_York', 'Asia/Tokyo'])('shows and keeps a day of the office in %s', (zone) => {
  Settings.defaultZone = zone
  const midnight = (day: string) => DateTime.fromISO(day, { zone: 'Europe/Berlin' })
  const table = createTable({ columns: [{ id: 'day', title: 'Termin', editor: 'date' }] })
  const edit = vi.fn()
  const control = { row: { id: '7', original: {} }, column: table.columnsById.day!, onEdit: edit }
  render(<EditableCell {...control} value={midnight('2026-03-18').toUTC().toISO()} onNext={vi.fn()} onExit={vi.fn()} />)
  const input = screen.getByLabelText('Termin')
  expect(input).toHaveProperty('value', '18.03.2026')
  fireEvent.change(input, { target: { value: '01.04.2026' } })
  expect(edit.mock.lastCall?.[0].toMillis()).toBe(midnight('2026-04-01').toMillis())
})

test.each<[editor: 'date' | 'time', typed: string, result: string | undefined]>([
  ['date', '15.3.27', '15.03.2027'],
  ['date', '15032027', '15.03.2027'],
  ['date', '5 March 2027', '05.03.2027'],
  ['time', '8:30', '08:30'],
  ['time', '1015', '10:15'],
  ['time', '8', '08:00'],
  ['date', '31.2.27', undefined],
  ['date', 'morgen', undefined],
  ['time', '25:00', undefined],
])('reads a %s typed as "%s" as forms do, or marks it', async (editor, typed, result) => {
  const table = createTable({ columns: [{ id: 'moment', title: 'Termin', editor }] })
  const control = {
    row: { id: '7', original: {} },
    column: table.columnsById.moment!,
    onNext: vi.fn(),
    onExit: vi.fn(),
  }
  const Owner = () => {
    const [value, setValue] = useState<unknown>('2026-12-24T10:00:00.000+01:00')
    return <EditableCell {...control} value={value} onEdit={setValue} />
  }
  render(<Owner />)
  await userEvent.tab()
  await userEvent.keyboard(typed)
  await userEvent.tab()
  const input = screen.getByRole<HTMLInputElement>('textbox')
  expect([input.value, !input.ariaInvalid]).toEqual([result ?? typed, !!result])
})
