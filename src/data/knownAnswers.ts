import type { ApolloClient } from '@apollo/client'
import type { Observable } from 'rxjs'
import { recent } from '../lib/recent.ts'
import type { AnyRecord, ListQuery, RequestOptions } from './request.ts'

export type RequestContext = Pick<RequestOptions, 'batch' | 'background'>

export interface Page {
  rows: AnyRecord[]
  total: number
}

/** A request that was sent before what shows its answer was drawn. */
interface Sent {
  query: ReturnType<typeof send>
  isAnswered: boolean
  release: () => void
}

const emptyMemory = () => ({ pages: recent<Page>(100), sent: new Map<string, Sent>() })
const memories = new WeakMap<ApolloClient, ReturnType<typeof emptyMemory>>()

/** What the server said to a list last: who comes back to it sees its rows at once. */
export function knownAnswer(client: ApolloClient, list: ListQuery) {
  const memory = memories.get(client) ?? emptyMemory()
  memories.set(client, memory)
  const { pages, sent } = memory
  const key = list.gen.queryString + JSON.stringify(list.variables)
  return {
    known: pages.get(key),
    keep: (page: Page) => void pages.set(key, page),
    forgetAll: pages.clear,
    ahead: sent.get(key),
    expect: (request: Sent) => void sent.set(key, request),
    expectNoMore: () => void sent.delete(key),
  }
}

/** Undefined when the answer has no rows. */
export function pageOf({ queryName, paged }: ListQuery, answer: AnyRecord): Page | undefined {
  const value = answer[queryName]
  if (paged) return Array.isArray(value?.data) ? { rows: value.data, total: value.total } : undefined
  const rows = [value ?? []].flat()
  return { rows, total: rows.length }
}

export const send = (client: ApolloClient, { query, variables }: ListQuery, context: RequestContext) =>
  client.watchQuery<AnyRecord>({ query, variables, context, fetchPolicy: 'no-cache', nextFetchPolicy: 'no-cache' })

/**
 * Asks at the press of a button for what a screen will show that is still to be drawn: its list takes the answer over.
 * After `news` it asks itself.
 */
export function askAhead(client: ApolloClient, list: ListQuery, context: RequestContext, news: Observable<unknown>) {
  const { ahead, keep, expect, expectNoMore } = knownAnswer(client, list)
  // What nobody took over may be from before a change.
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
  const timer = setTimeout(release, PATIENCE)
  const request: Sent = { query, isAnswered: false, release }
  expect(request)
}

/** In ms. A screen that comes later than that asks anew. */
const PATIENCE = 3000

/** Who opens a record again sees what he has saved, not what was loaded before. */
export function keepSaved(client: ApolloClient, list: ListQuery, saved: AnyRecord) {
  const { known, keep } = knownAnswer(client, list)
  if (known)
    keep({ rows: known.rows.map((row) => (row.id === saved.id ? { ...row, ...saved } : row)), total: known.total })
}
