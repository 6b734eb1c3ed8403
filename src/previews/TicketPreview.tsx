/*
 * Shows a ticket with cards for its main fields, the problem description, the newest attachments
 * and the history. PreviewForm gets the ticket record definition and the field shape, and the
 * parts below it read their values from the form. The mask tells whether a single ticket is shown:
 * without an objectType, the call button, description and files disappear while the cards and the
 * history remain.
 */
import { useMemo } from 'react'
import { useWatch } from 'react-hook-form'
import { type Attachment, AttachmentsContext, useAttachments } from '../data/files.tsx'
import type { AnyRecord } from '../data/request.ts'
import { AttachmentBadges } from '../masks/files/AttachmentBadges.tsx'
import { attachment } from '../masks/files/attachments.tsx'
import { useMask } from '../masks/mask.tsx'
import { InfoCards } from '../masks/preview/InfoCards.tsx'
import { PreviewForm } from '../masks/preview/PreviewForm.tsx'
import { PreviewHistory } from '../masks/preview/PreviewHistory.tsx'
import { fieldsOf } from '../masks/record/fieldsOf.ts'
import { partnerWithContact, projectWithStep } from '../masks/record/linkedRecords.ts'
import { TicketCallButton } from '../masks/ticketContacts/TicketCallButton.tsx'
import type { DataShape } from '../model/fields.ts'
import { RecordPicker } from '../pickers/RecordPicker.tsx'
import { useTicketRecord } from '../records/ticket.ts'
import { comingDateSections } from '../ui/fields/dateSections.ts'
import { useOpenMask } from '../ui/screens/openMask.tsx'
import type { PreviewProps } from '../ui/screens/screens.tsx'
import { ContactCard, dayText, person } from './parts.tsx'
import css from './previews.module.css'

/**
 * Linked records appear beside their id fields, such as editor1 and editor1Id. The attachments
 * include lastModificationDate because Files sorts by it.
 */
const fields = {
  id: null,
  title: null,
  number: null,
  creationDate: null,
  followUpDate: null,
  ...partnerWithContact,
  ...projectWithStep,
  status1: null,
  editor1: person,
  editor1Id: null,
  editor2: person,
  creator: person,
  ticketKind: { id: null, name: null },
  ticketKindId: null,
  problemDescription: null,
  attachmentList: [{ id: null, fileName: null, lastModificationDate: null, fileInfos: attachment.fileInfos }],
} as const satisfies DataShape<'ticket'>

const {
  DateField,
  EmployeePickerField,
  BusinessPartnerPickerField,
  ProjectPickerField,
  TicketStatusPickerField,
  PickerField,
  InfoField,
  PreviewRichTextInput,
} = fieldsOf(fields)

/**
 * A function with a body of its own, as the record definition comes from a hook that has to run
 * during rendering.
 */
export function TicketPreview(props: PreviewProps) {
  return (
    <PreviewForm
      {...props}
      fields={fields}
      title="title"
      number="number"
      actions={
        <>
          {props.actions}
          <Call />
        </>
      }
      record={useTicketRecord()}
    >
      <InfoCards>
        <TicketStatusPickerField name="status1" />
        <EmployeePickerField name="editor1" label="COMMON.EDITOR" />
        <DateField dateSections={comingDateSections} name="followUpDate" label="ticket.followUpDate" withTime={false} />
        <PickerField name="ticketKind" label="COMMON.KIND" picker={<RecordPicker of="ticketKind" />} empty={null} />
        <BusinessPartnerPickerField name="businessPartner" layout="full" />
        <ProjectPickerField name="project" layout="full" />
        <ContactCard />
        <InfoField name="creationDate" label="COMMON.CREATED_DATE" text={dayText} />
      </InfoCards>
      <Details />
      <PreviewHistory />
    </PreviewForm>
  )
}

/** Hidden if several tickets are selected. */
function Call() {
  const { objectType } = useMask()
  // Watches the whole ticket, so the button gets the current form values and not those from the
  // first load.
  const ticket = useWatch()
  return objectType && <TicketCallButton ticket={ticket} />
}

/** Hidden if several tickets are selected. */
function Details() {
  const { objectType } = useMask()
  // Returning here also keeps Files from mounting, so its hooks do not run for a multiple
  // selection.
  if (!objectType) return null
  return (
    <>
      <PreviewRichTextInput name="problemDescription" label="FIELDS.problemDescription" />
      <Files />
    </>
  )
}

/** The latest files. The form shows all of them. */
function Files() {
  const { id } = useMask()
  const { handler: openMask } = useOpenMask()
  const stored: AnyRecord[] | null = useWatch({ name: 'attachmentList' })
  // Comparing b with a puts later dates first: '2024-05-02' comes before '2024-04-30'. The copy
  // leaves the form value in its order, and the memo keeps the same array until the stored list
  // changes.
  const newestFirst = useMemo(
    () =>
      (stored ?? []).toSorted((a, b) =>
        String(b.lastModificationDate).localeCompare(String(a.lastModificationDate)),
      ) as unknown as Attachment[],
    [stored],
  )
  const attachments = useAttachments(newestFirst)
  // Runs when the user clicks on the rest beyond the three badges, and opens the ticket at its
  // attachments.
  const openAll = () => openMask({ entity: 'ticket', id, openTab: 'attachments' })
  // Checked after useAttachments, because hooks must not be skipped. An empty list then leaves no
  // empty box behind.
  if (!newestFirst.length) return null
  return (
    <div className={css.files}>
      <AttachmentsContext value={attachments}>
        <AttachmentBadges disabled truncate={{ after: 3, onMoreClick: openAll }} />
      </AttachmentsContext>
    </div>
  )
}
