import { lazy } from 'react'
import type { Screens } from '../ui/screens.tsx'

/** The list of each entity, loaded when it first opens. */
export const lists: Screens['lists'] = {
  customer: lazy(async () => ({ default: (await import('../lists/crm/customers.tsx')).CustomerTable })),
  supplier: lazy(async () => ({ default: (await import('../lists/crm/suppliers.tsx')).SupplierTable })),
}
