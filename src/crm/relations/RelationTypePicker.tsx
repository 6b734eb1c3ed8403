import { useT } from '../../i18n/texts.ts'
import type { PickerProps } from '../../pickers/FixedDataPicker.tsx'
import { PickerPopover } from '../../pickers/PickerPopover.tsx'
import { SimpleEntityPicker } from '../../pickers/SimpleEntityPicker.tsx'
import { BaseActionButton } from '../../ui/buttons/BaseActionButton.tsx'
import { openByTyping } from '../../ui/fields/fieldEntry.ts'
import type { RelationType } from './relationPair.ts'

interface Props {
  value?: RelationType | null
  onChange: (type: RelationType) => void
}

export function RelationTypePicker({ value, onChange }: Props) {
  const t = useT()
  return (
    <PickerPopover
      width={260}
      picker={<RelationTypeList value={value} onChange={onChange as PickerProps['onChange']} />}
    >
      {({ ref, onClick }) => (
        <BaseActionButton
          rootRef={ref}
          title={value?.name ?? t('MASK.RELATION_TYPE')}
          aria-haspopup="dialog"
          onClick={onClick}
          onKeyDown={(event) => openByTyping(event, onClick)}
        />
      )}
    </PickerPopover>
  )
}

const RelationTypeList = (picker: PickerProps) => (
  <SimpleEntityPicker {...picker} clearable={false} entity="lookUp" vars={{ type: 'ADRESSVERKNUEPFUNG' }} />
)
