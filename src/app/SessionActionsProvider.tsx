import { ApolloProvider } from '@apollo/client/react'
import { type ReactNode, useLayoutEffect, useState } from 'react'
import { createActionStore, DispatchProvider } from '../core/actions.ts'
import { useDatabase } from '../core/database.ts'
import { startSessionEpics } from '../core/sessionEpics.ts'
import { createApiClient } from '../data/apiClient.tsx'

/** One client for the life of the page; `ApiClientProvider` says to which server it speaks. */
const apiClient = createApiClient()

/** Takes what screens ask of the session to where it is done. */
export function SessionActionsProvider({ children }: { children: ReactNode }) {
  const db = useDatabase()
  const [{ actions, dispatch }] = useState(createActionStore)
  // A layout effect is in time for what the screens ask in their first effects.
  useLayoutEffect(() => {
    const epics = startSessionEpics(actions, { db, graphQLClient: apiClient })
    return () => epics.unsubscribe()
  }, [actions, db])
  return (
    <ApolloProvider client={apiClient}>
      <DispatchProvider value={dispatch}>{children}</DispatchProvider>
    </ApolloProvider>
  )
}
