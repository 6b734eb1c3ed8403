import { NumberInput, type NumberInputProps } from '../../ui/fields/NumberInput.tsx'
import { Unreadable } from '../grid/unreadable.ts'

interface Props extends Omit<NumberInputProps, 'value' | 'onChange'> {
  value: number | Unreadable | null | undefined
  onEdit: (value: number | Unreadable) => void
}

/**
 * A number field of a position. Like the cells of the grid, it also reports a text that is not a number, so that the
 * position keeps it.
 */
export const PositionNumber = ({ value, onEdit, ...field }: Props) => (
  <NumberInput
    {...field}
    value={value instanceof Unreadable ? null : value}
    wrongText={value instanceof Unreadable ? value.text : undefined}
    onChange={(number, unread) => onEdit(unread === undefined ? (number ?? 0) : new Unreadable(unread))}
  />
)
