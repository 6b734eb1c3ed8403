/*
 * Shows a visit report either as its uploaded file or as cards with note and talking points.
 * Report makes this choice from the file information in the form, and an uploaded file replaces
 * the written parts completely. The talking points come from the same form record and appear as a
 * table on wide screens and as a numbered list on narrow ones. Both views share the test for
 * headlines.
 */
import { useWatch } from 'react-hook-form'
import type { AnyRecord } from '../data/request.ts'
import { useIsScreenFrom } from '../lib/dom.ts'
import { fileInfos, type StoredFile, StoredFiles } from '../masks/files/StoredFiles.tsx'
import { InfoCards, PreviewTextSection } from '../masks/preview/InfoCards.tsx'
import { PreviewForm } from '../masks/preview/PreviewForm.tsx'
import { fieldsOf } from '../masks/record/fieldsOf.ts'
import { partnerWithContact, projectOnly } from '../masks/record/linkedRecords.ts'
import { defineRecord } from '../masks/record/record.ts'
import type { DataShape } from '../model/fields.ts'
import { BusinessPartnerPicker } from '../pickers/BusinessPartnerPicker.tsx'
import type { Column } from '../tables/columns.ts'
import { pastDateSections } from '../ui/fields/dateSections.ts'
import text from '../ui/look/text.module.css'
import type { PreviewProps } from '../ui/screens/screens.tsx'
import { PreviewTable, person } from './parts.tsx'
import css from './previews.module.css'

/**
 * Asks for the name of customers and suppliers alike, since an attendee may belong to either. The
 * name is later read directly from data.
 */
const partner = { id: null, data: { customer: { id: null, name: null }, supplier: { id: null, name: null } } } as const

const fields = {
  id: null,
  topic: null,
  note: null,
  user: person,
  userId: null,
  creationDate: null,
  fileInfos,
  ...partnerWithContact,
  ...projectOnly,
  attendeeList: [{ id: null, name: null, businessPartnerId: null, contact: { id: null, businessPartner: partner } }],
  talkingPointList: [{ id: null, kind: null, pozNr: null, thema: null, erledigung: null }],
} as const satisfies DataShape<'visitationReport'>

const { DateField, EmployeePickerField, BusinessPartnerPickerField, ProjectPickerField, InfoField } = fieldsOf(fields)
/**
 * Connects the user and project objects with their id fields, and 0 stands for no link there.
 */
const visitationReportRecord = defineRecord({
  entity: 'visitationReport',
  idLinks: { user: { to: 'userId', empty: 0 }, project: { to: 'projectId', empty: 0 } },
})

export const VisitationReportPreview = (props: PreviewProps) => (
  <PreviewForm {...props} record={visitationReportRecord} fields={fields} title="topic">
    <Report />
  </PreviewForm>
)

/** Reports are either written in this program or uploaded as a file. */
function Report() {
  const report = useWatch() as StoredFile
  // The test goes down to fileServiceProviderInfos, so fileInfos alone does not make a report
  // count as uploaded.
  if (report.fileInfos?.fileServiceProviderInfos) return <StoredFiles files={[report]} />
  return (
    <>
      <InfoCards>
        <EmployeePickerField name="user" label="COMMON.PERSON" empty={undefined} />
        <DateField
          dateSections={pastDateSections}
          name="creationDate"
          label="COMMON.DATE"
          withTime={false}
          clearable={false}
        />
        <BusinessPartnerPickerField
          name="businessPartner"
          layout="full"
          label="COMMON.CUSTOMER"
          picker={<BusinessPartnerPicker favorites entities={['customer']} />}
        />
        <ProjectPickerField name="project" layout="full" />
        <InfoField name="attendeeList" label="COMMON.PARTICIPANT" layout="full" text={attendeeLines} />
      </InfoCards>
      {/* Lists of several kinds show only its beginning. */}
      <PreviewTextSection name="note" />
      <TalkingPoints />
    </>
  )
}

/**
 * An empty or missing list gives false, which React renders as nothing. The company is added only
 * for attendees with a businessPartnerId; others show just their name.
 */
const attendeeLines = (attendees: AnyRecord[] | null) =>
  !!attendees?.length &&
  attendees.map(({ id, name, businessPartnerId, contact }) => (
    <div key={id} className={text.ellipsis}>
      {name}
      {!!businessPartnerId && <span className={text.second}> | {contact?.businessPartner?.data?.name}</span>}
    </div>
  ))

function TalkingPoints() {
  const points: AnyRecord[] | undefined = useWatch({ name: 'talkingPointList' })
  const isWide = useIsScreenFrom('md')
  // Follows both hooks, so their order stays the same whether or not there are points.
  if (!points?.length) return null
  if (isWide) return <PreviewTable columns={columns} rows={points} order="pozNr" isHead={isHeadline} />
  // The list sorts by number on a copy, so 2 comes before 10 and the form value is not reordered.
  // An empty data-head attribute marks headlines, while undefined leaves the attribute out.
  return (
    <ol className={css.positions}>
      {points
        .toSorted((a, b) => a.pozNr - b.pozNr)
        .map((point) => (
          <li key={point.id} data-head={isHeadline(point) ? '' : undefined}>
            <span>{point.pozNr}</span>
            <div>
              {point.thema}
              {point.erledigung && <p className={text.second}>{point.erledigung}</p>}
            </div>
          </li>
        ))}
    </ol>
  )
}

/**
 * Strictly the number 1: a kind of '1' as text or null counts as an ordinary point.
 */
const isHeadline = ({ kind }: AnyRecord) => kind === 1

/**
 * Used by the wide view alone. The narrow list names the same three fields itself, so a new column
 * has to be added there too.
 */
const columns: readonly Column[] = [
  { id: 'pozNr', title: 'COMMON.NUMBER_SHORT', width: 60 },
  { id: 'thema', title: 'COMMON.TOPIC', width: 220 },
  { id: 'erledigung', title: 'COMMON.CONTENTS', width: 260 },
]
