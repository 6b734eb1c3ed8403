/*
 * Checks the calculations behind the statistics with plain data: when a business year begins and
 * what it is called, how a change in percent is shown, and how the server's answers become tables.
 * The table tests pass small answers through the converting functions and compare periods, figures
 * and sums. Tables of sales by subject also go on to the total row, or to the row for sales
 * without a subject.
 */
import { DateTime } from 'luxon'
import { expect, test } from 'vitest'
import { businessYearLabel, businessYearStart } from './businessYear.ts'
import { keyFigures, salesBySubject, salesByYear, totalRow, withOneForNobody } from './figures.ts'
import { trendOf } from './trend.ts'

// In March a year that begins in April is still the one of 2025, so it is called 25/26. A year
// that begins in January needs only one number, and without a configured month that number has
// four digits.
test.each([
  { day: '2026-03-15', firstMonth: 4, start: '2025-04-01', labels: ['25/26', '24/25'] },
  { day: '2026-05-01', firstMonth: 4, start: '2026-04-01', labels: ['26/27', '25/26'] },
  { day: '2026-09-30', firstMonth: 10, start: '2025-10-01', labels: ['25/26', '24/25'] },
  { day: '2026-10-01', firstMonth: 10, start: '2026-10-01', labels: ['26/27', '25/26'] },
  { day: '2026-12-31', firstMonth: 1, start: '2026-01-01', labels: ['26', '25'] },
  { day: '2026-12-31', firstMonth: undefined, start: '2026-01-01', labels: ['2026', '2025'] },
])('on $day a business year with first month $firstMonth began on $start', ({ day, firstMonth, start, labels }) => {
  const date = DateTime.fromISO(day)
  expect(businessYearStart(date, firstMonth).toISODate()).toBe(start)
  expect([0, 1].map((back) => businessYearLabel(date, firstMonth, back))).toEqual(labels)
})

// Digits and arrow depend on the unrounded number: 9.96 is below 10, so it keeps one decimal and
// the slanted arrow although its text reads 10,0. The limits of "even" are exclusive, so -1
// already counts as down.
test.each([
  [12.4, '12', 'up', 0],
  [10, '10', 'up', 0],
  [9.96, '10,0', 'up', 45],
  [0.5, '0,5', 'even', 90],
  [-1, '-1,0', 'down', 135],
  [-10, '-10', 'down', 180],
  ['Infinity', '∞', 'up', 0],
  ['-Infinity', '-∞', 'down', 180],
])('formats a change of %s percent as "%s" with the arrow %s', (change, text, tone, turn) =>
  expect(trendOf(change)).toEqual({ text, tone, turn }),
)
// Null has to become NaN first, because Number(null) is 0 and would be shown as an even change.
test.each([null, undefined, 'NaN'])('shows nothing for a missing change (%s)', (change) =>
  expect(trendOf(change)).toBeUndefined(),
)

/**
 * Makes one column of the server's answer. A null id gives a row without a subject.
 */
const column = (rangeStart: string, ...sales: [id: number | null, amount: number | null][]) => ({
  rangeStart,
  rows: sales.map(([id, amount]) => ({ amount, of: id === null ? null : { id, name: `Nr. ${id}` } })),
})
const of = ({ of }: ReturnType<typeof column>['rows'][number]) => of

// May is passed before April, and null amounts count as 0: Nr. 1 has 20.5 + 10 = 30.5.
test('sorts months by date and rows by sum, and adds up both', () => {
  const table = salesBySubject(
    [column('2026-05-01', [1, 10], [2, null], [3, 300]), column('2026-04-01', [1, 20.5], [2, -7], [3, null])],
    of,
  )
  expect(table.periods).toEqual(['2026-04-01', '2026-05-01'])
  expect(table.rows.map(({ name, figures, sum }) => [name, figures, sum])).toEqual([
    ['Nr. 3', [0, 300], 300],
    ['Nr. 1', [20.5, 10], 30.5],
    ['Nr. 2', [-7, 0], -7],
  ])
  // April is 0 + 20.5 - 7 = 13.5, and May is 300 + 10 + 0 = 310.
  expect(totalRow(table)).toMatchObject({ figures: [13.5, 310], sum: 323.5 })
  expect(salesBySubject(undefined, of)).toEqual({ periods: [], rows: [] })
})

test('joins sales without a cost centre in one row, even if there were no sales', () => {
  const rowsOf = (...sales: [number | null, number][]) =>
    withOneForNobody(salesBySubject([column('2026-04-01', ...sales)], of), 'ohne').rows.map(({ name, sum }) => [
      name,
      sum,
    ])
  // The three rows without a subject give 100 + 50 - 20 = 130, which puts the joined row above the
  // 80.
  expect(rowsOf([null, 100], [1, 80], [null, 50], [null, -20])).toEqual([
    ['ohne', 130],
    ['Nr. 1', 80],
  ])
  expect(rowsOf([1, 80])).toEqual([['Nr. 1', 80]])
  // The period exists but has no rows, so a row with 0 appears. Without any period the table would
  // stay empty.
  expect(rowsOf()).toEqual([['ohne', 0]])
})

test('uses the months of the first year for all years', () => {
  const months = ['2026-04-01T00:00:00', '2026-05-01T00:00:00']
  const year = (start: string, ...amounts: (number | null)[]) => ({
    start,
    items: amounts.map((amount, place) => ({ month: months[place]!, amount })),
  })
  // Years keep the given order, although 2025 has the higher sum.
  const table = salesByYear([year('2026-04-01T00:00:00', 1, null), year('2025-04-01T00:00:00', 3, 4)])
  expect(table.periods).toEqual(months)
  expect(table.rows.map(({ name, figures, sum }) => [name, figures, sum])).toEqual([
    ['2026', [1, 0], 1],
    ['2025', [3, 4], 7],
  ])
})

test("keeps the server's order of key figures, and adds up two figures of one month", () => {
  const figure = (figure: string, month: number, value: number) => ({ figure, year: 2026, month, value })
  // December stays before January because it occurs first. Its two sales figures give 5 + 1 = 6,
  // and the missing costs of January count as 0.
  const { periods, rows } = keyFigures([
    figure('Umsatz', 12, 5),
    figure('Kosten', 12, -3),
    figure('Umsatz', 1, 7),
    figure('Umsatz', 12, 1),
  ])
  expect(periods).toEqual(['2026-12-01', '2026-01-01'])
  expect(rows.map(({ name, figures }) => [name, figures])).toEqual([
    ['Umsatz', [6, 7]],
    ['Kosten', [-3, 0]],
  ])
})
