import { useMemo } from 'react'
import { mapWithDateSections } from '../../i18n/dates.ts'
import { useLanguage } from '../../i18n/texts.ts'
import { DataType } from '../filters/filterTypes.ts'
import { readCell } from './TableRow.tsx'
import type { GridColumn, GridRow, TableRecord, TableState } from './types.ts'

/** Where a list sorted by a date begins a new section, and its heading; undefined for every other list. */
export function useDateSections(
  rows: GridRow[],
  { sortBy, groupBy }: TableState,
  columnsById: Record<string, GridColumn>,
) {
  const column = columnsById[sortBy[0]?.id ?? '']
  const isSectioned = column?.dataType === DataType.Date && !groupBy.length
  const language = useLanguage()
  const accessor = column?.accessor
  // labels are kept: a new page costs only its own dates
  // biome-ignore lint/correctness/useExhaustiveDependencies: another column or language has other headings
  const labels = useMemo(() => new WeakMap<TableRecord, string>(), [accessor, language])

  return useMemo(() => {
    if (!isSectioned || !column) return undefined
    const records = rows.flatMap((row) => (row && !row.original.skeleton ? row.original : []))
    mapWithDateSections({
      items: records.filter((record) => !labels.has(record)),
      getDate: (record) => readCell(column, record) as string | null,
      mapFn: (record, { sectionLabel }) => labels.set(record, sectionLabel),
    })
    const starts = new Map<number, string>()
    let previous: string | undefined
    rows.forEach((row, index) => {
      const label = row && labels.get(row.original)
      if (label === undefined || label === previous) return
      starts.set(index, label)
      previous = label
    })
    return starts
    // biome-ignore lint/correctness/useExhaustiveDependencies: of the column only the accessor counts
  }, [rows, isSectioned, labels])
}
