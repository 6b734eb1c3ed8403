import { useT } from '../../i18n/texts.ts'
import { PickerPopover } from '../../pickers/PickerPopover.tsx'
import { RecordPicker } from '../../pickers/RecordPicker.tsx'
import { PickerTargetButton } from '../../ui/fields/PickerTargetButton.tsx'

export interface CostCenter {
  id: number
  name: string
}

interface Props {
  value: CostCenter | null
  onChange: (costCenter: CostCenter | null) => void
}

/** Limits a statistic to one cost centre. */
export function CostCenterFilter({ value, onChange }: Props) {
  const t = useT()
  return (
    <PickerPopover
      width="content"
      picker={
        <RecordPicker
          of="costCenter"
          clearable
          value={value}
          onChange={(chosen) => onChange(chosen as unknown as CostCenter | null)}
        />
      }
    >
      {({ ref, onClick }) => (
        <PickerTargetButton
          ref={ref}
          label={`${t('COMMON.FILTER_BY')} ${t('COMMON.COST_CENTER')}`}
          value={value?.name}
          onClick={onClick}
          onClear={() => onChange(null)}
        />
      )}
    </PickerPopover>
  )
}
