/*
 * Renders the name, salutation and birth date fields of a contact, bound by name to the form's
 * values. The title extension goes through a controller instead, so that its input can offer
 * values found in other contacts. Salutation, title extension, first name, name and name extension
 * are also the keys of `greetingEffects`, so a change to one of them can rewrite the letter
 * salutation shown here.
 */
import { useT } from '../../i18n/texts.ts'
import { MaskController } from '../../masks/fields/binding.tsx'
import { FormSection } from '../../masks/frame/FormSection.tsx'
import { fieldsOf } from '../../masks/record/fieldsOf.ts'
import { birthDateSections } from '../../ui/fields/dateSections.ts'
import { contactFields } from './contactFields.ts'
import { ValueSuggestionInput } from './ValueSuggestionInput.tsx'

const { Field, DateField, SalutationPickerField } = fieldsOf(contactFields)

export function ContactPersonalDataSection() {
  const t = useT()
  return (
    <FormSection title="MASK.PERSONAL_DATA" columns={2}>
      <SalutationPickerField name="salutation" />
      <MaskController
        name="titleExtension"
        render={({ field }) => (
          <ValueSuggestionInput
            {...field}
            entity="contact"
            field="titleExtension"
            label={t('INPUTS.TITLE_EXTENSION')}
          />
        )}
      />
      <Field name="firstName" label="INPUTS.NAME" />
      <Field name="name" label="INPUTS.LAST_NAME" />
      <Field name="nameExtension" label="INPUTS.NAME_EXTENSION" />
      <Field name="addressExtension" label="INPUTS.ADDRESS_EXTENSION" />
      <Field name="letterSalutation" label="INPUTS.GREETING_LETTER_EMAIL" />
      <DateField dateSections={birthDateSections} name="birthdayDate" label="INPUTS.BIRTH_DATE" />
    </FormSection>
  )
}
