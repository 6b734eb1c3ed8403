import type { ApolloClient } from '@apollo/client'
import { translateFieldPath } from '../../data/fieldPaths.ts'
import { type GroupAnswer, type GroupItem, groupQuery } from '../../data/groupQuery.ts'
import { type AnyRequest, buildListQuery, type DataFilter } from '../../data/request.ts'
import { t } from '../../i18n/texts.ts'
import { invariant } from '../../lib/invariant.ts'
import { setAt } from '../../lib/paths.ts'
import type { TableRecord } from '../columns.ts'
import { type GroupPage, type GroupValue, placeholders } from './groupTree.ts'

/** A column by which a list is grouped. */
export interface GroupColumn {
  /** The client path whose values form the groups. */
  id: string
  /** The client path of the group names; without it a group is named by its value. */
  label?: string
  kind?: 'amount' | 'yesNo' | 'yesNoNumber'
}

export interface GroupSource {
  client: ApolloClient
  request: AnyRequest
  groupBy: GroupColumn[]
  pageSize: number
  /** The user does not wait for this load, so a failure is not reported. */
  background?: boolean
}

/** Loads a page of the rows at a path: groups while the path is shorter than the grouping, then records. */
export const loadGroupPage = (source: GroupSource, path: GroupValue[], offset: number): Promise<GroupPage> =>
  path.length < source.groupBy.length ? loadGroups(source, path, offset) : loadRecords(source, path, offset)

const filterAt = ({ request, groupBy }: GroupSource, path: GroupValue[]): DataFilter => [
  ...(request.filter ?? []),
  ...path.map((value, level) => ({ [groupBy[level]!.id]: { $eq: value } })),
]

async function loadRecords(source: GroupSource, path: GroupValue[], offset: number): Promise<GroupPage> {
  const { client, request, pageSize } = source
  const { query, variables, queryName, paged } = buildListQuery(
    { ...request, filter: filterAt(source, path) },
    pageSize,
  )
  const answer = await client.query<TableRecord>({
    query,
    variables: { ...variables, queryPage: Math.floor(offset / pageSize) },
    fetchPolicy: 'no-cache',
    // The request is not deduplicated, because an identical one may have started before a change.
    context: { batch: request.batch, background: source.background, queryDeduplication: false },
  })
  const result = answer.data?.[queryName]
  const records: TableRecord[] = paged ? result.data : result
  return {
    items: records.map((record) => ({ ...record, skeleton: false, meta: { path } })),
    total: paged ? result.total : records.length,
  }
}

async function loadGroups(source: GroupSource, path: GroupValue[], offset: number): Promise<GroupPage> {
  const { client, request, groupBy, pageSize } = source
  const column = groupBy[path.length]!
  const sort = [{ sortOrder: 'ASCENDING', sortType: 'BY_FIELD' }]
  const field = (path: string) => translateFieldPath(path, request.entity)
  const { query, variables } = groupQuery(
    request.entity,
    [
      { field: field(column.id), alias: 'value', aggregations: ['COUNT'], sort: column.label ? null : sort },
      ...(column.label ? [{ field: field(column.label), alias: 'label', sort }] : []),
    ],
    filterAt(source, path),
  )
  const answer = await client.query<GroupAnswer>({
    query,
    variables: { ...variables, page: Math.floor(offset / pageSize), size: pageSize },
    fetchPolicy: 'no-cache',
    // The request is not deduplicated, because an identical one may have started before a change.
    context: { batch: request.batch, background: source.background, queryDeduplication: false },
  })
  const { totalCount, data } = answer.data!.groupBy
  return { items: data.map((row) => groupRow(column, path, row.data)), total: totalCount }
}

function groupRow(column: GroupColumn, parentPath: GroupValue[], items: GroupItem[]): TableRecord {
  const find = (alias: string, type: string | null) =>
    items.find((item) => item.alias === alias && (item.aggregationType ?? null) === type)
  const valueItem = find('value', null)
  const countItem = find('value', 'COUNT')
  invariant(valueItem, 'Group value item is not found.')
  invariant(countItem, 'Group count item is not found.')

  const { value, label } = groupValue(column, valueItem.value, find('label', null)?.value)
  const path = [...parentPath, value]
  const count = Number.parseInt(countItem.value ?? '0', 10)
  const row: TableRecord = {
    isGrouped: true,
    meta: { path, groupByID: column.id, groupByLabel: label, groupByVal: value, groupByTotalCount: count },
    subRows: placeholders(Math.min(3, count), path),
  }
  setAt(row, column.id, valueItem.value)
  return row
}

/** The value that filters a group's records, and the name of the group. */
function groupValue({ kind }: GroupColumn, raw: GroupValue, label: GroupValue | undefined) {
  // A missing value stays null: a filter for "no" would not find these records.
  if (raw !== null && (kind === 'yesNo' || kind === 'yesNoNumber')) {
    const isNo = raw === '0' || raw === 'false' || !raw
    return { value: kind === 'yesNo' ? String(!isNo) : raw, label: t(isNo ? 'COMMON.NO' : 'COMMON.YES') }
  }
  const value = kind === 'amount' && raw ? plainNumber(raw) : raw
  return { value, label: label || value }
}

/** The server sends "1.234,50 €" but expects "1234.5" in filters. */
const plainNumber = (text: string) =>
  /^-?\d+(\.\d{1,2})?$/.test(text) ? text : String(Number.parseFloat(text.replace(/[^\d,-]/g, '').replace(',', '.')))
