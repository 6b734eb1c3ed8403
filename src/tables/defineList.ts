import type { TextKey } from '../i18n/texts.ts'
import type { FieldPath } from '../model/fields.ts'
import type { EntityType } from '../model/index.ts'
import type { FilterType } from './filters/filterTypes.ts'
import type { CardInfoGroup, CellSpec, RowDisplayModifiers, TableSchema, TableSchemaColumn } from './schema.ts'

/** One column in one line. What is left out has the ordinary value: plain text, visible, groupable, no filter. */
export interface ListColumn {
  /** Stored in people's column layouts: never rename it. Filters and groups use it as their path. */
  id: string
  /** Path of the value that is shown and sorted by; the id when left out. */
  accessor?: string
  title: TextKey | '' | readonly [key: string, options: { context: string }]
  width: number
  cell?: string | ListCell
  filter?: ListFilter['type'] | ListFilter
  sortable?: true
  groupable?: false
  quickSearch?: true
  hidden?: true
  sticky?: 'left'
  /** The group in the column chooser. */
  group?: TextKey
  noFooterSum?: true
}

type ListCell =
  | { type: 'Currency'; hideUnit?: boolean; courseField?: string; currencyField?: string }
  | { type: 'Date'; format?: string; spanEnd?: string }
  | { type: 'Translated'; keyPrefix: string }
  | { type: 'ArrayCell'; accessorKey?: string; separator?: string }
  | { type: 'Text'; removeHtmlTags?: boolean }
  | { type: 'Time' | 'RequiredTime'; convertTo: 'hours' | 'days' }
  | { type: 'FileIcon'; fileName?: string }
  | { type: 'Avatars'; accessorKey?: string }

type FilterName = keyof typeof FilterType
type ListFilter = { primary?: true; field?: string } & (
  | { type: 'Picker' | 'SalesOpportunitiesGroupPicker'; entity: string; multiple?: false; lookupType?: string }
  | { type: 'ClosedStatus'; closedTextKey: TextKey }
  | { type: Exclude<FilterName, 'Picker' | 'SalesOpportunitiesGroupPicker' | 'ClosedStatus'> }
)

interface ListCard {
  icon?: string
  secondaryIcons?: string[]
  title: string
  content?: string
  /** Columns that exist on cards only. */
  extra?: ListColumn[]
  lines?: (Omit<CardInfoGroup, 'title' | 'defaultHidden'> & { title: TextKey; hidden?: true })[]
}

type RowRule =
  | { type: 'ReadStatus'; field: string; owner: string }
  | { type: 'Style'; field: string; values: unknown[]; flags: (keyof RowDisplayModifiers)[] }

/** Every path that the server will be asked for must exist in the model: the shown value, the filter's path, the group's. */
type CheckedColumn<E extends EntityType, C> = (C extends { accessor: infer P extends string }
  ? { accessor: FieldPath<E, P> }
  : C extends { id: infer P extends string }
    ? { id: FieldPath<E, P> }
    : never) &
  (C extends { filter: { field: infer P extends string } }
    ? { filter: { field: FieldPath<E, P> } }
    : C extends { filter: unknown; id: infer P extends string }
      ? { id: FieldPath<E, P> }
      : unknown) &
  (C extends { groupable: false }
    ? unknown
    : C extends { id: infer P extends string }
      ? { id: FieldPath<E, P> }
      : never) &
  (C extends { cell: infer Cell }
    ? { cell: { [K in keyof Cell & CellPath]: FieldPath<E, Cell[K] & string> } }
    : unknown)
type CellPath = 'courseField' | 'currencyField' | 'spanEnd' | 'fileName'

/** Writes a list down, a line a column; a field that the entity does not have does not compile. */
export function defineList<E extends EntityType, const C extends readonly ListColumn[]>({
  entity,
  columns,
  card,
  rowRules = [],
}: {
  entity: E
  columns: { [I in keyof C]: C[I] & CheckedColumn<E, C[I]> }
  card?: ListCard
  rowRules?: RowRule[]
}): TableSchema {
  return {
    entity,
    columns: (columns as unknown as readonly ListColumn[]).map(expandColumn),
    rowModifiers: rowRules.map((rule) =>
      rule.type === 'ReadStatus'
        ? { type: 'ReadStatus', params: { field: rule.field, ownerIdField: rule.owner } }
        : { type: 'StyleModifier', rules: [{ field: rule.field, value: rule.values, style: rule.flags }] },
    ),
    ...(card && {
      card: {
        icon: card.icon,
        secondaryIcons: card.secondaryIcons,
        title: card.title,
        content: card.content,
        virtualColumns: card.extra?.map(expandColumn),
        info: card.lines?.map(({ hidden, ...line }) => ({ ...line, defaultHidden: hidden })),
      },
    }),
  }
}

function expandColumn(column: ListColumn): TableSchemaColumn {
  const {
    id,
    accessor = id,
    title,
    width,
    cell,
    filter,
    sortable,
    groupable,
    quickSearch,
    hidden,
    sticky,
    group,
  } = column
  return {
    id,
    accessor,
    title,
    width,
    path: group ? [group] : [],
    sortable: sortable ?? false,
    groupable: groupable ?? true,
    quickSearchable: quickSearch ?? false,
    defaultHidden: hidden ?? false,
    filterable: expandFilter(filter),
    ...(typeof filter === 'object' && filter.field && { filterField: filter.field }),
    ...(cell && { cell: expandCell(cell) }),
    ...(sticky && { sticky }),
    ...(column.noFooterSum && { disableFooterSum: true }),
  }
}

function expandCell(cell: string | ListCell): CellSpec {
  if (typeof cell === 'string') return cell
  const { type, ...params } = cell
  return { type, params }
}

function expandFilter(filter: ListColumn['filter']): TableSchemaColumn['filterable'] {
  if (!filter) return false
  if (typeof filter === 'string') return { type: filter, primary: false }
  const { type, primary = false, field: _, ...params } = filter
  return { type, primary, ...(Object.keys(params).length > 0 && { params }) }
}
