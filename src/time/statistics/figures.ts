import { dayOf } from '../../i18n/dates.ts'

/** A table row with a figure for each period, and their sum. */
interface FigureRow {
  id: string
  name: string
  figures: number[]
  sum: number
}

export interface FigureTable {
  /** The first day of each period. */
  periods: string[]
  rows: FigureRow[]
}

const sumOf = (figures: readonly number[]) => figures.reduce((sum, figure) => sum + figure, 0)

const rowOf = (id: unknown, name: string, figures: number[]): FigureRow => ({
  id: String(id),
  name,
  figures,
  sum: sumOf(figures),
})

/** The total row, which sums up each period. */
export const totalRow = ({ periods, rows }: FigureTable, name = '') =>
  rowOf(
    '',
    name,
    periods.map((_, place) => sumOf(rows.map(({ figures }) => figures[place] ?? 0))),
  )

/** The lowest and the highest figure: one of them has the longest text. */
export function extremes(lines: readonly (readonly number[])[]) {
  let [least, greatest] = [0, 0]
  for (const figures of lines)
    for (const figure of figures) {
      if (figure < least) least = figure
      if (figure > greatest) greatest = figure
    }
  return [least, greatest]
}

interface SalesColumn<Row> {
  rangeStart: string
  /** Every column has the same customers, articles or cost centres in the same order. */
  rows: readonly (Row & { amount: number | null })[]
}
type Subject = { id: unknown; name?: string | null } | null | undefined

/** Converts the server's columns to rows, the highest sum first. Sales without a subject get an empty id. */
export function salesBySubject<Row>(
  answer: readonly SalesColumn<Row>[] | null | undefined,
  subjectOf: (row: Row) => Subject,
): FigureTable {
  const columns = (answer ?? []).toSorted((a, b) => Date.parse(a.rangeStart) - Date.parse(b.rangeStart))
  const rows = (columns[0]?.rows ?? []).map((row, place) => {
    const { id = '', name } = subjectOf(row) ?? {}
    return rowOf(
      id,
      name ?? '',
      columns.map(({ rows }) => rows[place]?.amount ?? 0),
    )
  })
  return { periods: columns.map(({ rangeStart }) => rangeStart), rows: bySum(rows) }
}

const bySum = (rows: FigureRow[]) => rows.toSorted((a, b) => b.sum - a.sum)

/** Joins all sales without a subject in one row, which is also shown if there were no sales at all. */
export function withOneForNobody(table: FigureTable, name: string): FigureTable {
  const [own, others] = [table.rows.filter(({ id }) => id), table.rows.filter(({ id }) => !id)]
  if (!table.periods.length || (own.length && !others.length)) return table
  return { ...table, rows: bySum([...own, totalRow({ ...table, rows: others }, name)]) }
}

interface SalesYear {
  start: string
  items: readonly { month: string; amount: number | null }[] | null
}

/** Makes a row for each year. The column titles are the months of the first year. */
export const salesByYear = (years: readonly SalesYear[]): FigureTable => ({
  periods: (years[0]?.items ?? []).map(({ month }) => month),
  rows: years.map(({ start, items }) => {
    const year = dayOf(start)?.slice(0, 4) ?? ''
    return rowOf(
      year,
      year,
      (items ?? []).map(({ amount }) => amount ?? 0),
    )
  }),
})

interface KeyFigure {
  figure: string
  year: number
  month: number
  value: number | null
}

/** Makes a row for each figure. Figures and months keep the server's order. */
export function keyFigures(records: readonly KeyFigure[]): FigureTable {
  const monthOf = ({ year, month }: KeyFigure) => `${year}-${String(month).padStart(2, '0')}-01`
  const periods = [...new Set(records.map(monthOf))]
  const names = [...new Set(records.map(({ figure }) => figure))]
  return {
    periods,
    rows: names.map((name) =>
      rowOf(
        name,
        name,
        periods.map((period) =>
          sumOf(
            records
              .filter((record) => record.figure === name && monthOf(record) === period)
              .map(({ value }) => value ?? 0),
          ),
        ),
      ),
    ),
  }
}
