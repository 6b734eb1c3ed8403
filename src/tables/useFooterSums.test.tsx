import { render } from '@testing-library/react'
import { expect, test } from 'vitest'
import type { Column } from './columns.ts'
import { TableFooter } from './grid/TableFooter.tsx'
import { createTable } from './grid/table.ts'
import { sumsOf } from './useFooterSums.ts'

const columns: Column[] = [
  { id: 'value', cell: { type: 'Currency', hideUnit: true, currencyField: 'currency.name' } },
  { id: 'value2', accessor: 'value', cell: { type: 'Currency', courseField: 'course' } },
  { id: 'fee', cell: 'Currency' },
]

/** What the server answers for the records of one currency and one rate. */
const group = (currency: string, course: string, value: string) => ({
  data: [
    { alias: 'currency.name', aggregationType: null, value: currency },
    { alias: 'course', aggregationType: null, value: course },
    { alias: 'course', aggregationType: 'MIN', value: course },
    { alias: 'value', aggregationType: 'SUM', value },
    { alias: 'fee', aggregationType: 'SUM', value: '1,5' },
  ],
})

test.each([
  ['one currency', [group('€', '1', '1000'), group('€', '1', '999,5')], '1.999,50 €|1.999,50 €|3,00 €'],
  ['dollars at two rates', [group('USD', '0,9', '100'), group('USD', '0,8', '50')], '150,00 $|130,00 €|3,00 €'],
  ['records without a currency', [group('EUR', '1', '1000'), group('', '1', '1')], '1.001,00 €|1.001,00 €|3,00 €'],
  ['several currencies', [group('€', '1', '1000'), group('CHF', '1,1', '100')], '|1.110,00 €|3,00 €'],
  ['a currency without a rate', [group('€', '1', '1000'), group('CHF', '', '100')], '|1.000,00 €Teilsumme|3,00 €'],
  ['no records', [], '||'],
])('the sums of %s', (_, groups, text) => {
  const table = createTable({ columns })
  const { container } = render(<TableFooter columns={table.columns} sums={sumsOf(columns, groups)} />)
  const cells = [...container.querySelectorAll('[role=gridcell]')].map((cell) => cell.textContent)
  expect(cells.join('|').replaceAll('\u00a0', ' ')).toBe(text)
})
