import { maskOf } from '../../masks/maskOf.tsx'
import { customerForm, supplierForm } from './businessPartnerForm.ts'

export const BusinessPartnerMask = maskOf(({ entity }) => (entity === 'supplier' ? supplierForm : customerForm))
