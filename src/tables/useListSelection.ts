import { useEffect, useMemo, useRef } from 'react'
import { isCustomField } from '../data/customFieldsContext.ts'
import { useEntityChanged, useEntityEvents } from '../data/events.tsx'
import type { AnyRequest, DataFilter } from '../data/request.ts'
import { useDataProvider, WHOLE_LIST } from '../data/useDataProvider.ts'
import { useIsScreenFrom } from '../lib/dom.ts'
import { valueAt } from '../lib/paths.ts'
import type { TableInputs, TableInstance, TableRecord } from './grid/types.ts'
import { neighbour } from './grid/useRowEvents.ts'
import { useTableValue } from './grid/useTable.tsx'

interface Options {
  request: AnyRequest
  data: TableInputs['data']
  isGrouped: boolean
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
 * that are gone. Returns the selected records whose page of the list is not loaded yet.
 */
export function useListSelection(table: TableInstance, options: Options): TableInputs['data'] {
  const { request, data, isGrouped, isAnswered, isWhole, keepsPlace = false, keepsSelection = false } = options
  const { entity, filter = [] } = request
  const created = useTableValue(({ state }) => state.createdRow, table)
  const selectedRowIds = useTableValue(({ state }) => state.selectedRowIds, table)
  const loaded = useMemo(() => new Set(data.map((record) => String(record?.id))), [data])
  // Only the server knows whether they still match the filter.
  const unknown = Object.keys(selectedRowIds).filter((id) => (keepsSelection || id === created) && !loaded.has(id))
  const isAsking = isAnswered && !isGrouped && unknown.length > 0
  const { data: elsewhere, ...answer } = useDataProvider(
    { ...request, filter: [...filter, { id: { $in: unknown } }] },
    !isAsking,
    WHOLE_LIST,
  )
  const isKnown = isAsking && !answer.pending && !answer.failed
  const missing = isKnown ? unknown.filter((id) => !elsewhere.some(hasId(id))).join() : ''

  // On a phone the preview of the new record would cover the form that is still open.
  const hasRoom = useIsScreenFrom('sm')
  const deselect = (ids: readonly unknown[]) => {
    const gone = table.selectedFlatRows.filter(({ original }) => ids.some((id) => String(id) === String(original.id)))
    if (gone.length) keepSelected(table, (rowId) => !gone.some((row) => row.id === rowId))
  }
  const recordEntity = table.entity ?? entity
  useEntityEvents((event) => {
    if (event.entity !== recordEntity) return
    if (event.type === 'delete') return deselect(event.ids)
    const selected = Object.keys(table.state.selectedRowIds).length
    if (!hasRoom || !event.isNew || selected > (keepsPlace ? 0 : 1)) return
    const id = String(event.data?.id)
    table.setSelectedRows([id])
    table.change({ createdRow: id })
  })
  useEntityChanged({
    entity,
    onEntityChanged: ({ changeType, objCode, objId }) => changeType === 'ITEM_DELETED' && deselect([objCode ?? objId]),
  })
  useEffect(() => {
    const ids = missing.split(',')
    if (missing) keepSelected(table, (id) => !ids.includes(id))
  }, [table, missing])
  useSearchedSelection(table, isAnswered)
  useDropped(table, data, keepsSelection && isWhole)
  useScrollToCreated(table, created, options)
  return elsewhere
}

const hasId = (id: string) => (record: TableRecord | null | undefined) => String(record?.id) === id

function keepSelected(table: TableInstance, isKept: (rowId: string) => boolean) {
  const selected = Object.keys(table.state.selectedRowIds)
  const kept = selected.filter(isKept)
  if (kept.length < selected.length) table.setSelectedRows(kept)
}

/** Deselects what another search does not show, and selects the first result if the user has gone on to the rows. */
export function useSearchedSelection(table: TableInstance, isAnswered: boolean) {
  const search = useTableValue(({ state }) => state.searchFilterText, table)
  const isFirstAwaited = useTableValue(({ state }) => state.awaited === 'first', table)
  const last = useRef<string>(undefined)
  useEffect(() => {
    if (!isAnswered) return
    const isOther = last.current !== undefined && last.current !== search
    last.current = search
    const shown = new Set(table.rows.map((row) => row.id))
    if (isOther) keepSelected(table, (id) => shown.has(id))
    if (!isFirstAwaited) return
    const first = table.rows[neighbour(table.rows, undefined, 1) ?? -1]
    if (first && table.selectedPart === 'none') table.setSelectedRows([first.id])
    else table.change({ awaited: undefined })
  }, [table, search, isAnswered, isFirstAwaited])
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
    if (isWhole && before) keepSelected(table, (id) => ids.has(id) || !before.has(id))
  }, [table, isWhole, data])
}

/** Scrolls to a new record once, wherever the sort order has placed it. */
function useScrollToCreated(table: TableInstance, created: string | undefined, options: Options) {
  const { request, data, isGrouped } = options
  const selected = useTableValue(({ selectedFlatRows }) => selectedFlatRows, table)
  const record = created ? selected.find(({ id }) => id === created)?.original : undefined
  const index = record ? data.indexOf(record) : -1
  const [sort] = request.sort ?? []
  const before = record && index < 0 && sort && upTo(record, sort)
  const { total, pending } = useDataProvider(
    { ...request, data: { id: null }, sort: undefined, filter: [...(request.filter ?? []), ...(before || [])] },
    !before || isGrouped,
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
    if (place !== undefined) void table.loadRows(Math.max(0, place - NEAR), place + NEAR).catch(wasShown)
  }, [table, place])
}
const NEAR = 50
/** The user has seen why the rows could not be loaded. */
const wasShown = () => {}

/** Filters the records that the sort order places before a record, and the record itself. */
function upTo(record: TableRecord, { field, direction }: NonNullable<AnyRequest['sort']>[number]) {
  const value: unknown = valueAt(record, field) ?? null
  if (isCustomField(field)) return undefined
  const isEmpty = { [field]: { $eq: null } }
  if (direction === 'DESCENDING') return (value === null ? [] : [{ [field]: { $gte: value } }]) as DataFilter
  return [value === null ? isEmpty : { $or: [isEmpty, { [field]: { $lte: value } }] }] as DataFilter
}
