import { fieldsOf } from '../../masks/fieldsOf.ts'
import { MaskSection } from '../../masks/MaskSection.tsx'
import { SalutationPicker } from '../../pickers/SalutationPicker.tsx'

const { Field, DateField, PickerField } = fieldsOf<'contact'>()

export const ContactGeneralTab = () => (
  <>
    <MaskSection title="MASK.PERSONAL_DATA">
      <PickerField name="salutation" label="INPUTS.SALUTATION" picker={<SalutationPicker />} />
      <Field name="titleExtension" label="INPUTS.TITLE_EXTENSION" />
      <Field name="firstName" label="INPUTS.NAME" />
      <Field name="name" label="INPUTS.LAST_NAME" />
      <Field name="letterSalutation" label="INPUTS.LETTER_SALUTATION" layout="wide" />
      <DateField name="birthdayDate" label="INPUTS.BIRTH_DATE" />
    </MaskSection>
    <MaskSection title="MASK.COMMUNICATION">
      <Field name="eMail" label="INPUTS.EMAIL" />
      <Field name="phoneNumber" label="INPUTS.PHONE" />
      <Field name="mobileNumber" label="INPUTS.MOBILE" />
      <Field name="faxNumber" label="INPUTS.FAX" />
    </MaskSection>
  </>
)
