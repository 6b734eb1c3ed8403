import { useEffect, useRef } from 'react'
import { useTable } from '../tables/grid/stateBag.tsx'
import { type EntityTableData, type EntityTableDataOptions, useEntityTableData } from '../tables/useEntityTableData.ts'
import { useTableLayout } from '../tables/view/tableLayout.tsx'
import { useTablePrefilter } from './prefilter.tsx'

/** The rows and columns of a list page; spread the result onto `EntityTable`. */
export function useEntityTable(options: EntityTableDataOptions) {
  const { prefilter } = useTablePrefilter()
  const [layout] = useTableLayout()
  const list = useEntityTableData({ layout, prefilter, ...options })
  useKeptSelection(list)
  return list
}

/**
 * What is selected stays so while somebody searches for more, and while its row has moved to where nothing is loaded.
 * What a list had, and then has no more, is selected no more.
 */
function useKeptSelection({ data, total, pending }: EntityTableData) {
  const table = useTable()
  table.receive({ keepsSelection: true })
  const search = table.state.searchFilterText
  const isWhole = !pending && data.length === total && data.every(Boolean)
  const last = useRef<{ search: string; ids: ReadonlySet<string> }>(undefined)
  // biome-ignore lint/correctness/useExhaustiveDependencies: every answer may lack other records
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
