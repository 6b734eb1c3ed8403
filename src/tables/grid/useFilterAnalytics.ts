import { useEffect, useRef } from 'react'
import { trackEvent } from '../../core/analytics.ts'
import type { ColumnFilterEntry } from './types.ts'

/** Counts which columns people filter by; another value for the same column is no news. */
export function useFilterAnalytics(filters: ColumnFilterEntry[], entity: string | undefined) {
  const known = useRef<ColumnFilterEntry[]>([])
  useEffect(() => {
    for (const { id } of filters)
      if (!known.current.some((filter) => filter.id === id))
        trackEvent('FilterList', { name: entity, filterElement: id })
    known.current = filters
  }, [filters, entity])
}
