/*
 * Shows a note or a call memo with the same cards, text and history. The entity decides which
 * record definition goes to PreviewForm, while the field shape is shared by both. The field
 * components are created from that shape, so a name used in the markup has to exist in it.
 */
import { InfoCards } from '../masks/preview/InfoCards.tsx'
import { PreviewForm } from '../masks/preview/PreviewForm.tsx'
import { PreviewHistory } from '../masks/preview/PreviewHistory.tsx'
import { fieldsOf } from '../masks/record/fieldsOf.ts'
import { partnerWithContact, projectWithStep } from '../masks/record/linkedRecords.ts'
import type { DataShape } from '../model/fields.ts'
import { callMemoRecord, noteRecord } from '../records/activities.ts'
import { pastDateSections } from '../ui/fields/dateSections.ts'
import type { PreviewProps } from '../ui/screens/screens.tsx'
import { ContactCard, person } from './parts.tsx'

/**
 * The double satisfies makes the compiler check the shape against both kinds: a field that just
 * one of them has would not fit here.
 */
const fields = {
  id: null,
  title: null,
  date: null,
  user: person,
  userId: null,
  ...partnerWithContact,
  ...projectWithStep,
  note: null,
} as const satisfies DataShape<'note'> & DataShape<'callMemo'>

/**
 * Created once at module level, so the component types stay the same between renders and inputs
 * are not remounted.
 */
const { DateField, EmployeePickerField, BusinessPartnerPickerField, ProjectPickerField, PreviewTextSection } =
  fieldsOf(fields)

/** The preview of notes and call memos. */
export const NotePreview = (props: PreviewProps) => (
  <PreviewForm {...props} record={props.entity === 'note' ? noteRecord : callMemoRecord} fields={fields} title="title">
    <InfoCards>
      <BusinessPartnerPickerField name="businessPartner" layout="full" />
      <ContactCard />
      <ProjectPickerField name="project" layout="full" />
      <EmployeePickerField name="user" label="COMMON.PERSON" empty={undefined} />
      <DateField
        dateSections={pastDateSections}
        name="date"
        label="COMMON.DATE"
        withTime
        clearable={false}
        layout="full"
      />
    </InfoCards>
    <PreviewTextSection name="note" />
    <PreviewHistory />
  </PreviewForm>
)
