import { useT } from '../../i18n/texts.ts'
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
export function PositionNumber({ value, onEdit, ...field }: Props) {
  const t = useT()
  const isWrong = value instanceof Unreadable
  return (
    <NumberInput
      {...field}
      // An `Unreadable` is passed as it is: if it were 0, the field would not notice a change to another text.
      value={value as number | null | undefined}
      restingText={isWrong ? value.text : undefined}
      error={isWrong ? t('ERROR.INVALID_VALUE') : undefined}
      onChange={(number, unread) => onEdit(unread === undefined ? (number ?? 0) : new Unreadable(unread))}
    />
  )
}
