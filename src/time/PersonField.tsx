import { useState, useSyncExternalStore } from 'react'
import { useT } from '../i18n/texts.ts'
import { PickerPopover } from '../pickers/PickerPopover.tsx'
import { RecordPicker } from '../pickers/RecordPicker.tsx'
import { createOpenEntries, OpenEntriesContext } from '../ui/fields/openEntry.ts'
import { PickerTargetButton } from '../ui/fields/PickerTargetButton.tsx'
import type { Person } from './project/projectTimeFields.ts'

interface Props {
  person: Person
  onChange: (person: Person) => void
  disabled?: boolean
}

/**
 * Chooses the employee whose times are shown. While `isComing`, a typed name is not answered yet, and the times of the
 * previous employee must not be shown below it. `settle` waits for the answer.
 */
export function usePersonField(props: Props) {
  const [entries] = useState(createOpenEntries)
  const isComing = useSyncExternalStore(entries.subscribe, () => entries.stateOf() === 'coming')
  const field = (
    <OpenEntriesContext value={entries}>
      <PersonField {...props} />
    </OpenEntriesContext>
  )
  return { field, isComing, settle: entries.settle }
}

/** The field cannot be cleared. */
function PersonField({ person, onChange, disabled }: Props) {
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
