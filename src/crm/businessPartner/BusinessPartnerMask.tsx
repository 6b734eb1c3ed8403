import { EntityForm } from '../../masks/EntityForm.tsx'
import type { MaskProps } from '../../ui/screens.tsx'
import { customerForm, supplierForm } from './businessPartnerForm.ts'

/** The form of a customer or supplier. */
export const BusinessPartnerMask = (props: MaskProps) => (
  <EntityForm form={props.entity === 'supplier' ? supplierForm : customerForm} {...props} />
)
