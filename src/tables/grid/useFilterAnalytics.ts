import { useEffect, useRef } from 'react'
import { trackEvent } from '../../core/analytics.ts'
import type { ColumnFilterEntry } from './types.ts'
import { useTable, useTableValue } from './useTable.tsx'

/** Counts which columns people filter by; another value for the same column is no news. */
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
