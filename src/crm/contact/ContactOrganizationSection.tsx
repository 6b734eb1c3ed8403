/*
 * Renders the part of the contact form for role, department, categories and note. The fields bind
 * to the surrounding mask by name, while the mask's template yields the partner that is handed to
 * the department picker and whose entity selects the prefilter for the categories.
 */
import { useT } from '../../i18n/texts.ts'
import { useIsScreenFrom } from '../../lib/dom.ts'
import { MaskController } from '../../masks/fields/binding.tsx'
import { FormSection } from '../../masks/frame/FormSection.tsx'
import { useMask } from '../../masks/mask.tsx'
import { fieldsOf } from '../../masks/record/fieldsOf.ts'
import { CategoryClassPicker } from '../../pickers/CategoryClassPicker.tsx'
import { personCategories } from '../../pickers/categoryClasses.ts'
import { DepartmentPicker } from '../../pickers/DepartmentPicker.tsx'
import { CategoriesField } from '../CategoriesField.tsx'
import { contactFields } from './contactFields.ts'
import { partnerOf } from './partner.ts'
import { ValueSuggestionInput } from './ValueSuggestionInput.tsx'

const { Field, DepartmentPickerField } = fieldsOf(contactFields)

export function ContactOrganizationSection() {
  const t = useT()
  // The assertion relies on `ContactMask`, which shows the form only if `partnerOf` accepts the
  // template. With a template that is neither customer nor supplier, reading `partner.entity`
  // below would throw.
  const partner = partnerOf(useMask().template)!
  return (
    <FormSection title="MASK.ORGANIZATION" columns={2} closed={!useIsScreenFrom('lg')}>
      <MaskController
        name="role"
        render={({ field }) => (
          <ValueSuggestionInput {...field} entity="contact" field="role" label={t('INPUTS.FUNCTION')} />
        )}
      />
      <DepartmentPickerField name="department" picker={<DepartmentPicker partner={partner} />} />
      <CategoriesField
        picker={<CategoryClassPicker multiple meantFor="contact" prefilter={personCategories[partner.entity]} />}
      />
      <Field name="note" label="INPUTS.NOTE" layout="full" multiline minRows={5} />
    </FormSection>
  )
}
