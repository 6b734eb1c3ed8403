import { act, fireEvent, render, renderHook, screen, within } from '@testing-library/react'
import { userEvent } from '@testing-library/user-event'
import { beforeEach, expect, test, vi } from 'vitest'
import { useWholeDoubleClicks } from '../../ui/layers/doubleClicks.ts'
import type { CellProps, Column } from '../columns.ts'
import { BasicTable, type BasicTableProps } from './BasicTable.tsx'
import { createTable } from './table.ts'
import type { TableInstance } from './types.ts'

beforeEach(() => {
  table = createTable()
  Element.prototype.scrollTo = () => {}
})

const columns: Column[] = [
  { id: 'name', title: 'Name' },
  { id: 'city', accessor: 'address.city', title: 'Ort' },
]
const record = (id: number, name: string, city: string) => ({ id, name, address: { city } })
const people = [record(1, 'Öztürk', '10'), record(2, 'Zander', '2'), record(3, 'Ott', 'b'), record(4, 'Abel', 'a')]

let table: TableInstance
const show = (props: Partial<BasicTableProps> = {}) => (
  <BasicTable table={table} columns={columns} data={people} mode="client" fitContentHeight {...props} />
)
const texts = () =>
  screen
    .getAllByRole('row')
    .slice(1)
    .map((row) => row.textContent)
// the first cell may contain the check box
const nameOf = (row: HTMLElement) =>
  within(row)
    .getAllByRole('gridcell')
    .find((cell) => cell.textContent)?.textContent
const namesOf = (rows: HTMLElement[]) => rows.map(nameOf)
const selected = () => namesOf(screen.getAllByRole('row', { selected: true }))

test('client mode sorts the records in German order', async () => {
  render(show())
  const name = screen.getByRole('button', { name: 'Name' })
  await userEvent.click(name)
  expect(namesOf(screen.getAllByRole('row').slice(1))).toEqual(['Abel', 'Ott', 'Öztürk', 'Zander'])
  expect(screen.getByRole('columnheader', { name: 'Name' })).toHaveProperty('ariaSort', 'ascending')
  await userEvent.click(name)
  expect(namesOf(screen.getAllByRole('row').slice(1))).toEqual(['Zander', 'Öztürk', 'Ott', 'Abel'])
})

test('client mode groups the records, whole numbers first, and hides the grouped column', async () => {
  render(show())
  act(() => table.setGroupBy(['city']))
  expect(texts()).toEqual(['Ort: 2(1)', 'Ort: 10(1)', 'Ort: b(1)', 'Ort: a(1)'])
  expect(screen.queryByRole('columnheader', { name: 'Ort' })).toBeNull()
  await userEvent.click(screen.getByRole('button', { name: /Ort: 10/ }))
  expect(texts().slice(1, 3)).toEqual(['Ort: 10(1)', 'Öztürk'])
})

test('groups from the server can be opened, and selecting one selects its records', async () => {
  const group = (value: string, subRows: object[]) => ({
    isGrouped: true,
    meta: { groupByID: 'city', groupByVal: value, groupByLabel: value, groupByTotalCount: 1200 },
    subRows,
  })
  const data = [group('Ulm', [people[0]!, people[1]!, { skeleton: true, meta: { path: ['Ulm'] } }]), group('Trier', [])]
  const rows = vi.fn()
  render(show({ mode: 'server', data, selectableRows: true, onSelectedRowsChange: rows }))
  expect(texts()[0]).toBe('Ort: Ulm(1.200)')
  await userEvent.click(screen.getByRole('button', { name: /Ulm/ }))
  expect(texts().slice(1, 3)).toEqual(['Öztürk10', 'Zander2'])
  act(() => table.toggleRowSelected('/Ulm'))
  expect(table.selectedFlatRows.map((row) => row.original.id)).toEqual([1, 2])
  expect(Object.keys(table.state.selectedRowIds)).toEqual(['1', '2'])
})

test('the records of closed groups are not selected', () => {
  render(show())
  act(() => table.setGroupBy(['city']))
  for (const group of ['/2', '/10', '/b']) act(() => table.toggleRowExpanded(group))
  act(() => table.toggleRowExpanded('/10'))
  act(() => table.toggleAllRowsSelected())
  expect(table.selectedFlatRows.map((row) => row.original.name)).toEqual(['Zander', 'Ott'])
  expect(table.selectedPart).toBe('loaded')

  act(() => table.toggleRowExpanded('/2'))
  expect(table.selectedFlatRows.map((row) => row.original.name)).toEqual(['Ott'])
  act(() => table.toggleRowExpanded('/b'))
  act(() => table.toggleAllRowsSelected())
  expect(table.selectedFlatRows).toEqual([])
})

test('a printed list names the columns for which the page is too narrow', () => {
  const wide = ['Name', 'Ort', 'Land'].map((title) => ({
    id: title,
    title,
    width: 700,
    ...(title === 'Name' && { names: true as const }),
  }))
  // On a large screen, the names have taken the spare width.
  const arrangement = { columns: { Name: { width: 1900 } } }
  render(show({ columns: wide, printHead: 'Kunden', arrangement, onArrange: () => {} }))
  act(() => table.change({ isPrinting: true }))
  expect(screen.getAllByRole('columnheader').map((head) => head.textContent)).toEqual(['Name', 'Ort'])
  expect(screen.getByText(/zu schmal: Land\./)).toBeTruthy()
})

test('a new page renders only its own rows', () => {
  const Cell = vi.fn(({ value }: CellProps) => value)
  const counted = [{ id: 'name', title: 'Name', cell: Cell }]
  const { rerender } = render(show({ columns: counted, mode: 'server' }))
  const page = [record(5, 'Neu', 'x'), record(6, 'Neuer', 'x')]
  Cell.mockClear()
  rerender(show({ columns: counted, mode: 'server', data: [...people, ...page] }))
  expect(new Set(Cell.mock.calls.map(([{ value }]) => value))).toEqual(new Set(['Neu', 'Neuer']))
})

test('the arrow keys move a single selected row, and Enter opens it', async () => {
  const open = vi.fn()
  const { rerender } = render(show({ selectableRows: true, onRowDoubleClick: open }))
  screen.getByRole('grid').focus()
  await userEvent.keyboard('{ArrowDown}')
  expect(selected()).toEqual(['Öztürk'])
  await userEvent.keyboard('{ArrowDown}{ArrowDown}{ArrowDown}{ArrowDown}')
  expect(selected()).toEqual(['Abel'])
  await userEvent.keyboard('{ArrowUp}{Enter}')
  expect(open).toHaveBeenCalledWith('3', expect.objectContaining({ original: people[2] }))
  // The selected record leaves the list.
  rerender(show({ selectableRows: true, data: people.toSpliced(2, 1) }))
  act(() => table.setSelectedRows([]))
  await userEvent.keyboard('{ArrowDown}')
  expect(selected()).toEqual(['Abel'])

  act(() => table.setSelectedRows(['1', '2']))
  await userEvent.keyboard('{ArrowDown}')
  expect(Object.keys(table.state.selectedRowIds)).toEqual(['1', '2'])
})

test('changing the sort order clears the selection; check boxes show while several rows are selected', async () => {
  render(show({ selectableRows: true }))
  act(() => table.setSelectedRows(['1', '2']))
  const all = screen.getByRole('checkbox', { name: 'Alle auswählen' })
  await userEvent.click(all)
  expect(selected()).toHaveLength(4)
  await userEvent.click(screen.getByRole('button', { name: 'Name' }))
  expect(screen.queryAllByRole('row', { selected: true })).toEqual([])
  expect(screen.queryByRole('checkbox')).toBeNull()
})

test('holding a row for 300 ms selects it without a click, a shorter press is a click', () => {
  vi.useFakeTimers()
  const click = vi.fn()
  render(show({ selectableRows: true, onRowClick: click }))
  const cell = screen.getByText('Ott')
  fireEvent.mouseDown(cell)
  vi.advanceTimersByTime(299)
  fireEvent.mouseUp(cell)
  expect(click).toHaveBeenCalledTimes(1)

  fireEvent.mouseDown(cell)
  act(() => {
    vi.advanceTimersByTime(300)
  })
  fireEvent.mouseUp(cell)
  expect(click).toHaveBeenCalledTimes(1)
  expect(selected()).toEqual(['Ott'])

  const other = screen.getByText('Abel')
  fireEvent.mouseDown(other)
  fireEvent.mouseOut(other, { relatedTarget: document.body })
  fireEvent.mouseUp(document.body)
  act(() => {
    vi.advanceTimersByTime(300)
  })
  expect(click).toHaveBeenCalledTimes(1)
  expect(selected()).toEqual(['Ott'])

  fireEvent.mouseDown(other, { detail: 2 })
  act(() => {
    vi.advanceTimersByTime(300)
  })
  fireEvent.mouseUp(other)
  expect(click, 'a slow double click').toHaveBeenCalledTimes(2)
  expect(selected()).toEqual(['Ott'])
  vi.useRealTimers()
})

test.each([true, false])(
  'holding a row starts the selection mode if several can be selected: %s',
  (selectableMultiple) => {
    vi.useFakeTimers()
    render(show({ selectableRows: true, selectableMultiple }))
    fireEvent.mouseDown(screen.getByText('Ott'))
    act(() => void vi.advanceTimersByTime(300))
    expect([selected(), !!table.state.underPressSelect]).toEqual([['Ott'], selectableMultiple])
    vi.useRealTimers()
  },
)

test('a list sorted by date has sections, and rows that are not loaded yet do not disturb them', async () => {
  const dated = [{ id: 'date', title: 'Datum', cell: 'Date' as const }]
  const data = [
    { id: 1, date: '2019-05-01' },
    { id: 2, date: '2019-02-01' },
    { id: 3, date: '2017-01-01' },
    { skeleton: true },
  ]
  const { container } = render(
    show({
      selectableRows: true,
      columns: dated,
      data,
      mode: 'server',
      table: createTable({}, { sortBy: [{ id: 'date', desc: true }] }),
    }),
  )
  expect([...container.querySelectorAll('[data-index]')].map((item) => item.textContent)).toEqual([
    '201901.05.2019',
    '01.02.2019',
    '201701.01.2017',
    '',
  ])
  for (const [text, count] of [
    ['2019', 0],
    ['01.05.2019', 1],
  ] as const) {
    await userEvent.click(screen.getByText(text))
    expect(screen.queryAllByRole('row', { selected: true })).toHaveLength(count)
  }
})

test('cards have date sections only if they show this date or none', () => {
  const dates = ['begin', 'due'].map((id) => ({ id, title: id, cell: 'Date' as const }))
  const data = [{ id: 1, begin: '2019-05-01', due: '2020-01-03' }]
  const shown = (above?: string) => {
    const table = createTable({}, { sortBy: [{ id: 'begin', desc: true }] })
    const { container, unmount } = render(
      show({ columns: dates, data, table, cardsView: true, cardConfig: { title: 'id', above } }),
    )
    const text = container.querySelector('[data-index]')?.textContent
    unmount()
    return text
  }
  expect(shown('begin')).toMatch(/^2019/)
  expect(shown('due')).not.toMatch(/^2019/)
})

test('a row has cells only for the visible columns', () => {
  const many = Array.from({ length: 20 }, (_, index) => ({ id: `c${index + 1}`, width: 200 }))
  render(show({ columns: many, fitContentHeight: false }))
  const cells = within(screen.getAllByRole('row')[1]!).getAllByRole('gridcell')
  expect(screen.getByRole('grid').ariaColCount).toBe('20')
  expect(cells.map((cell) => cell.ariaColIndex)).toEqual(['1', '2', '3', '4', '5', '6'])
})

test('a double click opens the record that was pressed first, even if an update moves the rows in between', () => {
  const open = vi.fn()
  const { rerender } = render(show({ onRowDoubleClick: open }))
  fireEvent.mouseDown(screen.getByText('Zander'), { detail: 1 })
  rerender(show({ onRowDoubleClick: open, data: people.slice(2) }))
  fireEvent.mouseDown(screen.getByText('Abel'), { detail: 2 })
  fireEvent.doubleClick(screen.getByText('Abel'))
  expect(open).toHaveBeenCalledExactlyOnceWith('2', expect.objectContaining({ original: people[1] }))
})

test('a double click still opens its record if the list has become too short to have a row under the pointer', () => {
  const open = vi.fn()
  const { rerender } = render(show({ onRowDoubleClick: open, selectableRows: true }))
  fireEvent.mouseDown(screen.getByText('Abel'), { detail: 1 })
  fireEvent.mouseUp(screen.getByText('Abel'), { detail: 1 })
  rerender(show({ onRowDoubleClick: open, selectableRows: true, data: [] }))
  fireEvent.mouseDown(screen.getByRole('grid'), { detail: 2 })
  fireEvent.doubleClick(screen.getByRole('grid'))
  expect(open).toHaveBeenCalledExactlyOnceWith('4', expect.objectContaining({ original: people[3] }))
})

test('a double click on a button that removes its row does not press the button of the next row', () => {
  renderHook(useWholeDoubleClicks)
  const done = vi.fn()
  const Done = ({ row }: CellProps) => <button onClick={() => done(row.id)}>{`done ${row.id}`}</button>
  const own = [{ id: 'name', title: 'Name', cell: Done }]
  const { rerender } = render(show({ columns: own }))
  const press = (name: string, detail: number) => {
    fireEvent.mouseDown(screen.getByText(name), { detail })
    fireEvent.click(screen.getByText(name), { detail })
  }
  press('done 1', 1)
  rerender(show({ columns: own, data: people.slice(1) }))
  press('done 2', 2)
  expect(done.mock.calls).toEqual([['1']])
  press('done 2', 1)
  expect(done.mock.calls).toEqual([['1'], ['2']])
})

test('with Shift or Ctrl, a click on a button in a row selects the row', async () => {
  const done = vi.fn()
  const Done = ({ row }: CellProps) => <button onClick={() => done(row.id)}>{`done ${row.id}`}</button>
  render(show({ columns: [{ id: 'name', title: 'Name', cell: Done }], selectableRows: true }))
  const user = userEvent.setup()
  await user.click(screen.getByText('done 1'))
  expect(done).toHaveBeenCalledOnce()
  await user.keyboard('{Control>}')
  await user.click(screen.getByText('done 2'))
  await user.keyboard('{/Control}{Shift>}')
  await user.click(screen.getByText('done 4'))
  expect(Object.keys(table.state.selectedRowIds)).toEqual(['2', '3', '4'])
  expect(done).toHaveBeenCalledOnce()
})

test('a selected record stays selected while its row is not loaded, and the arrow keys continue from its position', async () => {
  const own = createTable({ elsewhere: [] })
  const rows = (data: typeof people) => show({ table: own, mode: 'server', selectableRows: true, data })
  const { rerender } = render(rows(people))
  act(() => own.setSelectedRows(['2']))
  rerender(rows(people.filter(({ id }) => id !== 2)))
  expect(own.selectedFlatRows.map(({ original }) => original)).toEqual([people[1]])
  screen.getByRole('grid').focus()
  await userEvent.keyboard('{ArrowDown}')
  expect(selected()).toEqual(['Ott'])
})

test('Enter still opens the selected record after the row that an arrow key leads to could not be loaded', async () => {
  const open = vi.fn()
  const own = createTable({ loadRows: () => Promise.reject(new TypeError('The server is away.')) })
  const data = [people[0]!, null, people[2]!]
  render(show({ table: own, mode: 'server', selectableRows: true, data, onRowDoubleClick: open }))
  act(() => own.setSelectedRows(['1']))
  screen.getByRole('grid').focus()
  await userEvent.keyboard('{ArrowDown}')
  expect(selected()).toEqual(['Öztürk'])
  await userEvent.keyboard('{Enter}')
  expect(open).toHaveBeenCalledExactlyOnceWith('1', expect.anything())
})
