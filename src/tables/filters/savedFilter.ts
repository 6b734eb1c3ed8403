import type { DataFilter } from '../../data/request.ts'
import { isEqual } from '../../lib/equal.ts'
import type { ListView, TableInstance } from '../grid/types.ts'
import { decodeOrRefuse, encodeListSettings, namesCustomFields, readListSettings } from '../listSettings.ts'

export interface SavedListFilter {
  id: number
  name: string
  userId: number
  global: boolean
  /** Its content as JSON. */
  filter: string | null
}

/** The JSON content of a saved filter. Other programs read it too. */
interface SavedContent {
  /** List settings as in an address, but with complete values. */
  filter: string
  visibleColumns: string[]
  groupBy: string[]
}

export function describeList({ filters, sortBy, groupBy }: ListView, visibleColumns: string[]): string {
  const filter = filters.map(({ id, value }) => ({ id, value: value.value }))
  const content: SavedContent = { filter: encodeListSettings({ filter, sort: sortBy }), visibleColumns, groupBy }
  return JSON.stringify(content)
}

/**
 * Reads a saved filter. Other programs also write saved filters, so some conditions may be unreadable. They stay in the
 * result, because the list must refuse them instead of showing too many records.
 */
export function readSavedFilter(
  text: string | null,
  { listColumns, defaultSort }: Pick<TableInstance, 'listColumns' | 'defaultSort'>,
): ListView & { visibleColumns?: string[] } {
  const { filter, visibleColumns, groupBy } = parse(text)
  const isGroupable = (id: string) => listColumns.some((column) => column.id === id && column.groupable !== false)
  return {
    // Other programs store no filter if closed records are shown.
    ...readListSettings(settingsOf(filter), listColumns, { defaultSort, hidesClosed: false }),
    groupBy: Array.isArray(groupBy) ? groupBy.map(String).filter(isGroupable) : [],
    visibleColumns: Array.isArray(visibleColumns) ? visibleColumns.map(String) : undefined,
  }
}

const settingsOf = (filter: unknown) => decodeOrRefuse(String(filter ?? ''))

/** Whether the filter can only be read after the custom fields are loaded. */
export const needsCustomFields = (text: string | null) => namesCustomFields(settingsOf(parse(text).filter))

function parse(text: string | null): { [key in keyof SavedContent]?: unknown } {
  try {
    return JSON.parse(text || '{}') ?? {}
  } catch {
    return { filter: text }
  }
}

/** Whether the list currently shows what was saved: the same conditions, sort order and groups. */
export function isInForce(
  { filters, sortBy, groupBy }: ListView,
  { view, toFilter }: Pick<TableInstance, 'view' | 'toFilter'>,
) {
  const [saved, now] = [filters, view.filters].map((filters) => toFilter(filters).filter)
  const conditions = (filter: DataFilter) => filter.map((item) => JSON.stringify(item)).sort()
  if (!saved || !now || !isEqual([sortBy, groupBy], [view.sortBy, view.groupBy])) return false
  return isEqual(conditions(saved), conditions(now))
}
