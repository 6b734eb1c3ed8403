import { type ApolloClient, NetworkStatus } from '@apollo/client'
import { notify } from '../core/notify.ts'
import { t } from '../i18n/texts.ts'
import { pageForRange } from '../lib/numbers.ts'
import type { AnyRecord, ListQuery } from './request.ts'

/** The rows at their positions; null where none was loaded yet. */
export type Rows = (AnyRecord | null)[]

interface ListState {
  data: Rows
  total: number
  loading: boolean
  pending: boolean
  failed: boolean
}

interface Block {
  page: number
  size: number
}

interface RefetchContext {
  /** Nobody waits for it: a failure is not told. */
  background?: boolean
}

export type PagedList = ReturnType<typeof watchPagedList>

/**
 * Follows the first page of a list in the client's cache and keeps every further block itself: with thousands of rows
 * in the cache, each further page would cost more than the one before.
 */
export function watchPagedList(
  client: ApolloClient,
  { query, variables, queryName, paged }: ListQuery,
  context: { batch?: boolean | string },
  onChange: (change: Partial<ListState>) => void,
) {
  const blocks: Block[] = []
  let data: Rows = []
  let total: number | undefined
  let isStopped = false

  const show = (change: Partial<ListState> = {}) => {
    // Before the first answer the rows of the request before stay.
    if (!isStopped) onChange(total === undefined ? change : { data, total, ...change })
  }
  const read = (answer: AnyRecord | undefined): { rows: AnyRecord[]; total: number } => {
    const value = answer?.[queryName]
    if (!paged) {
      const rows = [value ?? []].flat()
      return { rows, total: rows.length }
    }
    if (Array.isArray(value?.data)) return { rows: value.data, total: value.total }
    notify({ text: t('ERROR.COULD_NOT_REACH_SERVICE'), variant: 'error' })
    throw new Error(`The answer to ${queryName} has no rows.`)
  }

  let isRenewed = false
  const subscription = client.watchQuery<AnyRecord>({ query, variables, context }).subscribe((answer) => {
    const { loading, error, networkStatus } = answer
    if (networkStatus === NetworkStatus.refetch) isRenewed = true
    if (answer.dataState === 'complete') {
      try {
        const first = read(answer.data)
        total = first.total
        // The server often says what the cache has shown already: the same rows stay the same list.
        const isNew = data.length > total || first.rows.some((row, index) => row !== data[index])
        if (isNew) data = [...first.rows, ...data.slice(first.rows.length, total)]
        show({ loading, pending: false, failed: false })
      } catch (failure) {
        console.error(failure)
        show({ loading, pending: false, failed: true })
      }
    } else if (error) show({ loading, pending: false, failed: true })
    else if (total !== undefined) show({ loading })

    // When everything on the screen is renewed, the client knows of the first page only.
    if (isRenewed && !loading) {
      isRenewed = false
      if (blocks.length) refetch().catch(() => {})
    }
  })

  const ask = async (block?: Block, more: RefetchContext = {}) => {
    const { data } = await client.query<AnyRecord>({
      query,
      variables: { ...variables, ...(block && { queryPage: block.page, querySize: block.size }) },
      fetchPolicy: 'no-cache',
      // An equal request on its way may be from before the change that this one is about.
      context: { ...context, ...more, queryDeduplication: false },
    })
    return { data, ...read(data) }
  }

  // Requests are numbered, so that a block from before a refresh never covers the refreshed rows.
  let asked = 0
  let refreshed = 0
  const load = async (block: Block) => {
    const turn = ++asked
    if (!blocks.some(({ page, size }) => page === block.page && size === block.size)) blocks.push(block)
    const answer = await ask(block)
    if (turn < refreshed || !answer.rows.length) return
    data = place(data.slice(), answer.rows, block)
    total = answer.total
    show()
  }

  let loadingBlock: Promise<void> | undefined
  let wanted: object | undefined
  /** One block at a time; of the ranges asked for meanwhile only the latest is still wanted. */
  const fetchMore = async (startIndex: number, stopIndex: number) => {
    if (!paged || (total !== undefined && startIndex >= total)) return
    const range = { startIndex, stopIndex }
    wanted = range
    while (loadingBlock) {
      await loadingBlock.catch(() => {})
      if (wanted !== range || isStopped) return
    }
    loadingBlock = load(pageForRange(range)).finally(() => {
      loadingBlock = undefined
    })
    await loadingBlock
  }

  const reload = async (more?: RefetchContext) => {
    const turn = ++asked
    show({ loading: true, pending: true })
    try {
      const known = [...blocks]
      const [first, ...answers] = await Promise.all([undefined, ...known].map((block) => ask(block, more)))
      const rows: Rows = [...first!.rows]
      answers.forEach((answer, index) => place(rows, answer.rows, known[index]!))
      data = rows
      total = (answers.at(-1) ?? first!).total
      refreshed = turn
      show({ failed: false })
      if (!isStopped) client.writeQuery({ query, variables, data: first!.data })
    } finally {
      show({ loading: false, pending: false })
    }
  }

  let refreshing: Promise<void> | undefined
  let again: Promise<void> | undefined
  /** While one refresh runs, any number of further calls cause one more. */
  const refetch = (more?: RefetchContext): Promise<void> => {
    if (refreshing) {
      again ??= refreshing
        .catch(() => {})
        .then(() => {
          again = undefined
          return refetch(more)
        })
      return again
    }
    refreshing = reload(more).finally(() => {
      refreshing = undefined
    })
    return refreshing
  }

  return {
    fetchMore,
    refetch,
    stop() {
      isStopped = true
      subscription.unsubscribe()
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
