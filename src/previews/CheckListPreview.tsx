import { Circle, CircleCheck } from 'lucide-react'
import { useWatch } from 'react-hook-form'
import { useUser } from '../core/user.tsx'
import { useEntityEventsContext } from '../data/events.tsx'
import type { AnyRecord } from '../data/request.ts'
import { useDataMutation } from '../data/save.ts'
import { formatDateTime } from '../i18n/dates.ts'
import { useT } from '../i18n/texts.ts'
import { useMayEdit } from '../masks/mask.tsx'
import { InfoCards } from '../masks/preview/InfoCards.tsx'
import { PreviewForm } from '../masks/preview/PreviewForm.tsx'
import { PreviewHistory } from '../masks/preview/PreviewHistory.tsx'
import { fieldsOf } from '../masks/record/fieldsOf.ts'
import { partnerWithContact } from '../masks/record/linkedRecords.ts'
import type { DataShape } from '../model/fields.ts'
import { BusinessPartnerPicker } from '../pickers/BusinessPartnerPicker.tsx'
import { checkListRecord } from '../records/checkList.ts'
import type { CellProps, Column } from '../tables/columns.ts'
import { IconButtonWithTooltip } from '../ui/buttons/IconButtonWithTooltip.tsx'
import { UserAvatar } from '../ui/look/UserAvatar.tsx'
import type { PreviewProps } from '../ui/screens/screens.tsx'
import { ContactCard, PreviewTable, person, projectOnly } from './parts.tsx'
import css from './previews.module.css'

const fields = {
  id: null,
  title: null,
  user: person,
  userId: null,
  date: null,
  ...partnerWithContact,
  ...projectOnly,
  positionList: [
    {
      id: null,
      kind: null,
      number: null,
      positionNumber: null,
      name: null,
      isChecked: null,
      plannedByUserId: null,
      doneByUserId: null,
      doneDate: null,
    },
  ],
} as const satisfies DataShape<'checkList'>

const { DateField, EmployeePickerField, BusinessPartnerPickerField, ProjectPickerField } = fieldsOf(fields)

export const CheckListPreview = (props: PreviewProps) => (
  <PreviewForm {...props} record={checkListRecord} fields={fields} title="title">
    <InfoCards>
      <EmployeePickerField name="user" label="FIELDS.user" empty={undefined} />
      <DateField name="date" label="COMMON.DATE" withTime={false} clearable={false} />
      <BusinessPartnerPickerField
        name="businessPartner"
        label="COMMON.CUSTOMER"
        layout="full"
        picker={<BusinessPartnerPicker favorites entities={['customer']} />}
      />
      <ContactCard />
      <ProjectPickerField name="project" layout="full" />
    </InfoCards>
    <Positions />
    <PreviewHistory />
  </PreviewForm>
)

function Positions() {
  const positions: AnyRecord[] | undefined = useWatch({ name: 'positionList' })
  return positions && <PreviewTable columns={columns} rows={positions} order="number" isHead={isHeadline} />
}

const isHeadline = ({ kind }: AnyRecord) => kind === 'HEADLINE'

const columns: readonly Column[] = [
  { id: 'doneDate1', accessor: 'doneDate', title: 'COMMON.STATUS', width: 55, cell: StatusCell, sticky: 'left' },
  { id: 'positionNumber', title: 'COMMON.POSITION_SHORT', width: 55 },
  { id: 'name', title: 'COMMON.CONTENTS', width: 250 },
  { id: 'plannedByUserId', title: 'COMMON.RESPONSIBLE_SHORT', width: 75, cell: AvatarCell },
  { id: 'doneDate2', accessor: 'doneDate', title: 'COMMON.DONE', width: 120, cell: DoneCell },
]

/** Marks an item as done, or as not done. */
function StatusCell({ value, row }: CellProps<string | null>) {
  const t = useT()
  const me = useUser()?.benutzerCode
  const mayEdit = useMayEdit()
  const { emit } = useEntityEventsContext()
  const [save] = useDataMutation({
    entity: 'checkListPosition',
    responseData: { id: null, doneDate: null, doneByUserId: null, isChecked: null },
  })
  const { original } = row
  if (isHeadline(original)) return null
  const toggle = async () => {
    const { saved } = await save({
      id: original.id,
      doneDate: value ? null : new Date().toISOString(),
      doneByUserId: me,
      isChecked: !original.isChecked,
    })
    // Screens load items as part of their checklist, so the event names the checklist.
    if (saved) emit({ type: 'upsert', entity: 'checkList' })
  }
  return (
    <span className={css.cell}>
      <IconButtonWithTooltip
        quiet
        size="small"
        icon={value ? <CircleCheck size={18} color="var(--success)" /> : <Circle size={18} />}
        aria-label={t('COMMON.DONE')}
        aria-pressed={!!value}
        disabled={!mayEdit}
        disableReason={t('RIGHTS.MISSING')}
        onClick={() => void toggle()}
      />
    </span>
  )
}

function AvatarCell({ value }: CellProps<number | null>) {
  return (
    <span className={css.cell}>
      <UserAvatar userId={value} size="m" />
    </span>
  )
}

function DoneCell({ value, row }: CellProps<string | null>) {
  if (!value) return null
  return (
    <span className={`${css.cell} ${css.person}`}>
      <UserAvatar userId={row.original.doneByUserId} size="m" />
      <span>{formatDateTime(value, 'DATE_SIMPLE_2YEAR')}</span>
    </span>
  )
}
