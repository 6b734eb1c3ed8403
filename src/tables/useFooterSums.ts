import { useQuery } from '@apollo/client/react'
import { useMemo } from 'react'
import { translateFieldPath } from '../data/fieldPaths.ts'
import { groupQuery } from '../data/groupQuery.ts'
import type { DataFilter } from '../data/request.ts'
import { setAt } from '../lib/paths.ts'
import type { EntityType } from '../model/index.ts'
import type { ColumnConfig } from './schema.ts'

interface Options {
  skip: boolean
  entity: EntityType
  filter?: DataFilter
  columns: ColumnConfig[]
}

/** The sums under the columns that have a footer, as a record that the footer cells read. */
export function useFooterSums({ skip, entity, filter, columns }: Options): Record<string, unknown> | null {
  const { query, variables, isEmpty } = useMemo(() => {
    const fields = columns.flatMap(({ Footer, disableFooterSum, accessor }) =>
      Footer && !disableFooterSum && typeof accessor === 'string'
        ? [{ field: translateFieldPath(accessor, entity), alias: accessor, aggregations: ['SUM'], dontAggregate: true }]
        : [],
    )
    return { ...groupQuery(entity, fields, filter ?? [], 'GetTableFooterData'), isEmpty: fields.length === 0 }
  }, [columns, entity, filter])
  const { data } = useQuery<{ groupBy: { data: { data: SumItem[] }[] } }>(query, { variables, skip: skip || isEmpty })
  const rows = data?.groupBy.data
  return useMemo(() => (skip || !rows ? null : readSums(rows)), [skip, rows])
}

interface SumItem {
  alias: string
  value: string | null
  aggregationType: string | null
}

function readSums(rows: { data: SumItem[] }[]) {
  const sums: Record<string, unknown> = {}
  if (rows.length !== 1) console.error('Unexpected length of groupBy query:', rows.length)
  else
    for (const { alias, value, aggregationType } of rows[0]!.data) {
      const number = Number.parseFloat((value ?? '').replaceAll(',', '.'))
      setAt(sums, alias, aggregationType === 'COUNT' ? value : Number.isFinite(number) ? number : null)
    }
  return sums
}
