import { DateTime } from 'luxon'
import { useState } from 'react'
import { useUser } from '../../core/user.tsx'
import { DateFormat } from '../../i18n/dates.ts'
import { attachment } from '../../masks/attachments.tsx'
import { EntityForm } from '../../masks/EntityForm.tsx'
import { FormSection } from '../../masks/FormSection.tsx'
import { fieldsOf } from '../../masks/fieldsOf.ts'
import { defineForm } from '../../masks/form.ts'
import { partnerWithContact, projectWithStep } from '../../masks/linkedRecords.ts'
import type { MaskProps } from '../../ui/screens.tsx'

const fields = {
  id: null,
  title: null,
  note: null,
  date: null,
  user: { id: null, displayName: null },
  userId: null,
  ...partnerWithContact,
  ...projectWithStep,
  attachmentList: [attachment],
} as const

const {
  Field,
  DateField,
  BusinessPartnerPickerField,
  ContactPickerField,
  EmployeePickerField,
  ProjectPickerField,
  ProjectProcessPickerField,
} = fieldsOf(fields)

const GeneralTab = () => (
  <>
    <FormSection title="COMMON.NOTE">
      <Field name="title" label="INPUTS.DESCRIPTION" layout="wide" />
      <DateField name="date" label="INPUTS.DATE" clearable={false} />
      <EmployeePickerField name="user" />
      <Field name="note" label="INPUTS.NOTE" layout="full" multiline minRows={10} />
    </FormSection>
    <FormSection title="INPUTS.ASSIGNMENT">
      <BusinessPartnerPickerField name="businessPartner" layout="wide" />
      <ContactPickerField name="contact" layout="wide" />
      <ProjectPickerField name="project" layout="wide" />
      <ProjectProcessPickerField name="projectProcess" layout="wide" />
    </FormSection>
  </>
)

const noteForm = defineForm({
  entity: 'note',
  fields,
  attachments: 'attachmentList',
  subTitle: ({ title }) => title ?? '',
  idLinks: { user: { to: 'userId', empty: 0 } },
  useDefaults: () => {
    const user = useUser()
    const [now] = useState(() => DateTime.now().toFormat(DateFormat.DEFAULT))
    return { title: '', note: '', date: now, user: user && { id: user.benutzerCode, displayName: user.displayName } }
  },
  tabs: [{ value: 'general', label: 'MASK.GENERAL', content: GeneralTab }, 'attachments', 'history'],
})

export const NoteMask = (props: MaskProps) => <EntityForm form={noteForm} {...props} />
