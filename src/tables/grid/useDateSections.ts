import { useMemo } from 'react'
import { mapWithDateSections } from '../../i18n/dates.ts'
import { useLanguage } from '../../i18n/texts.ts'
import type { ListCard, TableRecord } from '../columns.ts'
import { readCell } from './rows.ts'
import type { GridRow, TableInstance, TableState } from './types.ts'

/**
 * The row indexes at which a list sorted by date starts a new section, with their headings. Undefined for other lists,
 * and for cards with another date: a task that began in 2025 and is due on 3 January would seem to be due in 2025.
 */
export function useDateSections(
  rows: GridRow[],
  { sortBy, groupBy }: TableState,
  columnsById: TableInstance['columnsById'],
  card?: ListCard,
) {
  const column = columnsById[sortBy[0]?.id ?? '']
  const fieldOf = (id = '') => columnsById[id]?.accessor ?? id
  const datesOnCard = [card?.above, ...(card?.below ?? [])].filter((id) => columnsById[id ?? '']?.cellType === 'Date')
  const isOnCard = !datesOnCard.length || datesOnCard.map(fieldOf).includes(fieldOf(column?.id))
  const isSectioned = column?.cellType === 'Date' && !groupBy.length && isOnCard
  const language = useLanguage()
  const accessor = column?.accessor
  // Caches the headings by record, so that a new page formats only its own dates.
  const cache = useMemo(
    () => ({ accessor, language, headings: new WeakMap<TableRecord, string>() }),
    [accessor, language],
  )

  return useMemo(() => {
    if (!isSectioned || !column) return undefined
    const { headings } = cache
    const records = rows.flatMap((row) => (row && !row.original.skeleton ? row.original : []))
    mapWithDateSections({
      items: records.filter((record) => !headings.has(record)),
      getDate: (record) => readCell(column, record) as string | null,
      mapFn: (record, { sectionLabel }) => headings.set(record, sectionLabel),
    })
    const starts = new Map<number, string>()
    let previous: string | undefined
    rows.forEach((row, index) => {
      const heading = row && headings.get(row.original)
      if (heading === undefined || heading === previous) return
      starts.set(index, heading)
      previous = heading
    })
    return starts
  }, [rows, isSectioned, column, cache])
}
