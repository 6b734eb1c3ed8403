import { EntityForm } from '../../masks/EntityForm.tsx'
import { withRecord } from '../../masks/useRecordSource.ts'
import type { MaskProps } from '../../ui/screens.tsx'
import { customerForm, supplierForm } from './businessPartnerForm.ts'

const formOf = ({ entity }: MaskProps) => (entity === 'supplier' ? supplierForm : customerForm)

/** The form of a customer or supplier. */
export const BusinessPartnerMask = withRecord(formOf, (props: MaskProps) => (
  <EntityForm form={formOf(props)} {...props} />
))
