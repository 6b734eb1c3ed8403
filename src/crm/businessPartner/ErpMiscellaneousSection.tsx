import { fieldsOf } from '../../masks/fieldsOf.ts'
import { MaskSection } from '../../masks/MaskSection.tsx'

const { CheckField } = fieldsOf<'customer' | 'supplier'>()

export const ErpMiscellaneousSection = () => (
  <MaskSection title="MASK.MISCELLANEOUS">
    <CheckField name="deactivateERPReleaseRequirement" label="INPUTS.DEACTIVE_ERP_APPROVAL_REQUIREMENT" layout="wide" />
    <CheckField name="dontSumUpDTAN" label="INPUTS.DO_NOT_GROUP_SEPA_DTA" layout="wide" />
  </MaskSection>
)
