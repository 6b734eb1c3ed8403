import lzString from 'lz-string'
import { isCustomField } from '../data/customFieldsContext.ts'
import { entityName, findText } from '../i18n/texts.ts'
import { reportProblem } from '../lib/invariant.ts'
import { type EntityType, entityDefinitions } from '../model/index.ts'
import { descriptionOf } from '../model/kinds.ts'
import { type Column, filterOf } from './columns.ts'
import { restoreFilter, serializeFilter } from './filters/filterKinds.ts'
import { FilterType } from './filters/filterTypes.ts'
import type { ColumnSort, TableInputs, TableState } from './grid/types.ts'

/** The filters and the sort order of a list, as stored in addresses and saved filters. */
interface ListSettings {
  filter?: StoredFilter[]
  sort?: ColumnSort[]
}

interface StoredFilter {
  /** The id of the column. */
  id: string
  value?: unknown
  /** The user can neither change nor remove the filter. */
  readOnly?: true
}

export const encodeListSettings = (settings: ListSettings) =>
  lzString.compressToEncodedURIComponent(JSON.stringify(settings))

/** The encoded settings in an address. An unescaped plus sign arrives as a space. */
export const settingsIn = (query: URLSearchParams) => query.get('settings')?.replaceAll(' ', '+') ?? ''

/** Decodes list settings. Skips invalid entries, and returns null if the text cannot be decoded. */
export function decodeListSettings(text: string): ListSettings | null {
  try {
    const settings: unknown = JSON.parse(lzString.decompressFromEncodedURIComponent(text))
    if (typeof settings !== 'object' || !settings || Array.isArray(settings)) return null
    const { filter, sort } = settings as Record<string, unknown>
    return {
      ...(Array.isArray(filter) && { filter: filter.filter(hasId) as StoredFilter[] }),
      ...(Array.isArray(sort) && { sort: sort.filter(hasId).map(({ id, desc }) => ({ id, desc: desc === true })) }),
    }
  } catch {
    return null
  }
}

/** Stands for the filters of a text that cannot be decoded. No list has this column, so every list refuses it. */
export const UNREADABLE = 'unreadable'

/** Decodes list settings, such as those of a truncated link, so that a list refuses them if they are damaged. */
export const decodeOrRefuse = (text: string): ListSettings =>
  text ? (decodeListSettings(text) ?? { filter: [{ id: UNREADABLE, value: text }] }) : {}

const hasId = (entry: unknown): entry is { id: string; desc?: unknown } =>
  typeof (entry as { id?: unknown } | null)?.id === 'string'

/** The part of a table's state that is stored in the address. */
export function toListSettings({ filters, sortBy }: Pick<TableState, 'filters' | 'sortBy'>): ListSettings {
  return {
    ...(filters.length > 0 && {
      filter: filters.map(({ id, value }) => ({ id, ...serializeFilter(value) }) as StoredFilter),
    }),
    ...(sortBy.length > 0 && { sort: sortBy.map(({ id, desc }) => ({ id, desc })) }),
  }
}

interface Meaning {
  /** Applies if the settings contain no sort order. */
  defaultSort?: TableInputs['defaultSort']
  hidesClosed: boolean
}

/**
 * Applies settings to the columns of a list. A condition that cannot be read or is on an unknown column stays, so that
 * the list refuses it instead of showing too much.
 */
export function readListSettings(
  { filter = [], sort = [] }: ListSettings,
  columns: readonly Column[],
  { defaultSort, hidesClosed }: Meaning,
): Pick<TableState, 'filters' | 'sortBy'> {
  const closed = columns.find((column) => filterOf(column) === 'ClosedStatus')
  const isSaid = !closed || filter.some(({ id }) => id === closed.id)
  const filters = [...filter, ...(isSaid ? [] : [{ id: closed.id, value: hidesClosed }])].flatMap((stored) => {
    const kind = columns.filter(({ id }) => id === stored.id).map(filterOf)[0]
    const value = restoreFilter(stored, kind && FilterType[kind])
    return value ? [{ id: stored.id, value }] : []
  })
  const known = sort.filter((entry) => columns.some(({ id, sortable }) => sortable && id === entry.id))
  const standard = columns.find(({ id, accessor = id }) => defaultSort && accessor === defaultSort.field)
  const atFirst = standard ? [{ id: standard.id, desc: defaultSort!.direction === 'DESCENDING' }] : []
  return { filters, sortBy: known.length > 0 ? known : atFirst }
}

/**
 * Whether the settings refer to custom fields. These must be loaded first: without their conditions the list would show
 * too much.
 */
export const namesCustomFields = ({ filter = [], sort = [] }: ListSettings) =>
  [...filter, ...sort].some(({ id }) => isCustomField(id))

interface ListLinkOptions extends ListSettings {
  /** The name of a document class. */
  variant?: string
  /** Replaces the entity's name above the list. */
  title?: string
  /** The path of the record page in which the list opens, for example "/customers/12". */
  within?: string
}

/** What the list of an entity is called, in menus and above it. */
export const listName = (entity: string) => findText(`LIST.${entity.toUpperCase()}.TITLE`) ?? entityName(entity, 2)

/** The address segment of an entity. Documents include their class: "document(Vertrag)". */
export const segmentOf = (entity: EntityType, variant?: string) =>
  variant ? `${entity}(${encodeURIComponent(variant)})` : entity

/** The address of a list within the tenant, with filters and sort order. */
export function listLink(entity: EntityType, { variant, title, within = '/more', filter, sort }: ListLinkOptions = {}) {
  const query = new URLSearchParams({
    ...(title && { customizedTitle: title }),
    ...((filter?.length || sort?.length) && { settings: encodeListSettings({ filter, sort }) }),
  })
  return `${within}/entity/${segmentOf(entity, variant)}${query.size > 0 ? `?${query}` : ''}`
}

type Init = Partial<
  Record<'customer' | 'supplier' | 'project' | 'contact' | 'user' | 'status' | 'date', Omit<StoredFilter, 'id'>>
>

/**
 * Returns the filters that limit a list to a customer, a project or a user, for example. Each is on the column that
 * this entity has for it.
 */
export function buildListPrefilter(entity: EntityType, init: Init): ListSettings | null {
  const kind = descriptionOf(entity)
  const has = (field: string) => field in entityDefinitions[entity].fieldDefinitions
  const column = (name: keyof Init, id: string | false | undefined) => (init[name] && id ? [{ id, ...init[name] }] : [])

  const partnerColumn = has('businessPartner')
    ? 'businessPartner.data.id'
    : has('businessPartnerContactCombined') && 'businessPartnerContactCombined.businessPartner.data.id'
  const isAmbiguous = partnerColumn && init.customer && init.supplier
  if (isAmbiguous)
    reportProblem(
      'Cannot unambiguously determine business partner because both customer and supplier are present in the init object.',
    )
  const isWithoutPartner = !partnerColumn || isAmbiguous
  const contactColumn = () => {
    if (entity === 'project') return init.customer ? 'customerContact.id' : init.supplier && 'supplierContact.id'
    if (has('contact')) return 'contact.id'
    return has('businessPartnerContactCombined') && 'businessPartnerContactCombined.contact.id'
  }

  const filter = [
    ...column('customer', isWithoutPartner && has('customer') && 'customer.id'),
    ...column('supplier', isWithoutPartner && has('supplier') && 'supplier.id'),
    ...(isAmbiguous ? [] : column(init.customer ? 'customer' : 'supplier', partnerColumn)),
    ...column('project', entity === 'project' ? 'parentProject.id' : has('project') && 'project.id'),
    ...column('contact', contactColumn()),
    ...column('date', kind?.listedAs?.date ?? kind?.date ?? undefined),
    ...column('user', kind?.user ? `${kind.user}.id` : undefined),
    ...column('status', entity === 'ticket' ? 'status1' : has('status') && 'status'),
  ]
  return filter.length > 0 ? { filter } : null
}
