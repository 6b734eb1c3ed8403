import { type ReactNode, useLayoutEffect, useState } from 'react'
import { createActionStore, DispatchProvider } from '../core/actions.ts'
import { useDatabase } from '../core/database.ts'
import { startSessionEpics } from '../core/sessionEpics.ts'

/** Takes what screens ask of the session to where it is done. */
export function SessionActionsProvider({ children }: { children: ReactNode }) {
  const db = useDatabase()
  const [{ actions, dispatch }] = useState(createActionStore)
  // A layout effect is in time for what the screens ask in their first effects.
  useLayoutEffect(() => {
    const epics = startSessionEpics(actions, { db })
    return () => epics.unsubscribe()
  }, [actions, db])
  return <DispatchProvider value={dispatch}>{children}</DispatchProvider>
}
