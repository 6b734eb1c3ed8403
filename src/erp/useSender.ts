import { useTenant } from '../core/tenant.tsx'
import { useDataProvider } from '../data/useDataProvider.ts'

/** The return address above the recipient's address; undefined until the company is loaded. */
export function useSender() {
  const { activeTenant } = useTenant()
  const { data, loading, failed, refetch } = useDataProvider({
    entity: 'tenant',
    data: { id: null, name: null, street: null, postalCode: null, city: null },
    once: true,
  })
  // The server returns all tenants.
  const tenant = data.find(({ id }) => id === activeTenant)
  const { name, street, postalCode, city } = tenant ?? {}
  const line = [name, street, [postalCode, city].filter(Boolean).join(' ')].filter(Boolean).join(' - ')
  return { sender: tenant || !(loading || failed) ? line : undefined, retrySender: failed ? refetch : undefined }
}
