import { useWatch } from 'react-hook-form'
import { fieldsOf } from '../masks/fieldsOf.ts'
import { partnerWithContact, projectWithStep } from '../masks/linkedRecords.ts'
import { TaskStatusPickerField } from '../masks/pickerFields.tsx'
import { InfoCards, InfoField, PreviewTextSection } from '../masks/preview/InfoCards.tsx'
import { PreviewForm } from '../masks/preview/PreviewForm.tsx'
import { PreviewHistory } from '../masks/preview/PreviewHistory.tsx'
import { EnumPicker } from '../pickers/EnumPicker.tsx'
import type { PreviewProps } from '../ui/screens.tsx'
import { ContactCard, person, personText, userLink } from './parts.tsx'

const fields = {
  id: null,
  title: null,
  creator: person,
  user: person,
  userId: null,
  date: null,
  endDate: null,
  status: null,
  ...partnerWithContact,
  ...projectWithStep,
  note: null,
} as const

const { DateField, EmployeePickerField, BusinessPartnerPickerField, ProjectPickerField } = fieldsOf(fields)

export const TaskPreview = (props: PreviewProps) => (
  <PreviewForm {...props} fields={fields} title="title" idLinks={userLink}>
    <InfoCards columns={3}>
      <InfoField name="creator" label="COMMON.CREATOR" text={personText} />
      <EmployeePickerField name="user" label="COMMON.RESPONSIBLE" empty={undefined} />
      <DateField name="date" label="COMMON.BEGIN" withTime={false} clearable={false} />
      <DateField name="endDate" label="FIELDS.end_task" withTime={false} />
      <BusinessPartnerPickerField name="businessPartner" layout="wide" />
      <ContactCard />
      <ProjectPickerField name="project" />
      <StatusField />
    </InfoCards>
    <PreviewTextSection name="note" />
    <PreviewHistory />
  </PreviewForm>
)

/** What waits or was put off is said in the form, where it can be explained. */
function StatusField() {
  const status = useWatch({ name: 'status' })
  return (
    <TaskStatusPickerField
      name="status"
      picker={<EnumPicker of="taskStatus" only={['OFFEN', 'IN_BEARBEITUNG', 'ERLEDIGT', status]} />}
    />
  )
}
