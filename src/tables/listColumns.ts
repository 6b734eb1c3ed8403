import { customFieldValue, TABLE_CUSTOM_FIELD_TYPES } from '../data/customFields.tsx'
import { type CustomFieldInfo, customFieldKey } from '../data/customFieldsContext.ts'
import { fieldsOfRights } from '../data/permissions.ts'
import { type AnyShape, mergeShapes } from '../data/request.ts'
import { setAt, valueAt } from '../lib/paths.ts'
import { type EntityType, entityDefinitions } from '../model/index.ts'
import {
  type Column,
  type FilterWithOptions,
  type ListCard,
  type RowDisplayModifiers,
  standardCellOf,
  type TableRecord,
} from './columns.ts'
import type { ListDefinition } from './defineList.ts'

/** The column of a custom field. */
export function customFieldColumn(field: CustomFieldInfo): Column {
  const { fieldType, options: fieldOptions, name: title } = field
  return {
    id: customFieldKey(field),
    title,
    accessor: (record) => customFieldValue(record, field),
    width: 120,
    cell: { type: 'Custom', fieldType, fieldOptions },
    filter: customFieldFilters[fieldType],
    sortable: true,
    hidden: true,
    group: 'MASK.INDIVIDUAL',
  }
}
const customFieldFilters: Partial<Record<string, FilterWithOptions>> = {
  TEXT: { type: 'Search' },
  RADIO: { type: 'Search' },
  NUMERIC: { type: 'Number' },
  DATE_TYPE: { type: 'Date' },
  CHECK: { type: 'Check' },
  COMBO: { type: 'Picker', entity: 'customField' },
}

/** Never shown. If the user opens a list from a widget, the conditions of the widget are the filter of this column. */
export const widgetColumn: Column = {
  id: 'widget',
  title: 'FILTERS.AS_IN_WIDGET',
  accessor: () => undefined,
  filter: 'Conditions',
  hidden: true,
  fixed: true,
  groupable: false,
}

/** Adds the columns that every list has: one for each custom field that holds a value, and `widgetColumn`. */
export const withCommonColumns = (columns: readonly Column[], customFields: CustomFieldInfo[]): readonly Column[] => [
  ...columns,
  ...customFields.filter(({ fieldType }) => TABLE_CUSTOM_FIELD_TYPES.includes(fieldType)).map(customFieldColumn),
  widgetColumn,
]

const pathOf = ({ accessor, id }: Column) => (typeof accessor === 'function' ? undefined : (accessor ?? id))

/** The fields that a column reads: its value and what its cell needs besides. */
function fieldsOf(column: Column, entity: EntityType): (string | undefined)[] {
  if (typeof column.accessor === 'function') return ['customFieldList.key', 'customFieldList.value']
  const { cell } = column
  const { currencyField, courseField, spanEnd, fileName } = (typeof cell === 'object' ? cell : {}) as Record<
    string,
    string | undefined
  >
  const isWholeDay =
    standardCellOf(column) === 'Date' && entityDefinitions[entity].fieldDefinitions.isWholeDay
      ? 'isWholeDay'
      : undefined
  // The index in a list is not a field.
  return [pathOf(column)?.replace(/\.\d*(?=\.)/g, ''), currencyField, courseField, spanEnd, fileName, isWholeDay]
}

/** The fields that a list requests: those that its columns, card, row rules and rights read, and its own `fields`. */
export function requestFields(
  { entity, card, rowRules = [], readMark, fields }: ListDefinition,
  columns: readonly Column[],
): AnyShape {
  const paths = [
    ...[...columns, ...(card?.extra ?? [])].flatMap((column) => fieldsOf(column, entity)),
    ...rowRules.flatMap(({ when }) => Object.keys(when)),
    readMark?.field,
    readMark?.owner,
  ]
  const shape = checkedShape(toTree(paths.filter((path) => !!path) as string[]), entity, fields)
  return mergeShapes(mergeShapes(shape, fieldsOfRights(entity)), fields)
}

interface Tree {
  [field: string]: Tree | null
}

function toTree(paths: string[]): Tree {
  const tree: Tree = {}
  for (const path of paths) setAt(tree, path, valueAt(tree, path) ?? null)
  return tree
}

/** Builds the request. Throws for fields that the model does not have, adds ids, and asks each member of a union. */
function checkedShape(tree: Tree, entity: EntityType, given: AnyShape = {}): AnyShape {
  const { fieldDefinitions } = entityDefinitions[entity]
  const shape: Record<string, AnyShape | null> = fieldDefinitions.id ? { id: null } : {}
  for (const [name, wanted] of Object.entries(tree)) {
    const field = fieldDefinitions[name]
    if (!field) throw new Error(`Field ${name} not found in entity ${entity}`)
    // A column may show a whole record. The list's own `fields` define what is requested of it.
    if (field.entity && !wanted && given[name]) continue
    if (field.entity && !wanted)
      throw new Error(`Expected to receive object config for relation field ${name} of ${entity}`)
    if (!field.entity && wanted) throw new Error(`Expected to receive null for scalar field ${name} of ${entity}`)
    if (!field.entity || !wanted) shape[name] = null
    else if (typeof field.entity === 'string') shape[name] = checkedShape(wanted, field.entity)
    else shape[name] = Object.fromEntries(field.entity.map((member) => [member, checkedShape(wanted, member)]))
  }
  return shape
}

/** The ids of the columns that have a place on a card. */
export const placesOf = ({ icon, title, second = [], above, below = [], content }: ListCard) =>
  [icon, title, ...second, above, ...below, content].filter((id) => id !== undefined)

/** The columns behind the cards. Those without a place on the card are lines that the user can add. */
export function cardColumns(card: ListCard, columns: readonly Column[]): Column[] {
  const placed = placesOf(card)
  return [
    ...(card.extra ?? []).map((column) => ({ ...column, sortable: false, groupable: false, fixed: true })),
    ...columns.map((column) =>
      placed.includes(column.id) ? { ...column, hidden: false, fixed: true } : { ...column, hidden: true },
    ),
  ]
}

/** The look of a row: from the rules of the list, and a mark for the user's own unread records. */
export function rowFlags(
  record: TableRecord,
  { rowRules = [], readMark }: Pick<ListDefinition, 'rowRules' | 'readMark'>,
  userId: unknown,
): RowDisplayModifiers {
  const flags: RowDisplayModifiers = {}
  for (const { when, look } of rowRules)
    if (Object.entries(when).every(([path, wanted]) => isValue(valueAt(record, path), wanted))) flags[look] = true
  if (readMark && isUnreadBy(userId, record, readMark)) flags.isUnread = true
  return flags
}

/** A missing value counts as false. */
const isValue = (actual: unknown, wanted: unknown) =>
  typeof wanted === 'boolean' ? !!actual === wanted : actual === wanted

export const isUnreadBy = (
  userId: unknown,
  record: TableRecord,
  { field, owner }: NonNullable<ListDefinition['readMark']>,
) => valueAt(record, field) === false && valueAt(record, owner) === userId
