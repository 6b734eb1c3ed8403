import { useEffect, useEffectEvent, useMemo, useState } from 'react'
import { storedCustomValue } from '../data/customFields.tsx'
import {
  type CustomFieldInfo,
  customFieldKey,
  isCustomField,
  useCustomFieldsContext,
} from '../data/customFieldsContext.ts'
import { useEntityEvents } from '../data/events.tsx'
import type { AnyRequest, DataFilter } from '../data/request.ts'
import { useDataProvider, WHOLE_LIST } from '../data/useDataProvider.ts'
import { useIsScreenFrom } from '../lib/dom.ts'
import { valueAt } from '../lib/paths.ts'
import type { TableRecord } from './columns.ts'
import { keepSelected } from './grid/selection.ts'
import type { TableInputs, TableInstance } from './grid/types.ts'
import { recordRow, selectAwaited } from './grid/useRowEvents.ts'
import { useTableValue } from './grid/useTable.tsx'
import { tellHidden } from './tellHidden.tsx'

interface Options {
  request: AnyRequest
  data: TableInputs['data']
  isGrouped: boolean
  /** The rows are those of the request. */
  isAnswered: boolean
  /** A new record does not replace the selection. */
  keepsPlace?: boolean
  /** A preview shows the selected record. */
  hasPreview?: boolean
}

/**
 * Selects new records, scrolls to them, and deselects records that the list no longer contains. A single record in the
 * preview stays until the user selects or searches something else, and so do several after one of them was changed.
 * Returns the selected records whose rows are not loaded.
 */
export function useListSelection(table: TableInstance, options: Options) {
  const { request, data, isAnswered, keepsPlace = false, hasPreview = false } = options
  const { entity, filter = [] } = request
  const created = useTableValue(({ state }) => state.createdRow, table)
  const selected = Object.keys(useTableValue(({ state }) => state.selectedRowIds, table))
  const search = useTableValue(({ state }) => state.searchFilterText, table)
  /** The last search whose result the selection was compared with. */
  const [compared, setCompared] = useState(search)
  const selection = selected.join()
  /** The selection in which a record was last changed. It stays, so that the next field changes the same records. */
  const [changed, setChanged] = useState<string>()
  const loaded = useMemo(() => new Set(recordsIn(data).map(({ id }) => String(id))), [data])
  const unknown = [...new Set([...selected, ...(created ? [created] : [])])].filter((id) => !loaded.has(id))
  const isOpen = hasPreview && (selected.length === 1 || changed === selection)
  const staysOpen = isOpen && !created && compared === search
  const hasIds = 'id' in request.data
  const { data: elsewhere, ...answer } = useDataProvider(
    {
      ...request,
      filter: [...(staysOpen ? [] : filter), { id: { $in: unknown } }],
      skip: !hasIds || !isAnswered || !unknown.length,
    },
    WHOLE_LIST,
  )
  const isKnown = isAnswered && !answer.pending && !answer.failed
  const missing = hasIds && isKnown ? unknown.filter((id) => !elsewhere.some(hasId(id))).join() : ''
  if (compared !== search && isKnown && !missing) setCompared(search)

  const hasRoom = useIsScreenFrom('sm')
  const deselect = (ids: readonly unknown[]) => {
    const gone = new Set(ids.map(String))
    keepSelected(table, (id) => !gone.has(id))
    if (gone.has(String(table.state.createdRow))) table.change({ createdRow: undefined })
  }
  const showCreated = (id: string) => {
    // On a phone the preview of the new record would cover the form that is still open.
    if (hasRoom) table.setSelectedRows([id])
    table.change({ createdRow: id })
  }
  useEntityEvents((event) => {
    if (event.entity !== (table.entity ?? entity)) return
    if (event.type === 'delete') deselect(event.ids)
    else if (selected.includes(String(event.data?.id))) setChanged(selection)
    else if (event.isNew && selected.length <= (keepsPlace ? 0 : 1)) showCreated(String(event.data?.id))
  })
  const deselectMissing = useEffectEvent((ids: string[]) => {
    // A mail that is on its way appears when it is sent. The mail form tells that itself.
    if (created && ids.includes(created) && !keepsPlace) tellHidden(table, () => showCreated(created))
    deselect(ids)
  })
  useEffect(() => {
    if (missing) deselectMissing(missing.split(','))
  }, [missing])
  useSearchedSelection(table, isAnswered)
  useScrollToCreated(table, created ? elsewhere.find(hasId(created)) : undefined, options)
  return hasIds ? elsewhere : undefined
}

const recordsIn = (data: TableInputs['data']): TableRecord[] =>
  data.flatMap((record) => (record?.isGrouped ? recordsIn(record.subRows) : (record ?? [])))

const hasId = (id: string) => (record: TableRecord | null | undefined) => String(record?.id) === id

/** Selects the first result of a search if the user has gone on to the rows. */
export function useSearchedSelection(table: TableInstance, isAnswered: boolean) {
  const isFirstAwaited = useTableValue(({ state }) => state.awaited?.rows === 'first', table)
  useEffect(() => {
    if (!isAnswered || !isFirstAwaited) return
    const first = table.rows.find(recordRow)
    selectAwaited(table, () => {
      if (table.rows.some((row) => row && table.state.selectedRowIds[row.id])) return
      if (first) table.setSelectedRows([first.id])
      // All groups are closed.
      else table.change({ currentRow: table.rows[0]?.id })
    })
  }, [table, isAnswered, isFirstAwaited])
}

/** Scrolls to a new record once, wherever the sort order has placed it. `record` is set while its row is not loaded. */
function useScrollToCreated(table: TableInstance, record: TableRecord | null | undefined, options: Options) {
  const { request, isGrouped } = options
  const { customFields } = useCustomFieldsContext()
  const index = useTableValue(
    ({ rows, state }) => (state.createdRow ? rows.findIndex((row) => row?.id === state.createdRow) : -1),
    table,
  )
  const [sort] = request.sort ?? []
  // In a grouped list, the user opens the group.
  const before = record && index < 0 && !isGrouped && sort && upTo(record, sort, customFields)
  const { total, pending } = useDataProvider(
    {
      ...request,
      data: { id: null },
      sort: undefined,
      filter: [...(request.filter ?? []), ...(before || [])],
      skip: request.skip || !before,
    },
    1,
  )
  const place = before && !pending ? Math.max(0, total - 1) : undefined
  useEffect(() => {
    if (index < 0) return
    table.screen.current?.show(index)
    table.change({ createdRow: undefined })
  }, [table, index])
  useEffect(() => {
    // The server decides about the order of equal values.
    if (place !== undefined) void table.loadRows(Math.max(0, place - NEAR), place + NEAR)
  }, [table, place])
}
const NEAR = 50

/** Filters the records that the sort order places before a record, and the record itself. */
function upTo(
  record: TableRecord,
  { field, direction }: NonNullable<AnyRequest['sort']>[number],
  customFields: CustomFieldInfo[],
) {
  const custom = customFields.find((info) => customFieldKey(info) === field)
  if (isCustomField(field) && !custom) return undefined
  const value: unknown = (custom ? storedCustomValue(record, custom) : valueAt(record, field)) ?? null
  const isEmpty = { [field]: { $eq: null } }
  if (direction === 'DESCENDING') return (value === null ? [] : [{ [field]: { $gte: value } }]) as DataFilter
  return [value === null ? isEmpty : { $or: [isEmpty, { [field]: { $lte: value } }] }] as DataFilter
}
