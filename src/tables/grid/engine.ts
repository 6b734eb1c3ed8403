import {
  columnFilteringFeature,
  columnGroupingFeature,
  columnOrderingFeature,
  columnResizingFeature,
  columnSizingFeature,
  columnVisibilityFeature,
  constructRow,
  createExpandedRowModel,
  createFilteredRowModel,
  createGroupedRowModel,
  createSortedRowModel,
  type Row,
  type RowModel,
  rowExpandingFeature,
  rowSelectionFeature,
  rowSortingFeature,
  type Table,
  type TableFeature,
  tableFeatures,
} from '@tanstack/react-table'
import type { EditModeConfig, GridColumnDef, TableRecord } from './types.ts'

// biome-ignore lint/suspicious/noExplicitAny: row models are part of the features whose type they would need
type Features = any
type AnyTable = Table<Features, TableRecord>
type AnyRow = Row<Features, TableRecord>
type AnyModel = RowModel<Features, TableRecord>

/**
 * Rows for lists that load page by page: a row lives as long as its record stays at its place, so a new page costs only
 * its own rows, and what is on screen is not drawn again. What is not loaded yet has no row.
 */
const keepRows = () => (table: AnyTable) => {
  let data: readonly TableRecord[] = []
  let model: AnyModel | undefined

  const build = (
    records: readonly TableRecord[],
    before: readonly TableRecord[],
    rowsBefore: AnyRow[],
    depth: number,
    parent?: AnyRow,
  ) => {
    const rows = new Array<AnyRow>(records.length)
    records.forEach((record, index) => {
      if (!record) return
      if (before[index] === record && rowsBefore[index]) {
        rows[index] = rowsBefore[index]
        return
      }
      const row = constructRow(table, table.getRowId(record, index, parent), record, index, depth, [], parent?.id)
      if (record.subRows) row.subRows = build(record.subRows, [], [], depth + 1, row)
      rows[index] = row
    })
    return rows
  }

  return () => {
    const next = table.options.data as readonly TableRecord[]
    if (model && next === data) return model
    const rows = build(next, data, model?.rows ?? [], 0)
    data = next
    model = lazyModel(rows)
    return model
  }
}

/** Lists of all rows are made when someone asks: scrolling never does. */
function lazyModel(rows: AnyRow[]): AnyModel {
  let flatRows: AnyRow[] | undefined
  let rowsById: Record<string, AnyRow> | undefined
  const flatten = (list: AnyRow[]): AnyRow[] => list.flatMap((row) => [row, ...flatten(row.subRows)])
  return {
    rows,
    get flatRows() {
      return (flatRows ??= flatten(rows))
    },
    get rowsById() {
      return (rowsById ??= Object.fromEntries(this.flatRows.map((row) => [row.id, row])))
    },
  }
}

/** Groups made here look like those that the server delivers, whole numbers first. */
const groupRows = () => (table: AnyTable) => {
  const getModel = createGroupedRowModel<Features, TableRecord>()(table)
  const describe = (rows: AnyRow[]): AnyRow[] => {
    const groups = rows as (AnyRow & { groupingColumnId?: string; groupingValue?: unknown; leafRows?: AnyRow[] })[]
    if (!groups[0]?.groupingColumnId) return rows
    const isIndex = (row: (typeof groups)[number]) => /^(0|[1-9]\d*)$/.test(String(row.groupingValue))
    const numbered = groups.filter(isIndex).sort((a, b) => Number(a.groupingValue) - Number(b.groupingValue))
    return [...numbered, ...groups.filter((row) => !isIndex(row))].map((row, index) => {
      const text = String(row.groupingValue)
      row.index = index
      row.original = {
        isGrouped: true,
        meta: {
          groupByID: row.groupingColumnId,
          groupByVal: text,
          groupByLabel: text,
          groupByTotalCount: row.leafRows?.length ?? 0,
        },
      }
      row.subRows = describe(row.subRows)
      return row
    })
  }
  let source: AnyModel | undefined
  let model: AnyModel | undefined
  return () => {
    const next = getModel()
    if (!model || next !== source) {
      source = next
      model = lazyModel(describe(next.rows))
    }
    return model
  }
}

type Valued = { getValue: (columnId: string) => unknown }

const collator = new Intl.Collator('de', { numeric: true })

/** Numbers by size, everything else as texts in German order; what is missing comes last. */
function sortByValue(a: Valued, b: Valued, columnId: string) {
  const [x, y] = [a.getValue(columnId), b.getValue(columnId)]
  if (x == null || y == null) return Number(x == null) - Number(y == null)
  return typeof x === 'number' && typeof y === 'number' ? x - y : collator.compare(String(x), String(y))
}

/** Keeps a row whose value begins with the text of the filter. */
function filterByText(row: Valued, columnId: string, filter: { value?: unknown } | string) {
  const value = row.getValue(columnId)
  const wanted = typeof filter === 'string' ? filter : filter.value
  return value == null || String(value).toLowerCase().startsWith(String(wanted).toLowerCase())
}

/** Which cells are being edited: one more piece of the engine's state. */
const editModeFeature: TableFeature = {
  getInitialState: (state) => ({ editMode: null, ...state }),
}
declare module '@tanstack/react-table' {
  interface Plugins {
    editModeFeature: TableFeature
  }
  interface TableState_FeatureMap {
    editModeFeature: { editMode: EditModeConfig | null }
  }
}

export const features = tableFeatures({
  columnFilteringFeature,
  columnGroupingFeature,
  columnOrderingFeature,
  columnResizingFeature,
  columnSizingFeature,
  columnVisibilityFeature,
  rowExpandingFeature,
  rowSelectionFeature,
  rowSortingFeature,
  editModeFeature,
  columnMeta: {} as GridColumnDef & { id: string },
  coreRowModel: keepRows(),
  filteredRowModel: createFilteredRowModel(),
  groupedRowModel: groupRows(),
  sortedRowModel: createSortedRowModel(),
  expandedRowModel: createExpandedRowModel(),
  filterFns: { text: filterByText },
  sortFns: { value: sortByValue },
})
