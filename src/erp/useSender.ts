import { useTenant } from '../core/tenant.tsx'
import { useDataProvider } from '../data/useDataProvider.ts'

/** The small line above the address, for letters that come back; undefined until the server has named the company. */
export function useSender() {
  const { activeTenant } = useTenant()
  const { data, loading, failed, refetch } = useDataProvider({
    entity: 'tenant',
    data: { id: null, name: null, street: null, postalCode: null, city: null },
    once: true,
  })
  // The server names all companies.
  const tenant = data.find(({ id }) => id === activeTenant)
  const { name, street, postalCode, city } = tenant ?? {}
  const line = [name, street, [postalCode, city].filter(Boolean).join(' ')].filter(Boolean).join(' - ')
  return { sender: tenant || !(loading || failed) ? line : undefined, retrySender: failed ? refetch : undefined }
}
