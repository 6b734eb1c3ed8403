import { useApolloClient, useQuery } from '@apollo/client/react'
import { useMemo, useState } from 'react'
import { baseFilters } from '../data/baseFilters.ts'
import { translateFieldPath } from '../data/fieldPaths.ts'
import { type GroupAnswer, groupQuery } from '../data/groupQuery.ts'
import type { AnyRecord, AnyShape } from '../data/request.ts'
import { useStable } from '../lib/equal.ts'
import { invariant, reportProblem } from '../lib/invariant.ts'
import { setAt } from '../lib/paths.ts'
import { type PickerFilterConfig, type PickerTabConfig, searchFilter, settingsFiltersToQuery } from './picker.ts'

const PAGE_SIZE = 100

interface GroupedItemsInput extends PickerFilterConfig, Pick<PickerTabConfig, 'data' | 'sortByDirection' | 'filterBy'> {
  sortBy: string
  settingsFilters: Parameters<typeof settingsFiltersToQuery>[0]
  query: string
}

/** The values of a table column, each with the number of its rows. */
export function useGroupedPickerItems(wanted: GroupedItemsInput | undefined) {
  const client = useApolloClient()
  const input = useStable(wanted)
  const request = useMemo(() => input && buildGroupedItemsRequest(input), [input])
  const { data, loading, error, refetch } = useQuery<GroupAnswer>(request?.query ?? emptyQuery.query, {
    variables: request?.variables,
    skip: !request,
  })
  const first = useMemo(
    () => (data && request ? parseGroupedItems(data.groupBy, input) : nothing),
    [data, request, input],
  )
  const [further, setFurther] = useState({ first, items: nothing })
  const shown = useMemo(
    () => (further.first === first && further.items !== nothing ? join(first, further.items) : first),
    [first, further],
  )

  const fetchMore = async () => {
    if (!request || !data) return
    const answer = await client.query<GroupAnswer>({
      query: request.query,
      variables: { ...request.variables, page: Math.ceil(shown.nodes.length / PAGE_SIZE) },
      // Not cached: the first page was just loaded, and an older second page would not match it.
      fetchPolicy: 'no-cache',
    })
    const next = parseGroupedItems(answer.data!.groupBy, input)
    setFurther((old) => ({ first, items: old.first === first ? join(old.items, next) : next }))
  }
  return { ...shown, loading, fetchMore, retry: error && (() => void refetch().catch(() => {})) }
}

interface GroupedItems {
  nodes: AnyRecord[]
  /** By item, because contacts of customers and suppliers can have the same id. */
  counts: ReadonlyMap<AnyRecord, number>
  totalCount: number
}
const nothing: GroupedItems = { nodes: [], counts: new Map(), totalCount: 0 }

const join = (one: GroupedItems, other: GroupedItems): GroupedItems => ({
  nodes: [...one.nodes, ...other.nodes],
  counts: new Map([...one.counts, ...other.counts]),
  totalCount: other.totalCount,
})

function buildGroupedItemsRequest({
  parentEntityType,
  field,
  filter,
  data = {},
  sortBy,
  sortByDirection = 'ASCENDING',
  filterBy,
  settingsFilters,
  query,
}: GroupedItemsInput) {
  const prefix = field.slice(0, Math.max(0, field.lastIndexOf('.')))
  invariant(
    prefix,
    `Field "${field}" is invalid in the context of a picker filter. It must be of the pattern "{prefix}.id", so that the prefix can be used in the "groupBy" query. Check the column's definition in the list.`,
  )
  const key = (path: string) => ({ field: translateFieldPath(path, parentEntityType), alias: groupFieldAlias(path) })
  const sortPath = `${prefix}.${sortBy}`
  const sort = [{ sortOrder: sortByDirection, sortType: 'BY_FIELD' }]
  const settings = query ? settingsFiltersToQuery(settingsFilters, prefix) : null

  const { query: document, variables } = groupQuery(
    parentEntityType,
    [
      ...(field === sortPath
        ? [{ ...key(sortPath), aggregations: ['COUNT'], sort }]
        : [
            { ...key(field), aggregations: ['COUNT'] },
            { ...key(sortPath), sort },
          ]),
      ...ownFields(data)
        .map((name) => `${prefix}.${name}`)
        .filter((path) => path !== field && path !== sortPath)
        .map(key),
    ],
    [
      ...(baseFilters[parentEntityType] ?? []),
      // Applies the table's other filters, but not that of the column itself.
      ...(filter ?? []).filter((item) => !(field in item)),
      ...(query ? searchFilter(query, filterBy, { prefix: `${prefix}.` }) : []),
      ...(settings ? [settings] : []),
    ],
    'GetGroupedItemsForPicker',
  )
  return { query: document, variables: { ...variables, page: 0, size: PAGE_SIZE } }
}

/** The server only groups by fields of the record itself. */
const ownFields = (data: AnyShape) => Object.keys(data).filter((name) => data[name] === null)

const emptyQuery = groupQuery('customer', [], [])

function parseGroupedItems(
  { totalCount, data }: GroupAnswer['groupBy'],
  { __typename }: Pick<PickerFilterConfig, '__typename'> = {},
): GroupedItems {
  const counts = new Map<AnyRecord, number>()
  const nodes = data.map(({ data: cells }) => {
    const numbers = cells.filter(({ aggregationType }) => aggregationType === 'COUNT')
    if (numbers.length !== 1) reportProblem(`A group has ${numbers.length} counts instead of expected 1.`)
    const record: AnyRecord = {}
    for (const { alias, value, aggregationType } of cells)
      if (!aggregationType) setAt(record, decodeGroupFieldAlias(alias), value)
    const node = { ...innermost(record), ...(__typename && { __typename }) }
    counts.set(node, parseCount(numbers[0]?.value))
    return node
  })
  return { nodes, counts, totalCount }
}

/** Returns the innermost record, which all fields share, such as the partner in "businessPartner.data.name". */
function innermost(record: AnyRecord): AnyRecord {
  const [only, ...others] = Object.values(record)
  return !others.length && only && typeof only === 'object' ? innermost(only) : record
}

function parseCount(text: string | null | undefined) {
  const count = Number.parseInt(text ?? '0', 10)
  if (String(count) === (text ?? '0')) return count
  console.warn(`Could not parse COUNT value "${text}". Defaulting to 0.`)
  return 0
}

const aliases = new Map<string, string>()
const paths = new Map<string, string>()

/**
 * Returns a short alias for a path, because the server allows no dots. It never changes, so that equal queries share
 * the cache.
 */
function groupFieldAlias(path: string) {
  let alias = aliases.get(path)
  if (!alias) {
    alias = `a${(aliases.size + 1).toString(36)}`
    aliases.set(path, alias)
    paths.set(alias, path)
  }
  return alias
}

function decodeGroupFieldAlias(alias: string) {
  const path = paths.get(alias)
  invariant(path, `Can't decode alias "${alias}". Alias not found in the cache.`)
  return path
}
