import { fieldsOf } from '../../masks/fieldsOf.ts'
import { MaskSection } from '../../masks/MaskSection.tsx'
import { DaysField } from './DaysField.tsx'

const { CheckField } = fieldsOf<'customer'>()

export const DunningSection = () => (
  <MaskSection title="MASK.WARNING">
    <DaysField name="dunningTolerance" label="INPUTS.DUNNING_TOLERANCE" />
    <CheckField name="dunningBlock" label="INPUTS.DUNNING_BLOCK" />
  </MaskSection>
)
