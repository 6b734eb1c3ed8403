import type { FocusEvent, KeyboardEvent, ReactNode } from 'react'
import { useFormContext, useWatch } from 'react-hook-form'
import { DateField } from './appointmentFields.ts'
import { following, type Side } from './period.ts'

/** A whole day has no time of day. */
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
 * Lets the other side of the period follow when this one is left or sent. Half a date is one already: whoever types
 * "05.01." passes the fifth of this month.
 */
function Settled({ side, children }: { side: Side; children: ReactNode }) {
  const { getValues, setValue } = useFormContext()
  const settle = () => {
    for (const [name, moment] of Object.entries(following(side, getValues())))
      setValue(name, moment, { shouldDirty: true, shouldValidate: true })
  }
  return (
    <div
      onBlur={({ currentTarget, relatedTarget }: FocusEvent) => currentTarget.contains(relatedTarget) || settle()}
      onKeyDown={({ key }: KeyboardEvent) => key === 'Enter' && settle()}
    >
      {children}
    </div>
  )
}
