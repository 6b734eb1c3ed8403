import type { ComponentType } from 'react'
import type { SortOrderStyle } from '../data/enums.ts'
import type { AnyShape, DataFilter, KnownPath } from '../data/request.ts'
import type { TextKey } from '../i18n/texts.ts'
import type { Known } from '../model/fields.ts'
import type { EntityType } from '../model/index.ts'
import type { EnumerationName } from '../pickers/enumerations.tsx'
import type { EntityTableProps } from './EntityTable.tsx'
import type { FilterType } from './filters/filterTypes.ts'
import type { standardCells } from './grid/cells.tsx'
import type { TableRecord } from './grid/types.ts'
import type {
  CardInfoGroup,
  CellProps,
  CellSpec,
  ColumnConfig,
  RowRule,
  TableSchema,
  TableSchemaColumn,
} from './schema.ts'
import type { EntityTableData } from './useEntityTableData.ts'
import type { CustomAction } from './view/types.ts'

/** One column in one line. What is left out has the ordinary value: plain text, visible, groupable, no filter. */
export interface ListColumn {
  /** Stored in people's column layouts: never rename it. Filters and groups use it as their path. */
  id: string
  /** Path of the value that is shown and sorted by; the id when left out. */
  accessor?: string
  title: TextKey | '' | readonly [key: string, options: { context: string }]
  width: number
  /** A component of the list's own, or one of the standard cells. */
  cell?: CellName | ListCell | ComponentType<CellProps>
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

/** "Default" is the bare value, as is "Number" at the right edge; a text also shows what was searched for. */
type CellName = keyof typeof standardCells | 'Default' | 'Number' | 'UserIcon'

type ListCell =
  | { type: 'Currency'; hideUnit?: boolean; courseField?: string; currencyField?: string }
  | { type: 'Date'; format?: string; spanEnd?: string }
  | { type: 'Translated'; keyPrefix: string }
  | { type: 'Enumeration'; of: EnumerationName }
  | { type: 'ArrayCell'; accessorKey?: string; separator?: string }
  | { type: 'Text'; removeHtmlTags?: boolean }
  | { type: 'Time' | 'RequiredTime'; convertTo: 'hours' | 'days' }
  | { type: 'FileIcon'; fileName?: string }
  | { type: 'Avatars'; accessorKey?: string }
  | { type: 'ArticleSinglePrice'; priceGroupId: number; hideUnit?: boolean }

type FilterName = keyof typeof FilterType
type ListFilter = { primary?: true; field?: string } & (
  | { type: 'Picker' | 'SalesOpportunitiesGroupPicker'; entity: string; multiple?: false; lookupType?: string }
  | { type: 'ClosedStatus'; closedTextKey: TextKey }
  | { type: Exclude<FilterName, 'Picker' | 'SalesOpportunitiesGroupPicker' | 'ClosedStatus'>; entity?: string }
)

export interface ListCard {
  icon?: string
  secondaryIcons?: string[]
  title: string
  content?: string
  /** Columns that exist on cards only. */
  extra?: ListColumn[]
  lines?: (Omit<CardInfoGroup, 'title' | 'defaultHidden'> & { title: TextKey; hidden?: true })[]
}

/** What the side of a list shows of the records selected in it. */
export interface PreviewProps {
  entity: EntityType
  ids: readonly (number | string)[]
  onClose: () => void
  /** Absent where the record may not be changed. */
  onEdit?: () => void
}

/** A list is data; what is particular to it stands here as a component or a hook, and may be loaded lazily. */
interface ListOptions {
  card?: ListCard
  rowRules?: readonly RowRule[]
  /** A record that its owner has not opened yet is bold, and is marked as read when he selects it. */
  readMark?: { field: string; owner: string }
  /** Holds whatever the list is opened with. */
  prefilter?: DataFilter
  /** Shows the sums of the amounts below their columns. */
  sums?: true
  /** What narrows the list down from the side besides its groups, its categories and the saved filters. */
  quickFilters?: ComponentType<{ entity: EntityType }>
  preview?: ComponentType<PreviewProps>
  /** The column by which people filter for a company or the like: a new record begins with what is picked there. */
  newRecordFor?: string
  /** Why a record cannot be deleted, if so. */
  objectToDelete?: (record: TableRecord) => string | undefined
  /** What can be done here besides the usual. */
  useActions?: (list: { entity: EntityType; selected: readonly TableRecord[] }) => CustomAction[]
  /** Columns that are only known when the list opens. */
  useColumns?: () => ColumnConfig[]
  /** Gets what the list shows and answers what it shall show otherwise. */
  useView?: (list: EntityTableData) => Partial<EntityTableProps>
}

/** A written list, as everything that draws one takes it. */
export interface ListDefinition extends Omit<ListOptions, 'card'>, TableSchema {
  defaultSort?: { field: string; direction: SortOrderStyle }
  fields?: AnyShape
}

/** Every path that the server will be asked for must exist in the model: the shown value, the filter's path, the group's. */
type CheckedColumn<E extends EntityType, C> = (C extends { accessor: infer P extends string }
  ? { accessor: KnownPath<E, P> }
  : C extends { id: infer P extends string }
    ? { id: KnownPath<E, P> }
    : never) &
  (C extends { filter: { field: infer P extends string } }
    ? { filter: { field: KnownPath<E, P> } }
    : C extends { filter: unknown; id: infer P extends string }
      ? { id: KnownPath<E, P> }
      : unknown) &
  (C extends { groupable: false }
    ? unknown
    : C extends { id: infer P extends string }
      ? { id: KnownPath<E, P> }
      : never) &
  (C extends { cell: infer Cell }
    ? { cell: { [K in keyof Cell & CellPath]: KnownPath<E, Cell[K] & string> } }
    : unknown)
type CellPath = 'courseField' | 'currencyField' | 'spanEnd' | 'fileName'

interface Definition<E extends EntityType, C extends readonly ListColumn[], S, P extends string> extends ListOptions {
  entity: E
  columns: { [I in keyof C]: C[I] & CheckedColumn<E, C[I]> }
  /** While the person has chosen no other. */
  defaultSort?: { field: P & KnownPath<E, P>; direction: SortOrderStyle }
  /** What rules, rights, actions or cells read although no column shows it. */
  fields?: S & Known<E, S>
}

/** Writes a list down, a line a column; a field that the entity does not have does not compile. */
export function defineList<
  E extends EntityType,
  const C extends readonly ListColumn[],
  const S extends AnyShape,
  const P extends string,
>({ columns, card, ...options }: Definition<E, C, S, P>): ListDefinition {
  return {
    ...options,
    columns: (columns as unknown as readonly ListColumn[]).map(expandColumn),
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

function expandCell(cell: NonNullable<ListColumn['cell']>): CellSpec {
  if (typeof cell !== 'object') return cell
  const { type, ...params } = cell as ListCell
  return { type, params }
}

function expandFilter(filter: ListColumn['filter']): TableSchemaColumn['filterable'] {
  if (!filter) return false
  if (typeof filter === 'string') return { type: filter, primary: false }
  const { type, primary = false, field: _, ...params } = filter
  return { type, primary, ...(Object.keys(params).length > 0 && { params }) }
}
