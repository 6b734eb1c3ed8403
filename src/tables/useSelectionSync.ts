import { useEffect } from 'react'
import type { TableRecord, TableStateBag } from './grid/types.ts'
import { getTableRowId } from './grid/useTableEngine.ts'

/** The selected records. A record that is gone from the list is selected no longer. */
export function useSelectionSync({
  data,
  tableStateBag,
}: {
  data: (TableRecord | null)[]
  tableStateBag: TableStateBag
}) {
  const { tableInstance, tableState } = tableStateBag
  const selectedRowIds = tableState?.selectedRowIds

  useEffect(() => {
    const selected = Object.keys(selectedRowIds ?? {}).filter((id) => selectedRowIds?.[id])
    if (!tableInstance || selected.length === 0) return
    const present = new Set(rowIds(data))
    const remaining = selected.filter((id) => present.has(id))
    if (remaining.length < selected.length) tableInstance.setSelectedRows(remaining)
  }, [data, selectedRowIds, tableInstance])

  const selectedEntities = tableInstance?.selectedFlatRows.map((row) => row.original) ?? null
  return { selectedEntities, selectedEntity: selectedEntities?.length === 1 ? selectedEntities[0]! : null }
}

const rowIds = (records: (TableRecord | null)[], parent?: { id: string }): string[] =>
  records.flatMap((record, index) => {
    const id = getTableRowId(record ?? {}, index, parent)
    return [id, ...(record?.subRows ? rowIds(record.subRows, { id }) : [])]
  })
