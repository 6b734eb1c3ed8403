import { valueAt } from '../../lib/paths.ts'
import type { Column, TableRecord } from '../columns.ts'
import type { ColumnFilterEntry, ColumnSort, GridRow, RowIds } from './types.ts'

type Records = readonly (TableRecord | null | undefined)[]

/** A record stays selected when it moves to another group, so only groups and placeholders are named by their path. */
function getTableRowId(record: TableRecord, index: number, parent?: { id: string }) {
  const own = record.id || record.primaryKey
  return own == null ? `${parent?.id ?? ''}/${record.meta?.groupByVal ?? `r${index}`}` : String(own)
}

export const readCell = ({ accessor, id }: Pick<Column, 'accessor' | 'id'>, record: TableRecord) =>
  typeof accessor === 'function' ? accessor(record) : valueAt(record, accessor ?? id)

/**
 * Builds the rows of lists that load page by page. A record at the same index keeps its row, so a new page renders only
 * its own rows. A record that is not loaded has no row.
 */
export function rowKeeper() {
  let data: Records = []
  let rows: GridRow[] = []
  return (next: Records, idOf?: (record: TableRecord) => string) => {
    if (next !== data) rows = buildRows(next, data, rows, idOf)
    data = next
    return rows
  }
}

function buildRows(
  records: Records,
  before: Records,
  rowsBefore: GridRow[],
  idOf: ((record: TableRecord) => string) | undefined,
  depth = 0,
  parent?: GridRow,
) {
  const rows = new Array<GridRow>(records.length)
  records.forEach((original, index) => {
    if (!original) return
    if (before[index] === original && rowsBefore[index]) {
      rows[index] = rowsBefore[index]
      return
    }
    const id = idOf?.(original) ?? getTableRowId(original, index, parent)
    const row: GridRow = { id, index, depth, original, subRows: [] }
    if (original.subRows) row.subRows = buildRows(original.subRows, [], [], idOf, depth + 1, row)
    rows[index] = row
  })
  return rows
}

/**
 * Keeps selected rows that are no longer loaded, for example because the user renamed the record and it moved. They
 * keep the last known record until the user changes the selection.
 */
export function selectionKeeper() {
  let kept: GridRow[] = []
  return (ids: readonly string[], loaded: ReadonlyMap<string, GridRow>, elsewhere: GridRow[]) => {
    const others = new Map([...kept, ...elsewhere].map((row) => [row.id, row]))
    kept = ids.flatMap((id) => loaded.get(id) ?? others.get(id) ?? [])
    return kept
  }
}

/** All rows, including those in closed groups. */
export const allRows = (rows: GridRow[]): GridRow[] => rows.flatMap((row) => [row, ...allRows(row.subRows)])

/** The visible rows: each open group is followed by its rows. */
export function openRows(rows: GridRow[], expanded: RowIds): GridRow[] {
  // Copying many rows is slow, and most lists have no open groups.
  if (!rows.some((row) => expanded[row.id])) return rows
  return rows.flatMap((row) => [row, ...(expanded[row.id] ? openRows(row.subRows, expanded) : [])])
}

const collator = new Intl.Collator('de', { numeric: true })

/** Sorts numbers by value and everything else as German text. Empty values come last in both directions. */
export function sortRows(rows: GridRow[], sort: ColumnSort | undefined, columns: readonly Column[]) {
  const column = columns.find(({ id }) => id === sort?.id)
  if (!sort || !column) return rows
  const sign = sort.desc ? -1 : 1
  return [...rows].sort((a, b) => {
    const [x, y] = [readCell(column, a.original), readCell(column, b.original)]
    if (x == null || y == null) return Number(x == null) - Number(y == null)
    return sign * (typeof x === 'number' && typeof y === 'number' ? x - y : collator.compare(String(x), String(y)))
  })
}

/** Keeps the rows whose values start with the filter texts. */
export function filterRows(rows: GridRow[], filters: ColumnFilterEntry[], columns: readonly Column[]) {
  const wanted = filters.flatMap(({ id, value }) => {
    const column = columns.find((other) => other.id === id)
    return column ? [{ column, text: String(value.value).toLowerCase() }] : []
  })
  if (!wanted.length) return rows
  return rows.filter(({ original }) =>
    wanted.every(({ column, text }) =>
      String(readCell(column, original) ?? '')
        .toLowerCase()
        .startsWith(text),
    ),
  )
}

/** Builds groups in the server's format. Whole numbers come first, because objects order their keys that way. */
export function groupRows(
  rows: GridRow[],
  [id, ...others]: readonly string[],
  columns: readonly Column[],
  parent?: GridRow,
): GridRow[] {
  const column = columns.find((other) => other.id === id)
  if (!id || !column) return rows
  const groups: Record<string, GridRow[]> = Object.create(null)
  for (const row of rows) (groups[String(readCell(column, row.original))] ??= []).push(row)
  return Object.entries(groups).map(([value, members], index) => {
    const original = {
      isGrouped: true,
      meta: { groupByID: id, groupByVal: value, groupByLabel: value, groupByTotalCount: members.length },
    }
    const row: GridRow = {
      id: getTableRowId(original, index, parent),
      index,
      depth: parent ? parent.depth + 1 : 0,
      original,
      subRows: [],
    }
    row.subRows = groupRows(members, others, columns, row)
    return row
  })
}

/** The ids of the loaded records in these rows and their groups. */
export const recordIds = (rows: GridRow[]): string[] =>
  rows.flatMap((row) => {
    if (!row || row.original.skeleton) return []
    return row.original.isGrouped ? recordIds(row.subRows) : [row.id]
  })
