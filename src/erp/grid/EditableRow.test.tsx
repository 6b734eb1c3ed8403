import { render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, test, vi } from 'vitest'
import { createTable } from '../../tables/grid/table.ts'
import { EditableRow, type RowActions } from './EditableRow.tsx'

test('a cell stays open while the user types into it, even if it can no longer be edited', async () => {
  const edit = vi.fn()
  const table = createTable({
    columns: ['amount', 'price'].map((id) => ({ id, cell: 'Number', editor: 'number' }) as const),
    data: [{ id: 7, amount: 1, price: 0 }],
  })
  const draw = (editable: readonly string[], isOpen = true) => (
    <EditableRow
      measure={() => () => {}}
      row={table.rows[0]!}
      columns={table.visibleColumns}
      rules={{ canEdit: (_, column) => editable.includes(column) }}
      actions={{ edit, press: vi.fn(), leave: vi.fn(), tab: vi.fn() } as unknown as RowActions}
      relation={undefined}
      isSelected
      isChoosing={false}
      isOpen={isOpen}
      focus="price"
      isBusy={false}
      canMove={false}
      height={undefined}
      isDragged={false}
      hasMenu={false}
      problem={undefined}
      dropSide={undefined}
    />
  )
  const { rerender } = render(draw(['amount', 'price']))
  await userEvent.keyboard('12')
  rerender(draw(['amount']))
  await userEvent.keyboard('3')
  expect(edit).toHaveBeenLastCalledWith('7', 'price', 123)
  rerender(draw(['amount'], false))
  rerender(draw(['amount']))
  expect(screen.getAllByRole('textbox')).toHaveLength(1)
})
