import { act, render, screen } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { FilterType } from '../filters/filterTypes.ts'
import { createTable } from '../grid/table.ts'
import { TableContext } from '../grid/useTable.tsx'
import { TableNoResults } from './TableNoResults.tsx'

test('a list that failed to load tries again when the network is back', () => {
  const retry = vi.fn()
  const table = createTable()
  const show = (trouble: { retry?: () => void }) => (
    <TableContext value={table}>
      <TableNoResults {...trouble} />
    </TableContext>
  )
  const { rerender } = render(show({ retry }))
  expect(screen.getByRole('alert')).toBeTruthy()
  act(() => void window.dispatchEvent(new Event('online')))
  expect(retry).toHaveBeenCalledOnce()
  rerender(show({}))
  act(() => void window.dispatchEvent(new Event('online')))
  expect(retry).toHaveBeenCalledOnce()
})

test.each([
  { says: 'Keine Einträge vorhanden.', offers: 'Neu' },
  { text: 'x', says: 'Die Suche findet nichts.', offers: 'Suche leeren' },
  { ids: ['closed'], says: 'Keine Einträge mit diesen Filtern.', offers: 'Neu' },
  { ids: ['closed'], text: 'x', says: 'Die Suche findet mit diesen Filtern nichts.', offers: 'Suche leeren' },
  { ids: ['closed', 'name'], says: 'Keine Einträge mit diesen Filtern.', offers: 'Alle Filter entfernen' },
])('an empty list offers what helps: $says $offers', ({ ids = [], text = '', says, offers }) => {
  const filters = {
    closed: { id: 'closed', value: { value: true, filterType: FilterType.ClosedStatus } },
    name: { id: 'name', value: { value: 'x', filterType: FilterType.Search } },
  }
  const table = createTable(
    {
      columns: [
        { id: 'closed', filter: { type: 'ClosedStatus', closedTextKey: '' } },
        { id: 'name', filter: 'Search' },
      ],
    },
    { filters: ids.map((id) => filters[id as keyof typeof filters]), searchFilterText: text },
  )
  render(
    <TableContext value={table}>
      <TableNoResults add={{ handler: () => {} }} />
    </TableContext>,
  )
  expect(screen.getByText(says)).toBeTruthy()
  expect(screen.getAllByRole('button').map((button) => button.textContent)).toEqual([offers])
})
