import { numberToEdit } from '../../i18n/numbers.ts'
import { useT } from '../../i18n/texts.ts'
import { InputGroup, InputGroupItem } from '../../ui/fields/InputGroup.tsx'
import { NumberInput } from '../../ui/fields/NumberInput.tsx'
import type { NumberRange } from './filterTypes.ts'

interface Props extends NumberRange {
  /** Shows the numbers without thousands separators, like the numbers of receipts. */
  isBare?: boolean
  onChange: (from: number | null, to: number | null) => void
}

export function NumberRangeFilterInput({ from = null, to = null, isBare, onChange }: Props) {
  const t = useT()
  return (
    <InputGroup>
      <InputGroupItem>
        <NumberInput
          autoFocus
          label={t('COMMON.FROM')}
          value={from}
          restingText={isBare ? numberToEdit(from) : undefined}
          onChange={(next) => onChange(next, to)}
          onClear={from === null ? undefined : () => onChange(null, to)}
        />
      </InputGroupItem>
      <InputGroupItem>
        <NumberInput
          label={t('COMMON.TO')}
          value={to}
          restingText={isBare ? numberToEdit(to) : undefined}
          onChange={(next) => onChange(from, next)}
          onClear={to === null ? undefined : () => onChange(from, null)}
        />
      </InputGroupItem>
    </InputGroup>
  )
}
