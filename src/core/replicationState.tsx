import { createContext, type ReactNode, use, useEffect, useMemo, useReducer } from 'react'
import type { Observable } from 'rxjs'
import { invariant } from '../lib/invariant.ts'

export interface ReplicationEvent {
  id: 'settings' | 'layouts' | 'schemas'
  type: 'start' | 'done' | 'reset'
}
export type ReplicationStatus = 'initial' | 'loading' | 'ready'
export type ReplicationState = Record<ReplicationEvent['id'], ReplicationStatus>

const initialState: ReplicationState = { settings: 'initial', layouts: 'initial', schemas: 'initial' }
const statusAfter = { reset: 'initial', start: 'loading', done: 'ready' } as const

/** What is ready stays ready while it is pulled again; only a reset ends it. */
export function replicationStateReducer(state: ReplicationState, { id, type }: ReplicationEvent): ReplicationState {
  return state[id] === 'ready' && type !== 'reset' ? state : { ...state, [id]: statusAfter[type] }
}

const ReplicationStateContext = createContext<ReplicationState | undefined>(undefined)
export const ReplicationStateContextProvider = ReplicationStateContext.Provider

/** Follows the events of the active tenant. It hears only what comes after it is mounted. */
export function ReplicationStateProvider({
  events,
  children,
}: {
  events: Observable<ReplicationEvent>
  children: ReactNode
}) {
  const [state, dispatch] = useReducer(replicationStateReducer, initialState)
  useEffect(() => {
    const subscription = events.subscribe(dispatch)
    return () => subscription.unsubscribe()
  }, [events])
  return <ReplicationStateContextProvider value={state}>{children}</ReplicationStateContextProvider>
}

/** How far the settings, layouts or schemas of the active tenant have come from the server. */
export function useReplicationState(id: ReplicationEvent['id']) {
  const state = use(ReplicationStateContext)
  invariant(state, 'useReplicationStateContext must be used within a <ReplicationStateContextProvider>')
  const status = state[id]
  return useMemo(() => ({ status, isLoading: status === 'loading', isReady: status === 'ready' }), [status])
}
