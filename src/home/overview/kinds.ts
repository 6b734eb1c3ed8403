import type { DateTime } from 'luxon'
import type { DataFilter } from '../../data/request.ts'
import { entityName, type TextKey } from '../../i18n/texts.ts'
import type { EntityType } from '../../model/index.ts'
import { toDateRangeFilter } from '../../tables/filters/conditions.ts'
import { listLink } from '../../tables/listSettings.ts'
import { alwaysFiltered } from '../entityWidgets.ts'

export interface Kind {
  entity: EntityType
  /** The fields that say when and whose, and the columns of the list that show them; most have the same names. */
  date?: string
  user?: string
  dateColumn?: string
  userColumn?: string
  /** The name of a class of documents; empty for those without. */
  documentClass?: string
}

export const overviewSections: { title: TextKey; kinds: readonly Kind[] }[] = [
  {
    title: 'COMMON.CRMOBJECTS',
    kinds: [
      { entity: 'task' },
      { entity: 'checkList' },
      { entity: 'callMemo' },
      { entity: 'note' },
      { entity: 'appointment', date: 'startDate' },
      { entity: 'ticket', date: 'followUpDate', user: 'editor1Id', userColumn: 'editor1.id' },
    ],
  },
  {
    title: 'COMMON.DMSOBJECTS',
    kinds: [
      { entity: 'letter' },
      { entity: 'eMail' },
      { entity: 'visitationReport', date: 'startTime' },
      { entity: 'document', documentClass: '' },
    ],
  },
  {
    title: 'COMMON.ERPOBJECTS',
    kinds: [
      ...documentKinds.map((entity) => (entity === 'contract' ? { entity, date: 'contractDate' } : { entity })),
      { entity: 'inboundInvoice', dateColumn: 'invoiceDate' },
    ],
  },
]

/** In which the user's choice of kinds is stored. */
export const keyOf = ({ entity, documentClass }: Kind) => (documentClass ? `${entity}(${documentClass})` : entity)

export const kindName = ({ entity, documentClass }: Kind) => documentClass || entityName(entity, 2)

/** Those of a section by name, documents in all their classes. */
export const kindsOf = (kinds: readonly Kind[], documentClasses: readonly string[], language: string) =>
  kinds
    .flatMap((kind) =>
      kind.entity === 'document' ? [kind, ...documentClasses.map((name) => ({ ...kind, documentClass: name }))] : kind,
    )
    .sort((one, other) => kindName(one).localeCompare(kindName(other), language))

export interface Shown {
  from: DateTime
  to: DateTime
  /** "currentWeek", where the period is this one: a list that is opened by it tomorrow shows tomorrow's. */
  preset?: string
  /** Whose records; everybody's without it. */
  people?: readonly { id: number; displayName?: string | null }[]
}

export const overviewFilter = (
  { entity, date = 'date', user = 'userId', documentClass }: Kind,
  shown: Shown,
): DataFilter => [
  ...(alwaysFiltered[entity] ?? []),
  ...(entity === 'document' ? [{ infoWindowName: { $eq: documentClass } }] : []),
  { [date]: toDateRangeFilter(shown.from.toISO(), shown.to.toISO()) },
  ...(shown.people ? [{ [user]: { $in: shown.people.map(({ id }) => id) } }] : []),
]

/** The list with the same records. */
export function hrefOf(kind: Kind, { from, to, preset, people }: Shown) {
  const { entity, date = 'date', dateColumn = date, userColumn = 'user.id', documentClass } = kind
  const period = preset
    ? { startDate: preset, endDate: null }
    : { startDate: from.toUTC().toISO(), endDate: to.toUTC().toISO() }
  const chosen = people?.map(({ id, displayName }) => ({ id: String(id), displayName }))
  const filter = [{ id: dateColumn, value: period }, ...(chosen ? [{ id: userColumn, value: chosen }] : [])]
  return listLink(entity, { variant: documentClass, filter })
}

import { documentKinds } from '../../model/documentKinds.ts'
