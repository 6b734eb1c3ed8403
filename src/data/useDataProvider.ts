import type { ApolloClient } from '@apollo/client'
import { useApolloClient } from '@apollo/client/react'
import { useCallback, useEffect, useMemo, useRef, useState } from 'react'
import { pageForRange } from '../lib/numbers.ts'
import type { DataShape, RecordOf } from '../model/fields.ts'
import type { Entities, EntityType } from '../model/index.ts'
import { useCustomFieldsContext } from './customFieldsContext.ts'
import {
  type AnyRequest,
  buildListQuery,
  type DataFilter,
  type DataRequest,
  type ListQuery,
  type Request,
} from './request.ts'

export interface DataProviderResult<Row> {
  /** The rows at their positions in the whole list; null where none was loaded yet. */
  data: Row[]
  /** How many records the server has. */
  total: number
  /** An answer is on its way, be it only to refresh what is shown. */
  loading: boolean
  /** What is shown does not answer the request yet. */
  pending: boolean
  /** The request was answered with an error, which the user has seen. */
  failed: boolean
  /** Loads the rows from one index to another, both included. */
  fetchMore: (startIndex: number, stopIndex: number) => Promise<void>
  /** Loads everything again that was loaded. Calls while it runs cause one more run, however many they are. */
  refetch: () => Promise<void>
}

// biome-ignore lint/suspicious/noExplicitAny: names from run time have no types
export type AnyRecord = Record<string, any>

/** A page of a long list may be missing; a list without pages is always whole. */
type Loaded<E extends EntityType, Row> = Entities[E] extends { paged: true } ? Row | null : Row

/** Reads records, page by page. The request may be a new object on every render as long as it says the same. */
export function useDataProvider(
  request: AnyRequest,
  skip?: boolean,
  querySize?: number,
): DataProviderResult<AnyRecord | null>
export function useDataProvider<
  E extends EntityType,
  const S extends DataShape<E>,
  const F extends DataFilter,
  const P extends string,
>(request: DataRequest<E, S, F, P>, skip?: boolean, querySize?: number): DataProviderResult<Loaded<E, RecordOf<E, S>>>
export function useDataProvider(request: Request, skip = false, querySize = 100): DataProviderResult<AnyRecord | null> {
  const client = useApolloClient()
  const list = useListQuery(request, querySize, skip)
  const { batch } = request
  const [shown, show] = useState(nothing)
  const watch = useRef<ListWatch>(null)
  if (!list && shown !== nothing) show(nothing)

  useEffect(() => {
    if (!list) return
    const started = watchList(client, list, { batch }, (change) => show((before) => ({ ...before, ...change, list })))
    watch.current = started
    return () => {
      started.stop()
      watch.current = null
    }
  }, [client, list, batch])

  const fetchMore = useCallback(
    (startIndex: number, stopIndex: number) => watch.current?.fetchMore(startIndex, stopIndex) ?? Promise.resolve(),
    [],
  )
  const refetch = useCallback(() => watch.current?.refetch() ?? Promise.resolve(), [])

  // The rows of the request before stand in until the new one is answered.
  const isAnswered = shown.list === list
  return {
    data: list ? shown.data : nothing.data,
    total: list ? shown.total : 0,
    loading: !!list && (!isAnswered || shown.loading),
    pending: !!list && (!isAnswered || shown.pending),
    failed: !!list && isAnswered && shown.failed,
    fetchMore,
    refetch,
  }
}

/** The query of a request; the same object for as long as the request says the same. */
export function useListQuery(request: Request, querySize?: number, skip = false): ListQuery | undefined {
  const { customFields } = useCustomFieldsContext()
  const wanted = skip || request.skip ? undefined : JSON.stringify(request)
  return useMemo(
    () => (wanted ? buildListQuery(JSON.parse(wanted) as Request, querySize, customFields) : undefined),
    [wanted, querySize, customFields],
  )
}

type Rows = (AnyRecord | null)[]
interface Shown {
  list?: ListQuery
  data: Rows
  total: number
  loading: boolean
  pending: boolean
  failed: boolean
}
const nothing: Shown = { data: [], total: 0, loading: true, pending: true, failed: false }

type Block = { page: number; size: number }
type ListWatch = ReturnType<typeof watchList>

/**
 * Follows the first page in the client's cache and keeps every further block itself: with thousands of rows in the
 * cache, each further page would cost more than the one before.
 */
function watchList(
  client: ApolloClient,
  { query, variables, queryName, paged }: ListQuery,
  context: { batch?: boolean | string },
  onChange: (change: Partial<Shown>) => void,
) {
  const blocks: Block[] = []
  let data: Rows = []
  let total: number | undefined
  let stopped = false
  // Counts requests, so that an answer from before a refresh never covers the refreshed rows.
  let asked = 0
  let refreshed = 0

  const read = (answer: AnyRecord): { rows: AnyRecord[]; total: number } => {
    const value = answer[queryName]
    if (paged) return { rows: value.data, total: value.total }
    const rows = [value ?? []].flat()
    return { rows, total: rows.length }
  }
  const show = (change: Partial<Shown> = {}) => {
    if (!stopped) onChange({ data, total, ...change })
  }
  const ask = async (block?: Block): Promise<AnyRecord> => {
    const page = block && { queryPage: block.page, querySize: block.size }
    const answer = await client.query<AnyRecord>({
      query,
      variables: { ...variables, ...page },
      fetchPolicy: 'no-cache',
      context,
    })
    return answer.data!
  }

  const subscription = client.watchQuery<AnyRecord>({ query, variables, context }).subscribe((answer) => {
    if (answer.dataState !== 'complete')
      return show({ loading: answer.loading, ...(answer.error && { pending: false, failed: true }) })
    const first = read(answer.data)
    total = first.total
    data = [...first.rows, ...data.slice(first.rows.length, total)]
    show({ loading: answer.loading, pending: false, failed: false })
  })
  // The client asks for the first page again by itself.
  const forgetReset = client.onResetStore(async () => void (blocks.length && refetch()))

  let running: Promise<void> | undefined
  let latest: object | undefined
  const load = async (block: Block) => {
    const turn = ++asked
    if (!blocks.some(({ page, size }) => page === block.page && size === block.size)) blocks.push(block)
    const answer = read(await ask(block))
    if (turn < refreshed || !answer.rows.length) return
    data = place(data.slice(), answer.rows, block)
    total = answer.total
    show()
  }
  /** One block at a time; of the ranges asked for meanwhile only the latest is still wanted. */
  const fetchMore = async (startIndex: number, stopIndex: number) => {
    if (!paged || (total !== undefined && startIndex >= total)) return
    const range = {}
    latest = range
    while (running) {
      await running.catch(() => {})
      if (latest !== range || stopped) return
    }
    running = load(pageForRange({ startIndex, stopIndex })).finally(() => {
      running = undefined
    })
    await running
  }

  const reload = async () => {
    const turn = ++asked
    show({ loading: true, pending: true })
    try {
      const wanted = [...blocks]
      const [first, ...answers] = await Promise.all([ask(), ...wanted.map(ask)])
      const rows: Rows = [...read(first!).rows]
      answers.forEach((answer, index) => place(rows, read(answer).rows, wanted[index]!))
      data = rows
      total = read(answers.at(-1) ?? first!).total
      refreshed = turn
      show({ failed: false })
      if (!stopped) client.writeQuery({ query, variables, data: first! })
    } finally {
      show({ loading: false, pending: false })
    }
  }
  let refreshing: Promise<void> | undefined
  let again: Promise<void> | undefined
  const refetch = (): Promise<void> => {
    if (refreshing) {
      again ??= refreshing
        .catch(() => {})
        .then(() => {
          again = undefined
          return refetch()
        })
      return again
    }
    refreshing = reload().finally(() => {
      refreshing = undefined
    })
    return refreshing
  }

  return {
    fetchMore,
    refetch,
    stop() {
      stopped = true
      subscription.unsubscribe()
      forgetReset()
    },
  }
}

/** Puts the rows of a block at their positions; what lies between is not loaded yet. */
function place(data: Rows, rows: AnyRecord[], { page, size }: Block): Rows {
  const start = page * size
  while (data.length < start) data.push(null)
  data.splice(start, rows.length, ...rows)
  return data
}
