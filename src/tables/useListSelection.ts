import { useEffect, useRef, useState } from 'react'
import { useEntityChanged, useEntityEvents } from '../data/events.tsx'
import type { AnyRequest } from '../data/request.ts'
import { useDataProvider } from '../data/useDataProvider.ts'
import { useIsScreenFrom } from '../lib/dom.ts'
import type { TableInputs, TableInstance } from './grid/types.ts'
import { useTableValue } from './grid/useTable.tsx'

interface Options {
  request: AnyRequest
  data: TableInputs['data']
  /** All rows of the request are loaded. */
  isWhole: boolean
  /** A new record does not replace the selection. */
  keepsPlace?: boolean
  keepsSelection?: boolean
}

/**
 * Updates the selection of a list when its records change: selects new records and deselects deleted ones. Returns the
 * new record if its page of the list is not loaded yet.
 */
export function useListSelection(table: TableInstance, options: Options): TableInputs['data'] {
  const { request, data, isWhole, keepsPlace = false, keepsSelection = false } = options
  const { entity, filter = [] } = request
  const selectedRowIds = useTableValue(({ state }) => state.selectedRowIds, table)
  const [created, setCreated] = useState('')
  const isKnown = () =>
    table.selectedFlatRows.some(({ id }) => id === created) || data.some((record) => String(record?.id) === created)
  const isElsewhere = !!selectedRowIds[created] && !isKnown()
  const { data: elsewhere } = useDataProvider(
    { ...request, filter: [...filter, { id: { $eq: created } }] },
    !isElsewhere,
    1,
  )

  // On a phone the preview of the new record would cover the form that is still open.
  const hasRoom = useIsScreenFrom('sm')
  const deselect = (ids: readonly unknown[]) => {
    const gone = table.selectedFlatRows.filter(({ original }) => ids.some((id) => String(id) === String(original.id)))
    const others = Object.keys(table.state.selectedRowIds).filter((id) => !gone.some((row) => row.id === id))
    if (gone.length) table.setSelectedRows(others)
  }
  const recordEntity = table.entity ?? entity
  useEntityEvents((event) => {
    if (event.entity !== recordEntity) return
    if (event.type === 'delete') return deselect(event.ids)
    const selected = Object.keys(table.state.selectedRowIds).length
    if (!hasRoom || !event.isNew || selected > (keepsPlace ? 0 : 1)) return
    const id = String(event.data?.id)
    setCreated(id)
    table.setSelectedRows([id])
  })
  useEntityChanged({
    entity,
    onEntityChanged: ({ changeType, objCode, objId }) => changeType === 'ITEM_DELETED' && deselect([objCode ?? objId]),
  })
  useDropped(table, data, keepsSelection && isWhole)
  return elsewhere
}

/**
 * Deselects records that have left the list, for example because of a change by a colleague. Only a completely loaded
 * list can tell; a search does not count as leaving.
 */
function useDropped(table: TableInstance, data: TableInputs['data'], isWhole: boolean) {
  const search = useTableValue(({ state }) => state.searchFilterText, table)
  const last = useRef<{ search: string; ids: ReadonlySet<string> }>(undefined)
  useEffect(() => {
    const before = last.current
    const ids = new Set(isWhole ? table.rows.map((row) => row.id) : [])
    // After a change, pages out of sight are outdated: a moved record can be missing while another one appears twice.
    if (isWhole && ids.size < data.length) return
    last.current = { search, ids }
    if (!isWhole || before?.search !== search) return
    const isLeft = (id: string) => ids.has(id) || !before.ids.has(id)
    table.setSelectedRows(Object.keys(table.state.selectedRowIds).filter(isLeft))
  }, [table, search, isWhole, data])
}
