import { useRef, useState } from 'react'
import { formatNumber, MOST_DECIMALS, numberToEdit, parseHours, parseTypedNumber } from '../../i18n/numbers.ts'
import { mergeRefs } from '../../lib/dom.ts'
import { clamp } from '../../lib/numbers.ts'
import { inSpareMoment } from '../../lib/spareMoment.ts'
import { useMistake } from './fieldEntry.ts'
import { useOpenEntry } from './openEntry.ts'
import { UnitInput, type UnitInputProps } from './UnitInput.tsx'

export interface NumberInputProps
  extends Omit<UnitInputProps, 'value' | 'defaultValue' | 'onChange' | 'step' | 'min' | 'max' | 'selectOnFocus'> {
  value?: number | null
  /**
   * Receives the typed number, or null when the field is empty. For a text that is not a number, receives the value from
   * before and the text.
   */
  onChange?: (value: number | null, unread?: string) => void
  /** The step of the arrow keys, between `min` and `max`. */
  step?: number
  min?: number
  max?: number
  /** Further decimals are rounded. Use 0 for days and counts. */
  maximumFractionDigits?: number
  minimumFractionDigits?: number
  /** Also accepts hours as "1:30" or "90 min". */
  isHours?: boolean
  /** Shown in place of the number until the field gets the focus. */
  restingText?: string
  /** The only unit that can be typed behind the number. Defaults to the shown `unit`. */
  typedUnit?: string
}

interface Draft {
  text: string
  /** The value before the user typed. It returns while the text is not a number. */
  before: number | null | undefined
  /** The user has left the field with a text that is not a number. A new value replaces it. */
  isWrong?: boolean
}

// Creating the first format takes longer than drawing a tab full of inputs.
inSpareMoment(() => {
  for (const maximum of [0, MOST_DECIMALS]) formatNumber(1, { minimum: 0, maximum })
  numberToEdit(1)
})

/**
 * A number in German notation: "1.234,5". The text is formatted when the user leaves the field, not while they type:
 * this keeps the browser's undo, and every separator in the text is one that they have typed. A text that is not a
 * number stays and is marked.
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
  typedUnit,
  error,
  ref,
  ...field
}: NumberInputProps) {
  const input = useRef<HTMLInputElement>(null)
  const [draft, setDraft] = useState<Draft>()
  const read = (text: string) => {
    const over = draft ? draft.before : value
    return isHours
      ? parseHours(text, over)
      : parseTypedNumber(text, maximumFractionDigits, typedUnit ?? field.unit, over)
  }
  const write = (text: string) => setDraft({ text, before: draft ? draft.before : value })
  if (draft?.isWrong && draft.before !== value) setDraft(undefined)
  const mistake = useMistake(input, draft?.isWrong)
  const isNumber = !draft || read(draft.text) !== undefined
  useOpenEntry(field, isNumber && !mistake ? undefined : draft?.text, { mistake })
  const atRest = restingText ?? formatNumber(value, { minimum: minimumFractionDigits, maximum: maximumFractionDigits })
  return (
    <UnitInput
      {...field}
      ref={mergeRefs(input, ref)}
      error={mistake || error}
      inputMode={maximumFractionDigits ? 'decimal' : 'numeric'}
      autoComplete="off"
      selectOnFocus
      value={draft?.text ?? atRest}
      onClear={
        onClear &&
        ((input) => {
          // Focus first: receiving the focus restores the old number.
          input.focus()
          onClear(input)
          write('')
        })
      }
      onFocus={(event) => {
        const text = draft?.isWrong ? draft.text : numberToEdit(value, minimumFractionDigits)
        // Set directly, because React would lose the selection.
        event.currentTarget.value = text
        setDraft({ text, before: value })
        onFocus?.(event)
      }}
      onChange={({ currentTarget: { value: text } }) => {
        write(text)
        const number = read(text)
        if (number === undefined) onChange?.(draft?.before ?? null, text)
        else onChange?.(number)
      }}
      onKeyDown={(event) => {
        onKeyDown?.(event)
        const way = { ArrowUp: 1, ArrowDown: -1 }[event.key]
        if (!step || !way) return
        event.preventDefault()
        const next = clamp((value ?? 0) + way * step, min, max)
        write(numberToEdit(next))
        onChange?.(next)
      }}
      onBlur={(event) => {
        setDraft(isNumber ? undefined : { text: draft.text, before: value, isWrong: true })
        onBlur?.(event)
      }}
    />
  )
}
