import { useEffect, useRef } from 'react'
import { trackEvent } from '../../core/analytics.ts'
import type { ColumnFilterEntry } from './types.ts'
import { useTable, useTableValue } from './useTable.tsx'

/** Counts the columns that users filter by. A new value for the same column does not count. */
export function useFilterAnalytics() {
  const { entity } = useTable()
  const filters = useTableValue(({ state }) => state.filters)
  const known = useRef<ColumnFilterEntry[]>([])
  useEffect(() => {
    for (const { id } of filters)
      if (!known.current.some((filter) => filter.id === id))
        trackEvent('FilterList', { name: entity, filterElement: id })
    known.current = filters
  }, [filters, entity])
}
