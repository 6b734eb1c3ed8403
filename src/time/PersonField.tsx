import { useT } from '../i18n/texts.ts'
import { PickerPopover } from '../pickers/PickerPopover.tsx'
import { RecordPicker } from '../pickers/RecordPicker.tsx'
import { PickerTargetButton } from '../ui/fields/PickerTargetButton.tsx'
import type { Person } from './project/projectTimeFields.ts'

interface Props {
  person: Person
  onChange: (person: Person) => void
  disabled?: boolean
}

/** Chooses the employee whose times are shown. The field cannot be cleared. */
export function PersonField({ person, onChange, disabled }: Props) {
  const t = useT()
  return (
    <PickerPopover
      disabled={disabled}
      picker={
        <RecordPicker
          of="user"
          favorites
          clearable={false}
          value={person}
          onChange={(chosen: Person | null) => chosen && onChange(chosen)}
        />
      }
    >
      {({ ref, onClick }) => (
        <PickerTargetButton
          ref={ref}
          label={t('COMMON.EMPLOYEE')}
          value={person.displayName}
          disabled={disabled}
          onClick={onClick}
        />
      )}
    </PickerPopover>
  )
}
