import { type FocusEvent, type KeyboardEvent, type ReactNode, useRef } from 'react'
import { useFormContext, useWatch } from 'react-hook-form'
import { readMoment } from '../../i18n/dates.ts'
import { DateField } from './appointmentFields.ts'
import { following, type Side } from './period.ts'

/** The start and end. For whole days without a time. */
export function StartAndEnd() {
  const field = { clearable: false, withTime: !useWatch({ name: 'isWholeDay' }) }
  return (
    <>
      <Settled side="startDate">
        <DateField name="startDate" label="COMMON.STARTDATE" {...field} />
      </Settled>
      <Settled side="endDate">
        <DateField name="endDate" label="COMMON.ENDDATE" {...field} />
      </Settled>
    </>
  )
}

/**
 * Adjusts the other date when the user leaves this field or submits the form, not while they are typing: the first half of
 * "05.01." is already a valid date, the 5th of this month.
 */
function Settled({ side, children }: { side: Side; children: ReactNode }) {
  const { getValues, setValue } = useFormContext()
  const startBefore = useRef(readMoment(getValues('startDate')))
  const rememberStart = () => {
    const start = readMoment(getValues('startDate'))
    if (start.isValid) startBefore.current = start
  }
  const settle = () => {
    for (const [name, moment] of Object.entries(following(side, getValues(), startBefore.current)))
      setValue(name, moment, { shouldDirty: true, shouldValidate: true })
    rememberStart()
  }
  return (
    <div
      onFocus={({ currentTarget, relatedTarget }: FocusEvent) =>
        currentTarget.contains(relatedTarget) || rememberStart()
      }
      onBlur={({ currentTarget, relatedTarget }: FocusEvent) => currentTarget.contains(relatedTarget) || settle()}
      onKeyDown={({ key }: KeyboardEvent) => key === 'Enter' && settle()}
    >
      {children}
    </div>
  )
}
