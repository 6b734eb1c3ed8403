import { type FocusEvent, type KeyboardEvent, useRef } from 'react'
import { useFormContext, useWatch } from 'react-hook-form'
import { onDayOf, readMoment, readTime, writeMoment } from '../../i18n/dates.ts'
import { isEqual } from '../../lib/equal.ts'
import { comingDateSections } from '../../ui/fields/dateSections.ts'
import { DateField } from './appointmentFields.ts'
import { changePeriod, type Period, type Side } from './period.ts'

/** The start and end. For whole days without a time. */
export function StartAndEnd() {
  const field = { clearable: false, isMoment: true, withTime: !useWatch({ name: 'isWholeDay' }) }
  const { settledOnLeaving, setEnd } = useSettledDates()
  return (
    <>
      <div {...settledOnLeaving('startDate')}>
        <DateField
          dateSections={comingDateSections}
          name="startDate"
          label="COMMON.STARTDATE"
          onEndTyped={setEnd}
          {...field}
        />
      </div>
      <div {...settledOnLeaving('endDate')}>
        <DateField name="endDate" start="startDate" movesStart label="COMMON.ENDDATE" {...field} />
      </div>
    </>
  )
}

/**
 * Adjusts the other date when the user leaves a field or submits the form, not while they are typing: the first half of
 * "05.01." is already a valid date, the 5th of this month.
 */
function useSettledDates() {
  const { getValues, setValue } = useFormContext()
  const period = useRef<Period>({ shown: {}, typed: {} })
  const leaving = useRef<{ side: Side; listener: AbortController }>(undefined)

  const enter = () => {
    const { startDate, endDate } = getValues()
    const dates = { startDate, endDate }
    // Something else has set the dates, such as "whole day".
    if (!isEqual(dates, period.current.shown) && readMoment(startDate).isValid && readMoment(endDate).isValid)
      period.current = { shown: dates, typed: { startDate } }
  }
  const settle = (side: Side) => {
    const values = getValues()
    if (values[side] === period.current.shown[side] || !readMoment(values[side]).isValid) return
    period.current = changePeriod(side, values, period.current)
    for (const [name, moment] of Object.entries(period.current.shown))
      if (moment !== values[name]) setValue(name, moment, { shouldDirty: true, shouldValidate: true })
  }
  const takeLeftField = () => {
    const side = leaving.current?.side
    leaving.current?.listener.abort()
    leaving.current = undefined
    return side
  }

  /** Sets the time at which the appointment ends, as if the user had typed it into the end. */
  const setEnd = (time: string) => {
    settle('startDate')
    const end = onDayOf(readMoment(getValues('endDate')), readTime(time))
    setValue('endDate', writeMoment(end), { shouldDirty: true, shouldValidate: true })
    settle('endDate')
  }

  const settledOnLeaving = (side: Side) => ({
    // The focus also stays when it moves to the field's picker. That is elsewhere in the page, but its events bubble here.
    onFocus: () => {
      const left = takeLeftField()
      if (left) settle(left)
      if (left !== side) enter()
    },
    onBlur: ({ relatedTarget }: FocusEvent) => {
      if (!relatedTarget) return settle(side)
      const listener = new AbortController()
      leaving.current = { side, listener }
      const leave = () => {
        takeLeftField()
        settle(side)
      }
      // Without a timeout, because a tap on "Save" clicks right after it moves the focus.
      document.addEventListener('focusin', leave, { once: true, signal: listener.signal })
    },
    onKeyDown: ({ key }: KeyboardEvent) => {
      if (key === 'Enter') settle(side)
    },
  })
  return { settledOnLeaving, setEnd }
}
