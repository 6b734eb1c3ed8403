import { DateTime } from 'luxon'
import {
  type ChangeEvent,
  type ComponentProps,
  type FocusEvent,
  type KeyboardEvent,
  useLayoutEffect,
  useRef,
  useState,
} from 'react'
import { asDay, atOffice } from '../../i18n/dates.ts'
import { formatNumber, numberToEdit, parseTypedNumber } from '../../i18n/numbers.ts'
import type { EditableCellProps } from '../../tables/columns.ts'
import css from '../../tables/grid/cells.module.css'
import { nearDateSections } from '../../ui/fields/dateSections.ts'
import { selectAll, useMistake } from '../../ui/fields/fieldEntry.ts'
import type { SectionFormat } from '../../ui/fields/sectionFormat.ts'
import { timeSections } from '../../ui/fields/timeSections.ts'
import { readTyped } from '../../ui/fields/typedKeys.ts'
import { Unreadable } from './unreadable.ts'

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
  const isNumber = type === 'number'
  const isText = !isNumber && !moments[type]
  const { minimumFractionDigits: minimum = 0, maximumFractionDigits: maximum = 0 } = (column.cellParams ?? {}) as Digits

  const format = () => toText(value, type, minimum)
  /** The value that the text shows or that the user types over. */
  const [over, setOver] = useState(value)
  const read = (typed: string) => {
    const number = parseTypedNumber(typed, maximum, column.typedUnit?.(props.row.original), Number(over) || 0)
    return number === undefined ? new Unreadable(typed) : (number ?? 0)
  }
  const parse = (typed: string) => (isNumber ? read(typed) : fromText(typed, type))
  const [text, setText] = useState(format)
  // If the user only passes through the cell, this stays false, and no change is reported.
  const [isTyped, setTyped] = useState(false)
  const [hasFocus, setHasFocus] = useState(false)
  const [known, setKnown] = useState(value)
  if (known !== value) {
    setKnown(value)
    // The typed value comes back as `value`. Formatting it again would remove a comma that was just typed.
    if (!hasFocus || String(parse(text)) !== String(value)) {
      setText(format)
      setOver(value)
    }
  }

  // If a new value arrives while the cell has the focus, it is selected like the old one: typing replaces it.
  const field = useRef<HTMLInputElement>(null)
  useLayoutEffect(() => {
    if (!isTyped && !textarea && document.activeElement === field.current) field.current?.select()
  }, [text, isTyped, textarea])

  const report = () => {
    if (isTyped) onEdit(parse(text))
  }
  // A text that was not accepted stays marked, even if another unit of the row would allow it now.
  const isMarked = value instanceof Unreadable && value.text === text
  const atRest = text && !isText && !hasFocus ? (isMarked ? value : parse(text)) : undefined
  const isWrong = atRest instanceof Unreadable
  useMistake(field, isWrong)
  const formatted = typeof atRest === 'number' ? formatNumber(atRest, { minimum, maximum }) : toText(atRest, type, 0)
  const control = {
    ref: field,
    className: css.editor,
    // Numbers have thousands separators, and dates are complete, until the cell gets the focus.
    value: atRest === undefined ? text : formatted,
    'aria-invalid': isWrong || undefined,
    autoFocus,
    'aria-label': column.title || column.id,
    onChange: (event: ChangeEvent<HTMLInputElement>) => {
      const typed = event.target.value
      setText(typed)
      setTyped(true)
      onEdit(parse(typed))
    },
    onBlur: () => {
      setHasFocus(false)
      report()
      const left = isNumber && isTyped && text && read(text)
      // Removes the typed unit, because the user can later choose another unit for the row.
      if (typeof left !== 'number') return
      setText(numberToEdit(left, minimum))
      setOver(left)
    },
    onKeyDown: (event: KeyboardEvent<HTMLInputElement>) => {
      const isDone = event.key === 'Enter' && (isNumber || !textarea)
      if (!isDone && event.key !== 'Tab') return
      event.stopPropagation()
      if (isDone) event.preventDefault()
      report()
      if (isDone) onExit()
      else onNext(event)
    },
    onFocus: (event: FocusEvent<HTMLInputElement>) => {
      setHasFocus(true)
      if (textarea) return continueText(event)
      if (isText) return event.currentTarget.select()
      // React would set the text after this event and lose the selection.
      event.currentTarget.value = text
      selectAll(event)
    },
  }
  if (textarea) return <textarea {...(control as unknown as ComponentProps<'textarea'>)} rows={1} />
  // Inputs for numbers and dates would read them in the language of the browser.
  return <input {...control} type="text" />
}

/** A long text is continued, not replaced: the caret stays where the user has clicked, or else is at the end. */
function continueText({ currentTarget: field }: FocusEvent<HTMLInputElement>) {
  if (!field.matches(':active')) field.setSelectionRange(field.value.length, field.value.length)
}

const typeOf = (cellType: string | undefined) =>
  cellType === 'Date' ? 'date' : ['Number', 'Currency', 'Percentage'].includes(cellType ?? '') ? 'number' : 'text'

type Digits = { minimumFractionDigits?: number; maximumFractionDigits?: number }

const moments: Partial<Record<string, { pattern: string; sections: SectionFormat }>> = {
  date: { pattern: 'dd.MM.yyyy', sections: nearDateSections },
  time: { pattern: 'HH:mm', sections: timeSections },
}

function toText(value: unknown, type: string, minimumFractionDigits: number) {
  if (value == null) return ''
  if (value instanceof Unreadable) return value.text
  if (type === 'number') return Number(value) ? numberToEdit(Number(value), minimumFractionDigits) : ''
  const { pattern } = moments[type] ?? {}
  if (!pattern) return String(value)
  const moment = DateTime.fromISO(String(value))
  return (type === 'date' ? asDay(moment) : moment).toFormat(pattern)
}

function fromText(text: string, type: string) {
  const { pattern, sections } = moments[type] ?? {}
  if (!pattern) return text
  if (!text.trim()) return null
  const read = readTyped(sections!, text)
  if (!read) return new Unreadable(text)
  const moment = DateTime.fromFormat(read, pattern)
  return type === 'date' ? atOffice(moment) : moment
}
