import { customFieldValue, TABLE_CUSTOM_FIELD_TYPES } from '../data/customFields.tsx'
import { type CustomFieldInfo, customFieldKey } from '../data/customFieldsContext.ts'
import { fieldsOfRights } from '../data/permissions.ts'
import type { AnyShape } from '../data/request.ts'
import { setAt, valueAt } from '../lib/paths.ts'
import { type EntityType, entityDefinitions } from '../model/index.ts'
import type { ListDefinition } from './defineList.ts'
import type { TableRecord } from './grid/types.ts'
import {
  type CardLine,
  type Column,
  type ListCard,
  type ListFilter,
  type RowDisplayModifiers,
  standardCellOf,
} from './schema.ts'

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
const customFieldFilters: Partial<Record<string, ListFilter>> = {
  TEXT: { type: 'Search' },
  RADIO: { type: 'Search' },
  NUMERIC: { type: 'Number' },
  DATE_TYPE: { type: 'Date' },
  CHECK: { type: 'Check' },
  COMBO: { type: 'Picker', entity: 'customField' },
}

/** Adds a column for each custom field that holds a value. */
export const withCustomFields = (columns: readonly Column[], customFields: CustomFieldInfo[]): readonly Column[] => {
  const listable = customFields.filter(({ fieldType }) => TABLE_CUSTOM_FIELD_TYPES.includes(fieldType))
  return listable.length > 0 ? [...columns, ...listable.map(customFieldColumn)] : columns
}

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
    ...Object.keys(fieldsOfRights(entity)),
  ]
  return mergeShapes(checkedShape(toTree(paths.filter((path) => !!path) as string[]), entity, fields), fields)
}

function mergeShapes(shape: AnyShape, more: AnyShape = {}): AnyShape {
  const merged: Record<string, AnyShape[string]> = { ...shape }
  for (const [name, wanted] of Object.entries(more)) {
    const present = merged[name]
    merged[name] = present && wanted ? mergeShapes(shapeOf(present), shapeOf(wanted)) : (wanted ?? present ?? null)
  }
  return merged
}
const shapeOf = (shape: AnyShape | readonly [AnyShape]) => (Array.isArray(shape) ? shape[0] : shape) as AnyShape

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

/** Completes a card: the list's own lines, then one line for each column that has no place yet. */
export function completeCard(card: ListCard, columns: readonly Column[], isHidden: (column: Column) => boolean) {
  const hidden = columns.filter(isHidden).map(({ id }) => id)
  const lines: readonly CardLine[] = (card.lines ?? []).filter(
    (line) => !line.columns.some((id) => hidden.includes(id)),
  )
  const placed = [...slotsOf(card), ...hidden, ...lines.flatMap((line) => line.columns)]
  const others = columns.filter(({ id }) => !placed.includes(id))
  const ownLines = others.map(({ id, title = '' }): CardLine => ({ key: id, title, columns: [id] }))
  return { ...card, lines: [...lines, ...ownLines] }
}

const slotsOf = ({ icon, secondaryIcons = [], title, content }: ListCard) =>
  [icon, ...secondaryIcons, title, content].filter((id): id is string => !!id)

/** The columns behind the cards. A line is shown while the column with its key as id is visible. */
export function cardColumns(card: ReturnType<typeof completeCard>, columns: readonly Column[]): Column[] {
  const { extra = [], lines } = card
  const present = (ids: readonly string[]) => [...extra, ...columns].filter(({ id }) => ids.includes(id))
  const onCardsOnly = { sortable: false, groupable: false, filter: undefined, width: 0 }
  const all: Column[] = [
    ...present(slotsOf(card)).map((column) => ({ ...column, fixed: true })),
    ...lines
      .filter(({ key, columns }) => columns.length !== 1 || columns[0] !== key)
      .map(({ key: id, title, hidden }) => ({ ...onCardsOnly, id, title, hidden, accessor: () => undefined })),
    ...extra.map((column) => ({ ...column, ...onCardsOnly, fixed: true })),
    ...present(lines.flatMap((line) => line.columns)).map((column) => ({ ...column, hidden: true })),
  ]
  // A later column replaces an earlier one with the same id and takes its position.
  return [...new Map(all.map((column) => [column.id, column])).values()]
}

/** The look of a row: from the rules of the list, and bold for the user's own unread records. */
export function rowFlags(
  record: TableRecord,
  { rowRules = [], readMark }: Pick<ListDefinition, 'rowRules' | 'readMark'>,
  userId: unknown,
): RowDisplayModifiers {
  const flags: RowDisplayModifiers = {}
  for (const { when, look } of rowRules)
    if (Object.entries(when).every(([path, wanted]) => isValue(valueAt(record, path), wanted))) flags[look] = true
  if (readMark && isUnreadBy(userId, record, readMark)) flags.isBold = true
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
