import { useQuery } from '@apollo/client/react'
import { useMemo } from 'react'
import { useAskAgain, useEntityChangedRefetch } from '../data/events.tsx'
import { translateFieldPath } from '../data/fieldPaths.ts'
import { type GroupAnswer, groupQuery } from '../data/groupQuery.ts'
import type { DataFilter } from '../data/request.ts'
import { WHOLE_LIST } from '../data/useDataProvider.ts'
import { getCurrencySymbol } from '../i18n/numbers.ts'
import type { EntityType } from '../model/index.ts'
import { type Column, standardCellOf } from './columns.ts'

interface Options {
  skip: boolean
  entity: EntityType
  filter?: DataFilter
  columns: readonly Column[]
}

/** The sum of a column, by its id. Without an entry the records have several currencies. */
export type FooterSums = Readonly<Record<string, FooterSum>>
interface FooterSum {
  value: number
  currency?: string
  /** Amounts without a rate are left out. Their cells are empty, too. */
  isPartial: boolean
}

/** Whether a column has a sum below it. Columns of amounts do by default. */
export const hasSum = ({ cell, noFooterSum }: Pick<Column, 'cell' | 'noFooterSum'>) =>
  standardCellOf({ cell }) === 'Currency' && !noFooterSum

/** The fields with the currency of an amount, and with its rate if the column converts it to euros. */
function moneyFieldsOf({ cell }: Column): { currencyField?: string; courseField?: string } {
  const { currencyField, courseField } = (typeof cell === 'object' ? cell : {}) as Record<string, string | undefined>
  return courseField ? { courseField } : { currencyField }
}
const pathOf = ({ id, accessor = id }: Column) => String(accessor)

/** The sums under the columns of amounts. The server adds up the amounts of each currency and rate separately. */
export function useFooterSums({ skip, entity, filter, columns }: Options): FooterSums | null {
  const { query, variables, summed } = useMemo(() => {
    const summed = columns.filter(hasSum)
    const groupedBy = (name: 'currencyField' | 'courseField') =>
      [...new Set(summed.flatMap((column) => moneyFieldsOf(column)[name] ?? []))].map((path) => ({
        field: translateFieldPath(path, entity),
        alias: path,
      }))
    const fields = [
      ...groupedBy('currencyField'),
      // The value of a group may be rounded, an aggregated one is not.
      ...groupedBy('courseField').map((field) => ({ ...field, aggregations: ['MIN'] })),
      ...[...new Set(summed.map(pathOf))].map((path) => ({
        field: translateFieldPath(path, entity),
        alias: path,
        aggregations: ['SUM'],
        dontAggregate: true,
      })),
    ]
    return { ...groupQuery(entity, fields, filter ?? [], 'GetTableFooterData'), summed }
  }, [columns, entity, filter])
  const isOff = skip || !summed.length
  const answer = useQuery<GroupAnswer>(query, {
    variables: { ...variables, page: 0, size: WHOLE_LIST },
    skip: isOff,
    // The request is not deduplicated, because an identical one may have started before a change.
    context: { background: true, queryDeduplication: false },
  })
  useAskAgain(answer)
  useEntityChangedRefetch({ entity, disabled: isOff, refetch: () => answer.refetch() })
  const groups = answer.data?.groupBy.data
  return useMemo(() => (isOff || !groups ? null : sumsOf(summed, groups)), [isOff, groups, summed])
}

export function sumsOf(columns: readonly Column[], groups: GroupAnswer['groupBy']['data']): FooterSums {
  const sums = columns.flatMap((column) => {
    const { currencyField, courseField } = moneyFieldsOf(column)
    let value = 0
    let isPartial = false
    const currencies = new Set<string>()
    for (const { data } of groups) {
      const find = (path: string, type: string | null) =>
        data.find(({ alias, aggregationType }) => alias === path && (aggregationType ?? null) === type)?.value
      const sum = toNumber(find(pathOf(column), 'SUM'))
      if (!sum) continue
      const rate = courseField ? toNumber(find(courseField, 'MIN')) : 1
      value += sum * rate
      isPartial ||= !rate
      currencies.add(getCurrencySymbol((currencyField && find(currencyField, null)) || '€'))
    }
    const [currency, ...others] = currencies
    return others.length ? [] : [[column.id, { value, currency, isPartial }] as const]
  })
  return Object.fromEntries(sums)
}

const toNumber = (text: string | null | undefined) => Number.parseFloat((text ?? '').replaceAll(',', '.')) || 0
