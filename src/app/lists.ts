import { screenImport } from '../ui/lazy.tsx'
import type { Screens } from '../ui/screens.tsx'

/** The list of each entity. */
export const lists: Screens['lists'] = {
  customer: screenImport(() => import('../lists/crm/customers.tsx'), 'CustomerTable'),
  supplier: screenImport(() => import('../lists/crm/suppliers.tsx'), 'SupplierTable'),
}
