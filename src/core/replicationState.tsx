/*
 * Derives from the stored checkpoints of three collections whether each has been pulled before,
 * and hands the result to the screens through a context. The provider subscribes to all three and
 * renders nothing until each has reported once; the hook then picks one entry.
 */
import { createContext, type ReactNode, useEffect, useMemo, useState } from 'react'
import { combineLatest, distinctUntilChanged, map, type Observable, of } from 'rxjs'
import { useRequired } from '../lib/useRequired.ts'
import type { Collection } from './database.ts'
import { useTenantCollection } from './tenantCollections.ts'

/** "ready" after the first successful pull, even one of an earlier visit; "initial" without a tenant. */
type ReplicationStatus = 'initial' | 'loading' | 'ready'
type ReplicationState = Record<'settings' | 'layouts' | 'schemas', ReplicationStatus>

/** Shows its children as soon as the state of all collections is known. */
export function ReplicationStateProvider({ children }: { children: ReactNode }) {
  const settings = useTenantCollection('setting')
  const layouts = useTenantCollection('layout')
  const schemas = useTenantCollection('jsonschema')
  const [state, setState] = useState<ReplicationState>()
  useEffect(() => {
    const statuses = combineLatest({
      settings: statusOf(settings),
      layouts: statusOf(layouts),
      schemas: statusOf(schemas),
    })
    const following = statuses.subscribe(setState)
    return () => following.unsubscribe()
  }, [settings, layouts, schemas])
  return state && <ReplicationStateContextProvider value={state}>{children}</ReplicationStateContextProvider>
}

/**
 * Later pulls store new checkpoints but map to "ready" again, so distinctUntilChanged keeps them
 * from rerendering the screens. Without a collection the stream ends after one value, which
 * combineLatest keeps using.
 */
const statusOf = <T extends object>(collection: Collection<T> | null): Observable<ReplicationStatus> =>
  collection
    ? collection.checkpoint$.pipe(
        map((checkpoint) => (checkpoint ? 'ready' : 'loading')),
        distinctUntilChanged(),
      )
    : of('initial')

const ReplicationStateContext = createContext<ReplicationState | undefined>(undefined)
const ReplicationStateContextProvider = ReplicationStateContext.Provider

/** The replication status of the active tenant's settings, layouts or schemas. */
export function useReplicationState(id: keyof ReplicationState) {
  const state = useRequired(
    ReplicationStateContext,
    'useReplicationStateContext must be used within a <ReplicationStateContextProvider>',
  )
  const status = state[id]
  // The result stays the same object while this status is unchanged, even if another collection's
  // status changes, so it can serve as a dependency of effects.
  return useMemo(() => ({ status, isLoading: status === 'loading', isReady: status === 'ready' }), [status])
}
