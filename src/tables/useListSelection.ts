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
  /** The data answer the request, and no page is missing. */
  isWhole: boolean
  /** What is selected stays so when another record is made. */
  keepsPlace?: boolean
  keepsSelection?: boolean
}

/**
 * What becomes of a list's selection when its records change: a new record is selected, a deleted one no more. Answers
 * the selected records that stand where nothing is loaded yet.
 */
export function useListSelection(table: TableInstance, options: Options): TableInputs['data'] {
  const { request, data, isWhole, keepsPlace = false, keepsSelection = false } = options
  const { entity, filter = [] } = request
  const selectedRowIds = useTableValue(({ state }) => state.selectedRowIds, table)
  const [created, setCreated] = useState('')
  const isKnown = () =>
    table.selectedRows.some(({ id }) => id === created) || data.some((record) => String(record?.id) === created)
  const isElsewhere = !!selectedRowIds[created] && !isKnown()
  const { data: elsewhere } = useDataProvider(
    { ...request, filter: [...filter, { id: { $eq: created } }] },
    !isElsewhere,
    1,
  )

  // On a phone its preview would cover the form that goes on.
  const hasRoom = useIsScreenFrom('sm')
  const deselect = (ids: readonly unknown[]) => {
    const gone = table.selectedRows.filter(({ original }) => ids.some((id) => String(id) === String(original.id)))
    const others = Object.keys(table.state.selectedRowIds).filter((id) => !gone.some((row) => row.id === id))
    if (gone.length) table.setSelectedRows(others)
  }
  // The records may have forms of another kind than the rows, as incoming invoices do.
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
 * The selection outlasts a search and a row that has moved to where nothing is loaded. But what a whole list had, and
 * then has no more, is deselected.
 */
function useDropped(table: TableInstance, data: TableInputs['data'], isWhole: boolean) {
  const search = useTableValue(({ state }) => state.searchFilterText, table)
  const last = useRef<{ search: string; ids: ReadonlySet<string> }>(undefined)
  useEffect(() => {
    const before = last.current
    const ids = new Set(isWhole ? table.rows.map((row) => row.id) : [])
    // Pages out of sight are old after a change: what has moved there is missing as yet, and another row stands twice.
    if (isWhole && ids.size < data.length) return
    last.current = { search, ids }
    if (!isWhole || before?.search !== search) return
    const isLeft = (id: string) => ids.has(id) || !before.ids.has(id)
    table.setSelectedRows(Object.keys(table.state.selectedRowIds).filter(isLeft))
  }, [table, search, isWhole, data])
}
