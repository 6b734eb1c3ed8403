import { render, screen } from '@testing-library/react'
import { expect, test } from 'vitest'
import { createTable } from '../grid/table.ts'
import { TableContext } from '../grid/useTable.tsx'
import { TableContextMenu } from './TableContextMenu.tsx'
import type { TableActions } from './types.ts'

test('a list keeps its scroll position when its first selected record brings the actions', () => {
  const table = createTable()
  const list = (actions: TableActions) => (
    <TableContext value={table}>
      <TableContextMenu actions={actions}>{() => <div role="grid" />}</TableContextMenu>
    </TableContext>
  )
  const { rerender } = render(list({}))
  const grid = screen.getByRole('grid')
  rerender(list({ edit: { handler: () => {} } }))
  expect(screen.getByRole('grid')).toBe(grid)
})
