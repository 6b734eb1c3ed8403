import { act, render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, test, vi } from 'vitest'
import { Snackbars } from '../ui/layers/Snackbars.tsx'
import { FilterType } from './filters/filterTypes.ts'
import { createTable } from './grid/table.ts'
import { tellHidden } from './tellHidden.tsx'

test('everything that can hide a new record is named and removed, also the filter for closed records', async () => {
  const standing = [{ id: 'closed', value: { value: true, filterType: FilterType.ClosedStatus } }]
  const table = createTable(
    {
      columns: [
        { id: 'closed', filter: { type: 'ClosedStatus', closedTextKey: '' } },
        { id: 'name', filter: 'Search' },
      ],
      standingFilters: () => standing,
    },
    {
      filters: [...standing, { id: 'name', value: { value: 'x', filterType: FilterType.Search } }],
      searchFilterText: 'y',
    },
  )
  render(<Snackbars />)
  // The list calls again if the record is still missing.
  const tell = () => act(() => tellHidden(table, show))
  const show = vi.fn(tell)
  tell()
  for (const name of ['Suche leeren', 'Alle Filter entfernen', 'Alle anzeigen'])
    await userEvent.click(screen.getByRole('button', { name }))
  expect(show).toHaveBeenCalledTimes(3)
  expect(table.state).toMatchObject({ searchFilterText: '', filters: [{ id: 'closed', value: { value: false } }] })
  expect(screen.queryByText(/Gespeichert/)).toBeNull()
})

test('the message closes when the user removes a filter themselves', () => {
  const table = createTable(
    { columns: [{ id: 'name', filter: 'Search' }] },
    { filters: [{ id: 'name', value: { value: 'x', filterType: FilterType.Search } }] },
  )
  render(<Snackbars />)
  act(() => tellHidden(table, vi.fn()))
  act(() => table.change({ currentRow: '1' }))
  screen.getByText(/Gespeichert/)
  act(() => table.columns[0]!.setFilter(undefined))
  expect(screen.queryByText(/Gespeichert/)).toBeNull()
})
