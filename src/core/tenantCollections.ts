import type { Collection, TenantCollections } from './database.ts'
import { useDatabase } from './database.ts'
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
