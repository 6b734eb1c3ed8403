import { type FocusEvent, type KeyboardEvent, type ReactNode, useRef } from 'react'
import { useFormContext, useWatch } from 'react-hook-form'
import { readMoment } from '../../i18n/dates.ts'
import { DateField } from './appointmentFields.ts'
import { following, type Side } from './period.ts'

/** The start and end. For whole days without a time. */
export function StartAndEnd() {
  const field = { clearable: false, isMoment: true, withTime: !useWatch({ name: 'isWholeDay' }) }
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
  const leaving = useRef<AbortController>(undefined)
  // The focus also stays when it moves to the field's picker. That is elsewhere in the page, but its events bubble here.
  const enterOrStay = () => {
    if (!leaving.current) return rememberStart()
    leaving.current.abort()
    leaving.current = undefined
  }
  const leaveOrStay = ({ relatedTarget }: FocusEvent) => {
    if (!relatedTarget) return settle()
    const { signal } = (leaving.current = new AbortController())
    const leave = () => {
      leaving.current = undefined
      settle()
    }
    // Without a timeout, because a tap on "Save" clicks right after it moves the focus.
    document.addEventListener('focusin', leave, { once: true, signal })
  }
  return (
    <div onFocus={enterOrStay} onBlur={leaveOrStay} onKeyDown={({ key }: KeyboardEvent) => key === 'Enter' && settle()}>
      {children}
    </div>
  )
}
