/*
 * Lays out the descriptive fields of the appointment form, bound by name, with the online meeting
 * at the end. The status uses null as its empty value, unlike the company picker, where null means
 * not chosen yet.
 */
import { FormSection } from '../../masks/frame/FormSection.tsx'
import { RecordPicker } from '../../pickers/RecordPicker.tsx'
import { CheckField, Field, PickerField, TitleField } from './appointmentFields.ts'
import { OnlineMeeting } from './OnlineMeeting.tsx'

export const AppointmentDescriptionSection = () => (
  <FormSection title="MASK.DESCRIPTION">
    <TitleField name="title" label="COMMON.SUBJECT" layout="wide" />
    <Field name="city" label="INPUTS.PLACE" />
    <PickerField
      name="appointmentState"
      label="COMMON.STATUS"
      picker={<RecordPicker of="appointmentState" />}
      empty={null}
    />
    <Field name="note" label="INPUTS.NOTE" layout="full" multiline minRows={4} />
    <CheckField name="privat" label="COMMON.PRIVATE_APPOINTMENT" />
    <OnlineMeeting />
  </FormSection>
)
