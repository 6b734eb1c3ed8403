import { DateTime } from 'luxon'
import {
  type ChangeEvent,
  type ComponentProps,
  type FocusEvent,
  type KeyboardEvent,
  type SyntheticEvent,
  useLayoutEffect,
  useRef,
  useState,
} from 'react'
import { formatNumber, numberToEdit, parseLocalizedNumber } from '../../i18n/numbers.ts'
import { refuseLetters, selectAll } from '../../ui/fieldEntry.ts'
import css from './cells.module.css'
import type { EditableCellProps } from './types.ts'

interface Props extends EditableCellProps {
  /** "number", "date", "time" or any other kind of native input; else what the column's data suggest. */
  type?: string
  textarea?: boolean
  /** In CSS; a text area grows up to it. */
  maxHeight?: string
  transform?: (value: number) => number
  onChange?: (text: string) => void
  /** The owner moves on to the next cell; without it leaving the cell ends the edit. */
  onNext?: (event: KeyboardEvent) => void
  onExit?: () => void
  /** Where the selection in the text begins and ends; without arguments there is none any more. */
  onSelectionChange?: (start?: number, end?: number) => void
  selectinRange?: { start: number; end: number }
  isVisible?: boolean
  isValueVisble?: boolean
  disabled?: boolean
  min?: number
  max?: number
  step?: number
  /** Shows "%" behind the value. */
  unit?: boolean
}

/** Edits a value where it stands. Every change is reported as it happens; the owner of the table saves. */
export function EditableCell(props: Props) {
  const { value, column, onEdit, textarea, transform, onNext, onExit, onSelectionChange, selectinRange } = props
  const { isVisible = true, isValueVisble = true, autoFocus, unit, maxHeight, disabled, min, max, step } = props
  const type = props.type ?? typeOf(column.cellType)
  const { minimumFractionDigits, maximumFractionDigits = 0 } = (column.cellParams ?? {}) as Digits

  const format = () => toText(value, type, minimumFractionDigits)
  const parse = (typed: string) => {
    const parsed = fromText(typed, type, maximumFractionDigits)
    return typeof parsed === 'number' && transform ? transform(parsed) : parsed
  }
  const [text, setText] = useState(format)
  // A cell that was only passed through reports nothing.
  const [isTyped, setTyped] = useState(false)
  const [hasFocus, setHasFocus] = useState(false)
  const [known, setKnown] = useState(value)
  if (known !== value) {
    setKnown(value)
    // one's own typing comes back as the new value: it must not lose a comma just typed
    if (String(parse(text)) !== String(value)) setText(format)
  }

  // What arrives while somebody is in the cell is chosen as what stood there was: whoever types replaces it.
  const field = useRef<HTMLInputElement>(null)
  useLayoutEffect(() => {
    if (!isTyped && document.activeElement === field.current) field.current?.select()
  }, [text, isTyped])

  // Thousands are separated until somebody goes into the cell.
  const shown =
    type === 'number' && text && !hasFocus
      ? formatNumber(parseLocalizedNumber(text), {
          minimum: minimumFractionDigits ?? 0,
          maximum: maximumFractionDigits,
        })
      : text

  const reportSelection = ({ currentTarget: { selectionStart, selectionEnd } }: SyntheticEvent<HTMLInputElement>) => {
    if (selectionStart && selectionEnd) onSelectionChange?.(selectionStart, selectionEnd)
  }
  const control = {
    ref: field,
    className: css.editor,
    value: isValueVisble ? shown : '',
    disabled,
    autoFocus: autoFocus && isVisible,
    'aria-label': column.title || column.id,
    onChange: (event: ChangeEvent<HTMLInputElement>) => {
      const typed = event.target.value
      setText(typed)
      setTyped(true)
      onEdit(parse(typed), 'update')
      props.onChange?.(typed)
    },
    onBlur: () => {
      setHasFocus(false)
      onSelectionChange?.()
      if (isTyped) onEdit(parse(text), onNext ? 'update' : 'blur')
      else if (!onNext) onEdit(value, 'cancel')
      if (!onNext) onExit?.()
    },
    onKeyDown: (event: KeyboardEvent<HTMLInputElement>) => {
      const isDone = event.key === 'Enter' && (type === 'number' || (!textarea && !!onNext))
      if (event.key === 'Enter' && !textarea && !onNext) {
        // It ends the edit; a form around the table is not sent by it.
        event.preventDefault()
        event.currentTarget.blur()
      }
      if (!isDone && event.key !== 'Tab') return
      event.stopPropagation()
      if (isDone) event.preventDefault()
      if (isTyped) onEdit(parse(text), 'update')
      if (isDone) onExit?.()
      else onNext?.(event)
    },
    onFocus: (event: FocusEvent<HTMLInputElement>) => {
      setHasFocus(true)
      // Written at once: what React writes later is not selected.
      if (type === 'number') event.currentTarget.value = text
      if (selectinRange) event.currentTarget.setSelectionRange(selectinRange.start, selectinRange.end)
      else if (type === 'number') selectAll(event)
      else event.currentTarget.select()
    },
    onSelect: reportSelection,
    onMouseDown: reportSelection,
    onBeforeInput: type === 'number' ? refuseLetters : undefined,
  }
  if (textarea)
    return <textarea {...(control as unknown as ComponentProps<'textarea'>)} rows={1} style={{ maxHeight }} />
  return (
    <>
      {/* numbers are typed as texts, so that they can be written the German way */}
      <input {...control} type={type === 'number' ? 'text' : type} min={min} max={max} step={step} />
      {unit && '%'}
    </>
  )
}

const typeOf = (cellType: string | undefined) =>
  cellType === 'Date' ? 'date' : ['Number', 'Currency', 'Percentage'].includes(cellType ?? '') ? 'number' : 'text'

type Digits = { minimumFractionDigits?: number; maximumFractionDigits?: number }

const patterns: Partial<Record<string, string>> = { date: 'yyyy-MM-dd', time: 'HH:mm' }

function toText(value: unknown, type: string, minimumFractionDigits?: number) {
  if (value == null) return ''
  const pattern = patterns[type]
  if (pattern) return DateTime.fromISO(String(value)).toFormat(pattern)
  if (type !== 'number') return String(value)
  return Number(value) ? numberToEdit(Number(value), minimumFractionDigits) : ''
}

function fromText(text: string, type: string, maximumFractionDigits: number) {
  const pattern = patterns[type]
  if (pattern) return DateTime.fromFormat(text, pattern)
  return type === 'number' ? parseLocalizedNumber(text, maximumFractionDigits) : text
}
