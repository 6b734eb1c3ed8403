import { useRef, useState } from 'react'
import { formatNumber, MOST_DECIMALS, numberToEdit, parseHours, parseTypedNumber } from '../../i18n/numbers.ts'
import { useT } from '../../i18n/texts.ts'
import { mergeRefs } from '../../lib/dom.ts'
import { clamp } from '../../lib/numbers.ts'
import { inSpareMoment } from '../../lib/spareMoment.ts'
import { isWindowChange, useArrivingValue } from './fieldEntry.ts'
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
  /** A text that is not a number, if the owner keeps it in place of the value. */
  wrongText?: string
  /** The only unit that can be typed behind the number. Defaults to the shown `unit`. */
  typedUnit?: string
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
  wrongText,
  typedUnit,
  error,
  ref,
  ...field
}: NumberInputProps) {
  const t = useT()
  const input = useRef<HTMLInputElement>(null)
  const [hasFocus, setHasFocus] = useState(false)
  /** The typed text and the value that it replaces. */
  const [typed, setTyped] = useState<{ text: string; over: typeof value }>()
  if (typed && !hasFocus && typed.over !== value) setTyped(undefined)
  const over = typed ? typed.over : value
  const read = (text: string) =>
    isHours ? parseHours(text, over) : parseTypedNumber(text, maximumFractionDigits, typedUnit ?? field.unit, over)
  const unread = typed && read(typed.text) !== undefined ? undefined : (typed?.text ?? wrongText)
  const mistake = !hasFocus && unread !== undefined ? t('ERROR.INVALID_VALUE') : ''
  useOpenEntry(field, unread, { mistake })
  const toEdit = typed?.text ?? wrongText ?? numberToEdit(value, minimumFractionDigits)
  useArrivingValue(input, toEdit, !!typed)
  const atRest = restingText ?? formatNumber(value, { minimum: minimumFractionDigits, maximum: maximumFractionDigits })
  return (
    <UnitInput
      {...field}
      ref={mergeRefs(input, ref)}
      error={mistake || error}
      inputMode={maximumFractionDigits ? 'decimal' : 'numeric'}
      autoComplete="off"
      selectOnFocus
      value={hasFocus ? toEdit : (unread ?? atRest)}
      onClear={
        onClear &&
        ((input) => {
          setTyped(undefined)
          onClear(input)
        })
      }
      onFocus={(event) => {
        if (isWindowChange(event)) return onFocus?.(event)
        // Set directly, because React would lose the selection.
        event.currentTarget.value = toEdit
        setHasFocus(true)
        onFocus?.(event)
      }}
      onChange={({ currentTarget: { value: text } }) => {
        // After Enter the text is stored as if the user had left the field, but they can go on typing.
        setHasFocus(true)
        setTyped({ text, over })
        const number = read(text)
        if (number === undefined) onChange?.(over ?? null, text)
        else onChange?.(number)
      }}
      onKeyDown={(event) => {
        onKeyDown?.(event)
        const way = { ArrowUp: 1, ArrowDown: -1 }[event.key]
        if (!step || !way) return
        event.preventDefault()
        setTyped(undefined)
        onChange?.(clamp((value ?? 0) + way * step, min, max))
      }}
      onBlur={(event) => {
        if (isWindowChange(event)) return onBlur?.(event)
        setHasFocus(false)
        // A text that is not a number stays until the field gets another value.
        setTyped(unread === undefined || wrongText !== undefined ? undefined : { text: unread, over: value })
        onBlur?.(event)
      }}
    />
  )
}
