import { EntityForm } from '../../masks/EntityForm.tsx'
import type { MaskProps } from '../../ui/screens.tsx'
import { customerForm } from './businessPartnerForm.ts'

/** The form of a customer or supplier. */
export const BusinessPartnerMask = (props: MaskProps) => <EntityForm form={customerForm} {...props} />
