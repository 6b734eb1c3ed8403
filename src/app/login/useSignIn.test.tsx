import { act, renderHook, waitFor } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { DatabaseProvider, openDatabase, type SessionUser } from '../../core/database.ts'
import { UserProvider } from '../../core/user.tsx'
import { useSignIn } from './useSignIn.ts'

const own = location.origin
const endedSession = { email: 'anna@firma.example', baseUrl: 'https://erp.example', mandanten: [{}] } as SessionUser

test.each([
  ["the page's own server", null, {}, `${own}/api/Auth/login`],
  ['a typed server', null, { apiUrl: 'https://erp.example/v2/api/ ' }, 'https://erp.example/v2/api/Auth/login'],
  [
    'a typed server over plain http, which an installer can allow',
    null,
    { apiUrl: 'http://erp.example/api' },
    'http://erp.example/api/Auth/login',
    'INSECURE',
  ],
  ['the server of an ended session', endedSession, {}, 'https://erp.example/api/Auth/login'],
  ['the server of another company', endedSession, { username: 'x@other.example' }, `${own}/api/Auth/login`],
])('signs in at %s', async (_, user, typed, expected, error = 'OFFLINE') => {
  vi.spyOn(console, 'error').mockReturnValue()
  const fetching = vi.spyOn(globalThis, 'fetch').mockRejectedValue(new TypeError('Failed to fetch'))
  const db = await openDatabase()
  await db.modifyLocal('usermeta', () => ({ user }))
  const { result } = renderHook(useSignIn, {
    wrapper: ({ children }) => (
      <DatabaseProvider value={db}>
        <UserProvider>{children}</UserProvider>
      </DatabaseProvider>
    ),
  })
  await waitFor(() => expect(result.current).toBeTruthy())
  await act(() => result.current.submit({ username: 'anna@firma.example', password: 'x', ...typed }))
  expect(fetching.mock.calls[0]?.[0]).toBe(expected)
  expect(result.current.error).toBe(error)
})
