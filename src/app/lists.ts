import { listScreen } from '../lists/listScreen.tsx'
import type { Screens } from '../ui/screens.tsx'

/** The list of each entity. */
export const lists: Screens['lists'] = {
  customer: listScreen(() => import('../lists/crm/customers.tsx')),
  supplier: listScreen(() => import('../lists/crm/suppliers.tsx')),
}
