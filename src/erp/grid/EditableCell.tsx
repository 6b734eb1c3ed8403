import { DateTime } from 'luxon'
import { type ChangeEvent, type ComponentProps, type KeyboardEvent, useLayoutEffect, useRef, useState } from 'react'
import { applyNumberFormat, formatNumberInput, parseLocalizedNumber, withStoredDigits } from '../../i18n/numbers.ts'
import css from '../../tables/grid/cells.module.css'
import type { EditableCellProps } from '../../tables/grid/types.ts'

interface Props extends EditableCellProps {
  /** The type of the input, such as "number", "date" or "time"; by default it follows from the column. */
  type?: string
  textarea?: boolean
  /** Moves the focus to the next cell. */
  onNext: (event: KeyboardEvent) => void
  onExit: () => void
}

/** Edits a value inside its cell. It reports every change; the owner of the table saves. */
export function EditableCell(props: Props) {
  const { value, column, onEdit, textarea, onNext, onExit, autoFocus } = props
  const type = props.type ?? typeOf(column.cellType)
  const [digits] = useState(() => withStoredDigits(value, pickDigits(column.cellParams)))

  const format = () => toText(value, type, digits)
  const [text, setText] = useState(format)
  // Stays false, and nothing is reported, if the user only passes through the cell.
  const [isTyped, setTyped] = useState(false)
  const [known, setKnown] = useState(value)
  if (known !== value) {
    setKnown(value)
    // The typed value comes back as `value`. Formatting it again would remove a comma that was just typed.
    if (String(fromText(text, type)) !== String(value)) setText(format)
  }

  // If a new value arrives while the cell has the focus, it is selected like the old one: typing replaces it.
  const field = useRef<HTMLInputElement>(null)
  useLayoutEffect(() => {
    if (!isTyped && document.activeElement === field.current) field.current?.select()
  }, [text, isTyped])

  const report = () => {
    if (isTyped) onEdit(fromText(text, type))
  }
  const control = {
    ref: field,
    className: css.editor,
    value: text,
    autoFocus,
    'aria-label': column.title || column.id,
    onChange: (event: ChangeEvent<HTMLInputElement>) => {
      if (type === 'number') applyNumberFormat(event.target, digits, (event.nativeEvent as InputEvent).inputType)
      const typed = event.target.value
      setText(typed)
      setTyped(true)
      onEdit(fromText(typed, type))
    },
    onBlur: report,
    onKeyDown: (event: KeyboardEvent<HTMLInputElement>) => {
      const isDone = event.key === 'Enter' && (type === 'number' || !textarea)
      if (!isDone && event.key !== 'Tab') return
      event.stopPropagation()
      if (isDone) event.preventDefault()
      report()
      if (isDone) onExit()
      else onNext(event)
    },
    onFocus: () => field.current?.select(),
  }
  if (textarea) return <textarea {...(control as unknown as ComponentProps<'textarea'>)} rows={1} />
  // Numbers are edited in a text input, which allows the German format.
  return <input {...control} type={type === 'number' ? 'text' : type} />
}

const typeOf = (cellType: string | undefined) =>
  cellType === 'Date' ? 'date' : ['Number', 'Currency', 'Percentage'].includes(cellType ?? '') ? 'number' : 'text'

type Digits = { minimumFractionDigits?: number; maximumFractionDigits?: number }
const pickDigits = ({ minimumFractionDigits, maximumFractionDigits }: Digits = {}): Digits => ({
  minimumFractionDigits,
  maximumFractionDigits,
})

const patterns: Partial<Record<string, string>> = { date: 'yyyy-MM-dd', time: 'HH:mm' }

function toText(value: unknown, type: string, digits: Digits) {
  if (value == null) return ''
  const pattern = patterns[type]
  if (pattern) return DateTime.fromISO(String(value)).toFormat(pattern)
  if (type !== 'number') return String(value)
  return Number(value) ? (formatNumberInput(value as number, { ...digits, isFinished: true }) ?? '') : ''
}

function fromText(text: string, type: string) {
  const pattern = patterns[type]
  if (pattern) return DateTime.fromFormat(text, pattern)
  return type === 'number' ? parseLocalizedNumber(text) : text
}
