import type { ApolloClient } from '@apollo/client'
import { notify } from '../core/notify.ts'
import { t } from '../i18n/texts.ts'
import { isEqual } from '../lib/equal.ts'
import { type RecordKeys, showsAny } from './containedRecords.ts'
import { askLater } from './events.tsx'
import { knownAnswer, type Page, pageOf, type RequestContext, send } from './knownAnswers.ts'
import type { AnyRecord, ListQuery, RequestOptions } from './request.ts'

/** The rows by position; null where a page has not loaded yet. */
type Rows = (AnyRecord | null)[]

export interface ListState {
  data: Rows
  total: number
  loading: boolean
  pending: boolean
  failed: boolean
}

export type PagedList = ReturnType<typeof watchPagedList>

/** Returns the cached rows of a list before a request is sent. */
export function knownList(client: ApolloClient, list: ListQuery, once = false): ListState | undefined {
  const { known, ahead } = knownAnswer(client, list)
  const isFresh = once || ahead?.isAnswered
  return known && { data: known.rows, total: known.total, loading: !isFresh, pending: false, failed: false }
}

/**
 * Loads a list page by page, starting with the cached rows of `knownList`. Bypasses Apollo's cache, because normalizing
 * the rows would take longer than drawing them.
 */
export function watchPagedList(
  client: ApolloClient,
  list: ListQuery,
  { once, ...context }: Pick<RequestOptions, 'once'> & RequestContext,
  onChange: (change: Partial<ListState>) => void,
) {
  const { query, variables, paged } = list
  const { known, ahead, keep, changeCount, forgetAll } = knownAnswer(client, list)
  const size = Number(variables.querySize)
  /** The requested pages. Only the latest response to each counts. */
  const pages = new Map<number, { turn: number; isOld: boolean }>([[0, { turn: 0, isOld: false }]])
  let turns = 0
  let data: Rows = known?.rows ?? []
  let total = known?.total
  /** The visible pages. Undefined if the list does not report them; then all pages count as visible. */
  let sight: { first: number; last: number } | undefined
  let isStopped = false

  const show = (change: Partial<ListState> = {}) => {
    // Before the first response, the rows of the previous request stay visible.
    if (!isStopped) onChange(total === undefined ? change : { data, total, ...change })
  }
  /** Without a response, clears the rows: those of the previous request would look like the result. */
  const fail = () =>
    show({ ...(total === undefined && { data: [], total: 0 }), loading: false, pending: false, failed: true })
  const reloadQuietly = () => void refetch({ background: true }).catch(retry)
  // The first answer may miss a change that the server has not announced to this page.
  let reloading = ahead?.isFirst ? setTimeout(reloadQuietly, ANNOUNCED_AFTER) : undefined
  /** Retries automatically, because some lists have no button for it. */
  const retry = (error: unknown) => {
    clearTimeout(reloading)
    if (!isStopped) reloading = askLater(error, reloadQuietly)
  }
  const read = (answer: AnyRecord | null | undefined): Page => {
    const page = pageOf(list, answer ?? {})
    if (page) return page
    notify({ text: t('ERROR.COULD_NOT_REACH_SERVICE'), variant: 'error' })
    throw new Error(`The answer to ${list.queryName} has no rows.`)
  }
  const place = (page: number, answer: Page, countWhenAsked?: number) => {
    const start = page * size
    // Keeps the objects of unchanged rows, and the array if nothing has changed, so that nothing is redrawn.
    const rows = answer.rows.map((row, index) => {
      const shown = data[start + index]
      return isEqual(row, shown) ? shown! : row
    })
    total = answer.total
    if (!page) keep({ rows, total }, countWhenAsked)
    if (data.length <= total && rows.every((row, index) => row === data[start + index])) return
    const before = data.slice(0, start)
    while (before.length < start) before.push(null)
    data = [...before, ...rows, ...data.slice(start + rows.length)].slice(0, total)
  }

  /** The number of requests in progress, including the first. Their responses may be older than a change. */
  let running = 1
  let hasAnswered = () => {}
  const firstAnswer = new Promise<void>((resolve) => {
    hasAnswered = resolve
  }).then(() => {
    running--
  })
  /** The reload in progress, and the one that follows it. */
  let refreshing: Promise<void> | undefined
  let again: Promise<void> | undefined
  const isAsked = !known || !once
  const countAtFirst = changeCount()
  if (!isAsked) {
    hasAnswered()
    // The answer may have arrived after the last render, for example in a hidden tab.
    show({ loading: false, pending: false, failed: false })
  }
  const subscription = isAsked
    ? (ahead?.query ?? send(client, list, context)).subscribe(({ loading, error, data: answer }) => {
        if (!loading) hasAnswered()
        if (answer) {
          try {
            const page = read(answer as AnyRecord)
            if (!pages.get(0)!.turn) place(0, page, countAtFirst)
            // A reload that waits for this answer will replace it.
            show({ loading: loading || !!refreshing, pending: false, failed: false })
          } catch (failure) {
            console.error(failure)
            fail()
          }
        } else if (error) {
          fail()
          retry(error)
        } else if (total !== undefined) show({ loading })
      })
    : undefined
  ahead?.release()

  const load = async (page: number, more?: RequestContext) => {
    const turn = ++turns
    const countWhenAsked = changeCount()
    pages.set(page, { turn, isOld: false })
    running++
    try {
      const { data: answer } = await client.query<AnyRecord>({
        query,
        variables: page ? { ...variables, queryPage: page } : variables,
        fetchPolicy: 'no-cache',
        // An identical request in progress may be older than the change that caused this one.
        context: { ...context, ...more, queryDeduplication: false },
      })
      // Reading a long answer takes a whole frame. Comparing and drawing its rows gets the next one.
      if (data.length > MANY) await new Promise((later) => setTimeout(later))
      if (pages.get(page)!.turn !== turn || isStopped) return
      place(page, read(answer), countWhenAsked)
    } catch (failure) {
      if (pages.get(page)!.turn === turn) pages.get(page)!.isOld = true
      throw failure
    } finally {
      running--
    }
  }

  const lastPage = () => (paged && total ? Math.ceil(total / size) - 1 : 0)
  const missing = (first: number, last: number) =>
    Array.from({ length: Math.min(last, lastPage()) - first + 1 }, (_, index) => first + index).filter(
      (page) => pages.get(page)?.isOld !== false,
    )
  /**
   * Whether a page contains one of the records. A missing page counts, too: its response may be older than the change.
   */
  const shows = (page: number, records: RecordKeys) => {
    const end = paged ? Math.min((page + 1) * size, total ?? 0) : data.length
    for (let index = page * size; index < end; index++) if (!data[index] || showsAny(data[index], records)) return true
    return false
  }
  /**
   * Marks all pages as outdated, or only those that contain certain records. Returns the pages to load now; the others
   * load when they become visible.
   */
  const outdate = (records?: RecordKeys) => {
    for (const [number, page] of pages) page.isOld ||= !records || shows(number, records)
    return sight
      ? missing(sight.first, sight.last)
      : [...pages].flatMap(([number, { isOld }]) => (isOld ? [number] : []))
  }
  const underWay = new Set<Promise<unknown>>()
  const loadAll = async (wanted: number[], more?: RequestContext) => {
    if (!wanted.length) return
    const loads = Promise.all(wanted.map((page) => load(page, more)))
    underWay.add(loads)
    try {
      await loads
    } finally {
      underWay.delete(loads)
      show()
    }
  }

  let isLoading = false
  let resting: ReturnType<typeof setTimeout> | undefined
  /** While the user scrolls, only one request runs at a time. When they stop, the visible rows load immediately. */
  const look = () => {
    clearTimeout(resting)
    if (isLoading) resting = setTimeout(loadSight, REST)
    else loadSight()
  }
  const loadSight = (more?: RequestContext) => {
    const wanted = sight && !isStopped ? missing(sight.first, sight.last) : []
    if (!wanted.length) return
    isLoading = true
    loadAll(wanted, more).then(
      () => {
        isLoading = false
        loadSight()
      },
      // The message has been shown. Further scrolling retries immediately.
      (error) => {
        isLoading = false
        if (!isStopped) resting = askLater(error, () => loadSight({ background: true }))
      },
    )
  }

  const reload = async (more?: RequestContext) => {
    show({ loading: true, ...((total === undefined || !more?.background) && { pending: true }) })
    try {
      // The first response may be older than the change.
      await firstAnswer
      await loadAll(outdate(), more)
      show({ failed: false })
    } finally {
      show({ loading: false, pending: false })
    }
  }

  /** Calls during a reload cause only one more reload. */
  const refetch = (more?: RequestContext): Promise<void> => {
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

  // When the store is reset, Apollo reloads only the first page itself.
  const forget = client.onResetStore(async () => {
    forgetAll()
    loadAll(outdate().filter((page) => page || !isAsked)).catch(() => {})
  })

  return {
    async fetchMore(startIndex: number, stopIndex: number) {
      // Some of the rows may have been requested before.
      const others = Promise.allSettled(underWay)
      await loadAll(missing(Math.floor(startIndex / size), Math.floor(stopIndex / size)))
      await others
    },
    visible(firstIndex: number, lastIndex: number) {
      sight = {
        first: Math.floor(Math.max(0, firstIndex - AHEAD) / size),
        last: Math.floor((lastIndex + AHEAD) / size),
      }
      look()
    },
    refetch,
    /** Updates a row with the result of a save. Returns false if the list must be reloaded all the same. */
    take(record: AnyRecord) {
      if (!data.some((row) => row?.id === record.id)) return false
      place(0, { rows: data.map((row) => (row?.id === record.id ? { ...row, ...record } : row!)), total: total! })
      show()
      if (!running) return true
      // The answers that are on their way may be older than the save.
      pages.set(0, { turn: ++turns, isOld: true })
      return false
    },
    /** Reloads the visible pages that contain one of the changed linked records. */
    async renew(changed: RecordKeys) {
      await firstAnswer
      await loadAll(outdate(changed), { background: true })
    },
    stop() {
      isStopped = true
      clearTimeout(resting)
      clearTimeout(reloading)
      subscription?.unsubscribe()
      forget()
    },
  }
}

/** From this number of rows on, an update would stop animations and typing for a moment. */
const MANY = 500
/** The number of rows to load before and after the visible ones. */
export const AHEAD = 30
/** How long the server needs at most, as a rule, until it announces changes to a new page, in ms. */
const ANNOUNCED_AFTER = 2000
/** How long the scroll position must stay the same before the user counts as having stopped, in ms. */
const REST = 60
