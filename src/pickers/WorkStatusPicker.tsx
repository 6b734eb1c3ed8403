import { EnumPicker } from './EnumPicker.tsx'
import type { PickerProps } from './FixedDataPicker.tsx'

interface Props extends PickerProps {
  of: 'taskStatus' | 'ticketStatus'
}

/**
 * Picks the status of a task or ticket. Other statuses, such as postponed, are only offered if they are already set.
 */
export const WorkStatusPicker = ({ value, ...picker }: Props) => (
  <EnumPicker
    {...picker}
    value={value}
    only={['OFFEN', 'IN_BEARBEITUNG', 'ERLEDIGT', ...[value].flat().map((status) => status?.id)]}
  />
)
