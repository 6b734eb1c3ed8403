import { useEffect, useState } from 'react'
import { type Collection, type TenantCollections, useDatabase } from './database.ts'
import { useTenant } from './tenant.tsx'
import { useUser } from './user.tsx'

/** A replicated collection of the active tenant; null while no user is signed in. */
export function useTenantCollection<N extends keyof TenantCollections>(
  name: N,
): Collection<TenantCollections[N]> | null {
  const db = useDatabase()
  const user = useUser()
  const { activeTenant } = useTenant()
  return user && activeTenant !== null ? db.tenantCollection(activeTenant, name) : null
}

/** The documents of a collection, updated after every change. Empty until they have been read. */
export function useTenantDocuments<N extends keyof TenantCollections>(name: N): TenantCollections[N][] {
  const collection = useTenantCollection(name)
  const [documents, setDocuments] = useState<TenantCollections[N][]>([])
  useEffect(() => {
    const following = collection?.find$.subscribe(setDocuments)
    return () => following?.unsubscribe()
  }, [collection])
  return documents
}
