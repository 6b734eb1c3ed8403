import { useApolloClient } from '@apollo/client/react'
import { useCallback, useEffect, useMemo, useRef, useState } from 'react'
import type { CustomFieldInfo } from '../../data/customFieldsContext.ts'
import type { AnyRequest } from '../../data/request.ts'
import { useTableStateBag } from '../grid/stateBag.tsx'
import type { GridRow, RowIds, TableRecord } from '../grid/types.ts'
import type { GroupColumn, GroupSource } from './groupPages.ts'
import { loadTree } from './loadTree.ts'

/** The rows of a grouped list as a tree that fills while the person scrolls and opens groups. */
export function useGroupedTableData(
  request: AnyRequest,
  groupBy: GroupColumn[],
  {
    skip = false,
    pageSize = 100,
    customFields = none,
  }: { skip?: boolean; pageSize?: number; customFields?: CustomFieldInfo[] } = {},
) {
  const client = useApolloClient()
  const bag = useTableStateBag()
  const [shown, show] = useState<{ rows: TableRecord[]; pending: boolean }>({ rows: [], pending: true })
  const loader = useRef<ReturnType<typeof loadTree>>(null)

  const wanted = skip ? undefined : JSON.stringify({ request, groupBy, pageSize })
  const apiRef = bag?.apiRef
  useEffect(() => {
    if (!wanted) return
    const source = JSON.parse(wanted) as Pick<GroupSource, 'request' | 'groupBy' | 'pageSize'>
    apiRef?.current.toggleAllRowsExpanded(false)
    show({ rows: [], pending: true })
    const started = loadTree({ ...source, client, customFields }, (rows) => show({ rows, pending: false }))
    loader.current = started
    void started.start()
    return () => {
      started.stop()
      loader.current = null
    }
  }, [wanted, client, customFields, apiRef])

  const expanded = useRef<RowIds>({})
  expanded.current = bag?.tableState?.expanded ?? {}
  const fetchMore = useCallback(
    async (startIndex: number, _stopIndex: number, rows: GridRow[] = []) => loader.current?.fetchMore(startIndex, rows),
    [],
  )
  const refetch = useCallback(async () => loader.current?.refetch(expanded.current), [])
  return useMemo(
    () => ({
      data: shown.rows,
      total: 'rowsLength' as const,
      pending: shown.pending,
      fetchMore,
      refetch,
      isItemLoaded,
    }),
    [shown, fetchMore, refetch],
  )
}

const none: CustomFieldInfo[] = []
const isItemLoaded = (_index: number, row: GridRow | undefined) => !!row && !row.original.skeleton
