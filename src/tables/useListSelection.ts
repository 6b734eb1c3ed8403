import { useEffect, useEffectEvent, useMemo, useRef, useState } from 'react'
import { storedCustomValue } from '../data/customFields.tsx'
import {
  type CustomFieldInfo,
  customFieldKey,
  isCustomField,
  useCustomFieldsContext,
} from '../data/customFieldsContext.ts'
import { useEntityChanged, useEntityEvents } from '../data/events.tsx'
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
  /** The rows are still those of the previous request. */
  pending: boolean
  /** The rows are those of the request. */
  isAnswered: boolean
  /** All rows of the request are loaded. */
  isWhole: boolean
  /** A new record does not replace the selection. */
  keepsPlace?: boolean
  keepsSelection?: boolean
}

/**
 * Updates the selection of a list when its records change: selects new records, scrolls to them and deselects records
 * that are gone. Returns the selected records whose rows are not loaded.
 */
export function useListSelection(table: TableInstance, options: Options) {
  const { request, data, pending, isAnswered, isWhole, keepsPlace = false, keepsSelection = false } = options
  const { entity, filter = [] } = request
  const created = useTableValue(({ state }) => state.createdRow, table)
  const selectedRowIds = useTableValue(({ state }) => state.selectedRowIds, table)
  const isWorking = useTableValue(({ state }) => state.isWorking, table)
  const loaded = useMemo(() => new Set(recordsIn(data).map(({ id }) => String(id))), [data])
  const wanted = new Set([...(keepsSelection ? Object.keys(selectedRowIds) : []), ...(created ? [created] : [])])
  // Asks the server whether they still match the filter.
  const unknown = [...wanted].filter((id) => !loaded.has(id))
  const isAsking = isAnswered && unknown.length > 0
  const { data: elsewhere, ...answer } = useDataProvider(
    { ...request, filter: [...filter, { id: { $in: unknown } }], skip: !isAsking },
    WHOLE_LIST,
  )
  const isKnown = isAsking && !answer.pending && !answer.failed
  const missing = isKnown ? unknown.filter((id) => !elsewhere.some(hasId(id))).join() : ''

  const search = useTableValue(({ state }) => state.searchFilterText, table)
  const [checkedSearch, setCheckedSearch] = useState(search)
  if (checkedSearch !== search && isAnswered && (isKnown || !unknown.length)) setCheckedSearch(search)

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
  const recordEntity = table.entity ?? entity
  useEntityEvents((event) => {
    if (event.entity !== recordEntity) return
    if (event.type === 'delete') return deselect(event.ids)
    const id = String(event.data?.id)
    const { selectedRowIds } = table.state
    if (selectedRowIds[id]) table.change({ isWorking: true })
    if (event.isNew && Object.keys(selectedRowIds).length <= (keepsPlace ? 0 : 1)) showCreated(id)
  })
  useEntityChanged({
    entity,
    onEntityChanged: ({ changeType, objCode, objId }) => changeType === 'ITEM_DELETED' && deselect([objCode ?? objId]),
  })
  const deselectMissing = useEffectEvent((ids: string[]) => {
    // A mail that is on its way appears when it is sent. The mail form tells that itself.
    if (created && ids.includes(created) && !keepsPlace) tellHidden(table, () => showCreated(created))
    deselect(isWorking ? ids.filter((id) => !selectedRowIds[id]) : ids)
  })
  useEffect(() => {
    if (missing) deselectMissing(missing.split(','))
  }, [missing, isWorking])
  useSearchedSelection(table, isAnswered, keepsSelection)
  useDropped(table, data, keepsSelection && isWhole)
  useScrollToCreated(table, created ? elsewhere.find(hasId(created)) : undefined, options)
  // Until the server has confirmed that another search still finds them, records without a row are not selected.
  return { elsewhere, keepsSelection: keepsSelection && (pending || checkedSearch === search) }
}

const recordsIn = (data: TableInputs['data']): TableRecord[] =>
  data.flatMap((record) => (record?.isGrouped ? recordsIn(record.subRows) : (record ?? [])))

const hasId = (id: string) => (record: TableRecord | null | undefined) => String(record?.id) === id

/**
 * Deselects what another search does not show, and selects the first result if the user has gone on to the rows. With
 * `keepsUnloaded`, records without a row stay selected.
 */
export function useSearchedSelection(table: TableInstance, isAnswered: boolean, keepsUnloaded = false) {
  const search = useTableValue(({ state }) => state.searchFilterText, table)
  const isFirstAwaited = useTableValue(({ state }) => state.awaited?.rows === 'first', table)
  const last = useRef<string>(undefined)
  useEffect(() => {
    if (!isAnswered) return
    const isOther = last.current !== undefined && last.current !== search
    last.current = search
    const shown = new Set(table.rows.map((row) => row.id))
    if (isOther && !keepsUnloaded) keepSelected(table, (id) => shown.has(id))
    if (!isFirstAwaited) return
    const first = table.rows.find(recordRow)
    selectAwaited(table, () => {
      if (table.selectedPart !== 'none') return
      if (first) table.setSelectedRows([first.id])
      // All groups are closed.
      else table.change({ currentRow: table.rows[0]?.id })
    })
  }, [table, search, isAnswered, isFirstAwaited, keepsUnloaded])
}

/**
 * Deselects records that have left the list, for example because of a change by a colleague. Only a completely loaded
 * list can tell.
 */
function useDropped(table: TableInstance, data: TableInputs['data'], isWhole: boolean) {
  const last = useRef<ReadonlySet<string>>(undefined)
  useEffect(() => {
    const before = last.current
    const ids = new Set(isWhole ? table.rows.map((row) => row.id) : [])
    // After a change, pages out of sight are outdated: a moved record can be missing while another one appears twice.
    if (isWhole && ids.size < data.length) return
    last.current = ids
    if (isWhole && before && !table.state.isWorking) keepSelected(table, (id) => ids.has(id) || !before.has(id))
  }, [table, isWhole, data])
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
