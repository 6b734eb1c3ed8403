import { useTable } from './grid/stateBag.tsx'
import { useTablePrefilter } from './prefilter.tsx'
import { type EntityTableDataOptions, useEntityTableData } from './useEntityTableData.ts'
import { useTableLayout } from './view/tableLayout.tsx'

/** The rows and columns of a list page; spread the result onto `EntityTable`. */
export function useEntityTable(options: EntityTableDataOptions) {
  const { prefilter } = useTablePrefilter()
  const [layout] = useTableLayout()
  useTable().receive({ keepsSelection: true })
  return useEntityTableData({ layout, prefilter, ...options })
}
