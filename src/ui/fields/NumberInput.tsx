import { useState } from 'react'
import { formatNumber, MOST_DECIMALS, numberToEdit, parseHours, parseLocalizedNumber } from '../../i18n/numbers.ts'
import { clamp } from '../../lib/numbers.ts'
import { inSpareMoment } from '../../lib/spareMoment.ts'
import { refuseLetters } from './fieldEntry.ts'
import { UnitInput, type UnitInputProps } from './UnitInput.tsx'

export interface NumberInputProps
  extends Omit<UnitInputProps, 'value' | 'defaultValue' | 'onChange' | 'step' | 'min' | 'max' | 'selectOnFocus'> {
  value?: number | null
  /** Receives the typed number, or null when the field is empty. */
  onChange?: (value: number | null) => void
  /** The step of the arrow keys, between `min` and `max`. */
  step?: number
  min?: number
  max?: number
  /** Further decimals are rounded. Use 0 for days and counts. */
  maximumFractionDigits?: number
  minimumFractionDigits?: number
  /** Also accepts hours as "1:30". */
  isHours?: boolean
  /** Shown in place of the number until the field gets the focus. */
  restingText?: string
}

// Creating the first format takes longer than drawing a tab full of inputs.
inSpareMoment(() => {
  for (const maximum of [0, MOST_DECIMALS]) formatNumber(1, { minimum: 0, maximum })
  numberToEdit(1)
})

/**
 * A number in German notation: "1.234,5". The text is formatted when the user leaves the field, not while they type:
 * this keeps the browser's undo, and every separator in the text is one that they have typed.
 */
export function NumberInput({
  value,
  onChange,
  onFocus,
  onBlur,
  onKeyDown,
  onClear,
  step,
  min = Number.NEGATIVE_INFINITY,
  max = Number.POSITIVE_INFINITY,
  maximumFractionDigits = MOST_DECIMALS,
  minimumFractionDigits = 0,
  isHours,
  restingText,
  ...field
}: NumberInputProps) {
  const [draft, setDraft] = useState<string>()
  const atRest = restingText ?? formatNumber(value, { minimum: minimumFractionDigits, maximum: maximumFractionDigits })
  return (
    <UnitInput
      {...field}
      inputMode={maximumFractionDigits ? 'decimal' : 'numeric'}
      autoComplete="off"
      selectOnFocus
      value={draft ?? atRest}
      onClear={
        onClear &&
        ((input) => {
          // Focus first: receiving the focus restores the old number.
          input.focus()
          onClear(input)
          setDraft('')
        })
      }
      onFocus={(event) => {
        const text = numberToEdit(value, minimumFractionDigits)
        // Set directly, because React would lose the selection.
        event.currentTarget.value = text
        setDraft(text)
        onFocus?.(event)
      }}
      onBeforeInput={isHours ? undefined : refuseLetters}
      onChange={({ currentTarget: { value: text } }) => {
        setDraft(text)
        const number = isHours ? parseHours(text) : parseLocalizedNumber(text, maximumFractionDigits)
        onChange?.(/\d/.test(text) ? number : null)
      }}
      onKeyDown={(event) => {
        onKeyDown?.(event)
        const way = { ArrowUp: 1, ArrowDown: -1 }[event.key]
        if (!step || !way) return
        event.preventDefault()
        const next = clamp((value ?? 0) + way * step, min, max)
        setDraft(numberToEdit(next))
        onChange?.(next)
      }}
      onBlur={(event) => {
        setDraft(undefined)
        onBlur?.(event)
      }}
    />
  )
}
