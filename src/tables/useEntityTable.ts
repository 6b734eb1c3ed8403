import { useEffect } from 'react'
import { useTable } from './grid/stateBag.tsx'
import { useTablePrefilter } from './prefilter.tsx'
import { type EntityTableData, type EntityTableDataOptions, useEntityTableData } from './useEntityTableData.ts'
import { useTableLayout } from './view/tableLayout.tsx'

/** The rows and columns of a list page; spread the result onto `EntityTable`. */
export function useEntityTable(options: EntityTableDataOptions) {
  const { prefilter } = useTablePrefilter()
  const [layout] = useTableLayout()
  const list = useEntityTableData({ layout, prefilter, ...options })
  useKeptSelection(list)
  return list
}

/** What is selected stays so as long as the list may hold it: its row may have moved to where nothing is loaded yet. */
function useKeptSelection({ data, total, pending }: EntityTableData) {
  const table = useTable()
  table.receive({ keepsSelection: true })
  const isWhole = !pending && data.length === total && data.every(Boolean)
  // biome-ignore lint/correctness/useExhaustiveDependencies: every answer may lack other records
  useEffect(() => {
    if (!isWhole) return
    const present = new Set(table.rows.map((row) => row.id))
    table.setSelectedRows(Object.keys(table.state.selectedRowIds).filter((id) => present.has(id)))
  }, [table, isWhole, data])
}
