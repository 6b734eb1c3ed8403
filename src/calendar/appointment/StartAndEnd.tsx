import { useWatch } from 'react-hook-form'
import { DateField } from './appointmentFields.ts'

/** A whole day has no time of day. */
export function StartAndEnd() {
  const field = { clearable: false, withTime: !useWatch({ name: 'isWholeDay' }) }
  return (
    <>
      <DateField name="startDate" label="COMMON.STARTDATE" {...field} />
      <DateField name="endDate" label="COMMON.ENDDATE" {...field} />
    </>
  )
}
