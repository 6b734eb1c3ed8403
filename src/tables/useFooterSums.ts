import { useQuery } from '@apollo/client/react'
import { useMemo } from 'react'
import { useAskAgain, useEntityChangedRefetch } from '../data/events.tsx'
import { translateFieldPath } from '../data/fieldPaths.ts'
import { type GroupAnswer, groupQuery } from '../data/groupQuery.ts'
import type { DataFilter } from '../data/request.ts'
import { setAt } from '../lib/paths.ts'
import type { EntityType } from '../model/index.ts'
import { type Column, standardCellOf } from './schema.ts'

interface Options {
  skip: boolean
  entity: EntityType
  filter?: DataFilter
  columns: readonly Column[]
}

/**
 * Columns of amounts have a sum unless they disable it. Converted amounts have none, because the server would add the
 * unconverted values.
 */
export const hasSum = ({ cell, noFooterSum }: Pick<Column, 'cell' | 'noFooterSum'>) =>
  standardCellOf({ cell }) === 'Currency' && !noFooterSum && !(typeof cell === 'object' && 'courseField' in cell)

/** The sums of the amount columns, in a record that contains each sum at the path of its column's value. */
export function useFooterSums({ skip, entity, filter, columns }: Options): Record<string, unknown> | null {
  const { query, variables, isEmpty } = useMemo(() => {
    const paths = columns.filter(hasSum).map(({ id, accessor = id }) => String(accessor))
    const fields = [...new Set(paths)].map((path) => ({
      field: translateFieldPath(path, entity),
      alias: path,
      aggregations: ['SUM'],
      dontAggregate: true,
    }))
    return { ...groupQuery(entity, fields, filter ?? [], 'GetTableFooterData'), isEmpty: fields.length === 0 }
  }, [columns, entity, filter])
  const isOff = skip || isEmpty
  const answer = useQuery<GroupAnswer>(query, {
    variables,
    skip: isOff,
    // Without deduplication: an identical request in flight may have started before a change.
    context: { background: true, queryDeduplication: false },
  })
  useAskAgain(answer)
  useEntityChangedRefetch({ entity, disabled: isOff, refetch: () => answer.refetch() })
  const rows = answer.data?.groupBy.data
  return useMemo(() => (isOff || !rows ? null : readSums(rows)), [isOff, rows])
}

function readSums(rows: GroupAnswer['groupBy']['data']) {
  const sums: Record<string, unknown> = {}
  if (rows.length !== 1) console.error('Unexpected length of groupBy query:', rows.length)
  else
    for (const { alias, value, aggregationType } of rows[0]!.data) {
      const number = Number.parseFloat((value ?? '').replaceAll(',', '.'))
      setAt(sums, alias, aggregationType === 'COUNT' ? value : Number.isFinite(number) ? number : null)
    }
  return sums
}
