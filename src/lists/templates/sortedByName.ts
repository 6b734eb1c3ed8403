import { useMemo } from 'react'
import type { EntityTableData } from '../../tables/useEntityTableData.ts'

/** The server answers these short lists whole and in no order. */
export function useSortedByName({ data }: EntityTableData) {
  return { data: useMemo(() => data.toSorted((a, b) => String(a?.name).localeCompare(String(b?.name))), [data]) }
}
