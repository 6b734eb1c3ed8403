import { useEffect, useState } from 'react'
import { type Collection, type TenantCollections, useDatabase } from './database.ts'
import { useTenant } from './tenant.tsx'
import { useUser } from './user.tsx'

/** A local collection of the active tenant, as far as it has been replicated; null while nobody is signed in. */
export function useTenantCollection<N extends keyof TenantCollections>(
  name: N,
): Collection<TenantCollections[N]> | null {
  const db = useDatabase()
  const user = useUser()
  const { activeTenant } = useTenant()
  return user && activeTenant !== null ? db.tenantCollection(activeTenant, name) : null
}

/** Its documents, now and after every change; none before they have been read. */
export function useTenantDocuments<N extends keyof TenantCollections>(name: N): TenantCollections[N][] {
  const collection = useTenantCollection(name)
  const [documents, setDocuments] = useState<TenantCollections[N][]>([])
  useEffect(() => {
    const following = collection?.find$.subscribe(setDocuments)
    return () => following?.unsubscribe()
  }, [collection])
  return documents
}
