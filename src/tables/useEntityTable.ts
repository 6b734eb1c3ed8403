import { useTableStateBag } from './grid/stateBag.tsx'
import { useTablePrefilter } from './prefilter.tsx'
import { type EntityTableDataOptions, useEntityTableData } from './useEntityTableData.ts'
import { useTableLayout } from './view/tableLayout.tsx'

/** The rows and columns of a list page; spread the result onto `EntityTable`. */
export function useEntityTable(options: Partial<EntityTableDataOptions> & Pick<EntityTableDataOptions, 'schema'>) {
  const { prefilter } = useTablePrefilter()
  const [layout] = useTableLayout()
  return useEntityTableData({ tableStateBag: useTableStateBag()!, layout, prefilter, ...options })
}
