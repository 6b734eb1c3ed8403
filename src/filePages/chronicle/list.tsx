/*
 * Defines a list whose rows hold records of many kinds, and how to read, identify and select them.
 * The kind-specific fields sit in the nested fileItem; the cells get them through filedRecord, so
 * several columns name objectType as accessor without showing its value. The base definition is
 * shared, chronicleOf adapts it to one page, and filedUnder builds the filter for the records of
 * that page. recordOf and rowId give a row its identity, for opening it and for the table.
 */
import type { DataFilter } from '../../data/request.ts'
import { currencyLabel, formatNumber } from '../../i18n/numbers.ts'
import { entityName, findText, useT } from '../../i18n/texts.ts'
import { each } from '../../lib/each.ts'
import { plainText } from '../../lib/plainText.ts'
import { documentKinds } from '../../model/documentKinds.ts'
import { EntityByTypeName } from '../../model/objectTypes.ts'
import { type ObjectType } from '../../model/server/objectTypeNames.ts'
import { activityKinds, mailDirections } from '../../pickers/activityKinds.ts'
import type { CellProps, TableRecord } from '../../tables/columns.ts'
import { defineList, type ListDefinition } from '../../tables/defineList.ts'
import { type FileOwner, ownerTypes } from '../layoutWidgets.ts'
import css from './ChronoFileList.module.css'

/**
 * Both are optional because the selections below ask for displayName on some relations and for
 * name on others.
 */
interface Named {
  displayName?: string | null
  name?: string | null
}

/** The fields of all kinds of records that a row can show. */
interface FiledRecord {
  __typename?: string
  kind?: string | null
  topic?: string | null
  note?: string | null
  title?: string | null
  subject?: string | null
  name?: string | null
  fileInfos?: { fileEntityFilename?: string | null } | null
  contact?: Named | null
  project?: Named | null
  user?: Named | null
  editor1?: Named | null
  internalProjectManager?: Named | null
  value?: number | string | null
  currency?: Named | null
  /** In a participant's copy of an appointment, the original. */
  parentId?: number | null
  /** In a further file of a document, the document. */
  documentParentCode?: number | null
}

/**
 * A row without a fileItem gives an empty object, so the readers find undefined fields instead of
 * failing.
 */
const filedRecord = (entry: TableRecord) => (entry.fileItem ?? {}) as FiledRecord

/** The kind and id of the record in a row; undefined for an unknown kind. */
export function recordOf(entry: TableRecord) {
  // A missing type name is looked up as an empty string.
  const entity = EntityByTypeName[filedRecord(entry).__typename ?? '']
  const key = String(entry.primaryKey)
  // Keys made up of digits become numbers and others stay strings: "42" gives 42, but "A-42" is
  // kept.
  return entity && { entity, id: /^\d+$/.test(key) ? Number(key) : key }
}

/** Records of different kinds can have the same id. */
export const rowId = ({ objectType, primaryKey }: TableRecord) => `${objectType} ${primaryKey}`

/**
 * Mails get their kind from the prefix of their kind field, and any other or missing prefix counts
 * as outgoing. Other records are looked up by object type, which may find nothing, so callers must
 * handle undefined.
 */
function kindOf({ original }: CellProps['row']) {
  const { kind } = filedRecord(original)
  if (original.objectType !== 'E_MAIL') return activityKinds[original.objectType as ObjectType]
  const is = (prefix: string) => !!kind?.startsWith(prefix)
  return mailDirections[is('EINGEHEND') ? 'incoming' : is('ENTWURF') ? 'draft' : 'outgoing']
}

function KindIcon({ row }: CellProps) {
  const { Icon } = kindOf(row) ?? {}
  return Icon && <Icon size={16} className={css.kind} aria-hidden />
}

/**
 * The call to useT only makes the cell render again when the language changes. Without an entry in
 * the tables of kinds the name of the entity is shown, and for an unknown kind nothing.
 */
function KindName({ row }: CellProps) {
  useT()
  const kind = kindOf(row)
  const record = recordOf(row.original)
  return kind ? findText(kind.title) : record && entityName(record.entity)
}

const KindAndContact = (props: CellProps) => {
  const contact = filedRecord(props.row.original).contact?.displayName
  return (
    <>
      <KindName {...props} />
      {contact && ` · ${contact}`}
    </>
  )
}

/**
 * Builds a cell component from a function that reads one text. Call it once per column outside
 * rendering, as below: a call during rendering would create a new component type and remount the
 * cells each time. The title attribute keeps the full text available where the cell cuts it off.
 */
const told = (read: (record: FiledRecord) => string | null | undefined) =>
  function Told({ row }: CellProps) {
    const text = read(filedRecord(row.original))
    return (
      <div className={css.told} title={text ?? undefined}>
        {text}
      </div>
    )
  }

/**
 * The first non-empty text wins, so a note comes before a title. Empty strings are skipped as
 * well: note "" with title "Plan" gives "Plan".
 */
const nameOf = ({ note, topic, title, subject, name, fileInfos }: FiledRecord) =>
  plainText(note || topic || title || subject || name || fileInfos?.fileEntityFilename)

/**
 * Null, zero, missing and non-numeric values all give an empty text, so a sum of 0 is not shown.
 */
function sumOf({ value, currency }: FiledRecord) {
  const amount = Number(value)
  return amount ? `${formatNumber(amount)} ${currencyLabel(currency)}` : ''
}

/**
 * Building blocks for the fields requested per kind of record; null marks a field without
 * sub-fields. A cell can only show what is requested here, even if FiledRecord declares more.
 */
const named = { id: null, displayName: null } as const
const activity = { title: null, contact: named, user: named, project: { name: null } } as const
const paper = { note: null, contact: named, user: named, project: { name: null } } as const
const file = { fileInfos: { fileEntityFilename: null } } as const
const traded = { note: null, user: named, project: { name: null } } as const
/**
 * The only selection with a value, so the sum column stays empty for kinds that use another one,
 * such as invoices.
 */
const priced = { ...traded, value: null, currency: { name: null } } as const

/**
 * In fileItem the general entry for the document kinds stands before the specific ones, since
 * later keys replace earlier ones of the same name.
 */
const list: ListDefinition = defineList({
  entity: 'chronoFileItem',
  defaultSort: { field: 'dateTime', direction: 'DESCENDING' },
  // Either reference to an original marks a copy. This relies on parentId being requested for
  // appointments and documentParentCode for documents; without them, copies would look like
  // originals.
  isCopy: (entry) => {
    const { parentId, documentParentCode } = filedRecord(entry)
    return !!(parentId || documentParentCode)
  },
  fields: {
    primaryKey: null,
    fileItem: {
      task: activity,
      note: activity,
      appointment: { ...activity, parentId: null },
      checkList: activity,
      callMemo: { title: null, contact: named, user: named },
      ticket: { title: null, contact: named, project: { name: null }, editor1: { displayName: null } },
      letter: { ...paper, ...file },
      document: { ...paper, ...file, documentParentCode: null },
      visitationReport: { ...paper, topic: null },
      eMail: { subject: null, kind: null, contact: named, user: named, project: { name: null } },
      ...each(documentKinds, { note: null, project: { name: null } }),
      inboundInvoice: { note: null },
      travelExpenses: { note: null },
      calculation: priced,
      offer: priced,
      contract: priced,
      invoice: traded,
      deliveryNote: traded,
      project: { name: null, internalProjectManager: { displayName: null } },
    },
  },
  // biome-ignore format: one line per column
  columns: [
    { id: 'Empty', accessor: 'objectType', title: '', width: 40, cell: KindIcon, groupable: false, fixed: true },
    { id: 'dateTime', title: 'FIELDS.date', width: 110, cell: 'Date', filter: 'Date', sortable: true },
    { id: 'Description', accessor: 'objectType', title: 'INPUTS.DESCRIPTION', width: 336, names: true, cell: told(nameOf), groupable: false },
    { id: 'objectType', title: 'FIELDS.kind', width: 150, cell: KindName, filter: 'ObjectType', sortable: true },
    { id: 'Contact', accessor: 'objectType', title: 'FIELDS.contact', width: 150, cell: told(({ contact }) => contact?.displayName), groupable: false },
    { id: 'Project', accessor: 'objectType', title: 'COMMON.PROJECT', width: 252, cell: told(({ project }) => project?.name), groupable: false },
    { id: 'User', accessor: 'objectType', title: 'COMMON.USER', width: 150, cell: told(({ user, editor1, internalProjectManager }) => (user ?? editor1 ?? internalProjectManager)?.displayName), groupable: false },
    { id: 'Sum', accessor: 'objectType', title: 'COMMON.SUM', width: 112, cell: told(sumOf), alignment: 'right', groupable: false },
  ],
  card: {
    icon: 'Empty',
    title: 'Description',
    above: 'dateTime',
    second: ['about'],
    below: ['Sum'],
    extra: [{ id: 'about', accessor: 'objectType', title: '', width: 0, cell: KindAndContact }],
  },
})

/**
 * The list on the page of a customer, supplier or project. It can be filtered by the contacts of the company, but not on the
 * page of a project, whose records can belong to several companies.
 */
export function chronicleOf({ type, id }: Pick<FileOwner, 'type' | 'id'>): ListDefinition {
  // Limits the contacts offered in the filter to those of this company.
  const choices: DataFilter = [{ businessPartnerType: { $eq: ownerTypes[type] } }, { businessPartnerId: { $eq: id } }]
  const filter = { type: 'Picker', entity: 'contact', field: 'contactCode', choices } as const
  // Copies the list and the changed column, because the base definition is shared by the pages of
  // all owners.
  return {
    ...list,
    columns: list.columns.map((column) =>
      column.id === 'Contact' && type !== 'project' ? { ...column, filter } : column,
    ),
  }
}

/** Selects everything that is filed under a customer or supplier, or under a project and its sub-projects. */
export function filedUnder({ type, id, contactId }: FileOwner): DataFilter {
  // The codes are compared as strings, so the numeric ids are converted here and for the contact
  // below.
  const key = String(id)
  // For project 12 this matches records filed under "12" itself or under a project whose parent is
  // "12". A contact is ignored here.
  if (type === 'project')
    return [{ $or: [{ projectCode: { $eq: key } }, { 'project.parentProject.id': { $eq: key } }] }]
  // The type is compared along with the id, so the id alone does not decide the owner. A chosen
  // contact adds a third condition; without one the records of all contacts remain.
  return [
    { sdObjMemberCode: { $eq: key } },
    { sdObjType: { $eq: ownerTypes[type] } },
    ...(contactId ? [{ contactCode: { $eq: String(contactId) } }] : []),
  ]
}
