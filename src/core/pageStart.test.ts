import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { SessionUser } from './database.ts'
import { beforePage, currentPlace, fetchOrTakeEarly, forgetPageStarts, sendEarly, storeRequests } from './pageStart.ts'

const user = (token: string, baseUrl = 'https://erp.example') => ({ baseUrl, token }) as SessionUser

/** What the server received, and with which token. */
let received: string[]
const server = vi.fn<typeof fetch>()
beforeEach(() => {
  vi.useFakeTimers({ now: new Date(2026, 11, 30, 12) })
  received = []
  server.mockImplementation(async (_, init) => {
    const { authorization } = init!.headers as Record<string, string>
    received.push(`${String(init!.body)} ${authorization}`)
    return new Response(String(received.length))
  })
  vi.stubGlobal('fetch', server)
  forgetPageStarts()
  storeRequests(currentPlace(), [['{"entity":"customer"}', 10]])
})
afterEach(() => vi.useRealTimers())

/** Sends a request as the page does. Returns the number of the response. */
async function ask(body: string, token: string, context: object = beforePage.fetchOptions, timezone = '+01:00') {
  const headers = { authorization: `bearer ${token}`, timezone }
  const response = await fetchOrTakeEarly('https://erp.example/graphql', { method: 'POST', headers, body, ...context })
  return response.text()
}

it('the request before the page is repeated on the next visit, and its response is used once', async () => {
  sendEarly(user('old'))
  expect(await ask('rows', 'old')).toBe('1')
  sendEarly(user('new'))
  expect(received).toEqual(['rows bearer old', 'rows bearer new'])
  expect(await ask('rows', 'new')).toBe('2')
  expect(await ask('rows', 'new')).toBe('3')
})

it('it contains the date of today', async () => {
  await ask('rows until 2026-12-30', 'old')
  vi.setSystemTime(new Date(2026, 11, 31, 7))
  sendEarly(user('old'))
  expect(received[1]).toBe('rows until 2026-12-31 bearer old')
})

it.each([
  ['another request', () => ask('other rows', 'new')],
  ['another time zone', () => ask('rows', 'new', undefined, '+02:00')],
  ['a token that was renewed meanwhile', () => ask('rows', 'newer')],
  ['a request after the page is drawn', () => ask('rows', 'new', {})],
  ['a much later request', () => (vi.advanceTimersByTime(11_000), ask('rows', 'new'))],
])('%s does not get its response', async (_, send) => {
  await ask('rows', 'old')
  sendEarly(user('new'))
  expect(await send()).toBe('3')
})

it.each([
  ['fails', () => server.mockRejectedValueOnce(new TypeError('Failed to fetch'))],
  ['finds a restarting server', () => server.mockResolvedValueOnce(new Response('', { status: 502 }))],
])('the page sends the request itself if the early one %s', async (_, fail) => {
  await ask('rows', 'old')
  fail()
  sendEarly(user('new'))
  expect(await ask('rows', 'new')).toBe('2')
})

it('it is not sent to another server, nor after other first requests or signing out', async () => {
  await ask('rows', 'old')
  sendEarly(user('new', 'https://other.example'))
  storeRequests(currentPlace(), [['{"entity":"supplier"}', 10]])
  sendEarly(user('new'))
  await ask('rows', 'old')
  forgetPageStarts()
  sendEarly(user('new'))
  expect(received).toEqual(['rows bearer old', 'rows bearer old'])
})
