import { formScreen } from '../../masks/formScreen.tsx'
import { customerForm, supplierForm } from './businessPartnerForm.ts'

/** The form of a customer or supplier. */
export const BusinessPartnerMask = formScreen(({ entity }) => (entity === 'supplier' ? supplierForm : customerForm))
