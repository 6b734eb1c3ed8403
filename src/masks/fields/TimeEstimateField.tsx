import { useT } from '../../i18n/texts.ts'
import { InfoHint } from '../../ui/layers/InfoHint.tsx'
import { NumberField } from './NumberField.tsx'

/** The estimated time in hours. It is stored in days of eight hours. */
export function TimeEstimateField({ name }: { name: string }) {
  const t = useT()
  return (
    <NumberField
      name={name}
      label="INPUTS.TIME_ESTIMATION"
      perStored={8}
      unit="h"
      isHours
      iconRight={<InfoHint text={t('MASK.USED_FOR_RESSOURCE_PLANNING')} />}
    />
  )
}
