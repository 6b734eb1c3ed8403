import { fieldsOf } from '../masks/fieldsOf.ts'
import { partnerWithContact, projectWithStep } from '../masks/linkedRecords.ts'
import { PreviewFields, PreviewForm, PreviewText } from '../masks/preview/PreviewForm.tsx'
import type { PreviewProps } from '../ui/screens.tsx'

const fields = {
  id: null,
  title: null,
  date: null,
  user: { id: null, displayName: null },
  userId: null,
  ...partnerWithContact,
  ...projectWithStep,
  note: null,
} as const

const { DateField, EmployeePickerField, BusinessPartnerPickerField, ContactPickerField, ProjectPickerField } =
  fieldsOf(fields)

const idLinks = { user: { to: 'userId', empty: 0 } } as const

/** Of notes and of calls. */
export const NotePreview = (props: PreviewProps) => (
  <PreviewForm {...props} fields={fields} title="title" idLinks={idLinks}>
    <PreviewFields>
      <EmployeePickerField name="user" empty={undefined} />
      <DateField name="date" label="COMMON.DATE" withTime clearable={false} />
      <BusinessPartnerPickerField name="businessPartner" layout="full" />
      <ContactPickerField name="contact" />
      <ProjectPickerField name="project" />
    </PreviewFields>
    <PreviewText name="note" />
  </PreviewForm>
)
