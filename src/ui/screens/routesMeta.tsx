import { createContext, type ReactNode, useCallback, useMemo, useState } from 'react'
import { useRequired } from '../../lib/useRequired.ts'
import type { Segment } from './sections.ts'

interface RouteState {
  id: number | string
  /** The state of the page, as query parameters. */
  params?: Record<string, string>
}

interface RoutesMeta {
  states: Partial<Record<Segment, RouteState>>
  /** The kind of record that was opened last. */
  latest?: Segment
  /** Without an id, clears the last record. */
  setRouteState: (kind: Segment, id?: RouteState['id'], params?: RouteState['params']) => void
}

const RoutesMetaContext = createContext<RoutesMeta | undefined>(undefined)

/** Remembers the last opened record of each kind, so that its search page can lead back to it. */
export function RoutesMetaProvider({ children }: { children: ReactNode }) {
  const [states, setStates] = useState<RoutesMeta['states']>({})
  const [latest, setLatest] = useState<Segment>()
  const setRouteState = useCallback<RoutesMeta['setRouteState']>((kind, id, params) => {
    setStates((old) => ({ ...old, [kind]: id === undefined ? undefined : { id, params } }))
    setLatest(kind)
  }, [])
  const value = useMemo(() => ({ states, latest, setRouteState }), [states, latest, setRouteState])
  return <RoutesMetaContext value={value}>{children}</RoutesMetaContext>
}

export const useRoutesMeta = () =>
  useRequired(
    RoutesMetaContext,
    'Context is undefined! Make sure you wrapped your component with <RoutesMetaProvider />',
  )
