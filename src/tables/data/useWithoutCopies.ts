import { useMemo } from 'react'
import type { DataProviderResult } from '../../data/useDataProvider.ts'
import type { TableRecord } from '../columns.ts'
import type { ListDefinition } from '../defineList.ts'

type Pages = DataProviderResult<TableRecord | null>

/**
 * Hides the copies in a list. The server's pages and total still contain them, so indexes are converted and the copies
 * found so far are subtracted.
 */
export function useWithoutCopies(pages: Pages, isCopy: ListDefinition['isCopy']): Pages {
  const { data, total, visible, fetchMore } = pages
  const shown = useMemo(() => {
    if (!isCopy) return undefined
    const places = data.flatMap((row, place) => (row && isCopy(row) ? [] : place))
    const hidden = data.length - places.length
    const placeOf = (index: number) => places[index] ?? index + hidden
    return {
      data: places.map((place) => data[place]!),
      total: total - hidden,
      visible: (first: number, last: number) => visible(placeOf(first), placeOf(last)),
      fetchMore: (first: number, last: number) => fetchMore(placeOf(first), placeOf(last)),
    }
  }, [data, total, visible, fetchMore, isCopy])
  return { ...pages, ...shown }
}
