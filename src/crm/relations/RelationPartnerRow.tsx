import type { AnyRecord } from '../../data/request.ts'
import { BusinessPartnerPickerField } from '../../masks/fields/BusinessPartnerPickerField.tsx'
import css from './RelationPopover.module.css'

interface Props {
  prefix: 'A' | 'B'
  formKey: 'businessPartnerA' | 'businessPartnerB'
  disabled?: boolean
  /** The other partner, who cannot be chosen here. */
  except?: AnyRecord | null
}

export const RelationPartnerRow = ({ prefix, formKey, disabled = false, except }: Props) => (
  <div className={css.partner}>
    <span className={css.prefix}>{prefix}</span>
    <BusinessPartnerPickerField name={formKey} disabled={disabled} except={except} />
  </div>
)
