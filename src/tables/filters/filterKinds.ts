import { DateTime, type DateTimeUnit } from 'luxon'
import type { DataFilter, FilterCondition } from '../../data/request.ts'
import { formatNumber, numberToEdit } from '../../i18n/numbers.ts'
import { findText, t } from '../../i18n/texts.ts'
import { type EntityType, entityDefinitions } from '../../model/index.ts'
import { enumerations, enumerationText } from '../../pickers/enumerations.tsx'
import type { ColumnFilterEntry } from '../grid/types.ts'
import {
  dateConditions,
  toBooleanFilter,
  toBooleanNumberFilter,
  toIdsFilter,
  toNumberRangeFilter,
} from './conditions.ts'
import { type DateRange, formatDateFilterLabel, isDateRangePreset, toDate } from './dateRange.ts'
import {
  enumerationOf,
  type FilterChoice,
  type FilterColumn,
  FilterType,
  type NamedConditions,
  type NumberRange,
  type TableFilterValue,
} from './filterTypes.ts'

/** Defines one kind of filter, except for its editor. */
// biome-ignore lint/suspicious/noExplicitAny: each kind has a value of its own
interface FilterKind<Value = any> {
  /** The conditions for the server; empty if the value does not restrict anything. */
  conditions: (path: string, value: Value, entity?: EntityType) => DataFilter
  /** The text after the column's title in the chip. */
  label: (value: Value, column: FilterColumn) => string | undefined
  isEmpty: (value: Value) => boolean
  /** Converts the value for list settings. Without it they contain the whole filter. */
  store?: (value: Value) => unknown
  /** Restores a stored value; undefined if it is not valid for this kind. */
  restore: (stored: unknown) => Value | undefined
}

const one = (path: string, condition: FilterCondition | undefined): DataFilter =>
  condition && Object.keys(condition).length > 0 ? [{ [path]: condition }] : []

const search: FilterKind<string> = {
  conditions: (path, text) => (text.trim() ? [{ [path]: { $eq: `%${text.trim()}%` } }] : []),
  label: (text) => text,
  isEmpty: (text) => !text.trim(),
  store: (text) => text,
  restore: (stored) => (typeof stored === 'string' && stored.trim() ? stored : undefined),
}

const closedStatus: FilterKind<boolean> = {
  conditions(path, hideClosed, entity) {
    if (!hideClosed) return []
    return entity === 'project' ? openProjects : [{ [path]: { $eq: 0 } }]
  },
  label: (hideClosed, { filterParams }) => {
    const key = filterParams?.closedTextKey ?? ''
    return findText(hideClosed ? key : key.replace('HIDE_CLOSED', 'SHOW_ALL'))
  },
  isEmpty: (hideClosed) => !hideClosed,
  store: (hideClosed) => hideClosed,
  restore: Boolean,
}

const openProjects: DataFilter = [
  { $or: [{ projectStatusId: { $eq: null } }, { 'projectStatus.closedStatus': { $eq: 0 } }] },
]

const date: FilterKind<DateRange> = {
  conditions: (path, { startDate, endDate }) => dateConditions(path, startDate, endDate),
  label: ({ startDate, endDate }) => formatDateFilterLabel(startDate, endDate),
  isEmpty: ({ startDate, endDate }) => !startDate && !endDate,
  store: ({ startDate, endDate }) => ({ startDate: startDate ?? null, endDate: endDate ?? null }),
  restore(stored) {
    const { startDate, endDate } = record(stored)
    const range = { startDate: restoreBound(startDate, 'startOf'), endDate: restoreBound(endDate, 'endOf') }
    const isEndUsed = !isDateRangePreset(startDate)
    if (isLost(startDate, range.startDate) || (isEndUsed && isLost(endDate, range.endDate))) return undefined
    return range.startDate || range.endDate ? range : undefined
  },
}

/** A link may name a whole period instead of a date: "month" is the month in which the link is opened. */
function restoreBound(stored: unknown, edge: 'startOf' | 'endOf') {
  if (typeof stored !== 'string') return null
  if (edge === 'startOf' && isDateRangePreset(stored)) return stored
  if (['day', 'week', 'month', 'year'].includes(stored))
    return DateTime.now()
      [edge](stored as DateTimeUnit)
      .toJSDate()
  return toDate(stored)?.toJSDate() ?? null
}

/** Whether a column shows a number as it is stored, such as the number of a receipt. */
export const isBareNumber = ({ cellType = 'Text' }: FilterColumn) => ['Text', 'Default', 'Number'].includes(cellType)

const numberRange: FilterKind<NumberRange> = {
  conditions: (path, { from, to }) => one(path, toNumberRangeFilter(from, to)),
  label: ({ from, to }, column) => formatNumberRangeLabel(from, to, !isBareNumber(column)),
  isEmpty: ({ from, to }) => from == null && to == null,
  store: ({ from, to }) => ({ from: from ?? null, to: to ?? null }),
  restore(stored) {
    const { from, to } = record(stored)
    const range = { from: toNumber(from), to: toNumber(to) }
    return numberRange.isEmpty(range) || isLost(from, range.from) || isLost(to, range.to) ? undefined : range
  },
}

/** The value is stored in days. Columns that show hours also show hours in the chip. */
const requiredTime: FilterKind<NumberRange> = {
  ...numberRange,
  label({ from, to }, { cellParams }) {
    const factor = cellParams?.convertTo === 'hours' ? 8 : 1
    return formatNumberRangeLabel(from == null ? from : from * factor, to == null ? to : to * factor)
  },
}

/** A stored choice can have its name in another language, so fixed values get their current name. */
function nameOf({ id, displayName, name }: FilterChoice, { filterType }: FilterColumn) {
  if (id === null) return t('COMMON.BLANK')
  if (typeof id === 'boolean') return t(`BOOLEAN_FILTER.${id}`)
  const enumeration = filterType === 'emailKind' ? 'eMailKind' : filterType && enumerationOf[filterType]
  return enumeration ? enumerationText(enumeration, id) : (displayName ?? name)
}

const choices: FilterKind<FilterChoice[]> = {
  conditions(path, chosen) {
    const all = [chosen].flat()
    const known = all.filter(({ id }) => id !== null)
    if (known.length === all.length) return one(path, toIdsFilter(all))
    // The server never matches null in a list of values, so it needs its own condition.
    return [{ $or: [{ [path]: { $eq: null } }, ...(known.length ? one(path, toIdsFilter(known)) : [])] }] as DataFilter
  },
  label: (chosen, column) => {
    const [first] = chosen
    const name = chosen.length === 1 && first && nameOf(first, column)
    return name || `${chosen.length || 1} ${t('COMMON.CHOSEN')}`
  },
  isEmpty: (chosen) => !chosen?.length,
  store: (chosen) =>
    [chosen].flat().map(({ id, name, displayName, __typename, businessPartnerType }) => ({
      id,
      name,
      displayName,
      __typename,
      businessPartnerType,
    })),
  restore(stored) {
    const chosen = [stored].flat()
    return chosen.length > 0 && chosen.every((item) => record(item).id !== undefined)
      ? (chosen as FilterChoice[])
      : undefined
  },
}

const partnerTypes: Record<string, string> = { Kunde: 'KUNDE', Lieferant: 'LIEFERANT' }

/** Returns "KUNDE" or "LIEFERANT". */
export const companyKind = ({ __typename = '', businessPartnerType }: FilterChoice) =>
  businessPartnerType ?? partnerTypes[__typename]

/**
 * Customers and suppliers have separate number ranges, and so do their contacts. A company or contact is identified by
 * number and kind.
 */
const picked: FilterKind<FilterChoice[]> = {
  ...choices,
  conditions(path, chosen, entity) {
    const kindField = kindFieldOf(path, entity)
    const ofKind = kindField ? [chosen].flat().filter(companyKind) : []
    if (!kindField || !ofKind.length) return choices.conditions(path, chosen)
    const others = [chosen].flat().filter((choice) => !companyKind(choice))
    const isChosen = (choice: FilterChoice) => ({
      $and: [{ [path]: { $eq: choice.id } }, { [kindField]: { $eq: companyKind(choice) } }],
    })
    return [
      { $or: [...ofKind.map(isChosen), ...(others.length ? choices.conditions(path, others) : [])] },
    ] as DataFilter
  },
}

/** The field that says whether the company or contact at a path belongs to a customer or a supplier. */
function kindFieldOf(path: string, entity?: EntityType): string | undefined {
  if (!entity) return undefined
  const { fieldDefinitions } = entityDefinitions[entity]
  const [place] = /^(additionalAddress\d|businessPartner|contact)/.exec(path) ?? []
  if (!place) {
    const [link = '', ...rest] = path.split('.')
    const linked = fieldDefinitions[link]?.entity
    const field = typeof linked === 'string' ? kindFieldOf(rest.join('.'), linked as EntityType) : undefined
    return field && `${link}.${field}`
  }
  const field = place.startsWith('additionalAddress') ? `${place}CompanyType` : 'businessPartnerType'
  return field in fieldDefinitions ? field : undefined
}

const conditions: FilterKind<NamedConditions> = {
  conditions: (_, { conditions }) => conditions,
  label: ({ name }) => name,
  isEmpty: () => false,
  store: (value) => value,
  restore(stored) {
    const { name, conditions } = record(stored)
    return Array.isArray(conditions) && conditions.length > 0 ? { name: String(name ?? ''), conditions } : undefined
  },
}

/** For kinds whose whole filter is written to the address. */
const { store: _, ...storedWhole } = choices

const yesNo = (condition: (chosen: FilterChoice[]) => FilterCondition | undefined): FilterKind<FilterChoice[]> => ({
  ...choices,
  conditions: (path, chosen) => one(path, condition(chosen)),
})

const travelStates: Record<string, DataFilter> = {
  parked: [{ 'travelExpenses.closedByuserid': { $eq: 0 } }],
  closed: [{ 'travelExpenses.insertionREDate': { $eq: null } }, { 'travelExpenses.closedByuserid': { $ne: 0 } }],
  booked: [{ 'travelExpenses.insertionREDate': { $ne: null } }, { 'travelExpenses.closedByuserid': { $ne: 0 } }],
}

export const filterKinds: Record<FilterType, FilterKind> = {
  closedStatus,
  date,
  number: numberRange,
  requiredTime,
  search,
  picker: picked,
  emailKind: {
    ...choices,
    label: (chosen, column) =>
      choices.label(
        chosen.filter(({ id }: FilterChoice) => enumerations.eMailKind.values.includes(String(id))),
        column,
      ),
  },
  boolean: yesNo(toBooleanFilter),
  booleanNumber: yesNo(toBooleanNumberFilter),
  ticketStatus: choices,
  ticketPriority: choices,
  taskStatus: choices,
  eInvoiceFormat: choices,
  vacationKind: choices,
  SalesOpportunitiesStatusPicker: choices,
  paymentStatus: choices,
  accountingStatus: choices,
  permitStatus: choices,
  invoiceKind: choices,
  dueDateClassified: choices,
  conditions,
  ObjectType: storedWhole,
  SalesOpportunitiesGroupPicker: storedWhole,
  ChronoContactPicker: {
    ...storedWhole,
    conditions() {
      throw new Error('ChronoContactPicker is not implemented as a generic filter.')
    },
  },
  Check: {
    conditions: (path, checked) => one(path, checked && { $eq: 'true' }),
    label: () => t('FILTERS.CHECKED_ITEMS_ONLY'),
    isEmpty: (checked) => !checked,
    restore: (stored) => (String(stored) === 'true' ? 'true' : undefined),
  },
  TravelReceiptStatus: {
    conditions: (_, status) => travelStates[status] ?? [],
    label: (status) => findText(`COMMON.TRAVELRECEIPTS_STATUS_${String(status).toUpperCase()}`),
    isEmpty: (status) => !status,
    restore: (stored) => (typeof stored === 'string' && stored in travelStates ? stored : undefined),
  },
  unknown: {
    conditions(path) {
      throw new Error(`The list cannot be filtered by ${path}.`)
    },
    label: () => undefined,
    isEmpty: () => false,
    store: (value) => value,
    restore: () => undefined,
  },
}

const kindOf = (type: FilterType | undefined) => {
  const kind = type && filterKinds[type]
  if (!kind) throw new Error(`Unknown filter type ${type}`)
  return kind
}

export const filterConditions = (path: string, { filterType, value }: TableFilterValue, entity?: EntityType) =>
  kindOf(filterType).conditions(path, value, entity)

/** Whether there are filters to remove. The one for closed records can only be changed: the list restores it. */
export const areRemovable = (filters: readonly ColumnFilterEntry[]) =>
  filters.some(({ value }) => value.filterType !== FilterType.ClosedStatus)

const isUnreadable = ({ filterValue }: FilterColumn) => filterValue?.filterType === FilterType.Unknown

export const getFilterLabel = (column: FilterColumn) =>
  (!isUnreadable(column) && kindOf(column.filterType).label(column.filterValue?.value, column)) || ''

/** The label of an active filter's chip. */
export const getFilterChipLabel = (column: FilterColumn) =>
  column.filterType === 'closedStatus' ? getFilterLabel(column) : `${column.title}: ${getFilterLabel(column) || '?'}`

/** An unreadable filter is not empty: the list refuses it until the user removes it. */
export const isFilterValueEmpty = (column: FilterColumn) =>
  !isUnreadable(column) &&
  (column.filterValue?.value == null || kindOf(column.filterType).isEmpty(column.filterValue.value))

function formatNumberRangeLabel(from: NumberRange['from'], to: NumberRange['to'], isAmount = true) {
  const [least, most] = [from, to].map((bound) =>
    isAmount ? formatNumber(bound, { minimum: 0 }) : numberToEdit(bound),
  )
  if (least && most) return `${least} - ${most}`
  if (least) return `${t('COMMON.TIME_FROM')} ${least}`
  return most ? `${t('COMMON.TIME_UNTIL')} ${most}` : undefined
}

/** Converts a filter for list settings. */
export function serializeFilter({ value, filterType, readOnly }: TableFilterValue) {
  const { store } = kindOf(filterType)
  return { value: store ? store(value) : { value, filterType, readOnly }, ...(readOnly && { readOnly }) }
}

/**
 * Restores a filter from an address, a saved filter or a widget. Returns undefined if it restricts nothing. One that
 * cannot be read becomes unknown, so that it is refused: without its condition a list would show too much.
 */
export function restoreFilter(
  stored: { value?: unknown; readOnly?: unknown },
  kind: FilterType | undefined,
): TableFilterValue | undefined {
  const whole = record(stored.value)
  const content = 'filterType' in whole ? whole.value : stored.value
  const value = kind && filterKinds[kind]?.restore(content)
  const fixed = stored.readOnly === true && { readOnly: true }
  if (kind && value !== undefined) return { value, filterType: kind, ...fixed }
  return kind && isBlank(content) ? undefined : { value: stored.value, filterType: FilterType.Unknown, ...fixed }
}

/** Whether a stored value restricts nothing, such as a range without bounds. */
function isBlank(stored: unknown): boolean {
  if (typeof stored === 'string') return !stored.trim()
  if (Array.isArray(stored)) return !stored.length
  return stored == null || stored === false || (typeof stored === 'object' && Object.values(stored).every(isBlank))
}

/** Whether a bound was stored but could not be restored. */
const isLost = (stored: unknown, restored: unknown) => restored === null && !isBlank(stored)

const record = (value: unknown) => (typeof value === 'object' && value ? value : {}) as Record<string, unknown>
const toNumber = (value: unknown) => {
  const number = typeof value === 'string' ? Number.parseFloat(value) : value
  return typeof number === 'number' && Number.isFinite(number) ? number : null
}
