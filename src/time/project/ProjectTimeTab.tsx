import { useState } from 'react'
import { useFormContext, useFormState, useWatch } from 'react-hook-form'
import { onDayOf, readMoment, readTime, writeMoment } from '../../i18n/dates.ts'
import { useT } from '../../i18n/texts.ts'
import { useMaskController } from '../../masks/fields/binding.tsx'
import { type Label, useLabel } from '../../masks/fields/label.ts'
import { FormSection } from '../../masks/frame/FormSection.tsx'
import { layoutClass } from '../../masks/frame/MaskGrid.tsx'
import { withMaskLock } from '../../masks/frame/withMaskLock.tsx'
import { useMask, useMaskRights } from '../../masks/mask.tsx'
import { pastDateSections } from '../../ui/fields/dateSections.ts'
import { LabeledCheckbox } from '../../ui/fields/LabeledCheckbox.tsx'
import { LabeledInput } from '../../ui/fields/LabeledInput.tsx'
import type { EndedKeys } from '../../ui/fields/SectionInput.tsx'
import { TimeInput } from '../../ui/fields/TimeInput.tsx'
import { endOfPeriod } from '../../ui/fields/timeSections.ts'
import text from '../../ui/look/text.module.css'
import { formatMinutes } from '../hours.ts'
import { AssignmentFields } from './AssignmentFields.tsx'
import { endOnDayOf, meantBreak, netMinutes } from './bookedTime.ts'
import { DurationField } from './DurationField.tsx'
import { rememberKind } from './lastKind.ts'
import css from './ProjectTimeTab.module.css'
import { fields } from './projectTimeFields.ts'

const { DateField, Field } = fields

/** The fields for the time and the records that it is booked on. */
export function ProjectTimeTab() {
  const isPeriod = useWatch({ name: 'timeTrackingKind' }) === 'VON_BIS'
  const { isCreateMode } = useMask()
  // No autofocus on phones: the keyboard would cover half of the form.
  const isNew = isCreateMode && matchMedia('(pointer: fine)').matches
  return (
    <>
      <FormSection title="COMMON.TIMETRACKING.TIME_plural" columns={2}>
        {isPeriod ? (
          <FromTo autoFocus={isNew} />
        ) : (
          <>
            <DateField dateSections={pastDateSections} name="date" label="COMMON.DATE" clearable={false} />
            <DurationField name="amount" label="INPUTS.NET_TIME" inHours autoFocus={isNew} />
          </>
        )}
        <KindSwitch />
      </FormSection>
      <FormSection title="COMMON.MISC" columns={2}>
        <AssignmentFields />
        <Field name="comment" label="COMMON.COMMENT" layout="full" multiline minRows={3} />
      </FormSection>
    </>
  )
}

function FromTo({ autoFocus }: { autoFocus: boolean }) {
  const t = useT()
  const { getValues, setValue } = useFormContext()
  const net = useWatch({ compute: netMinutes })
  const { errors } = useFormState()
  const problem = [errors.startDateTime, errors.endDateTime].find((error) => error?.message)?.message as string
  return (
    <>
      <DateField dateSections={pastDateSections} name="startDateTime" label="INPUTS.DAY" isMoment clearable={false} />
      <div className={css.times}>
        <TimeOfDayField name="startDateTime" label="INPUTS.START" autoFocus={autoFocus} />
        <TimeOfDayField name="endDateTime" label="INPUTS.END" />
      </div>
      {problem && (
        <p role="alert" className={`${layoutClass('full')} ${text.caption} ${text.error}`}>
          {problem}
        </p>
      )}
      <DurationField
        name="pause"
        label="INPUTS.PAUSE"
        onLeave={() => {
          const pause = meantBreak(getValues())
          if (pause !== getValues('pause')) setValue('pause', pause, { shouldDirty: true, shouldValidate: true })
        }}
      />
      <LabeledInput
        className={layoutClass('half')}
        label={t('INPUTS.NET_TIME')}
        value={formatMinutes(Math.max(0, net))}
        disabled
      />
    </>
  )
}

const MaskTimeInput = withMaskLock(TimeInput)

interface TimeOfDayProps {
  name: 'startDateTime' | 'endDateTime'
  label: Label
  autoFocus?: boolean
}

/** A time input that keeps the date of the entry. */
function TimeOfDayField({ name, label, autoFocus }: TimeOfDayProps) {
  const { getValues, setValue } = useFormContext()
  const { isCreateMode } = useMask()
  const { value, onChange, ...field } = useMaskController({ name }).field
  const time = readMoment(value)
  const isStart = name === 'startDateTime'
  // Presets, such as those of an appointment, are longer than the proposed minute.
  const [isProposed, setProposed] = useState(() => isCreateMode && netMinutes(getValues()) === 1)
  const write = (text: string) => {
    setProposed(false)
    onChange(writeMoment((isStart ? onDayOf : endOnDayOf)(readMoment(getValues('startDateTime')), readTime(text))))
  }
  /** "8-12", typed as the start, also contains the end. */
  const writePeriod = ({ keys, by, read }: EndedKeys) => {
    const end = by === 'leaving' && endOfPeriod(keys)
    if (!end) return false
    write(read(keys))
    const to = endOnDayOf(readMoment(getValues('startDateTime')), readTime(end))
    setValue('endDateTime', writeMoment(to), { shouldDirty: true, shouldValidate: true })
    return true
  }
  return (
    <MaskTimeInput
      {...field}
      // The message is below both fields, because one has no room for it.
      error={field.error && ''}
      label={useLabel(label)}
      autoFocus={autoFocus}
      placeholder="hh:mm"
      value={time.isValid ? time.toFormat('HH:mm') : ''}
      isProposed={isProposed}
      onKeysEnd={isStart ? writePeriod : undefined}
      onChange={({ target }) => write(target.value)}
    />
  )
}

/** Switches between start and end times and an amount of hours. The choice is remembered for the next entry. */
function KindSwitch() {
  const t = useT()
  const { isCreateMode } = useMask()
  const { create } = useMaskRights()
  const { value, onChange } = useMaskController({ name: 'timeTrackingKind' }).field
  return (
    <LabeledCheckbox
      fitContent
      horizontalPadding={false}
      className={layoutClass('full')}
      label={t('TIME_TRACKER.MANUAL_LABEL')}
      disabled={!isCreateMode || !create}
      title={isCreateMode ? (create ? undefined : t('RIGHTS.MISSING')) : t('TIME_TRACKER.KIND_IS_SETTLED')}
      checked={value === 'VON_BIS'}
      onChange={({ target }) => {
        const kind = target.checked ? 'VON_BIS' : 'ANZAHL'
        rememberKind(kind)
        onChange(kind)
      }}
    />
  )
}
