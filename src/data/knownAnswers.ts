import type { ApolloClient } from '@apollo/client'
import type { Observable } from 'rxjs'
import { recent } from '../lib/recent.ts'
import type { EntityType } from '../model/index.ts'
import type { AnyRecord, ListQuery, RequestOptions } from './request.ts'

export type RequestContext = Pick<RequestOptions, 'batch' | 'background'> & { fetchOptions?: RequestInit }

export interface Page {
  rows: AnyRecord[]
  total: number
}

/** A request that was sent before the screen that needs it was drawn. */
interface Sent {
  query: ReturnType<typeof send>
  /** It was sent before the server announced changes. */
  isFirst: boolean
  isAnswered: boolean
  release: () => void
}

type KnownPage = Page & Pick<ListQuery, 'entity' | 'entityById'>
const emptyMemory = () => ({
  pages: recent<KnownPage>(100),
  sent: new Map<string, Sent>(),
  /** The number of changes of records that this page has heard of. */
  changeCount: 0,
})
const memories = new WeakMap<ApolloClient, ReturnType<typeof emptyMemory>>()

/** The last result of a list query, so that the user sees its rows immediately when they return. */
export function knownAnswer(client: ApolloClient, list: ListQuery) {
  const memory = memories.get(client) ?? emptyMemory()
  memories.set(client, memory)
  const { pages, sent } = memory
  const key = list.gen.queryString + JSON.stringify(list.variables)
  return {
    known: pages.get(key),
    changeCount: () => memory.changeCount,
    /** If records have changed since the request was sent, its answer may contain an old version. */
    keep: (page: Page, countWhenAsked = memory.changeCount) => {
      if (!list.entityById || countWhenAsked === memory.changeCount)
        pages.set(key, { ...page, entity: list.entity, entityById: list.entityById })
    },
    forgetAll: pages.clear,
    ahead: sent.get(key),
    expect: (request: Sent) => void sent.set(key, request),
    expectNoMore: () => void sent.delete(key),
  }
}

/** The name of a record in the rows that the user has seen. */
export function knownName(client: ApolloClient, entity: EntityType, id: number): string | undefined {
  const isMeant = (row: AnyRecord | null) => row?.id === id && !!row.name
  const page = memories.get(client)?.pages.find((page) => page.entity === entity && page.rows.some(isMeant))
  return page?.rows.find(isMeant)?.name
}

/** Extracts the rows of a response. Undefined when it has none. */
export function pageOf({ queryName, paged }: ListQuery, answer: AnyRecord): Page | undefined {
  const value = answer[queryName]
  if (paged) return Array.isArray(value?.data) ? { rows: value.data, total: value.total } : undefined
  const rows = [value ?? []].flat()
  return { rows, total: rows.length }
}

export const send = (client: ApolloClient, { query, variables }: ListQuery, context: RequestContext) =>
  client.watchQuery<AnyRecord>({ query, variables, context, fetchPolicy: 'no-cache', nextFetchPolicy: 'no-cache' })

/**
 * Requests the data of the next screen when the user presses its button. The list of that screen takes over the
 * request, unless `news` reports a change first. `onUnneeded` is for the first requests of a page: it is called if nobody
 * takes one over.
 */
export function askAhead(
  client: ApolloClient,
  list: ListQuery,
  context: RequestContext,
  news: Observable<unknown>,
  onUnneeded?: () => void,
) {
  const { ahead, keep, expect, expectNoMore } = knownAnswer(client, list)
  // The result of an unused request may be outdated.
  ahead?.release()
  const query = send(client, list, context)
  const subscription = query.subscribe(({ data }) => {
    const page = data && pageOf(list, data as AnyRecord)
    if (!page) return
    keep(page)
    request.isAnswered = true
  })
  const release = () => {
    clearTimeout(timer)
    expectNoMore()
    subscription.unsubscribe()
    listening.unsubscribe()
  }
  const listening = news.subscribe(() => release())
  const timer = setTimeout(() => {
    release()
    onUnneeded?.()
  }, PATIENCE)
  const request: Sent = { query, isFirst: !!onUnneeded, isAnswered: false, release }
  expect(request)
}

/** How long the request stays available, in ms. Later screens send a new one. */
const PATIENCE = 3000

/**
 * Forgets cached records that were requested by id and may have changed. Otherwise the user could type into an old text
 * before the new one has loaded.
 */
export const forgetRecords = (
  client: ApolloClient,
  isMeant: (entity: EntityType) => boolean,
  isChanged: (id: unknown) => boolean = () => true,
) => {
  const memory = memories.get(client)
  if (!memory) return
  memory.changeCount += 1
  memory.pages.removeIf(
    ({ entityById, rows }) => !!entityById && isMeant(entityById) && rows.some(({ id }) => isChanged(id)),
  )
}

/** Stores the result of a save, so that a record that is reopened by its id shows the new values. */
export const keepSaved = (client: ApolloClient, list: ListQuery, saved: AnyRecord) =>
  knownAnswer(client, list).keep({ rows: [saved], total: 1 })
