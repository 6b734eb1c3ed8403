import lzString from 'lz-string'
import { isCustomField } from '../data/customFieldsContext.ts'
import { entityName, findText } from '../i18n/texts.ts'
import { reportProblem } from '../lib/invariant.ts'
import { type EntityType, entityDefinitions } from '../model/index.ts'
import { descriptionOf } from '../model/kinds.ts'
import type { ListDefinition } from './defineList.ts'
import { FilterType } from './filters/filterTypes.ts'
import { deserializeFilter, serializeFilter } from './filters/kinds.ts'
import type { ColumnSort, TableState } from './grid/types.ts'
import { type Column, filterOf } from './schema.ts'

/** The filters and the sort of a list, as addresses and saved filters carry them. */
export interface ListSettings {
  filter?: StoredFilter[]
  sort?: ColumnSort[]
}

interface StoredFilter {
  /** The column. */
  id: string
  value?: unknown
  /** The person can neither change nor remove it. */
  readOnly?: true
}

export const encodeListSettings = (settings: ListSettings) =>
  lzString.compressToEncodedURIComponent(JSON.stringify(settings))

/** The text in the parameters of an address. A blank is what a plus sign becomes that nobody escaped. */
export const settingsIn = (query: URLSearchParams) => query.get('settings')?.replaceAll(' ', '+') ?? ''

/** What such a text holds; entries of a foreign shape are left out. Null when it is no such text. */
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
const hasId = (entry: unknown): entry is { id: string; desc?: unknown } =>
  typeof (entry as { id?: unknown } | null)?.id === 'string'

/** What of a table's state an address keeps. */
export function toListSettings({ filters, sortBy }: Pick<TableState, 'filters' | 'sortBy'>): ListSettings {
  return {
    ...(filters.length > 0 && {
      filter: filters.map(({ id, value }) => ({ id, ...serializeFilter(value) }) as StoredFilter),
    }),
    ...(sortBy.length > 0 && { sort: sortBy.map(({ id, desc }) => ({ id, desc })) }),
  }
}

interface Meaning {
  /** Until somebody says otherwise. */
  defaultSort?: ListDefinition['defaultSort']
  hidesClosed: boolean
  restore?: typeof deserializeFilter
}

/** What settings mean for a list, as far as it still has the columns. */
export function readListSettings(
  { filter = [], sort = [] }: ListSettings,
  columns: readonly Column[],
  { defaultSort, hidesClosed, restore = deserializeFilter }: Meaning,
): Pick<TableState, 'filters' | 'sortBy'> {
  const closed = columns.find((column) => filterOf(column) === 'ClosedStatus')
  const isSaid = !closed || filter.some(({ id }) => id === closed.id)
  const filters = [...filter, ...(isSaid ? [] : [{ id: closed.id, value: hidesClosed }])].flatMap((stored) => {
    const kind = columns.filter(({ id }) => id === stored.id).map(filterOf)[0]
    const value = kind && restore(stored, FilterType[kind])
    return value ? [{ id: stored.id, value: { ...value, filterType: FilterType[kind] } }] : []
  })
  const known = sort.filter((entry) => columns.some(({ id, sortable }) => sortable && id === entry.id))
  const standard = columns.find(({ id, accessor = id }) => defaultSort && accessor === defaultSort.field)
  const atFirst = standard ? [{ id: standard.id, desc: defaultSort!.direction === 'DESCENDING' }] : []
  return { filters, sortBy: known.length > 0 ? known : atFirst }
}

/** Whether only the fields explain it that the customer has defined himself: without them, a list would show too much. */
export const namesCustomFields = ({ filter = [], sort = [] }: ListSettings) =>
  [...filter, ...sort].some(({ id }) => isCustomField(id))

interface ListLinkOptions extends ListSettings {
  /** The name of a document class. */
  variant?: string
  /** Stands above the list in place of the entity's name. */
  title?: string
  /** The file page in which the list opens, for example "/customers/12". */
  within?: string
}

/** What the list of an entity is called, in menus and above it. */
export const listName = (entity: string) => findText(`LIST.${entity.toUpperCase()}.TITLE`) ?? entityName(entity, 2)

/** What an address calls the records of an entity, documents by their class: "document(Vertrag)". */
export const segmentOf = (entity: EntityType, variant?: string) =>
  variant ? `${entity}(${encodeURIComponent(variant)})` : entity

/** The address of a list, within the tenant, with filters and sort already set. */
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

/** The filter that shows what belongs to a customer, a project, a user ..., on the column where this entity keeps it. */
export function buildListPrefilter(entity: EntityType, init: Init, statusColumn?: string): ListSettings | null {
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
  const contactColumn = () => {
    if (entity === 'project') return init.customer ? 'customerContact.id' : init.supplier && 'supplierContact.id'
    if (has('contact')) return 'contact.id'
    return has('businessPartnerContactCombined') && 'businessPartnerContactCombined.contact.id'
  }

  const filter = [
    ...column('customer', has('customer') && 'customer.id'),
    ...column('supplier', has('supplier') && 'supplier.id'),
    ...(isAmbiguous ? [] : column(init.customer ? 'customer' : 'supplier', partnerColumn)),
    ...column('project', entity === 'project' ? 'parentProject.id' : has('project') && 'project.id'),
    ...column('contact', contactColumn()),
    ...column('date', kind?.listedAs?.date ?? kind?.date ?? undefined),
    ...column('user', kind?.user ? `${kind.user}.id` : undefined),
    ...column('status', statusColumn ?? (entity === 'ticket' ? 'status1' : has('status') && 'status')),
  ]
  return filter.length > 0 ? { filter } : null
}
