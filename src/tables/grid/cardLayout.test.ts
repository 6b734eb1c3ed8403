import { expect, test } from 'vitest'
import { filledColumns } from './cardLayout.ts'
import type { GridColumn } from './types.ts'

test('a line of a card skips an amount of 0, because its cell is empty', () => {
  const columns = {
    number: { id: 'number', title: '' } as GridColumn,
    total: { id: 'total', title: '', cellType: 'Currency' } as GridColumn,
  }
  const shown = (record: object) =>
    filledColumns({ key: 'info', title: '', columns: ['number', 'total'] }, { id: 1, ...record }, columns)
  expect(shown({ number: 0, total: 12.5 })).toEqual(['number', 'total'])
  expect(shown({ number: '20351', total: 0 })).toEqual(['number'])
  expect(shown({ number: '', total: null })).toEqual([])
})
