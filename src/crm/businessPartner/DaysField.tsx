import { useT } from '../../i18n/texts.ts'
import { NumberField, type NumberFieldProps } from '../../masks/fields/NumberField.tsx'

export const DaysField = (props: Pick<NumberFieldProps, 'name' | 'label'>) => (
  <NumberField {...props} unit={useT()('INPUTS.DAYS')} empty={0} maximumFractionDigits={0} />
)
