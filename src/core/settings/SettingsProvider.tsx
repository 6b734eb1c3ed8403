import { useApolloClient } from '@apollo/client/react'
import { createContext, type ReactNode, useEffect, useMemo, useSyncExternalStore } from 'react'
import { useStable } from '../../lib/equal.ts'
import { useRequired } from '../../lib/useRequired.ts'
import { useTenant } from '../tenant.tsx'
import { useTenantCollection } from '../tenantCollections.ts'
import type { SettingDescriptor } from './descriptor.ts'
import { createSettingsStore, parseSetting, type SettingsStore } from './store.ts'

/** Shows its children as soon as the active tenant's stored settings are in memory. */
export function SettingsProvider({ children }: { children: ReactNode }) {
  const store = useSettingsStore()
  const isLoading = useSyncExternalStore(store?.subscribe ?? never, () => store?.isLoading() ?? true)
  return store && !isLoading && <SettingsContextProvider value={store}>{children}</SettingsContextProvider>
}

/** Reads and changes a setting. A change applies to this tab and the others immediately, then goes to the server. */
export function useSetting<T>(descriptor: SettingDescriptor<T>) {
  const store = useSettingsContext()
  const { name, scope } = descriptor
  const defaultValue = useStable(descriptor.defaultValue)
  const stored = useSyncExternalStore(store.subscribe, () => store.getValue()[scope].get(name))
  // The name determines how the value is parsed. The descriptor itself is a new object at every render.
  // oxlint-disable-next-line react/exhaustive-deps
  const parsed = useMemo(() => parseSetting(descriptor, stored), [name, scope, stored])
  const value = parsed === undefined ? defaultValue : parsed
  return useMemo(
    () => ({
      value,
      set: (next: T) => reported(store.setSetting({ name, scope, value: next })),
      delete: () => reported(store.deleteSetting({ name, scope })),
    }),
    [store, name, scope, value],
  )
}

/** The GraphQL client already reports a failed write, so callers need not catch it. */
function reported(writing: Promise<void>) {
  writing.catch(() => {})
  return writing
}

function useSettingsStore(): SettingsStore | null {
  const { activeTenant } = useTenant()
  const collection = useTenantCollection('setting')
  const client = useApolloClient()
  const store = useMemo(
    () => (collection && activeTenant !== null ? createSettingsStore(activeTenant, collection, client) : null),
    [activeTenant, collection, client],
  )
  useEffect(() => store?.connect(), [store])
  return store
}

const never = () => () => {}

const SettingsContext = createContext<SettingsStore | undefined>(undefined)
export const SettingsContextProvider = SettingsContext.Provider

export const useSettingsContext = () =>
  useRequired(SettingsContext, 'useSettingsContext must be used within <SettingsContextProvider>')
