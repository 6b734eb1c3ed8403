import { EnumPicker } from './EnumPicker.tsx'
import type { PickerProps } from './FixedDataPicker.tsx'

interface Props extends PickerProps {
  of: 'taskStatus' | 'ticketStatus'
}

/** How far a task or a ticket is. What waits or was put off can stay so, but is not chosen any more. */
export const WorkStatusPicker = ({ value, ...picker }: Props) => (
  <EnumPicker
    {...picker}
    value={value}
    only={['OFFEN', 'IN_BEARBEITUNG', 'ERLEDIGT', ...[value].flat().map((status) => status?.id)]}
  />
)
