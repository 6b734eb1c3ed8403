/*
 * Edits a date range either as two typed dates or as a named relative period. The parent owns the
 * value: each change reports both bounds together, and the fields and the pressed button follow
 * from the props that come back.
 */
import { useMemo } from 'react'
import { type DateRangePreset, dateRangePresets, parseDateString } from '../../i18n/dates.ts'
import { useT } from '../../i18n/texts.ts'
import { DateInput } from '../../ui/fields/DateInput.tsx'
import { dateSectionsFrom } from '../../ui/fields/dateSections.ts'
import { InputGroup, InputGroupItem } from '../../ui/fields/InputGroup.tsx'
import { type DateBound, type DateRange, isDateRangePreset, toDate } from './dateRange.ts'
import css from './filters.module.css'

interface Props extends DateRange {
  /**
   * A relative period is passed as the start, with null as the end.
   */
  onChange: (start: DateBound, end: DateBound) => void
}

/** Two dates, or a relative period such as "this month", which moves with the calendar. */
export function DateRangeFilterInput({ startDate, endDate, onChange }: Props) {
  const t = useT()
  const preset = isDateRangePreset(startDate) ? startDate : undefined
  // With a period, both fields are empty. Typing a date then replaces the period, because the
  // other bound is passed on as null.
  const [from, to] = preset ? [null, null] : [startDate, endDate]
  // The end is the last millisecond of its day, so that the range includes the whole day. Text
  // that is not a date gives undefined.
  const read = (text: string, edge: 'startOf' | 'endOf') => (parseDateString(text) || null)?.[edge]('day').toJSDate()
  // "31.1." after "1.12." is in the next year.
  const endFormat = useMemo(() => {
    const start = toDate(from)
    // Without a start, the field keeps its default format.
    return start ? dateSectionsFrom(() => start) : undefined
  }, [from])
  const show = (bound: DateBound) => toDate(bound)?.toFormat('dd.MM.yyyy')
  return (
    <>
      <InputGroup>
        <InputGroupItem>
          <DateInput
            autoFocus
            label={t('INPUTS.FROM')}
            value={show(from)}
            onChange={({ target }) => onChange(read(target.value, 'startOf'), to)}
            onClear={from ? () => onChange(null, to) : undefined}
          />
        </InputGroupItem>
        <InputGroupItem>
          <DateInput
            format={endFormat}
            label={t('INPUTS.TO')}
            value={show(to)}
            onChange={({ target }) => onChange(from, read(target.value, 'endOf'))}
            onClear={to ? () => onChange(from, null) : undefined}
          />
        </InputGroupItem>
      </InputGroup>
      <div className={css.presets}>
        {(Object.keys(dateRangePresets) as DateRangePreset[]).map((name) => (
          <button key={name} type="button" aria-pressed={name === preset} onClick={() => onChange(name, null)}>
            {t(dateRangePresets[name])}
          </button>
        ))}
      </div>
    </>
  )
}
