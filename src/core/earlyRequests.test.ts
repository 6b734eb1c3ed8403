import { beforeEach, expect, it, vi } from 'vitest'
import type { SessionUser } from './database.ts'
import { beforePage, fetchOrTakeEarly, forgetEarlyRequests, sendEarlyRequest } from './earlyRequests.ts'

const user = (token: string, baseUrl = 'https://erp.example') => ({ baseUrl, token }) as SessionUser

/** What the server received, and with which token. */
let received: string[]
const server = vi.fn<typeof fetch>()
beforeEach(() => {
  received = []
  server.mockImplementation(async (_, init) => {
    const { authorization } = init!.headers as Record<string, string>
    received.push(`${String(init!.body)} ${authorization}`)
    return new Response(String(received.length))
  })
  vi.stubGlobal('fetch', server)
  forgetEarlyRequests()
})

/** Sends a request as the page does. Returns the number of the response. */
async function ask(
  body: string,
  token: string,
  { timezone = '+01:00', ...context }: object & { timezone?: string } = beforePage.fetchOptions,
) {
  const headers = { authorization: `bearer ${token}`, timezone }
  const response = await fetchOrTakeEarly('https://erp.example/graphql', { method: 'POST', headers, body, ...context })
  return response.text()
}

it('the request before the page is repeated on the next visit, and its response is used once', async () => {
  sendEarlyRequest(user('old'))
  expect(await ask('rows', 'old')).toBe('1')
  sendEarlyRequest(user('new'))
  expect(received).toEqual(['rows bearer old', 'rows bearer new'])
  expect(await ask('rows', 'new')).toBe('2')
  expect(await ask('rows', 'new')).toBe('3')
})

it.each([
  ['another request', () => ask('other rows', 'new')],
  ['another time zone', () => ask('rows', 'new', { ...beforePage.fetchOptions, timezone: '+02:00' })],
  ['a request after the page is drawn', () => ask('rows', 'new', {})],
])('%s does not get its response', async (_, send) => {
  await ask('rows', 'old')
  sendEarlyRequest(user('new'))
  expect(await send()).toBe('3')
})

it('a request whose early one has failed is sent itself', async () => {
  await ask('rows', 'old')
  server.mockRejectedValueOnce(new TypeError('Failed to fetch'))
  sendEarlyRequest(user('new'))
  expect(await ask('rows', 'new')).toBe('2')
})

it('is sent neither to another server nor after signing out', async () => {
  await ask('rows', 'old')
  sendEarlyRequest(user('new', 'https://other.example'))
  forgetEarlyRequests()
  sendEarlyRequest(user('new'))
  expect(received).toHaveLength(1)
})
