import { act, render, screen } from '@testing-library/react'
import { memo, useState } from 'react'
import { expect, test, vi } from 'vitest'
import { createTable } from './table.ts'
import { TableContext, useTableInputs, useTableValue } from './useTable.tsx'

test('each part of a table renders once when its own values change, and not for other changes', async () => {
  const drawn = vi.fn()
  const Count = ({ name }: { name: string }) => {
    drawn(name)
    return useTableValue(({ rows }) => rows).length
  }
  const Search = memo(() => {
    drawn('search')
    return useTableValue(({ state }) => state.searchFilterText)
  })
  const Beside = memo(Count)
  const table = createTable({ columns: [{ id: 'name' }] })
  let load = (_: object[]) => {}
  function Owner() {
    const [data, setData] = useState<object[]>([])
    load = setData
    useTableInputs(table, { data })
    return (
      <TableContext value={table}>
        <Count name="below" />
        <Beside name="beside" />
        <Search />
      </TableContext>
    )
  }
  render(<Owner />)
  drawn.mockClear()
  await act(async () => load([{ id: 1 }, { id: 2 }]))
  expect(document.body.textContent).toBe('22')
  expect(drawn.mock.calls).toEqual([['below'], ['beside']])

  drawn.mockClear()
  act(() => table.change({ searchFilterText: 'x' }))
  expect(screen.getByText(/x$/)).toBeTruthy()
  expect(drawn.mock.calls).toEqual([['search']])
})
