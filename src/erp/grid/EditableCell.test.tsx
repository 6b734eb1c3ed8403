import { render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, test, vi } from 'vitest'
import { createTable } from '../../tables/grid/table.ts'
import { EditableCell } from './EditableCell.tsx'

test('formats numbers the German way and reports every change', async () => {
  const table = createTable({
    columns: [{ id: 'price', title: 'Preis', cell: { type: 'Number', maximumFractionDigits: 2 } }],
  })
  const [edit, next] = [vi.fn(), vi.fn()]
  const row = { id: '7', original: {} }
  render(
    <EditableCell value={0} row={row} column={table.columnsById.price!} onEdit={edit} onNext={next} onExit={vi.fn()} />,
  )
  const input = screen.getByRole('textbox', { name: 'Preis' })
  expect(input).toHaveProperty('value', '')
  await userEvent.type(input, '1234,5')
  expect(edit).toHaveBeenLastCalledWith(1234.5)
  await userEvent.tab()
  expect(next).toHaveBeenCalledOnce()
  expect(input).toHaveProperty('value', '1.234,5')
})
