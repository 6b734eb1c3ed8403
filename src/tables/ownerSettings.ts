import { translateFilters } from '../data/request.ts'
import type { EntityType } from '../model/index.ts'
import { descriptionOf } from '../model/kinds.ts'
import { ObjectTypeByEntity } from '../model/objectTypes.ts'
import { type EnumerationName, enumerations, enumerationText } from '../pickers/enumerations.tsx'
import type { SectionEntity } from '../ui/screens/sections.ts'
import type { NamedConditions } from './filters/filterTypes.ts'
import { widgetColumn } from './listColumns.ts'
import { buildListPrefilter } from './listSettings.ts'

/** The customer, supplier or project whose records a list shows. */
export interface ListOwner {
  type: SectionEntity
  id: number
  name?: string | null
  childProjects?: readonly { id: number; name: string | null }[] | null
}

/** Whether a project also shows the records of its sub-projects. */
export const isFiledBelow = (entity: EntityType) => !['inboundInvoice', 'project'].includes(entity)

/** Lists of these kinds hide closed records unless a filter includes them. */
const statuses: Partial<Record<EntityType, EnumerationName>> = { ticket: 'ticketStatus', task: 'taskStatus' }

/** Some lists load their records as another entity, which lacks some of the fields. */
function isKnownToList(entity: EntityType, { conditions }: Partial<NamedConditions> = {}) {
  try {
    translateFilters(conditions, descriptionOf(entity)?.listedAs?.entity ?? entity)
    return true
  } catch {
    return false
  }
}

/**
 * The settings of a list that shows the records of one owner, including closed ones. Null if the list cannot be filtered
 * by the owner or the conditions of the widget: it would show too many records.
 */
export function settingsOfOwner(
  entity: EntityType,
  { type, id, name, childProjects }: ListOwner,
  { contact, widget }: { contact?: { id: number; name?: string | null }; widget?: NamedConditions } = {},
) {
  const owners = [{ id, name }, ...(isFiledBelow(entity) ? (childProjects ?? []) : [])]
  // Customers and suppliers can have the same id, and so can their contacts.
  const businessPartnerType = ObjectTypeByEntity[type]
  const owner = {
    [type]: { value: owners.map(({ id, name }) => ({ id, name, displayName: name, businessPartnerType })) },
  }
  // The list of incoming invoices has no column for projects.
  const isUnknown = type === 'project' && entity === 'inboundInvoice'
  if (isUnknown || !isKnownToList(entity, widget) || !buildListPrefilter(entity, owner)) return null
  const status = statuses[entity]
  const settings = buildListPrefilter(entity, {
    ...owner,
    ...(contact && {
      contact: { value: [{ id: String(contact.id), displayName: contact.name, businessPartnerType }] },
    }),
    ...(status && {
      status: { value: enumerations[status].values.map((id) => ({ id, name: enumerationText(status, id) })) },
    }),
  })
  // Otherwise the user's own setting applies, which hides closed projects.
  const withClosed = entity === 'project' ? [{ id: 'projectStatus.closedStatus', value: false }] : []
  const ofWidget = widget?.conditions.length ? [{ id: widgetColumn.id, value: widget }] : []
  return { filter: [...(settings?.filter ?? []), ...withClosed, ...ofWidget] }
}
