import { FormSection } from '../../masks/frame/FormSection.tsx'
import { fieldsOf } from '../../masks/record/fieldsOf.ts'
import { partnerFields } from './businessPartnerFields.ts'

const { CheckField } = fieldsOf(partnerFields)

export const ErpMiscellaneousSection = () => (
  <FormSection title="MASK.MISCELLANEOUS">
    <CheckField name="deactivateERPReleaseRequirement" label="INPUTS.DEACTIVE_ERP_APPROVAL_REQUIREMENT" layout="wide" />
    <CheckField name="dontSumUpDTAN" label="INPUTS.DO_NOT_GROUP_SEPA_DTA" layout="wide" />
  </FormSection>
)
