import { type ColumnDef, useTable } from '@tanstack/react-table'
import { useLayoutEffect, useMemo, useState } from 'react'
import { valueAt } from '../../lib/paths.ts'
import { features } from './engine.ts'
import { createTableInstance } from './tableInstance.ts'
import type { ColumnSort, GridColumnDef, TableInitialState, TableRecord } from './types.ts'

export interface TableEngineOptions {
  columns: GridColumnDef[]
  data: readonly (TableRecord | null | undefined)[]
  /** "server": the data come sorted and filtered. */
  mode?: 'server' | 'client'
  /** The data hold groups that the server made. */
  manualGroupBy?: boolean
  initialSortBy?: ColumnSort[]
  defaultHidden?: string[]
  initialState?: TableInitialState
}

/** Sets up the engine of one table; whoever uses it sees the instance alone. It also serves tables that draw themselves. */
export function useTableEngine({
  columns,
  data,
  mode,
  manualGroupBy,
  initialSortBy = [],
  defaultHidden = [],
  initialState = {},
}: TableEngineOptions) {
  const engineColumns = useMemo(() => columns.map(toEngineColumn), [columns])
  const [start] = useState(() => ({
    sorting: initialSortBy,
    columnFilters: initialState.filters ?? [],
    rowSelection: initialState.selectedRowIds ?? {},
    columnVisibility: Object.fromEntries(defaultHidden.map((id) => [id, false])),
  }))
  const table = useTable({
    features,
    columns: engineColumns,
    defaultColumn: { filterFn: 'text', sortFn: 'value' },
    data: data as TableRecord[],
    initialState: start,
    getRowId: getTableRowId,
    columnResizeMode: 'onChange',
    manualFiltering: mode === 'server',
    manualSorting: mode === 'server',
    manualGrouping: manualGroupBy,
    groupedColumnMode: false,
    autoResetAll: false,
  })
  // another list of columns brings its own widths
  const { setColumnSizing } = table
  useLayoutEffect(
    () => setColumnSizing((sizes) => (Object.keys(sizes).length ? {} : sizes)),
    [setColumnSizing, columns],
  )
  const [instance] = useState(() => createTableInstance(table, start.rowSelection))
  return instance
}

/** Under a group the path of the group stands before the row's own part. */
export function getTableRowId(record: TableRecord, index: number, parent?: { id: string }) {
  const own = String(record.id || (record.primaryKey ?? record.meta?.groupByVal ?? `r${index}`))
  return parent ? `${parent.id}.${own}` : own
}

const MIN_COLUMN_WIDTH = 50
const DEFAULT_COLUMN_WIDTH = 150

function toEngineColumn(column: GridColumnDef): ColumnDef<typeof features, TableRecord> {
  const { accessor, width = DEFAULT_COLUMN_WIDTH } = column
  const id = column.id ?? (typeof accessor === 'string' ? accessor : String(column.Header))
  return {
    id,
    accessorFn: typeof accessor === 'function' ? accessor : (record) => valueAt(record, accessor ?? id),
    size: width,
    minSize: column.minWidth ?? Math.min(width, MIN_COLUMN_WIDTH),
    maxSize: column.maxWidth,
    meta: { ...column, id },
  }
}
