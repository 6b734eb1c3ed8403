import type { TableState } from './grid/types.ts'
import { type ColumnConfig, EXPAND_COLUMN_ID, OBJECT_LOCK_COLUMN_ID, SELECTION_COLUMN_ID } from './schema.ts'

/** What a person changed about a list's columns; what is absent is as the schema has it. */
export interface ColumnLayout {
  order?: string[]
  columns?: Record<string, { width?: number; hidden?: boolean }>
}

/** Columns that come and go by themselves; nobody's layout holds them. */
const own = (id: string) => ![SELECTION_COLUMN_ID, OBJECT_LOCK_COLUMN_ID, EXPAND_COLUMN_ID].includes(id)

/** The compiled columns as the person left them. What the list no longer has is skipped, what is new stands at the end. */
export function applyColumnLayout(columns: ColumnConfig[], layout: ColumnLayout | null): ColumnConfig[] {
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
  stored: ColumnLayout | null,
): ColumnLayout | null {
  const ids = columns.map(({ id }) => id).filter(own)
  const known = columnOrder.filter((id) => ids.includes(id))
  const current = [...known, ...ids.filter((id) => !known.includes(id))]
  const order = stored?.order || current.join() !== ids.join() ? current : undefined

  const changes = columns
    .filter(({ id }) => own(id))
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
  if (!order && changes.length === 0) return null
  return { ...(order && { order }), ...(changes.length > 0 && { columns: Object.fromEntries(changes) }) }
}
