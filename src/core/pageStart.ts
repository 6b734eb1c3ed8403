import { isEqual } from '../lib/equal.ts'
import { storedList, storeList } from '../lib/storedList.ts'
import { today } from '../lib/useToday.ts'
import type { SessionUser } from './database.ts'
import { BUILD } from './version.ts'

/** What a page requested first on its last visit. */
interface PageStart {
  /** Requests for records in JSON, each with its page size. */
  requests: readonly (readonly [request: string, size: number])[]
  /** The HTTP request that contained them, without the user's token. */
  sent?: Sent
}

interface Sent {
  url: string
  headers: Record<string, string>
  body: string
}

const STORAGE_KEY = 'firstRequests'
const MOST_PAGES = 20
/** Stored in place of today's date, so that the requests are still the same tomorrow. */
const TODAY = '{today}'

/** Another build may request other fields. */
export const currentPlace = () => `${location.pathname}${location.search} ${BUILD}`

const readAll = () => storedList<[place: string, start: string]>(localStorage, STORAGE_KEY) ?? []

export function startOf(place: string): PageStart | undefined {
  const [, start] = readAll().find(([known]) => known === place) ?? []
  return start === undefined ? undefined : JSON.parse(start.replaceAll(TODAY, today()))
}

function storeStart(place: string, start: PageStart) {
  const others = readAll().filter(([known]) => known !== place)
  const text = JSON.stringify(start).replaceAll(today(), TODAY)
  storeList(localStorage, STORAGE_KEY, [...others, [place, text]].slice(-MOST_PAGES))
}

/** Stores the first requests of a page. The HTTP request is only kept if it contained the same ones. */
export function storeRequests(place: string, requests: PageStart['requests']) {
  const known = startOf(place)
  storeStart(place, known && isEqual(known.requests, requests) ? known : { requests })
}

/** Removes a request that the page has not needed this time. */
export function forgetRequest(place: string, unneeded: string) {
  const { requests = [] } = startOf(place) ?? {}
  const others = requests.filter(([request]) => request !== unneeded)
  if (others.length < requests.length) storeRequests(place, others)
}

/** Clears everything when the user signs out, because the next user could see what was searched. */
export function forgetPageStarts() {
  early = undefined
  localStorage.removeItem(STORAGE_KEY)
}

/** A response that the page has not asked for yet. */
let early: { request: Sent; authorization: string; response: Promise<Response> } | undefined
/** In ms. */
const LONGEST_START = 10_000

/**
 * Repeats the first HTTP request of this page's last visit. The code that is going to send it is still loading, and then
 * finds the response.
 */
export function sendEarly({ baseUrl, token }: SessionUser) {
  const request = startOf(currentPlace())?.sent
  // The user may have moved to another server, which alone may receive the token.
  if (request?.url !== `${baseUrl}/graphql`) return
  const { url, headers, body } = request
  const authorization = `bearer ${token}`
  const response = fetch(url, { method: 'POST', headers: { ...headers, authorization }, body })
  response.catch(() => {})
  early = { request, authorization, response }
  setTimeout(() => {
    early = undefined
  }, LONGEST_START)
}

/** The context of the GraphQL requests that a page sends before it is drawn. */
export const beforePage = { fetchOptions: { priority: 'high' } } as const

/** The `fetch` of GraphQL requests. */
export const fetchOrTakeEarly: typeof fetch = async (url, init) => {
  if (init?.priority !== beforePage.fetchOptions.priority) return fetch(url, init)
  const { authorization, ...headers } = init.headers as Sent['headers']
  const request: Sent = { url: String(url), headers, body: String(init.body) }
  const start = startOf(currentPlace())
  if (start) storeStart(currentPlace(), { ...start, sent: request })
  const taken = early && early.authorization === authorization && isEqual(early.request, request) ? early : undefined
  if (taken) early = undefined
  const response = await taken?.response.catch(() => undefined)
  // After a server error, the page sends the request itself: the server may have been restarting.
  return response && response.status < 500 ? response : fetch(url, init)
}
