import type { TableConfig } from '../core/settings/catalogue.ts'
import type { TableState } from './grid/types.ts'
import { type ColumnConfig, EXPAND_COLUMN_ID, OBJECT_LOCK_COLUMN_ID, SELECTION_COLUMN_ID } from './schema.ts'

/** A stored layout as far as it is one: it may be damaged or come from an older version. */
export function readColumnLayout(stored: unknown): TableConfig | null {
  const { order, columns } = (stored ?? {}) as Record<keyof TableConfig, unknown>
  const known = Array.isArray(order) ? order.filter((id): id is string => typeof id === 'string') : undefined
  const changes = Object.entries(columns ?? {}).flatMap(([id, column]) => {
    const { width, hidden } = (column ?? {}) as Record<string, unknown>
    const change = {
      ...(typeof width === 'number' && width > 0 && { width }),
      ...(typeof hidden === 'boolean' && { hidden }),
    }
    return Object.keys(change).length > 0 ? [[id, change] as const] : []
  })
  return toLayout(known, changes)
}

const toLayout = (order: string[] | undefined, changes: (readonly [string, object])[]): TableConfig | null =>
  order || changes.length > 0
    ? { ...(order && { order }), ...(changes.length > 0 && { columns: Object.fromEntries(changes) }) }
    : null

/** Whether a column is the person's to arrange; the others come and go by themselves. */
export const isOwnColumn = (id: string) => ![SELECTION_COLUMN_ID, OBJECT_LOCK_COLUMN_ID, EXPAND_COLUMN_ID].includes(id)

/** The compiled columns as the person left them. What the list no longer has is skipped, what is new stands at the end. */
export function applyColumnLayout(columns: ColumnConfig[], layout: TableConfig | null): ColumnConfig[] {
  if (!layout) return columns
  const changed = columns.map((column) => {
    const { width = column.width, hidden = column.defaultHidden } = layout.columns?.[column.id] ?? {}
    return { ...column, width, defaultHidden: hidden }
  })
  const place = new Map(layout.order?.map((id, index) => [id, index]))
  return changed.sort((a, b) => (place.get(a.id) ?? place.size) - (place.get(b.id) ?? place.size))
}

type Arrangement = Pick<TableState, 'columnOrder' | 'hiddenColumns' | 'columnResizing'>

/** What is worth storing of a table's columns. Whatever was stored once stays stored; null when there is nothing. */
export function columnLayoutOf(
  columns: ColumnConfig[],
  { columnOrder, hiddenColumns, columnResizing }: Arrangement,
  stored: TableConfig | null,
): TableConfig | null {
  const ids = columns.map(({ id }) => id).filter(isOwnColumn)
  const known = columnOrder.filter((id) => ids.includes(id))
  const current = [...known, ...ids.filter((id) => !known.includes(id))]
  const order = stored?.order || current.join() !== ids.join() ? current : undefined

  const changes = columns
    .filter(({ id }) => isOwnColumn(id))
    .flatMap(({ id, width: defaultWidth, defaultHidden = false }) => {
      const before = stored?.columns?.[id]
      const width = columnResizing.columnWidths[id] ?? before?.width ?? defaultWidth
      const hidden = hiddenColumns.includes(id)
      const change = {
        ...((before?.width !== undefined || width !== defaultWidth) && { width }),
        ...((before?.hidden !== undefined || hidden !== defaultHidden) && { hidden }),
      }
      return Object.keys(change).length > 0 ? [[id, change] as const] : []
    })
  return toLayout(order, changes)
}
