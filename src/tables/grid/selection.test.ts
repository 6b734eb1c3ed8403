// @vitest-environment node
import { expect, test } from 'vitest'
import { type SelectionClick, type SelectionRules, selectByClick } from './selection.ts'
import { createTable } from './table.ts'
import { type LastClick } from './types.ts'

const rowIds = ['1', '2', '3', '4', '5', '6', '7', '8', '9']
const plain = { ctrl: false, shift: false, toggles: false }
const on = (rowId: string): LastClick => ({ rowId, selected: true })

interface Case {
  selected?: string[]
  last?: LastClick
  click: Partial<SelectionClick> & { rowId: string }
  rules?: Partial<SelectionRules>
  /** Undefined if the click changes nothing. */
  result: string[] | undefined
}

const cases: Record<string, Case> = {
  'a plain click selects one row': { selected: ['1', '2'], click: { rowId: '3' }, result: ['3'] },
  'ctrl adds a row': { selected: ['1'], click: { rowId: '3', ctrl: true }, result: ['1', '3'] },
  'ctrl takes a row out': { selected: ['1', '3'], click: { rowId: '3', ctrl: true }, result: ['1'] },
  'the check box keeps the rest': { selected: ['1'], click: { rowId: '3', toggles: true }, result: ['1', '3'] },
  'shift selects a range in either direction': {
    selected: ['7'],
    last: on('7'),
    click: { rowId: '5', shift: true },
    result: ['5', '6', '7'],
  },
  'shift without an earlier click begins with the first row': {
    click: { rowId: '2', shift: true },
    result: ['1', '2'],
  },
  'ctrl and shift add a range': {
    selected: ['1', '3'],
    last: on('3'),
    click: { rowId: '5', shift: true, ctrl: true },
    result: ['1', '3', '4', '5'],
  },
  'after a row was taken out, ctrl and shift take a range out': {
    selected: ['1', '4', '5', '6'],
    last: { rowId: '3', selected: false },
    click: { rowId: '5', shift: true, ctrl: true },
    result: ['1', '6'],
  },
  'ctrl and shift without an earlier click do nothing': {
    click: { rowId: '5', shift: true, ctrl: true },
    result: undefined,
  },
  'a range from a row that is gone is only the clicked row': {
    selected: ['1'],
    last: on('gone'),
    click: { rowId: '5', shift: true },
    result: ['5'],
  },
  'where one row can be selected, keys do not matter': {
    selected: ['1'],
    click: { rowId: '3', ctrl: true },
    rules: { multiple: false },
    result: ['3'],
  },
  'where only ctrl takes out, a click on a selected row does nothing': {
    selected: ['1', '3'],
    click: { rowId: '3' },
    rules: { ctrlOnly: true },
    result: undefined,
  },
  'nor does its check box': {
    selected: ['1', '3'],
    click: { rowId: '3', toggles: true },
    rules: { ctrlOnly: true },
    result: undefined,
  },
  'but ctrl does': {
    selected: ['1', '3'],
    click: { rowId: '3', ctrl: true },
    rules: { ctrlOnly: true },
    result: ['1'],
  },
}

test.each(Object.entries(cases))('%s', (_, { selected = [], last, click, rules, result }) => {
  const after = selectByClick({ selected, last }, { ...plain, ...click }, rowIds, { multiple: true, ...rules })
  expect(after?.selected.toSorted()).toEqual(result)
})

test('a row is not added to those that a search has hidden', () => {
  const table = createTable({ data: [{ id: 1 }, { id: 2 }] })
  table.setSelectedRows(['1'])
  table.receive({ data: [{ id: 2 }] })
  table.toggleRowSelected('2')
  expect(table.state.selectedRowIds).toEqual({ 2: true })
})
