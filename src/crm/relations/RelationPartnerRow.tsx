import { BusinessPartnerPickerField } from '../../masks/BusinessPartnerPickerField.tsx'
import css from './RelationPopover.module.css'

interface Props {
  prefix: 'A' | 'B'
  formKey: 'businessPartnerA' | 'businessPartnerB'
  disabled?: boolean
}

export const RelationPartnerRow = ({ prefix, formKey, disabled = false }: Props) => (
  <div className={css.partner}>
    <span className={css.prefix}>{prefix}</span>
    <BusinessPartnerPickerField name={formKey} disabled={disabled} />
  </div>
)
