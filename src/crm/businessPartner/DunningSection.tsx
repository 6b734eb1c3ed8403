import { FormSection } from '../../masks/frame/FormSection.tsx'
import { fieldsOf } from '../../masks/record/fieldsOf.ts'
import { customerFields } from './businessPartnerFields.ts'
import { DaysField } from './DaysField.tsx'

const { CheckField } = fieldsOf(customerFields)

export const DunningSection = () => (
  <FormSection title="MASK.WARNING">
    <DaysField name="dunningTolerance" label="INPUTS.DUNNING_TOLERANCE" />
    <CheckField name="dunningBlock" label="INPUTS.DUNNING_BLOCK" />
  </FormSection>
)
