import { storedList, storeList } from '../lib/storedList.ts'
import type { SessionUser } from './database.ts'
import { BUILD } from './version.ts'

const STORAGE_KEY = 'earlyRequests'
const MOST = 10

/** All that decides about the response, except the user's token. */
interface Stored {
  url: string
  headers: Record<string, string>
  body: string
}
const readAll = () => storedList<[place: string, request: Stored]>(localStorage, STORAGE_KEY) ?? []
/** Another build may send other requests. */
const place = () => `${location.pathname}${location.search} ${BUILD}`

let early: { key: string; response: Promise<Response> } | undefined

/** The context of GraphQL requests that the page sends before it is drawn. */
export const beforePage = { fetchOptions: { priority: 'high' } } as const

/**
 * Sends the request that this page sent before it was drawn on its last visit. The code that sends it again is still
 * loading, and then finds the response.
 */
export function sendEarlyRequest({ baseUrl, token }: SessionUser) {
  const [, request] = readAll().find(([known]) => known === place()) ?? []
  // The user may have moved to another server, which alone may receive the token.
  if (request?.url !== `${baseUrl}/graphql`) return
  const { url, headers, body } = request
  const response = fetch(url, { method: 'POST', headers: { ...headers, authorization: `bearer ${token}` }, body })
  response.catch(() => {})
  early = { key: JSON.stringify(request), response }
}

/** The `fetch` of GraphQL requests. */
export const fetchOrTakeEarly: typeof fetch = async (url, init) => {
  if (init?.priority !== beforePage.fetchOptions.priority) return fetch(url, init)
  const { authorization: _, ...headers } = init.headers as Stored['headers']
  const request: Stored = { url: String(url), headers, body: String(init.body) }
  const others = readAll().filter(([known]) => known !== place())
  storeList(localStorage, STORAGE_KEY, [...others, [place(), request]].slice(-MOST))
  const taken = early?.key === JSON.stringify(request) ? early.response : undefined
  early = undefined
  return (await taken?.catch(() => undefined)) ?? fetch(url, init)
}

/** Clears the requests when the user signs out, because the next user could see what was searched. */
export function forgetEarlyRequests() {
  early = undefined
  localStorage.removeItem(STORAGE_KEY)
}
