import type { DateTime } from 'luxon'
import type { DataFilter } from '../../data/request.ts'
import { entityName, type TextKey } from '../../i18n/texts.ts'
import { type KindDescription, type RecordKind, recordKindNames, recordKinds } from '../../model/kinds.ts'
import { dateConditions } from '../../tables/filters/conditions.ts'
import { buildListPrefilter, listLink } from '../../tables/listSettings.ts'
import { alwaysFiltered } from '../entityWidgets.ts'

export interface Kind {
  entity: RecordKind
  /** The name of a document class; empty for documents without one. */
  documentClass?: string
}

/** The kinds of a group that have a date and a user. */
const countable = (group: KindDescription['group']) =>
  recordKindNames
    .filter((entity) => recordKinds[entity].group === group && recordKinds[entity].date && recordKinds[entity].user)
    .map((entity): Kind => (entity === 'document' ? { entity, documentClass: '' } : { entity }))

export const overviewSections: { title: TextKey; kinds: readonly Kind[] }[] = [
  { title: 'COMMON.CRMOBJECTS', kinds: countable('CRM') },
  { title: 'COMMON.DMSOBJECTS', kinds: countable('DMS') },
  { title: 'COMMON.ERPOBJECTS', kinds: countable('ERP') },
]

/** The key in the user's stored selection of kinds. */
export const keyOf = ({ entity, documentClass }: Kind) => (documentClass ? `${entity}(${documentClass})` : entity)

export const kindName = ({ entity, documentClass }: Kind) => documentClass || entityName(entity, 2)

/** The kinds of a section, sorted by name, with one entry for each document class. */
export const kindsOf = (kinds: readonly Kind[], documentClasses: readonly string[], language: string) =>
  kinds
    .flatMap((kind) =>
      kind.entity === 'document' ? [kind, ...documentClasses.map((name) => ({ ...kind, documentClass: name }))] : kind,
    )
    .sort((one, other) => kindName(one).localeCompare(kindName(other), language))

export interface Shown {
  from: DateTime
  to: DateTime
  /** The name of the current period, such as "currentWeek". A link with it also works tomorrow. */
  preset?: string
  /** The users whose records count. Undefined means all users. */
  people?: readonly { id: number; displayName?: string | null }[]
}

export const overviewFilter = ({ entity, documentClass }: Kind, shown: Shown): DataFilter => [
  ...(alwaysFiltered[entity] ?? []),
  ...(entity === 'document' ? [{ infoWindowName: { $eq: documentClass } }] : []),
  ...dateConditions(recordKinds[entity].date!, shown.from.toISO(), shown.to.toISO()),
  ...(shown.people ? [{ [`${recordKinds[entity].user}Id`]: { $in: shown.people.map(({ id }) => id) } }] : []),
]

/** A link to the list with the same records. */
export function hrefOf({ entity, documentClass }: Kind, { from, to, preset, people }: Shown) {
  const period = preset
    ? { startDate: preset, endDate: null }
    : { startDate: from.toUTC().toISO(), endDate: to.toUTC().toISO() }
  const chosen = people?.map(({ id, displayName }) => ({ id: String(id), displayName }))
  const settings = buildListPrefilter(entity, { date: { value: period }, ...(chosen && { user: { value: chosen } }) })
  return listLink(entity, { variant: documentClass, filter: settings?.filter })
}
