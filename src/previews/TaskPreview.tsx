/*
 * Shows a task with its people, dates, links and status as cards, followed by the note and the
 * history. PreviewForm gets the task record definition and the field shape, and the field
 * components come from the same shape. The creator is plain information, whereas the assigned
 * person, the dates and the status use input fields.
 */
import { InfoCards } from '../masks/preview/InfoCards.tsx'
import { PreviewForm } from '../masks/preview/PreviewForm.tsx'
import { PreviewHistory } from '../masks/preview/PreviewHistory.tsx'
import { fieldsOf } from '../masks/record/fieldsOf.ts'
import { partnerWithContact, projectWithStep } from '../masks/record/linkedRecords.ts'
import type { DataShape } from '../model/fields.ts'
import { taskRecord } from '../records/activities.ts'
import { comingDateSections } from '../ui/fields/dateSections.ts'
import type { PreviewProps } from '../ui/screens/screens.tsx'
import { ContactCard, person, personText } from './parts.tsx'

/**
 * Checked against the task model at compile time. A new card needs its field here first, or its
 * name is not part of the shape.
 */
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
} as const satisfies DataShape<'task'>

const {
  DateField,
  EmployeePickerField,
  BusinessPartnerPickerField,
  ProjectPickerField,
  TaskStatusPickerField,
  InfoField,
  PreviewTextSection,
} = fieldsOf(fields)

/**
 * The end date names `date` as its start, which ties the two date fields together, so renaming one
 * field affects the other.
 */
export const TaskPreview = (props: PreviewProps) => (
  <PreviewForm {...props} record={taskRecord} fields={fields} title="title">
    <InfoCards columns={3}>
      <InfoField name="creator" label="COMMON.CREATOR" text={personText} />
      <EmployeePickerField name="user" label="FIELDS.user_task" empty={undefined} />
      <DateField
        dateSections={comingDateSections}
        name="date"
        label="COMMON.BEGIN"
        withTime={false}
        clearable={false}
      />
      <DateField name="endDate" start="date" movesStart label="FIELDS.end_task" withTime={false} />
      <BusinessPartnerPickerField name="businessPartner" layout="full" />
      <ContactCard />
      <ProjectPickerField name="project" layout="full" />
      <TaskStatusPickerField name="status" />
    </InfoCards>
    <PreviewTextSection name="note" />
    <PreviewHistory />
  </PreviewForm>
)
