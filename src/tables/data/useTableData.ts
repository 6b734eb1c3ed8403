import { useCallback, useMemo } from 'react'
import type { CustomFieldInfo } from '../../data/customFieldsContext.ts'
import type { AnyRequest } from '../../data/request.ts'
import { type DataProviderResult, useDataProvider } from '../../data/useDataProvider.ts'
import { useTableState, useTableStateBag } from '../grid/stateBag.tsx'
import type { GroupColumn } from './groupPages.ts'
import { useGroupedTableData } from './useGroupedTableData.ts'

/** The rows of a list: page by page, or as a tree of groups while the table is grouped. */
export function useTableData(
  request: AnyRequest,
  resolveGroupColumn: (id: string) => Pick<GroupColumn, 'id' | 'label'> = (id) => ({ id }),
  pageSize = 100,
  customFields?: CustomFieldInfo[],
) {
  const groupBy = useTableState()?.groupBy ?? none
  const columnsById = useTableStateBag()!.columnsById
  const isGrouped = groupBy.length > 0
  const groupColumns = groupBy.map((id) => {
    const { dataType, filterType } = columnsById[id] ?? {}
    return { ...resolveGroupColumn(id), dataType, filterType }
  })
  const flat = usePagedTableData(useDataProvider(request, isGrouped, pageSize), pageSize)
  const grouped = useGroupedTableData(request, groupColumns, { skip: !isGrouped, pageSize, customFields })
  return isGrouped ? grouped : flat
}
const none: string[] = []

/** Paged rows for a grid that asks on when it comes to the end of what is there. */
export function usePagedTableData<Row>(result: DataProviderResult<Row>, pageSize = 100) {
  const { data, total, loading, pending, failed, refetch, fetchMore: fetchRange } = result
  const fetchMore = useCallback(
    (startIndex: number) => fetchRange(startIndex, startIndex + pageSize - 1),
    [fetchRange, pageSize],
  )
  return useMemo(
    () => ({ data, total: Math.min(total, data.length + 3), loading, pending, failed, refetch, fetchMore }),
    [data, total, loading, pending, failed, refetch, fetchMore],
  )
}
