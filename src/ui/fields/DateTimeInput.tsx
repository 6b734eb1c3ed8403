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
import type { SectionInputProps } from './SectionInput.tsx'
import type { SectionFormat } from './sectionFormat.ts'
import { TimeInput } from './TimeInput.tsx'
import { endOfPeriod, timeSections } from './timeSections.ts'
import { completed, readPasted } from './typedKeys.ts'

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
  /**
   * The typed date, while its year can still follow in the field of the time: "5. 1. 27". `over` is the date that it
   * replaces, `before` the stored text with it.
   */
  const typedDate = useRef<{ keys: string; over: string; before: string; moment?: DateTime }>(undefined)
  /** A date or time that does not exist, typed into the other field over the text `over`: "31 2 2027", "5.1.9:75". */
  const [wrong, setWrong] = useState<{ text: string; over: string }>()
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

  /** "28.12. 9:30" continues in the field of the time, which appears when the date is finished. */
  const continueWithTime = (keys: string) => {
    // On phones, the time is not typed but chosen. There, a year follows after "5. 1. ".
    if (isPhone && keys.includes('. ')) return false
    const over = dateText
    const before = textBefore.current
    flushSync(() => dateField.current?.blur())
    timeField.current?.focus()
    typedDate.current = { keys, over, before, moment: readStored(stored.current?.value ?? '', customFormat) }
    if (isPhone) timeField.current?.click()
    return true
  }
  const takeYear = (keys: string) => {
    const typed = typedDate.current
    typedDate.current = undefined
    const whole = typed && joinYear(typed.keys, keys)
    if (!whole) return false
    const day = parseDateString(readPasted(dateSections, whole, typed.over || undefined))
    // Restores the earlier time, because digits such as "2028" were also read as a time until now.
    if (day) write(typed.moment && onDayOf(day, typed.moment))
    else writeText(typed.before)
    setWrong(day ? undefined : { text: whole, over: typed.over })
    return true
  }

  const takePeriod = (keys: string, readStart: (keys: string) => string) => {
    const end = onEndTyped && endOfPeriod(keys)
    if (!end) return false
    writeTime(readStart(keys))
    onEndTyped(end)
    return true
  }

  const writeBoth = (day: DateTime, text: string) => {
    const time = readTime(text)
    const kept = date ?? day.startOf('day')
    write(onDayOf(day, time.isValid ? time : kept))
    setWrong(time.isValid ? undefined : { text, over: kept.toFormat('HH:mm') })
    return true
  }
  /** The time can be typed into the field of the date: "8 14", "5.1.9:30". */
  const takeWithTime = (keys: string, readDate: (keys: string) => string) => {
    if (parseDateString(readDate(keys))) return false
    const before = { text: timeText || timeSections.blank, section: 0, isFinished: false }
    for (const { index } of [...keys.matchAll(/ |(?<=\D)(?=\d\d?:)/g)].toReversed()) {
      const day = parseDateString(readDate(keys.slice(0, index).trim()))
      const time = completed(timeSections, { ...before, typed: { ...before, keys: keys.slice(index).trim() } })
      if (day && (timeSections.isValid(time) || /^\d\d:/.test(time))) return writeBoth(day, time)
    }
    return false
  }
  /** A text copied from a mail can contain both. */
  const pasteTime = ({ target, clipboardData }: ClipboardEvent) => {
    if (!withTime || target !== dateField.current) return
    const text = clipboardData.getData('text')
    const [keys] = /\b\d{1,2}:\d\d?\b(\s*[ap]\.?m)?/i.exec(text) ?? []
    const day = parseDateString(readPasted(dateSections, text, dateText || undefined))
    const time = keys && timeSections.read(timeSections.blank, 0, keys)?.text
    if (day && time) writeBoth(day, time)
  }

  const wrongOver = (text: string) => (wrong?.over === text ? wrong.text : undefined)
  const startVisit = (text: string) => {
    textBefore.current = stored.current?.value ?? ''
    typedDate.current = undefined
    // From now on, the field itself contains the wrong text.
    if (wrongOver(text)) setWrong(undefined)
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
            format={dateSections}
            label={dateLabel ?? label}
            placeholder={native.placeholder}
            required={required}
            disabled={disabled || disabledDate}
            error={error}
            value={dateText}
            wrongText={wrongText ?? wrongOver(dateText)}
            onWrongText={onWrongText}
            onFocus={() => startVisit(dateText)}
            onChange={(event) => writeDate(event.target.value)}
            onClear={clearable ? () => writeDate('') : undefined}
            onBlankAfter={withTime ? continueWithTime : undefined}
            offerKeys={withTime ? takeWithTime : undefined}
            data-test-id={testId && `${testId}-date`}
          />
        </InputGroupItem>
        <InputGroupItem active={withTime && !!date}>
          <TimeInput
            ref={timeField}
            autoFocus={autoFocus}
            label={t('COMMON.TIME')}
            // Includes the label of the date, because a form can have several time fields.
            aria-label={dateLabel ? `${t('COMMON.TIME')}: ${dateLabel}` : undefined}
            placeholder="hh:mm"
            required={required}
            disabled={disabled}
            value={timeText}
            isProposed={isTimeProposed}
            wrongText={date && wrongOver(timeText)}
            onFocus={() => startVisit(timeText)}
            onChange={(event) => writeTime(event.target.value)}
            offerKeys={(keys, read, isLeaving) => takeYear(keys) || (isLeaving && takePeriod(keys, read))}
            staysAfterOffer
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
