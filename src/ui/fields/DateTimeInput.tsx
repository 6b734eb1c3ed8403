import { DateTime } from 'luxon'
import { type ClipboardEvent, type ComponentProps, type Ref, useImperativeHandle, useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import {
  asDay,
  atOffice,
  DateFormat,
  moveDay,
  onDayOf,
  parseDateString,
  parseLocaleDate,
  readTime,
} from '../../i18n/dates.ts'
import { useT } from '../../i18n/texts.ts'
import { setNativeInputValue, useIsScreenFrom } from '../../lib/dom.ts'
import { DateInput } from './DateInput.tsx'
import { joinYear, nearDateSections } from './dateSections.ts'
import { InputGroup, InputGroupItem } from './InputGroup.tsx'
import type { EndedKeys, SectionInputProps } from './SectionInput.tsx'
import type { SectionFormat } from './sectionFormat.ts'
import { TimeInput } from './TimeInput.tsx'
import { endOfPeriod, timeSections } from './timeSections.ts'
import { completed, readPasted, readTyped } from './typedKeys.ts'

/** The handle that a form receives instead of an input element. */
interface DateTimeHandle {
  value: string
  focus: () => void
}

interface Props
  extends Omit<ComponentProps<'input'>, 'value' | 'defaultValue' | 'ref'>,
    Pick<SectionInputProps, 'wrongText' | 'onWrongText'> {
  value?: string | Date | null
  defaultValue?: string | Date | null
  /** The format of the stored text. */
  customFormat?: string
  withTime?: boolean
  /** Focuses the time, because the date is usually right. */
  autoFocus?: boolean
  /** The value is a moment, although only its day is shown. */
  isMoment?: boolean
  dateLabel?: string
  clearable?: boolean
  disabledDate?: boolean
  /** The program has proposed the time. Another hour also replaces its minutes. */
  isTimeProposed?: boolean
  /** The date begins a period. Called with the end if the user types one, too: "9-11". */
  onEndTyped?: (time: string) => void
  /** Decides which year a partly typed date gets. */
  dateSections?: SectionFormat
  error?: string
  'data-testid'?: string
  ref?: Ref<DateTimeHandle>
}

/**
 * A date with a time. The form accesses a single hidden input with the stored text; the user types into visible fields.
 * When typed keys end, this component decides which of the two fields they belong to.
 */
export function DateTimeInput({
  value,
  defaultValue,
  customFormat = DateFormat.DEFAULT,
  withTime = true,
  isMoment = withTime,
  autoFocus,
  dateLabel,
  required,
  clearable = true,
  disabled,
  disabledDate,
  isTimeProposed,
  onEndTyped,
  dateSections = nearDateSections,
  error,
  wrongText,
  onWrongText,
  'data-testid': testId,
  ref,
  ...native
}: Props) {
  const t = useT()
  const isPhone = !useIsScreenFrom('md')
  const stored = useRef<HTMLInputElement>(null)
  const dateField = useRef<HTMLInputElement>(null)
  const timeField = useRef<HTMLInputElement>(null)
  /** What the user has typed as the date, while its year can still follow in the field of the time: "5. 1. 27". */
  const typedDate = useRef('')
  /** The stored text at the start of the visit. */
  const textBefore = useRef('')
  const asText = (given?: string | Date | null) =>
    given instanceof Date ? DateTime.fromJSDate(given).toFormat(customFormat) : (given ?? '')
  const [ownText, setOwnText] = useState(() => asText(defaultValue))
  const moment = readStored(value === undefined ? ownText : asText(value), customFormat)
  const date = moment && !isMoment ? asDay(moment) : moment
  const dateText = date?.toFormat('dd.MM.yyyy') ?? ''
  const timeText = date?.toFormat('HH:mm') ?? ''

  useImperativeHandle(ref, () => ({
    get value() {
      return stored.current?.value ?? ''
    },
    set value(text) {
      if (stored.current) stored.current.value = text ?? ''
      setOwnText(text ?? '')
    },
    focus: () => dateField.current?.focus(),
  }))

  const writeText = (text: string) => {
    setNativeInputValue(stored.current, text)
    setOwnText(text)
  }
  const write = (next: DateTime | null | undefined) => {
    // Writes the first moment as it was stored, so that the form sees no change when the user restores it.
    const isBefore = next && +next === Number(readStored(textBefore.current, customFormat))
    writeText(isBefore ? textBefore.current : (next?.toFormat(customFormat) ?? ''))
  }
  const writeDate = (text: string) => {
    if (!text) return write(null)
    const day = parseLocaleDate(text, 'dd.MM.yyyy')
    // Keeps the stored time: midnight of the office is another time abroad.
    if (!date || !moment) return write(isMoment ? day : atOffice(day))
    const days = Math.round(day.diff(date.startOf('day'), 'days').days)
    write(isMoment ? moment.plus({ days }) : moveDay(moment, days))
  }
  const writeTime = (text: string) => write(date && onDayOf(date, readTime(text)))

  /** "28.12. 9:30" continues in the field of the time. */
  const leadToTime = ({ keys, by, text }: EndedKeys) => {
    // On phones, the time is not typed but chosen. There, a year follows after "5. 1. ".
    const isNext = by === ' ' ? !isPhone || !keys.includes('. ') : by === 'Tab' && !date
    if (!isNext || !dateSections.isValid(text) || dateSections.isBeginning?.(keys)) return false
    // The field of the time appears with the date.
    flushSync(() => dateField.current?.blur())
    timeField.current?.focus()
    if (by === ' ') typedDate.current = keys
    if (isPhone) timeField.current?.click()
    return true
  }
  /** The time can be typed into the field of the date: "8 14", "5.1.9:30". */
  const takeTime = ({ keys, read }: EndedKeys) => {
    if (parseDateString(read(keys))) return false
    const before = { text: timeText || timeSections.blank, section: 0, isFinished: false }
    for (const { index } of [...keys.matchAll(/ |(?<=\D)(?=\d\d?:)/g)].toReversed()) {
      const day = parseDateString(read(keys.slice(0, index).trim()))
      const time = completed(timeSections, { ...before, typed: { ...before, keys: keys.slice(index).trim() } })
      if (day && timeSections.isValid(time)) {
        write(onDayOf(day, readTime(time)))
        return true
      }
    }
    return false
  }
  const takeYear = ({ keys }: EndedKeys) => {
    const day = parseDateString(joinYear(dateSections, typedDate.current, keys))
    typedDate.current = ''
    // Restores the time, because digits such as "2028" were also read as one until now.
    if (day) write(onDayOf(day, readStored(textBefore.current, customFormat)!))
    return !!day
  }
  const takePeriod = ({ keys, read }: EndedKeys) => {
    const end = onEndTyped && endOfPeriod(keys)
    if (!end) return false
    writeTime(read(keys))
    onEndTyped(end)
    return true
  }

  /** A text copied from a mail can contain both. */
  const pasteTime = ({ target, clipboardData }: ClipboardEvent) => {
    if (!withTime || target !== dateField.current) return
    const text = clipboardData.getData('text')
    const [keys] = /\b\d{1,2}:\d\d?\b(\s*[ap]\.?m)?/i.exec(text) ?? []
    const day = parseDateString(readPasted(dateSections, text, dateText || undefined))
    const time = keys && readTyped(timeSections, keys)
    if (day && time) write(onDayOf(day, readTime(time)))
  }

  const startVisit = () => {
    textBefore.current = stored.current?.value ?? ''
    typedDate.current = ''
  }

  const label = `${t('COMMON.DATE')}${withTime && !date ? ` / ${t('COMMON.TIME')}` : ''}`
  return (
    <>
      <input
        {...native}
        ref={stored}
        type="text"
        hidden
        {...(value === undefined ? { defaultValue: ownText } : { value: asText(value), readOnly: !native.onChange })}
      />
      <InputGroup isJoined onPaste={pasteTime}>
        <InputGroupItem>
          <DateInput
            ref={dateField}
            fieldName={native.name}
            format={dateSections}
            label={dateLabel ?? label}
            placeholder={native.placeholder}
            required={required}
            disabled={disabled || disabledDate}
            error={error}
            value={dateText}
            wrongText={wrongText}
            onWrongText={onWrongText}
            onFocus={startVisit}
            onChange={(event) => writeDate(event.target.value)}
            onClear={clearable ? () => writeDate('') : undefined}
            onKeysEnd={withTime ? (typed) => (typed.by === 'leaving' ? takeTime : leadToTime)(typed) : undefined}
            data-test-id={testId && `${testId}-date`}
          />
        </InputGroupItem>
        <InputGroupItem active={withTime && !!date}>
          <TimeInput
            ref={timeField}
            fieldName={native.name}
            autoFocus={autoFocus}
            label={t('COMMON.TIME')}
            // Includes the label of the date, because a form can have several time fields.
            aria-label={dateLabel ? `${t('COMMON.TIME')}: ${dateLabel}` : undefined}
            placeholder="hh:mm"
            required={required}
            disabled={disabled}
            value={timeText}
            isProposed={isTimeProposed}
            onFocus={startVisit}
            onChange={(event) => writeTime(event.target.value)}
            onKeysEnd={(typed) => takeYear(typed) || (typed.by === 'leaving' && takePeriod(typed))}
            data-test-id={testId && `${testId}-time`}
          />
        </InputGroupItem>
      </InputGroup>
    </>
  )
}

/** Records also contain dates in shorter formats. The first moment of 1970 means "no date". */
function readStored(text: string, format: string) {
  const formatted = parseLocaleDate(text, format)
  const date = formatted.isValid ? formatted : DateTime.fromISO(text)
  return date.isValid && date.toMillis() !== 0 ? date : undefined
}
