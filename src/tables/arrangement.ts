import type { TableConfig } from '../core/settings/catalogue.ts'
import type { Column } from './columns.ts'

/** Reads the valid parts of a stored column arrangement. It may be damaged or come from an older version. */
export function readArrangement(stored: unknown): TableConfig | null {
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
  if (!known && !changes.length) return null
  return { ...(known && { order: known }), ...(changes.length > 0 && { columns: Object.fromEntries(changes) }) }
}

/** Applies the user's arrangement. Columns that the list no longer has are skipped; new ones come last. */
export function arrange<C extends Column>(columns: readonly C[], arrangement: TableConfig | null | undefined): C[] {
  const changed = columns.map((column) => {
    const change = arrangement?.columns?.[column.id]
    return change && !column.fixed ? { ...column, ...change } : column
  })
  const place = new Map(arrangement?.order?.map((id, index) => [id, index]))
  const rank = ({ id, sticky }: Column) => [sticky ? { left: -1, right: 1 }[sticky] : 0, place.get(id) ?? place.size]
  return changed.sort((a, b) => {
    const [[sideA, placeA], [sideB, placeB]] = [rank(a), rank(b)] as [[number, number], [number, number]]
    // Sticky columns stay at their edge in any order.
    return sideA - sideB || placeA - placeB
  })
}

/** Adds changes of some columns to an arrangement. Only what the user changed is stored. */
export const withColumns = (
  arrangement: TableConfig | null | undefined,
  changes: Record<string, { width?: number; hidden?: boolean }>,
): TableConfig => ({
  ...arrangement,
  columns: Object.entries(changes).reduce(
    (columns, [id, change]) => ({ ...columns, [id]: { ...columns[id], ...change } }),
    arrangement?.columns ?? {},
  ),
})
