import { DateTime } from 'luxon'
import { useMemo } from 'react'
import { useFormContext } from 'react-hook-form'
import { dayOf } from '../../i18n/dates.ts'
import { DateTimeInput } from '../../ui/fields/DateTimeInput.tsx'
import { endDateSections } from '../../ui/fields/dateSections.ts'
import type { SectionFormat } from '../../ui/fields/sectionFormat.ts'
import { type FieldLayout, layoutClass } from '../frame/MaskGrid.tsx'
import { withMaskLock } from '../frame/withMaskLock.tsx'
import { useMaskController } from './binding.tsx'
import { type Label, useLabel } from './label.ts'

export const MaskDateTimeInput = withMaskLock(DateTimeInput)

export interface DateFieldProps {
  name: string
  label: Label
  /** By default half a row on phones, or a whole one with a time. Null is a whole one, for long labels. */
  layout?: FieldLayout | null
  withTime?: boolean
  /** The program has proposed the time. Another hour also replaces its minutes. */
  isTimeProposed?: boolean
  /** The value is a moment, although only its day is shown. */
  isMoment?: boolean
  /** Decides which year a partly typed date gets; by default the next such day, or a recent one. */
  dateSections?: SectionFormat
  /** The field with the start of the period that this date ends. A missing year never leads to a day before it. */
  start?: string
  /** The record moves its start to an earlier end. So the end can also be a day before the start. */
  movesStart?: boolean
  /** The field begins a period. Called with the end if the user types "9-11" as its time. */
  onEndTyped?: (time: string) => void
  clearable?: boolean
  /** The format of the stored text. */
  customFormat?: string
  disabled?: boolean
}

export function DateField({
  name,
  label,
  withTime = false,
  layout = withTime ? undefined : 'half',
  start,
  movesStart = false,
  dateSections,
  ...input
}: DateFieldProps) {
  const { value = null, onChange, ...field } = useMaskController({ name }).field
  return (
    <div className={layoutClass(layout)} data-field={name}>
      <MaskDateTimeInput
        {...input}
        {...field}
        dateSections={useEndDateSections(start, movesStart) ?? dateSections}
        value={value}
        // An empty text is no date for the server.
        onChange={({ target }) => onChange(target.value || null)}
        withTime={withTime}
        dateLabel={useLabel(label)}
      />
    </div>
  )
}

/** The format of a date that ends a period. Reads the start only when the user has typed the end. */
export function useEndDateSections(start: string | undefined, movesStart = false) {
  const { getValues } = useFormContext()
  return useMemo(() => {
    if (!start) return undefined
    return endDateSections(() => {
      const day = DateTime.fromISO(dayOf(getValues(start)) ?? '')
      return movesStart && day.isValid ? earliestEnd(day) : day
    })
  }, [start, movesStart, getValues])
}

/**
 * The earliest day that an end without a year can mean if it moves its start: today, but at least a month and at most half
 * a year before the start.
 */
const earliestEnd = (start: DateTime) =>
  DateTime.max(start.minus({ months: 6 }), DateTime.min(start.minus({ months: 1 }), DateTime.now().startOf('day')))
