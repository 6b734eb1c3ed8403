import { useApolloClient } from '@apollo/client/react'
import { useCallback, useEffect, useRef, useState } from 'react'
import { linkedKinds } from '../../data/containedRecords.ts'
import { useEntityChangedRefetch, useLinkedRecordsChanged } from '../../data/events.tsx'
import type { AnyRequest } from '../../data/request.ts'
import { type Column, filterOf, standardCellOf, type TableRecord } from '../columns.ts'
import type { GridRow } from '../grid/types.ts'
import type { GroupColumn, GroupSource } from './groupPages.ts'
import { loadTree } from './loadTree.ts'

/** Loads the rows of a grouped list as a tree, which grows while the user scrolls and opens groups. */
export function useGroupedTableData(request: AnyRequest, columns: readonly Column[], pageSize: number) {
  const client = useApolloClient()
  const groupBy = columns.map(toGroup)
  const wanted = groupBy.length && !request.skip ? JSON.stringify({ request, groupBy, pageSize }) : undefined
  const [shown, show] = useState<{ wanted?: string; rows: TableRecord[]; failed?: boolean }>({ rows: [] })
  const loader = useRef<ReturnType<typeof loadTree>>(null)

  useEffect(() => {
    if (!wanted) return
    const source = JSON.parse(wanted) as Pick<GroupSource, 'request' | 'groupBy' | 'pageSize'>
    const started = loadTree({ ...source, client }, (rows) => show({ wanted, rows }))
    loader.current = started
    started.start().catch(() => {
      if (loader.current === started) show({ wanted, rows: noRows, failed: true })
    })
    return () => {
      started.stop()
      loader.current = null
    }
  }, [wanted, client])

  const visible = useCallback(
    (firstIndex: number, lastIndex: number, rows: GridRow[] = []) =>
      void loader.current?.visible(firstIndex, lastIndex, rows).catch(wasShown),
    [],
  )
  const fetchMore = useCallback(
    async (firstIndex: number, lastIndex: number) => loader.current?.visible(firstIndex, lastIndex),
    [],
  )
  const refetch = useCallback(async () => loader.current?.refetch(), [])
  useEntityChangedRefetch({ entity: request.entity, disabled: !wanted, refetch })
  const linked = wanted ? linkedKinds(request.data, request.entity) : []
  useLinkedRecordsChanged(linked, !linked.length, (changed) => loader.current?.renew(changed))
  const retry = useCallback(() => refetch().catch(wasShown), [refetch])
  // Pull to refresh resets the store. This list is not in the store, so it reloads itself.
  useEffect(() => client.onResetStore(async () => void retry()), [client, retry])
  const isAnswered = shown.wanted === wanted
  return {
    data: isAnswered ? shown.rows : noRows,
    total: 'rowsLength' as const,
    // Without a request, the list shows why its filters cannot be sent.
    pending: !!wanted && !isAnswered,
    failed: isAnswered && !!shown.failed,
    visible,
    fetchMore,
    refetch: retry,
  }
}

const noRows: TableRecord[] = []
/** The link chain has already shown the error. The placeholder stays and is requested again. */
const wasShown = () => {}

function toGroup(column: Column): GroupColumn {
  const { id, accessor } = column
  const type = standardCellOf(column)
  const yesNo = filterOf(column) === 'BooleanNumber' ? 'yesNoNumber' : 'yesNo'
  return {
    id,
    // A computed value has no path, so its groups are named by their value.
    label: typeof accessor === 'string' ? accessor : undefined,
    kind: type === 'Checkbox' ? yesNo : type === 'Currency' || type === 'Number' ? 'amount' : undefined,
  }
}
