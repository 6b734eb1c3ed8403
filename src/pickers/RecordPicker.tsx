import type { UserKind } from '../data/enums.ts'
import type { AnyRecord, AnyShape, DataFilter } from '../data/request.ts'
import { type TextKey, useT } from '../i18n/texts.ts'
import type { EntityType } from '../model/index.ts'
import text from '../ui/look/text.module.css'
import { UserAvatar } from '../ui/look/UserAvatar.tsx'
import type { PickerProps } from './FixedDataPicker.tsx'
import { ListPicker } from './ListPicker.tsx'
import row from './ListPickerRow.module.css'
import { SimpleEntityPicker } from './SimpleEntityPicker.tsx'

interface Preset
  extends Pick<PickerProps, 'prefilter' | 'sortBy' | 'useSearchHistory' | 'hasOwners' | 'renderItemContent'> {
  entity: EntityType
  /** The searched fields. The first is shown, unless `renderItemContent` is set. */
  filterBy: string | readonly string[]
  /** Further fields to load of the picked record. */
  data?: AnyShape
  /** The operation name for short lists, which are loaded completely and searched in memory. */
  whole?: string
  /** Like `whole`, for lists that the server cannot search. It can still count their values in a table column. */
  isUnsearchable?: boolean
  /** The text of an extra first entry with id 0, which means "none". */
  zero?: TextKey
}

const numberAndText = (number: unknown, name: string, isStruck = false) => (
  <span className={isStruck ? text.struck : undefined} title={name}>
    {!!number && <span className={text.muted}>{`${number} | `}</span>}
    {name}
  </span>
)
const numberAndName = ({ number, name }: AnyRecord) => numberAndText(number, name)

const partner = { id: null, name: null, number: null, website: null }
export const isProjectClosed = (project: AnyRecord) => Number(project.projectStatus?.closedStatus ?? 0) !== 0

/** Filters users by kind. The calendar's resources are users of a separate kind. */
export const usersOfKind = (...kinds: UserKind[]): DataFilter => [
  { hasLeft: { $eq: false } },
  { $or: kinds.map((kind) => ({ userKind: { $eq: kind } })) },
]

/**
 * The records that pickers offer, how they are searched and how they look. Companies, contacts and groups have their
 * own pickers.
 */
const table = {
  user: {
    entity: 'user',
    data: { displayName: null, shortName: null, firstName: null, lastName: null, hasLeft: null },
    prefilter: usersOfKind('BENUTZER', 'MITARBEITER'),
    filterBy: 'displayName',
    sortBy: 'displayName',
    renderItemContent: ({ id, displayName }) => (
      <>
        <UserAvatar userId={id} size="l" />
        <span title={displayName}>{displayName}</span>
      </>
    ),
  },
  project: {
    entity: 'project',
    data: {
      projectSubDirectories: [{ id: null, name: null }],
      customer: partner,
      supplier: partner,
      projectStatus: { id: null, closedStatus: null },
      lockInhouseServices: null,
      lockExternalServices: null,
    },
    filterBy: ['name', 'number'],
    sortBy: 'name',
    useSearchHistory: true,
    hasOwners: true,
    // Projects of different companies often have the same name.
    renderItemContent: (project) => {
      const owner = (project.customer ?? project.supplier)?.name
      return (
        <span className={`${text.ellipsis} ${row.owned}`} title={[project.name, owner].filter(Boolean).join(' | ')}>
          {numberAndText(project.number, project.name, isProjectClosed(project))}{' '}
          <span className={text.muted}>{owner}</span>
        </span>
      )
    },
  },
  projectProcess: { entity: 'projectProcess', filterBy: ['process', 'number'], sortBy: 'process' },
  contract: {
    entity: 'contract',
    data: { id: null },
    filterBy: ['note', 'contractNumber', 'number'],
    sortBy: 'number',
    renderItemContent: ({ contractNumber, note }) => (
      <span title={`${contractNumber} ${note}`}>
        <span className={text.muted}>{contractNumber} | </span>
        {note}
      </span>
    ),
  },
  /** Services that are billed by the hour. */
  activity: {
    entity: 'article',
    prefilter: [{ articleKind: { $eq: 'TAETIGKEIT_FUER_ZEITERFASSUNG' } }],
    filterBy: ['name', 'number'],
    sortBy: 'name',
    renderItemContent: numberAndName,
  },
  ticket: {
    entity: 'ticket',
    data: { status1: null },
    filterBy: ['title', 'number'],
    sortBy: 'title',
    renderItemContent: ({ number, title, status1 }) => numberAndText(number, title, status1 === 'ERLEDIGT'),
  },
  costCenter: {
    entity: 'costCenter',
    isUnsearchable: true,
    filterBy: ['name', 'number'],
    sortBy: 'name',
    renderItemContent: numberAndName,
  },
  lookUp: { entity: 'lookUp', isUnsearchable: true, data: { value: null }, filterBy: 'name', sortBy: 'name' },
  ticketKind: { entity: 'ticketKind', filterBy: 'name', whole: 'GetTicketKindList' },
  ticketCategory1: { entity: 'ticketCategory1', filterBy: 'name', whole: 'GetTicketCategory1List' },
  appointmentState: { entity: 'appointmentState', filterBy: 'name', whole: 'GetAppointmentStates' },
  vacationKind: {
    entity: 'vacationKind',
    filterBy: 'name',
    whole: 'GetVacationKinds',
    zero: 'COMMON.VACATION_KIND_NULL_LABEL',
  },
} satisfies Record<string, Preset>

export type RecordPickerName = keyof typeof table
export const recordPickers: Record<RecordPickerName, Preset> = table

/** Picks a record of one kind. Props override the preset; `data` adds fields. */
export function RecordPicker({ of, data, ...picker }: PickerProps & { of: RecordPickerName }) {
  const t = useT()
  const { whole, isUnsearchable, zero, ...preset } = recordPickers[of]
  const fields = [preset.filterBy].flat()
  const wanted = { id: null, ...Object.fromEntries(fields.map((field) => [field, null])), ...preset.data, ...data }
  if (whole || (isUnsearchable && !picker.filterConfig))
    return (
      <SimpleEntityPicker
        sortFixedData={isUnsearchable}
        {...preset}
        {...picker}
        entity={preset.entity}
        operationName={whole}
        data={wanted}
        first={zero && { id: 0, name: t(zero) }}
      />
    )
  const name = ({ [fields[0]!]: name }: AnyRecord) => <span title={name}>{name}</span>
  return <ListPicker renderItemContent={name} {...preset} {...picker} data={wanted} />
}
