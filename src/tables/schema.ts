import type { ComponentType } from 'react'
import type { EnumerationName } from '../pickers/enumerations.tsx'
import type { FilterType } from './filters/filterTypes.ts'
import type { standardCells } from './grid/cells.tsx'
import type { EditableCellProps, GridColumn, TableRecord } from './grid/types.ts'

/** A column, from the definition of its list to the screen. What is left out has the ordinary value. */
export interface Column {
  /** Stored in people's column layouts: never rename it. Filters and groups use it as their path. */
  id: string
  /** Path of the value that is shown and sorted by, or how to find it; the id when left out. */
  accessor?: string | ((record: TableRecord) => unknown)
  /** A text key, where it has several texts with a context, or the text itself. */
  title?: string | readonly [key: string, options: { context: string }]
  width?: number
  minWidth?: number
  maxWidth?: number
  /** A component of the list's own, or one of the standard cells. */
  cell?: CellName | CellWithOptions | ComponentType<CellProps>
  filter?: ListFilter['type'] | ListFilter
  /** By the server. A table that holds all its records sorts by every column. */
  sortable?: boolean
  groupable?: boolean
  /** The quick search looks into it. */
  quickSearch?: boolean
  hidden?: boolean
  /** Nobody shows, hides or moves it. */
  fixed?: boolean
  sticky?: 'left' | 'right'
  alignment?: 'left' | 'center' | 'right'
  /** Text key of the group in the choosers of columns and filters. */
  group?: string
  noFooterSum?: boolean
  /** Draws what stands below the column; without it amounts have their sum there. */
  // biome-ignore lint/suspicious/noExplicitAny: each column has values of its own
  FooterCell?: ComponentType<{ value: any }>
  required?: boolean
  /** What a click on the title does where it does not sort. */
  onTitleClick?: () => void
  /** Marks the title: what the toolbar offers is meant for this column. */
  chosen?: boolean
  /** The rows of groups have a cell here, too. */
  inGroups?: true
  /** How the cell is written in a grid whose rows are open to it; without it the cell only shows its value. */
  editor?: 'text' | 'line' | 'number' | 'date' | 'time'
  /** The value is worked out from others, and for a moment uncertain when one of them has changed. */
  calculated?: true
  /** Replaces the standard editor while the cell is edited in place. */
  EditableCell?: ComponentType<EditableCellProps>
}

/** "Default" is the bare value, as is "Number" at the right edge; a text also shows what was searched for. */
export type CellName = keyof typeof standardCells | 'Default' | 'Number' | 'Percentage'

type CellWithOptions =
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
  | { type: 'UserIcon'; locked?: boolean }
  | { type: 'Custom'; fieldType: string; fieldOptions: readonly string[] }
  | { type: 'Number' | 'Percentage'; minimumFractionDigits?: number; maximumFractionDigits?: number }

type FilterName = keyof typeof FilterType
/** A primary filter has a chip above the list also while it is empty; `field` is where it is sent, when not to the id. */
export type ListFilter = { primary?: true; field?: string } & (
  | { type: 'Picker' | 'SalesOpportunitiesGroupPicker'; entity: string; multiple?: false; lookupType?: string }
  | { type: 'ClosedStatus'; closedTextKey: string }
  | { type: Exclude<FilterName, 'Picker' | 'SalesOpportunitiesGroupPicker' | 'ClosedStatus'>; entity?: string }
)

/** The name of a column's filter, and of its standard cell: both may be written with options or without. */
export const filterOf = ({ filter }: Pick<Column, 'filter'>) => (typeof filter === 'object' ? filter.type : filter)
export const standardCellOf = ({ cell }: Pick<Column, 'cell'>): CellName | undefined =>
  typeof cell === 'object' ? cell.type : typeof cell === 'string' ? cell : undefined
/** Where a column's filter is sent. */
export const filterPathOf = ({ id, filter }: Pick<Column, 'id' | 'filter'>) =>
  (typeof filter === 'object' && filter.field) || id

/** What a cell is given. The record is untyped here: a cell serves lists of every entity. */
// biome-ignore lint/suspicious/noExplicitAny: the server's values
export interface CellProps<Value = any> {
  value: Value
  row: { id: string; original: TableRecord }
  column: Pick<GridColumn, 'id' | 'cellParams' | 'quickSearch' | 'accessor'>
  /** Cards ask the icon to stand for a missing value. */
  placeholder?: boolean
  /** The row is being written: what can be used in it is on the way of the Tab key. */
  isOpen?: boolean
  onEdit?: () => void
}

/** How a list looks as cards; the texts are ids of columns. */
export interface ListCard {
  icon?: string
  /** The icon is a button of its own; else it selects the card. */
  iconActs?: true
  secondaryIcons?: readonly string[]
  title: string
  content?: string
  /** Columns that exist on cards only. */
  extra?: readonly Column[]
  lines?: readonly CardLine[]
}

export interface CardLine {
  key: string
  title: NonNullable<Column['title']>
  columns: readonly string[]
  hidden?: true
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
