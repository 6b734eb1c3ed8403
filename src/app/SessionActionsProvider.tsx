import { type ReactNode, useLayoutEffect, useState } from 'react'
import { createActionStore, DispatchProvider } from '../core/actions.ts'
import { useDatabase } from '../core/database.ts'
import { startSessionEpics } from '../core/sessionEpics.ts'

/** Connects the actions that screens dispatch with the code that handles them. */
export function SessionActionsProvider({ children }: { children: ReactNode }) {
  const db = useDatabase()
  const [{ actions, dispatch }] = useState(createActionStore)
  // A layout effect, so that actions from the screens' first effects are not lost.
  useLayoutEffect(() => {
    const epics = startSessionEpics(actions, { db })
    return () => epics.unsubscribe()
  }, [actions, db])
  return <DispatchProvider value={dispatch}>{children}</DispatchProvider>
}
