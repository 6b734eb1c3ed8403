import { useState } from 'react'
import { applyNumberFormat, formatNumberInput, parseLocalizedNumber, withStoredDigits } from '../../i18n/numbers.ts'
import { clamp } from '../../lib/numbers.ts'
import { inSpareMoment } from '../../lib/spareMoment.ts'
import { UnitInput, type UnitInputProps } from './UnitInput.tsx'

export interface NumberInputProps
  extends Omit<UnitInputProps, 'value' | 'defaultValue' | 'onChange' | 'step' | 'min' | 'max'> {
  value?: number | null
  /** Hears the number that is shown, and null when the field is empty. */
  onChange?: (value: number | null) => void
  /** How much the arrow keys add or take away, from `min` to `max`. */
  step?: number
  min?: number
  max?: number
  maximumFractionDigits?: number
  minimumFractionDigits?: number
  /** Shown in place of the number until somebody goes into the field. */
  restingText?: string
}

// The first number of a kind takes longer to write than a tab full of inputs to draw.
inSpareMoment(() => {
  for (const maximumFractionDigits of [0, 2]) formatNumberInput(1, { maximumFractionDigits })
})

/** A number in German notation, put in order while it is typed: "1.234,5". */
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
  maximumFractionDigits = 2,
  minimumFractionDigits = 0,
  restingText,
  ...field
}: NumberInputProps) {
  const digits = { maximumFractionDigits, minimumFractionDigits }
  const [draft, setDraft] = useState<string>()
  const [editing, setEditing] = useState(digits)
  const write = (format: typeof digits) => formatNumberInput(value, { ...format, isFinished: true }) ?? ''
  return (
    <UnitInput
      {...field}
      inputMode={maximumFractionDigits ? 'decimal' : 'numeric'}
      autoComplete="off"
      value={draft ?? restingText ?? write(digits)}
      onClear={
        onClear &&
        ((input) => {
          // The focus comes first: it shows the number that was there.
          input.focus()
          onClear(input)
          setDraft('')
        })
      }
      onFocus={(event) => {
        const format = { ...digits, ...withStoredDigits(value, digits) }
        setEditing(format)
        setDraft(write(format))
        onFocus?.(event)
      }}
      onChange={({ currentTarget, nativeEvent }) => {
        const text = applyNumberFormat(currentTarget, editing, (nativeEvent as InputEvent).inputType) ?? ''
        setDraft(text)
        onChange?.(/\d/.test(text) ? parseLocalizedNumber(text) : null)
      }}
      onKeyDown={(event) => {
        onKeyDown?.(event)
        const way = { ArrowUp: 1, ArrowDown: -1 }[event.key]
        if (!step || !way) return
        event.preventDefault()
        const next = clamp((value ?? 0) + way * step, min, max)
        setDraft(formatNumberInput(next, editing))
        onChange?.(next)
      }}
      onBlur={(event) => {
        setDraft(undefined)
        onBlur?.(event)
      }}
    />
  )
}
