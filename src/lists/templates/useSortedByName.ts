import { useMemo } from 'react'
import { sortedByName } from '../../i18n/sorting.ts'
import type { TableInputs } from '../../tables/grid/types.ts'

/** The server returns these short lists completely and unsorted. */
export const useSortedByName = (rows: TableInputs['data']) =>
  useMemo(() => sortedByName(rows, (record) => record?.name as string), [rows])
