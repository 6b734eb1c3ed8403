/*
 * Lays out the period of an appointment: start and end, the whole-day switch and the reminder. The
 * reminder has two faces, controlled by the form value `remind`: a button while it is off, and a
 * date field once it is on.
 */
import { BellPlus } from 'lucide-react'
import { useWatch } from 'react-hook-form'
import { useT } from '../../i18n/texts.ts'
import { useMaskController } from '../../masks/fields/binding.tsx'
import { FormSection } from '../../masks/frame/FormSection.tsx'
import { MaskBaseActionButton } from '../../masks/frame/maskControls.ts'
import { hasUsualTime } from '../../records/reminder.ts'
import { comingDateSections } from '../../ui/fields/dateSections.ts'
import css from './appointment.module.css'
import { CheckField, DateField } from './appointmentFields.ts'
import { StartAndEnd } from './StartAndEnd.tsx'

export const AppointmentPeriodSection = () => (
  <FormSection title="INPUTS.PERIOD">
    <StartAndEnd />
    <CheckField name="isWholeDay" label="COMMON.WHOLEDAYEVENT" layout="half" />
    <Reminder />
  </FormSection>
)

function Reminder() {
  const t = useT()
  const { value, onChange } = useMaskController({ name: 'remind' }).field
  // Watched rather than read once, so that the proposed state of the reminder time follows changes
  // of the start, the whole-day switch and the reminder itself.
  const [startDate, isWholeDay, remindDate] = useWatch({ name: ['startDate', 'isWholeDay', 'remindDate'] })
  if (value)
    return (
      <DateField
        dateSections={comingDateSections}
        name="remindDate"
        label="COMMON.REMINDER"
        withTime
        isTimeProposed={hasUsualTime({ startDate, isWholeDay, remindDate })}
      />
    )
  // Setting `remind` to true is all the button does: the new value renders this component again,
  // now with the date field.
  return (
    <MaskBaseActionButton
      className={css.action}
      alignment="left"
      icon={<BellPlus size={20} aria-hidden />}
      title={t('COMMON.ADD_REMINDER')}
      onClick={() => onChange(true)}
    />
  )
}
