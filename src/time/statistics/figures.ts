import { dayOf } from '../../i18n/dates.ts'

/** A line of a table of figures: one for each period, and their sum. */
interface FigureRow {
  id: string
  name: string
  figures: number[]
  sum: number
}

export interface FigureTable {
  /** The first days of the periods. */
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

/** What stands below the rows: their sums, period by period. */
export const totalRow = ({ periods, rows }: FigureTable, name = '') =>
  rowOf(
    '',
    name,
    periods.map((_, place) => sumOf(rows.map(({ figures }) => figures[place] ?? 0))),
  )

/** The least and the greatest figure: one of them is the longest. */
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
  /** The same customers, articles or cost centres in every column, each at its place. */
  rows: readonly (Row & { amount: number | null })[]
}
type Subject = { id: unknown; name?: string | null } | null | undefined

/** The server answers column by column. Who brought most stands first; what belongs to nobody has no id. */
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

/** Makes one row of what belongs to nobody; it also stands alone where nothing was sold at all. */
export function withOneForNobody(table: FigureTable, name: string): FigureTable {
  const [own, others] = [table.rows.filter(({ id }) => id), table.rows.filter(({ id }) => !id)]
  if (!table.periods.length || (own.length && !others.length)) return table
  return { ...table, rows: bySum([...own, totalRow({ ...table, rows: others }, name)]) }
}

interface SalesYear {
  start: string
  items: readonly { month: string; amount: number | null }[] | null
}

/** A row a year; the months of the first one stand for those of all. */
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

/** A row a figure; figures and months keep the order in which they came. */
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
