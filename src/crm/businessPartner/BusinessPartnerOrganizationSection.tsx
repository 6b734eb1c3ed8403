import { parseRecordNumber } from '../../i18n/numbers.ts'
import { FormSection } from '../../masks/frame/FormSection.tsx'
import { useMask } from '../../masks/mask.tsx'
import { fieldsOf } from '../../masks/record/fieldsOf.ts'
import { CategoryClassPicker } from '../../pickers/CategoryClassPicker.tsx'
import { companyCategories } from '../../pickers/categoryClasses.ts'
import { GroupPicker } from '../../pickers/GroupPicker.tsx'
import { CategoriesField } from '../CategoriesField.tsx'
import { partnerFields } from './businessPartnerFields.ts'

const { Field, LanguagePickerField, PickerField } = fieldsOf(partnerFields)

const customer = {
  number: 'INPUTS.CLIENT_NUMBER',
  externalNumber: 'INPUTS.NUMBER_AT_CUSTOMER',
  groups: 'customerGroup',
} as const
const supplier = {
  number: 'INPUTS.SUPPLIER_NUMBER',
  externalNumber: 'INPUTS.NUMBER_AT_SUPPLIER',
  groups: 'supplierGroup',
} as const

export function BusinessPartnerOrganizationSection() {
  const isSupplier = useMask().entity === 'supplier'
  const kind = isSupplier ? supplier : customer
  return (
    <FormSection title="MASK.ORGANIZATION">
      <Field
        name="number"
        label={kind.number}
        inputMode="numeric"
        format={(number) => (number ? String(number) : '')}
        parse={(text) => parseRecordNumber(text) ?? 0}
      />
      <Field name="externalNumber" label={kind.externalNumber} />
      <LanguagePickerField name="language" />
      <PickerField name="group" label="INPUTS.GROUP" empty={null} picker={<GroupPicker entity={kind.groups} />} />
      <CategoriesField
        picker={
          <CategoryClassPicker
            multiple
            meantFor="company"
            prefilter={companyCategories[isSupplier ? 'supplier' : 'customer']}
          />
        }
      />
      <Field name="note" label="COMMON.NOTE" layout="full" multilineWithDynamicHeight minRows={4} maxRows={20} />
    </FormSection>
  )
}
