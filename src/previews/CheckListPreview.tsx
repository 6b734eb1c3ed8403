import { Circle, CircleCheck } from 'lucide-react'
import { useState } from 'react'
import { useWatch } from 'react-hook-form'
import { useUser } from '../core/user.tsx'
import { useEntityEventsContext } from '../data/events.tsx'
import { useReadRecords } from '../data/readRecords.ts'
import type { AnyRecord } from '../data/request.ts'
import { useDataMutation } from '../data/save.ts'
import { formatDateTime } from '../i18n/dates.ts'
import { useT } from '../i18n/texts.ts'
import { useIsScreenFrom } from '../lib/dom.ts'
import { useMayEdit } from '../masks/mask.tsx'
import { InfoCards } from '../masks/preview/InfoCards.tsx'
import { PreviewForm } from '../masks/preview/PreviewForm.tsx'
import { PreviewHistory } from '../masks/preview/PreviewHistory.tsx'
import { fieldsOf } from '../masks/record/fieldsOf.ts'
import { partnerWithContact, projectOnly } from '../masks/record/linkedRecords.ts'
import type { DataShape } from '../model/fields.ts'
import { BusinessPartnerPicker } from '../pickers/BusinessPartnerPicker.tsx'
import { checkListRecord } from '../records/checkList.ts'
import type { CellProps, Column } from '../tables/columns.ts'
import { IconButtonWithTooltip } from '../ui/buttons/IconButtonWithTooltip.tsx'
import { UserAvatar } from '../ui/look/UserAvatar.tsx'
import type { PreviewProps } from '../ui/screens/screens.tsx'
import { ContactCard, PreviewTable, person } from './parts.tsx'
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
  const isWide = useIsScreenFrom('md')
  if (!positions) return null
  if (isWide) return <PreviewTable columns={columns} rows={positions} order="number" isHead={isHeadline} />
  return (
    <ul className={css.lines}>
      {positions
        .toSorted((a, b) => a.number - b.number)
        .map((position) => (
          <li key={position.id} data-head={isHeadline(position) || undefined}>
            {!isHeadline(position) && <DoneButton position={position} />}
            <span>{position.name}</span>
            {position.doneDate ? (
              <Done position={position} />
            ) : (
              <UserAvatar userId={position.plannedByUserId} size="m" />
            )}
          </li>
        ))}
    </ul>
  )
}

const isHeadline = ({ kind }: AnyRecord) => kind === 'HEADLINE'

const columns: readonly Column[] = [
  { id: 'doneDate1', accessor: 'doneDate', title: 'COMMON.STATUS', width: 55, cell: StatusCell, sticky: 'left' },
  { id: 'positionNumber', title: 'COMMON.POSITION_SHORT', width: 55 },
  { id: 'name', title: 'COMMON.CONTENTS', width: 250 },
  { id: 'plannedByUserId', title: 'COMMON.RESPONSIBLE_SHORT', width: 75, cell: AvatarCell },
  { id: 'doneDate2', accessor: 'doneDate', title: 'COMMON.DONE', width: 120, cell: DoneCell },
]

function StatusCell({ row: { original } }: CellProps<string | null>) {
  if (isHeadline(original)) return null
  return (
    <span className={css.cell}>
      <DoneButton position={original} />
    </span>
  )
}

/** Marks an item as done, or as not done. */
function DoneButton({ position: { id, name, doneDate } }: { position: AnyRecord }) {
  const t = useT()
  const me = useUser()?.benutzerCode
  const mayEdit = useMayEdit()
  const { emit } = useEntityEventsContext()
  const listId: unknown = useWatch({ name: 'id' })
  const read = useReadRecords()
  const [save] = useDataMutation({
    entity: 'checkListPosition',
    responseData: { id: null, doneDate: null, doneByUserId: null, isChecked: null },
  })
  // Shows the click immediately. It no longer applies when the answer has changed the date.
  const [clicked, setClicked] = useState<{ before: string | null }>()
  const isDone = clicked && clicked.before === doneDate ? !doneDate : !!doneDate
  const toggle = async () => {
    setClicked(isDone === !!doneDate ? { before: doneDate } : undefined)
    const find = async (): Promise<AnyRecord | undefined> => {
      const [list] = await read({
        untyped: true,
        entity: 'checkList',
        data: { id: null, positionList: [{ id: null, isChecked: null }] },
        filter: [{ id: { $eq: listId } }],
      })
      return list?.positionList.find((item: AnyRecord) => item.id === id && !!item.isChecked !== isDone)
    }
    const { saved } = await save(
      { id, doneDate: isDone ? null : new Date().toISOString(), doneByUserId: me, isChecked: !isDone },
      // After a failure the user clicks again, which would undo a click that was stored.
      { find },
    )
    if (!saved) return setClicked(undefined)
    // Screens load items as part of their checklist, so the event names the checklist.
    emit({ type: 'upsert', entity: 'checkList' })
  }
  return (
    <IconButtonWithTooltip
      quiet
      size="small"
      icon={isDone ? <CircleCheck size={18} color="var(--success)" /> : <Circle size={18} />}
      aria-label={`${t('COMMON.DONE')}: ${name}`}
      aria-pressed={isDone}
      disabled={!mayEdit}
      disableReason={t('RIGHTS.MISSING')}
      onClick={() => void toggle()}
    />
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
  return value && <Done position={row.original} />
}

const Done = ({ position: { doneDate, doneByUserId } }: { position: AnyRecord }) => (
  <span className={`${css.cell} ${css.person}`}>
    <UserAvatar userId={doneByUserId} size="m" />
    <span>{formatDateTime(doneDate, 'DATE_SIMPLE_2YEAR')}</span>
  </span>
)
