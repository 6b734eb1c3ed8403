import { Info } from 'lucide-react'
import { useT } from '../../i18n/texts.ts'
import { hasTouchScreen } from '../../lib/dom.ts'
import { Tooltip } from '../../ui/layers/Tooltip.tsx'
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
      iconRight={
        <Tooltip
          title={t('MASK.USED_FOR_RESSOURCE_PLANNING')}
          activateForDisabled={hasTouchScreen() && { activeateOnClick: true }}
        >
          <Info size={20} />
        </Tooltip>
      }
    />
  )
}
