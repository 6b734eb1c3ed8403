/*
 * Turns a list's schema into the shape of its server request, the settings of its table and card
 * columns, and the flags of its rows. For a request, the dotted paths of columns and rules are
 * nested into a tree, checked against the entity model and then merged with the list's own fields.
 * Cards take two steps: compileCard places the columns on lines, and compileCardColumns needs that
 * result to build the columns behind them. Titles are looked up while compiling, so the results
 * hold finished text rather than keys.
 */
import type { ComponentType } from 'react'
import type { AnyShape } from '../data/request.ts'
import { findText, type TextOptions } from '../i18n/texts.ts'
import { valueAt } from '../lib/paths.ts'
import { type EntityType, entityDefinitions } from '../model/index.ts'
import { DataType, FilterType } from './filters/filterTypes.ts'
import {
  type CardConfig,
  type CardInfoGroup,
  type ColumnConfig,
  type ColumnTitle,
  getColumnId,
  type RowDisplayModifiers,
  type TableSchema,
  type TableSchemaColumn,
} from './schema.ts'

/** By cell type; the footer of a type stands under its name with "Footer" behind. */
// biome-ignore lint/suspicious/noExplicitAny: cells and footers take different properties
export type CellRenderers = Record<string, ComponentType<any>>

/**
 * A column without a cell counts as Text and a component as Own. Own has no entry in cellFields,
 * so such a column asks for its accessor's field alone.
 */
export const cellTypeOf = ({ cell = 'Text' }: TableSchemaColumn) =>
  typeof cell === 'string' ? cell : typeof cell === 'object' ? (cell as { type: string }).type : 'Own'
const cellParamsOf = ({ cell }: TableSchemaColumn) =>
  typeof cell === 'object' ? (cell as { params?: Record<string, unknown> }).params : undefined

/**
 * A function cannot be turned into a path, so it gives undefined, which requestFields filters out
 * later.
 */
const textAccessor = ({ accessor, id }: TableSchemaColumn) =>
  typeof accessor === 'function' ? undefined : (accessor ?? id)

/** The fields that a column of some cell type needs besides its own. */
const cellFields: Record<string, (column: TableSchemaColumn, entity: EntityType) => (string | undefined)[]> = {
  Currency: (column) => [textAccessor(column), param(column, 'currencyField'), param(column, 'courseField')],
  // The whole-day field is added only where the entity has it, because checkedShape throws on a
  // field the model lacks.
  Date: (column, entity) => [
    textAccessor(column),
    param(column, 'spanEnd'),
    entityDefinitions[entity].fieldDefinitions.isWholeDay && 'isWholeDay',
  ],
  FileIcon: (column) => [textAccessor(column), param(column, 'fileName')],
}
/**
 * The functions in cellFields may use this although it is defined after them, since they run only
 * when requestFields calls them.
 */
const param = (column: TableSchemaColumn, name: string) => cellParamsOf(column)?.[name] as string | undefined

/** What the list asks the server for: every field that a column, a card or a row rule reads, and its own. */
export function requestFields(
  { entity, card, rowRules = [], readMark, fields }: TableSchema,
  columns: TableSchemaColumn[],
): AnyShape {
  const columnPaths = [...columns, ...(card?.virtualColumns ?? [])].flatMap((column) => {
    const needed = cellFields[cellTypeOf(column)]
    if (needed) return needed(column, entity)
    // What a function reads cannot be seen from here, so it is taken to read custom fields.
    // Anything else it reads must be requested elsewhere, for example in the schema's `fields`.
    if (typeof column.accessor === 'function') return ['customFieldList.key', 'customFieldList.value']
    // Places in a list are no fields of the model, so `appointmentAttendeeList.0.userId` becomes
    // `appointmentAttendeeList.userId`. A number at the very end of a path stays.
    return [textAccessor(column)?.replace(/\.\d*(?=\.)/g, '')]
  })
  const rulePaths = [...rowRules.flatMap(({ when }) => Object.keys(when)), readMark?.field, readMark?.owner]
  const paths = [...columnPaths, ...rulePaths].filter((path) => !!path) as string[]
  // Only the paths of columns and rules are compared with the model; `fields` is merged in after
  // the check.
  return mergeShapes(checkedShape(toTree(paths), entity, fields), fields)
}

/**
 * Joins two shapes without changing either. Where both describe a name they are merged in depth;
 * where one has only null, the more detailed one wins.
 */
function mergeShapes(shape: AnyShape, more: AnyShape = {}): AnyShape {
  const merged: Record<string, AnyShape[string]> = { ...shape }
  for (const [name, wanted] of Object.entries(more)) {
    const present = merged[name]
    merged[name] = present && wanted ? mergeShapes(shapeOf(present), shapeOf(wanted)) : (wanted ?? present ?? null)
  }
  return merged
}
/**
 * A shape may be wrapped in an array of one. Merging works on the inner shape, so a name that both
 * sides describe comes out unwrapped.
 */
const shapeOf = (shape: AnyShape | readonly [AnyShape]) => (Array.isArray(shape) ? shape[0] : shape) as AnyShape

interface Tree {
  [field: string]: Tree | null
}

/**
 * Nests dotted paths: `user.id` and `user.displayName` share one `user` branch, and null marks the
 * end of a path.
 */
function toTree(paths: string[]): Tree {
  const tree: Tree = {}
  for (const path of paths) {
    const names = path.split('.')
    const last = names.pop()!
    let level = tree
    for (const name of names) {
      // This also replaces a null left by a shorter path, so `user` followed by `user.displayName`
      // becomes a branch.
      level[name] ??= {}
      level = level[name]
    }
    // The reverse order is covered here: a branch that already exists is not overwritten with
    // null.
    level[last] ??= null
  }
  return tree
}

/** Refuses what the model does not know, adds the ids, and asks every member where several kinds of record may stand. */
function checkedShape(tree: Tree, entity: EntityType, given: AnyShape = {}): AnyShape {
  const { fieldDefinitions } = entityDefinitions[entity]
  // Nested records pass through here too, so each gets its id if its entity has one.
  const shape: Record<string, AnyShape | null> = fieldDefinitions.id ? { id: null } : {}
  for (const [name, wanted] of Object.entries(tree)) {
    const field = fieldDefinitions[name]
    if (!field) throw new Error(`Field ${name} not found in entity ${entity}`)
    // A column may show a whole record: the list's own fields say what of it.
    if (field.entity && !wanted && given[name]) continue
    // Nested calls receive no `given`, so below the top level a relation without subfields always
    // ends here.
    if (field.entity && !wanted)
      throw new Error(`Expected to receive object config for relation field ${name} of ${entity}`)
    if (!field.entity && wanted) throw new Error(`Expected to receive null for scalar field ${name} of ${entity}`)
    // After the checks above, a name is either a scalar without subfields or a relation with them.
    // If the relation can hold several entities, the same subfields are checked and requested for
    // each: `data.name` gives `customer` and `supplier`, both with `id` and `name`.
    if (!field.entity || !wanted) shape[name] = null
    else if (typeof field.entity === 'string') shape[name] = checkedShape(wanted, field.entity)
    else shape[name] = Object.fromEntries(field.entity.map((member) => [member, checkedShape(wanted, member)]))
  }
  return shape
}

/**
 * A title that findText does not know is shown as it stands, which lets custom fields carry their
 * own names.
 */
const titleText = (title: ColumnTitle = '') => {
  const [key, options] = typeof title === 'string' ? [title] : title
  return findText(key, options as TextOptions) ?? key
}

/** A column as the list view takes it. `order` counts the columns of custom fields. */
export function compileColumn(column: TableSchemaColumn, cells: CellRenderers, order?: number): ColumnConfig {
  const type = cellTypeOf(column)
  const { filterable } = column
  // Without a cell the column still gets the Text renderer, but its dataType stays undefined. The
  // filter is looked up by its name in FilterType, and an unknown name gives undefined. Grouping
  // is on unless the column says `groupable: false`, whereas sorting has to be switched on.
  return {
    id: getColumnId(column),
    title: titleText(column.title),
    accessor: column.accessor ?? getColumnId(column),
    defaultHidden: column.defaultHidden ?? false,
    Cell: typeof column.cell === 'function' ? column.cell : cells[type],
    Footer: cells[`${type}Footer`],
    cellParams: cellParamsOf(column),
    width: column.width,
    minWidth: column.minWidth,
    maxWidth: column.maxWidth,
    disableSortBy: !column.sortable,
    disableGroupBy: column.groupable === false,
    disableColumnVisibility: column.disableColumnVisibility,
    dataType: column.cell && ((DataType as Record<string, string>)[type] ?? type),
    filterType: filterable ? (FilterType as Record<string, FilterType>)[filterable.type] : undefined,
    isPrimaryFilter: filterable ? (filterable.primary ?? false) : false,
    filterParams: filterable ? filterable.params : undefined,
    columnSubGroupPath: column.path ?? [],
    sticky: column.sticky,
    quickSearchable: column.quickSearchable ?? false,
    disableFooterSum: column.disableFooterSum,
    order,
    required: column.required,
  }
}

export function compileColumns(columns: TableSchemaColumn[], cells: CellRenderers): ColumnConfig[] {
  // Custom fields are numbered from 1 in the order of the columns, and each call starts again.
  // Other columns get no number.
  let customFields = 0
  return columns.map((column) =>
    compileColumn(column, cells, cellTypeOf(column) === 'Custom' ? ++customFields : undefined),
  )
}

/** How the list looks as cards: the schema's own lines, then one for every column that stands nowhere else. */
export function compileCard(
  { card }: TableSchema,
  columns: TableSchemaColumn[],
  isAccessible: (column: TableSchemaColumn) => boolean,
): CardConfig | null {
  if (!card) return null
  const slots = slotIds(card)
  const byId = new Map(columns.map((column) => [getColumnId(column), column]))
  // One inaccessible column removes the whole line. Ids that are not among the columns do not
  // count against it, so lines may name virtual columns.
  const groups: (CardInfoGroup & { type?: string })[] = (card.info ?? []).filter((group) =>
    group.columns.every((id) => !byId.has(id) || isAccessible(byId.get(id)!)),
  )
  // Built from the remaining lines only, so the accessible columns of a removed line get lines of
  // their own below.
  const grouped = new Set(groups.flatMap((group) => group.columns))
  for (const column of columns) {
    const id = getColumnId(column)
    if (!isAccessible(column) || slots.includes(id) || grouped.has(id)) continue
    groups.push({ key: id, title: column.title ?? '', columns: [id], type: cellTypeOf(column) })
  }
  return {
    icon: card.icon,
    secondaryIcons: card.secondaryIcons ?? [],
    title: card.title,
    content: card.content,
    info: groups.map((group) => ({ ...group, title: titleText(group.title) })),
  }
}

/**
 * The order here is also the order in which compileCardColumns puts these columns first.
 */
const slotIds = ({ icon, secondaryIcons = [], title, content }: NonNullable<TableSchema['card']>) =>
  [icon, ...secondaryIcons, title, content].filter((id): id is string => !!id)

/** The columns behind the cards. A card's line is shown while the column of the same id is visible. */
export function compileCardColumns(
  { card }: TableSchema,
  columns: TableSchemaColumn[],
  { info }: CardConfig,
  cells: CellRenderers,
): ColumnConfig[] {
  const virtual = card?.virtualColumns ?? []
  // If a virtual and an ordinary column share an id, the ordinary one is found, because it is
  // entered last.
  const byId = new Map([...virtual, ...columns].map((column) => [getColumnId(column), column]))
  // Ids without a column are dropped silently.
  const present = (ids: string[]) => ids.flatMap((id) => byId.get(id) ?? [])
  const onCardsOnly = { disableSortBy: true, disableGroupBy: true, filterType: undefined, width: 0, minWidth: 0 }

  // The order matters twice: the first entry of an id sets its place, the last one its settings. A
  // virtual column in the title slot thus stays in front but takes the settings for cards. A line
  // that holds just the column of its own id is left out, since that column follows at the end and
  // controls the line.
  const configs = [
    ...compileColumns(present(slotIds(card!)), cells).map((column) => ({ ...column, disableColumnVisibility: true })),
    ...info
      .filter((line) => line.columns.length !== 1 || line.columns[0] !== line.key)
      .map(({ key, title, defaultHidden = false }) => ({
        ...onCardsOnly,
        id: key,
        title,
        // The column of a line has no value of its own; it serves to show or hide the line.
        accessor: () => undefined,
        defaultHidden,
      })),
    ...compileColumns(virtual, cells).map((column) => ({ ...column, ...onCardsOnly, disableColumnVisibility: true })),
    ...compileColumns(present(info.flatMap((line) => line.columns)), cells).map((column) => ({
      ...column,
      defaultHidden: true,
      disableColumnVisibility: false,
    })),
  ]
  // A later column replaces an earlier one of the same id, in its place.
  return [...new Map(configs.map((column) => [column.id, column])).values()]
}

/** The flags of a row: what the list's rules say, unread and own, locked by somebody. */
export function rowFlags(
  record: Record<string, unknown>,
  { rowRules = [], readMark }: Pick<TableSchema, 'rowRules' | 'readMark'>,
  userId: unknown,
): RowDisplayModifiers {
  const flags: RowDisplayModifiers = {}
  // All conditions of a rule must hold, and several rules can mark the same row. Booleans are
  // compared by truthiness, so a null `isClosed` meets `isClosed: false`; other values must be
  // strictly equal.
  for (const { when, look } of rowRules)
    if (Object.entries(when).every(([path, wanted]) => isValue(valueAt(record, path), wanted))) flags[look] = true
  if (readMark && isUnreadBy(userId, record, readMark)) flags.isBold = true
  if (record.objectLock) flags.isShade3 = true
  return flags
}

/** What is missing counts as no. */
const isValue = (actual: unknown, wanted: unknown) =>
  typeof wanted === 'boolean' ? !!actual === wanted : actual === wanted

/**
 * Only an explicit false counts as unread. Null or a missing value does not, and neither does a
 * record whose owner is somebody else.
 */
export const isUnreadBy = (
  userId: unknown,
  record: Record<string, unknown>,
  { field, owner }: NonNullable<TableSchema['readMark']>,
) => valueAt(record, field) === false && valueAt(record, owner) === userId
