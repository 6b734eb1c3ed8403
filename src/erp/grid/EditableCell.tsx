import { DateTime } from 'luxon'
import { type ChangeEvent, type ComponentProps, type FocusEvent, type KeyboardEvent, useRef, useState } from 'react'
import { asDay, atOffice } from '../../i18n/dates.ts'
import { formatNumber, numberToEdit, parseTypedNumber } from '../../i18n/numbers.ts'
import { isPressed } from '../../lib/dom.ts'
import type { Column, EditableCellProps } from '../../tables/columns.ts'
import css from '../../tables/grid/cells.module.css'
import { nearDateSections } from '../../ui/fields/dateSections.ts'
import { isWindowChange, selectAll, useArrivingValue } from '../../ui/fields/fieldEntry.ts'
import type { SectionFormat } from '../../ui/fields/sectionFormat.ts'
import { timeSections } from '../../ui/fields/timeSections.ts'
import { readTyped } from '../../ui/fields/typedKeys.ts'
import { Unreadable } from './unreadable.ts'

interface Props extends EditableCellProps {
  /** Moves the focus to the next cell. */
  onNext: (event: KeyboardEvent) => void
  onExit: () => void
}

/** Edits a value inside its cell. It reports every keystroke; the owner of the table keeps the value and saves it. */
export function EditableCell(props: Props) {
  const { value, row, column, onEdit, onNext, onExit, autoFocus } = props
  const { editor = 'line' } = column
  const isNumber = editor === 'number'
  const isLong = editor === 'text'
  const { minimumFractionDigits: minimum = 0, maximumFractionDigits: maximum = 0 } = (column.cellParams ?? {}) as Digits
  const [hasFocus, setHasFocus] = useState(false)
  /** The typed text and the value that it replaces, until the user leaves the cell. */
  const [typed, setTyped] = useState<{ text: string; over: unknown }>()
  const over = typed ? typed.over : value
  const read = (text: string) => {
    if (!isNumber) return fromText(text, editor)
    const number = parseTypedNumber(text, maximum, column.typedUnit?.(row.original), Number(over) || 0)
    return number === undefined ? new Unreadable(text) : (number ?? 0)
  }
  const toEdit = typed?.text ?? toText(value, editor, minimum)
  const isWrong = !hasFocus && value instanceof Unreadable
  // Numbers have thousands separators until the cell gets the focus.
  const atRest = isNumber && toEdit && !isWrong ? formatNumber(Number(value), { minimum, maximum }) : toEdit

  const field = useRef<HTMLInputElement>(null)
  useArrivingValue(field, toEdit, !!typed || isLong)
  const control = {
    ref: field,
    className: css.editor,
    value: hasFocus ? toEdit : atRest,
    'aria-invalid': isWrong || undefined,
    autoFocus,
    'aria-label': column.title || column.id,
    onChange: ({ target: { value: text } }: ChangeEvent<HTMLInputElement>) => {
      setTyped({ text, over })
      onEdit(read(text))
    },
    onBlur: (event: FocusEvent) => {
      if (isWindowChange(event)) return
      setHasFocus(false)
      setTyped(undefined)
    },
    onKeyDown: (event: KeyboardEvent<HTMLInputElement>) => {
      const isDone = event.key === 'Enter' && !isLong
      if (!isDone && event.key !== 'Tab') return
      event.stopPropagation()
      if (!isDone) return onNext(event)
      event.preventDefault()
      onExit()
    },
    onFocus: (event: FocusEvent<HTMLInputElement>) => {
      if (isWindowChange(event)) return
      setHasFocus(true)
      if (isLong) return continueText(event)
      if (editor === 'line') return event.currentTarget.select()
      // React would set the text after this event and lose the selection.
      event.currentTarget.value = toEdit
      selectAll(event)
    },
  }
  if (isLong) return <textarea {...(control as unknown as ComponentProps<'textarea'>)} rows={1} />
  // Inputs for numbers and dates would read them in the language of the browser.
  return <input {...control} type="text" />
}

/** A long text is continued, not replaced: the caret stays where the user has clicked, or else is at the end. */
function continueText({ currentTarget: field }: FocusEvent<HTMLInputElement>) {
  if (!isPressed(field)) field.setSelectionRange(field.value.length, field.value.length)
}

type Editor = NonNullable<Column['editor']>
type Digits = { minimumFractionDigits?: number; maximumFractionDigits?: number }

const moments: Partial<Record<Editor, { pattern: string; sections: SectionFormat }>> = {
  date: { pattern: 'dd.MM.yyyy', sections: nearDateSections },
  time: { pattern: 'HH:mm', sections: timeSections },
}

function toText(value: unknown, editor: Editor, minimumFractionDigits: number) {
  if (value == null) return ''
  if (value instanceof Unreadable) return value.text
  if (editor === 'number') return Number(value) ? numberToEdit(Number(value), minimumFractionDigits) : ''
  const { pattern } = moments[editor] ?? {}
  if (!pattern) return String(value)
  const moment = DateTime.fromISO(String(value))
  return (editor === 'date' ? asDay(moment) : moment).toFormat(pattern)
}

function fromText(text: string, editor: Editor) {
  const { pattern, sections } = moments[editor] ?? {}
  if (!pattern) return text
  if (!text.trim()) return null
  const read = readTyped(sections!, text)
  if (!read) return new Unreadable(text)
  const moment = DateTime.fromFormat(read, pattern)
  return editor === 'date' ? atOffice(moment) : moment
}
