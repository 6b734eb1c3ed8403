import { type ApolloClient, ApolloLink } from '@apollo/client'
import { useApolloClient } from '@apollo/client/react'
import { cleanup, renderHook, waitFor } from '@testing-library/react'
import type { ReactNode } from 'react'
import { MemoryRouter } from 'react-router'
import { Observable, Subscription } from 'rxjs'
import { expect } from 'vitest'
import { Sandbox } from '../../sandbox/sandbox.ts'
import type { SeedOptions } from '../../sandbox/seed/kit.ts'
import { md5 } from '../../sandbox/sessions.ts'
import { createActionStore, DispatchProvider, type UserAction } from '../core/actions.ts'
import { DatabaseProvider, type JsonSchemaDocument, openDatabase, type SessionUser } from '../core/database.ts'
import { useNotices } from '../core/notify.ts'
import { SettingsProvider } from '../core/settings/SettingsProvider.tsx'
import { TenantProvider } from '../core/tenant.tsx'
import { UserProvider } from '../core/user.tsx'
import { shortId } from '../lib/text.ts'
import { ApiClientProvider } from './apiClient.tsx'
import type { EntityEvent } from './entityChanges.ts'
import { EntityEventsContextProvider, useEntityEvents } from './events.tsx'

export type TestSession = Awaited<ReturnType<typeof startTestSession>>

/**
 * Signs in a user for tests without a page. The sandbox runs in this process, and `wrapper` contains the providers of
 * the application.
 */
export async function startTestSession(options: SeedOptions = {}) {
  const sandbox = new Sandbox({ today: '2026-01-15', ...options })
  const { origin, close } = await sandbox.listen()
  const db = await openDatabase(`test ${shortId()}`)
  const signIn = async (eMail = 'demo@musterwerk.example') => {
    const { body } = sandbox.sessions.login({ username: eMail, passwordHash: md5('demo') })
    const user = { ...body, baseUrl: origin } as unknown as SessionUser
    await db.modifyLocal('usermeta', () => ({ user }))
    // The user's settings count as loaded, and there are none.
    await db.tenantCollection(1, 'setting').storePulled([], {}, user)
    // The schemas have arrived, too, but none for the records of the tests.
    await db.tenantCollection(1, 'jsonschema').upsert([{ objectType: 'NONE' } as JsonSchemaDocument])
  }
  await signIn()

  const store = createActionStore()
  const dispatched: UserAction[] = []
  store.actions.subscribe((action) => dispatched.push(action))
  const openRequests = new Subscription()
  /** Ends open requests without an answer when the session stops, as browsers do when a page closes. */
  const closingLink = new ApolloLink(
    (operation, forward) =>
      new Observable((observer) => {
        const request = forward(operation).subscribe(observer)
        openRequests.add(request)
        return request
      }),
  )
  /** The client of the last rendered tenant. */
  let client: ApolloClient | undefined
  function Client({ children }: { children: ReactNode }) {
    const current = useApolloClient()
    if (current !== client) current.setLink(closingLink.concat(current.link))
    client = current
    return children
  }

  const wrapper = ({ children }: { children: ReactNode }) => (
    <DatabaseProvider value={db}>
      <DispatchProvider value={store.dispatch}>
        <MemoryRouter initialEntries={['/t-1/home']}>
          <UserProvider>
            <TenantProvider>
              <ApiClientProvider>
                <EntityEventsContextProvider>
                  <SettingsProvider>
                    <Client>{children}</Client>
                  </SettingsProvider>
                </EntityEventsContextProvider>
              </ApiClientProvider>
            </TenantProvider>
          </UserProvider>
        </MemoryRouter>
      </DispatchProvider>
    </DatabaseProvider>
  )
  return {
    sandbox,
    origin,
    get client() {
      return client!
    },
    db,
    dispatched,
    wrapper,
    /** Renders a hook on a screen that records the changes and messages. */
    async open<T>(useTools: () => T) {
      const events: EntityEvent[] = []
      const { result } = renderHook(
        () => {
          useEntityEvents((event) => events.push(event))
          return { tools: useTools(), messages: useNotices().map(({ text }) => text) }
        },
        { wrapper },
      )
      await waitFor(() => expect(result.current).toBeTruthy())
      return { result, events }
    },
    stop: async () => {
      cleanup()
      openRequests.unsubscribe()
      client?.stop()
      // The database must finish what the page has just written.
      await new Promise((resolve) => setTimeout(resolve, 10))
      db.close()
      await close()
    },
  }
}
