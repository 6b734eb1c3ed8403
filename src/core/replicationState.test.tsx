/*
 * Runs the hook inside its real providers over a local database. Storing a first pull by hand must
 * turn "loading" into "ready", and a second mount must find the state ready from its first render.
 */
import { renderHook, waitFor } from '@testing-library/react'
import type { ReactNode } from 'react'
import { MemoryRouter } from 'react-router'
import { expect, it } from 'vitest'
import { DatabaseProvider, openDatabase, type SessionUser } from './database.ts'
import { ReplicationStateProvider, useReplicationState } from './replicationState.tsx'
import { TenantProvider } from './tenant.tsx'
import { UserProvider } from './user.tsx'

it('screens wait for the first pull only once', async () => {
  const db = await openDatabase('replication state')
  const user = { benutzerCode: 1, mandanten: [{ code: 1 }] } as SessionUser
  await db.modifyLocal('usermeta', () => ({ user }))
  const wrapper = ({ children }: { children: ReactNode }) => (
    <DatabaseProvider value={db}>
      <MemoryRouter initialEntries={['/t-1/home']}>
        <UserProvider>
          <TenantProvider>
            <ReplicationStateProvider>{children}</ReplicationStateProvider>
          </TenantProvider>
        </UserProvider>
      </MemoryRouter>
    </DatabaseProvider>
  )
  const render = () => renderHook(() => useReplicationState('settings'), { wrapper }).result
  const first = render()
  await waitFor(() => expect(first.current).toEqual({ status: 'loading', isLoading: true, isReady: false }))
  // Even a pull without rows and with an empty checkpoint counts, because only the existence of a
  // checkpoint matters.
  await db.tenantCollection(1, 'setting').storePulled([], {}, user)
  await waitFor(() => expect(first.current.isReady).toBe(true))

  const seen: boolean[] = []
  // Collects the value of each render. A single true shows that no render with false came before
  // it.
  renderHook(() => seen.push(useReplicationState('settings').isReady), { wrapper })
  await waitFor(() => expect(seen).toEqual([true]))
  expect(() => renderHook(() => useReplicationState('settings'))).toThrow('must be used within')
})
