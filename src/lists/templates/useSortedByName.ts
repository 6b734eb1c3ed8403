import { useMemo } from 'react'
import { sortedByName } from '../../i18n/sorting.ts'
import type { EntityTableData } from '../../tables/useEntityTableData.ts'

/** The server answers these short lists whole and in no order. */
export function useSortedByName({ data }: EntityTableData) {
  return { data: useMemo(() => sortedByName(data, (record) => record?.name as string), [data]) }
}
