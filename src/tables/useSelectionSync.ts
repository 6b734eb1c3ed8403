import { useEffect } from 'react'
import type { TableRecord, TableStateBag } from './grid/types.ts'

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

  // biome-ignore lint/correctness/useExhaustiveDependencies: the grid has taken over the new data by now
  useEffect(() => {
    const present = tableInstance?.selectedFlatRows.map(({ id }) => id) ?? []
    if (present.length < Object.keys(selectedRowIds ?? {}).length) tableInstance?.setSelectedRows(present)
  }, [data, selectedRowIds, tableInstance])

  const selectedEntities = tableInstance?.selectedFlatRows.map((row) => row.original) ?? null
  return { selectedEntities, selectedEntity: selectedEntities?.length === 1 ? selectedEntities[0]! : null }
}
