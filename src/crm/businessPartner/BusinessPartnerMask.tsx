import { formScreen } from '../../masks/formScreen.tsx'
import { customerForm, supplierForm } from './businessPartnerForm.ts'

export const BusinessPartnerMask = formScreen(({ entity }) => (entity === 'supplier' ? supplierForm : customerForm))
