/*
 * Stacks the sections of the general tab: period, description, participants and assignment. It
 * passes no props, so the sections have to get their values from the surrounding form.
 */
import { FormSection } from '../../masks/frame/FormSection.tsx'
import { AppointmentAssignmentSection } from './AppointmentAssignmentSection.tsx'
import { AppointmentDescriptionSection } from './AppointmentDescriptionSection.tsx'
import { AppointmentPeriodSection } from './AppointmentPeriodSection.tsx'
import { AttendeeResourceEditor } from './AttendeeResourceEditor.tsx'

export const AppointmentGeneralTab = () => (
  <>
    <AppointmentPeriodSection />
    <AppointmentDescriptionSection />
    <FormSection title="COMMON.PARTICIPANT_RESOURCES">
      <AttendeeResourceEditor />
    </FormSection>
    <AppointmentAssignmentSection />
  </>
)
