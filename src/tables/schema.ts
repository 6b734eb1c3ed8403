import type { ComponentType } from 'react'
import type { AnyShape } from '../data/request.ts'
import type { EntityType } from '../model/index.ts'
import type { FilterParams, FilterType } from './filters/filterTypes.ts'
import type { FooterCellProps } from './grid/types.ts'

export type TableLayout = 'table' | 'cards'

/** How a list looks: its columns, its rows, its cards. Written with `defineList`, compiled by `useTableSchema`. */
export interface TableSchema {
  entity: EntityType
  columns: TableSchemaColumn[]
  card?: CardSchema
  rowRules?: readonly RowRule[]
  readMark?: { field: string; owner: string }
  /** Asked for although no column shows it. */
  fields?: AnyShape
}

export interface TableSchemaColumn {
  /** Stored in people's column layouts: never rename it. Also the path for filters and groups. */
  id?: string
  /** Path of the value that is shown and sorted by; the id when absent. */
  accessor?: string | ((record: Record<string, unknown>) => unknown)
  title?: ColumnTitle
  /** Text keys of the group in the column chooser, outermost first. */
  path?: string[]
  width?: number
  minWidth?: number
  maxWidth?: number
  sortable?: boolean
  groupable?: boolean
  quickSearchable?: boolean
  defaultHidden?: boolean
  filterable?: ColumnFilterable | false
  /** Where filters on this column are sent, when not to its id. */
  filterField?: string
  cell?: CellSpec
  sticky?: 'left' | 'right'
  disableColumnVisibility?: boolean
  disableFooterSum?: boolean
  required?: boolean
}

/** A text key, a text key with its options, or a plain text. */
export type ColumnTitle = string | readonly [key: string, options?: Record<string, unknown>]

export interface ColumnFilterable {
  /** The name of a `FilterType`, not its value; 'None' is no filter. */
  type: string
  primary?: boolean
  params?: FilterParams
}

export type CellSpec = string | ComponentType<CellProps> | { type: string; params?: Record<string, unknown> }

export interface CardSchema {
  icon?: string
  secondaryIcons?: string[]
  title: string
  content?: string | null
  /** Columns that exist only on cards. */
  virtualColumns?: TableSchemaColumn[]
  info?: CardInfoGroup[]
}

export interface CardInfoGroup {
  key: string
  title: ColumnTitle
  columns: string[]
  defaultHidden?: boolean
}

/** How the rows look in which all these fields have these values. */
export interface RowRule {
  when: { readonly [path: string]: unknown }
  look: keyof RowDisplayModifiers
}

export type RowDisplayModifiers = Partial<
  Record<
    'isBold' | 'isStruckThrough' | 'isShade1' | 'isShade2' | 'isShade3' | 'isShade4' | 'isShade5' | 'isShade6',
    boolean
  >
>

/** What a cell is given. The record is untyped here: a cell serves lists of every entity. */
// biome-ignore lint/suspicious/noExplicitAny: the server's values
export interface CellProps<Value = any> {
  value: Value
  row: { id: string; original: Record<string, any> }
  column: { id: string; cellParams?: Record<string, any>; quickSearchable?: boolean }
  /** Cards ask the icon to stand for a missing value. */
  placeholder?: boolean
  onEdit?: () => void
}

/** A compiled column, as the list view takes it. */
export interface ColumnConfig {
  id: string
  title: string
  accessor: string | ((record: Record<string, unknown>) => unknown)
  defaultHidden?: boolean
  Cell?: ComponentType<CellProps>
  Footer?: ComponentType<FooterCellProps>
  cellParams?: Record<string, unknown>
  width?: number
  minWidth?: number
  maxWidth?: number
  disableSortBy?: boolean
  disableGroupBy?: boolean
  disableColumnVisibility?: boolean
  disableResizing?: boolean
  disableFilters?: boolean
  dataType?: string
  filterType?: FilterType
  isPrimaryFilter?: boolean
  filterParams?: FilterParams
  columnSubGroupPath?: string[]
  sticky?: 'left' | 'right'
  quickSearchable?: boolean
  disableFooterSum?: boolean
  order?: number
  required?: boolean
}

/** How a list looks as cards; the texts are column ids. */
export interface CardConfig {
  icon?: string
  secondaryIcons: string[]
  title: string
  content?: string | null
  info: CardInfo[]
}

export interface CardInfo {
  key: string
  title: string
  columns: string[]
  defaultHidden?: boolean
  /** The cell type when the line shows one column. */
  type?: string
}

export const OBJECT_LOCK_COLUMN_ID = 'objectLock'
export const EXPAND_COLUMN_ID = 'expand'
export const SELECTION_COLUMN_ID = 'selection'

/** The id under which a column is stored, filtered and matched. */
export function getColumnId({ id, accessor }: Pick<TableSchemaColumn, 'id' | 'accessor'>): string {
  if (typeof id === 'string') return id
  if (typeof accessor === 'string') return accessor
  throw new Error('Column does not have a valid id.')
}
