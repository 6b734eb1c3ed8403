import { act, renderHook } from '@testing-library/react'
import { afterEach, expect, test, vi } from 'vitest'
import { DatabaseProvider, type LocalDocuments, openDatabase } from '../../core/database.ts'
import { setObjection, shareUnsavedInput } from '../../ui/stack/leaving.ts'
import type { SignInError } from './signIn.ts'
import { useSignIn } from './useSignIn.ts'

// Without an answer about locks, the program assumes that every tab with an entry is open.
Object.defineProperty(navigator, 'locks', { value: { request: async () => {}, query: async () => ({}) } })

const own = `${location.origin}/api/Auth/login`
const erp = 'https://erp.example/api/Auth/login'
const ended = {
  isRefused: true,
  endedUser: { benutzerCode: 1, email: 'anna@firma.example', baseUrl: 'https://erp.example' },
}
const endedWithoutAddress = { ...ended, endedUser: { ...ended.endedUser, email: null as unknown as string } }

interface Case {
  session?: LocalDocuments['usermeta']
  hasUnsavedText?: boolean
  typed?: { username?: string; apiUrl?: string }
  expected: string
  error?: string
}

let stopSharing = () => {}
afterEach(() => {
  setObjection('form', null)
  stopSharing()
})

test.each<[string, Case]>([
  ["the page's own server", { expected: own }],
  ['a typed server', { typed: { apiUrl: 'https://erp.example/v2/api/ ' }, expected: erp.replace('/api', '/v2/api') }],
  [
    'a typed server over plain http, which an installer can allow',
    { typed: { apiUrl: 'http://erp.example/api' }, expected: erp.replace('https', 'http'), error: 'INSECURE' },
  ],
  ['the server of an ended session with unsaved text', { session: ended, hasUnsavedText: true, expected: erp }],
  [
    'the server of an ended session whose user has no e-mail address',
    { session: endedWithoutAddress, hasUnsavedText: true, expected: erp },
  ],
  [
    'a new server if no tab has kept its page, even after an accident',
    { session: { ...ended, isAccident: true }, expected: own },
  ],
  [
    'the server of another company',
    { session: ended, hasUnsavedText: true, typed: { username: 'x@other.example' }, expected: own },
  ],
])('signs in at %s', async (_, { session = {}, hasUnsavedText, typed, expected, error = 'OFFLINE' }) => {
  const fetching = vi.spyOn(globalThis, 'fetch').mockRejectedValue(new TypeError('Failed to fetch'))
  stopSharing = shareUnsavedInput()
  if (hasUnsavedText) setObjection('form', () => false)
  const result = await submit(typed, session)
  expect(fetching.mock.calls[0]?.[0]).toBe(expected)
  expect(result.error).toBe(error)
})

test.each<[string, Response | undefined, { apiUrl?: string }, SignInError['type']]>([
  ['a proxy without its server', new Response('<html>', { status: 502 }), {}, 'UNAVAILABLE'],
  ['an address without a scheme', undefined, { apiUrl: 'erp.example:443' }, 'ADDRESS'],
  ['an address without "/api"', new Response('', { status: 405 }), { apiUrl: 'https://erp.example' }, 'ADDRESS'],
  ['the address of a page', new Response('<html>'), { apiUrl: 'https://erp.example' }, 'ADDRESS'],
  ['a server with a fault', new Response('{"errors":[]}', { status: 500 }), {}, 'UNKNOWN'],
])('names the cause if the answer comes from %s', async (_, answer, typed, error) => {
  if (answer) vi.spyOn(globalThis, 'fetch').mockResolvedValue(answer)
  expect((await submit(typed)).error).toBe(error)
})

async function submit(typed?: Case['typed'], session: LocalDocuments['usermeta'] = {}) {
  vi.spyOn(console, 'error').mockReturnValue()
  const db = await openDatabase()
  await db.modifyLocal('usermeta', () => session)
  const { result } = renderHook(useSignIn, {
    wrapper: ({ children }) => <DatabaseProvider value={db}>{children}</DatabaseProvider>,
  })
  await act(() => result.current.submit({ username: 'anna@firma.example', password: 'x', ...typed }))
  return result.current
}
