import { useApolloClient } from '@apollo/client/react'
import { useCallback, useEffect, useMemo, useRef, useState } from 'react'
import type { CustomFieldInfo } from '../../data/customFieldsContext.ts'
import type { AnyRequest } from '../../data/request.ts'
import { useLatest } from '../../lib/useLatest.ts'
import { useTableStateBag } from '../grid/stateBag.tsx'
import type { GridRow, TableRecord } from '../grid/types.ts'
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
  const wanted = skip ? undefined : JSON.stringify({ request, groupBy, pageSize })
  const [shown, show] = useState<{ wanted?: string; rows: TableRecord[]; failed?: boolean }>({ rows: [] })
  const loader = useRef<ReturnType<typeof loadTree>>(null)

  const table = bag?.tableInstance
  useEffect(() => {
    if (!wanted) return
    const source = JSON.parse(wanted) as Pick<GroupSource, 'request' | 'groupBy' | 'pageSize'>
    table?.toggleAllRowsExpanded(false)
    const started = loadTree({ ...source, client, customFields }, (rows) => show({ wanted, rows }))
    loader.current = started
    started.start().catch(() => {
      if (loader.current === started) show({ wanted, rows: noRows, failed: true })
    })
    return () => {
      started.stop()
      loader.current = null
    }
  }, [wanted, client, customFields, table])

  const expanded = useLatest(bag?.tableState?.expanded ?? {})
  const fetchMore = useCallback(
    async (startIndex: number, _stopIndex: number, rows: GridRow[] = []) =>
      loader.current?.fetchMore(startIndex, rows).catch(wasShown),
    [],
  )
  const refetch = useCallback(async () => loader.current?.refetch(expanded.current).catch(wasShown), [expanded])
  const pending = shown.wanted !== wanted
  const data = pending ? noRows : shown.rows
  const failed = !pending && !!shown.failed
  return useMemo(
    () => ({ data, total: 'rowsLength' as const, pending, failed, fetchMore, refetch, isItemLoaded }),
    [data, pending, failed, fetchMore, refetch],
  )
}

const noRows: TableRecord[] = []
/** The link chain tells the user what failed; the placeholder stays and asks again. */
const wasShown = () => {}
const none: CustomFieldInfo[] = []
const isItemLoaded = (_index: number, row: GridRow | undefined) => !!row && !row.original.skeleton
