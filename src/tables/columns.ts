import type { ComponentType } from 'react'
import type { DataFilter } from '../data/request.ts'
import type { EnumerationName } from '../pickers/enumerations.tsx'
import type { FilterParams, FilterType, TableFilterValue } from './filters/filterTypes.ts'

/** A record from the server. The grid adds marks for groups and for rows that are not loaded yet. */
// biome-ignore lint/suspicious/noExplicitAny: the server defines the values
export type TableRecord = Record<string, any>

/** A column, used both in list definitions and on screen. Omitted properties have their default. */
export interface Column {
  /** Stored in the users' column arrangements, so never rename it. It is also the path for filters and groups. */
  id: string
  /** The path of the value that is shown and sorted by, or a function that returns it. Defaults to the id. */
  accessor?: string | ((record: TableRecord) => unknown)
  /** A text key, if necessary with a context, or the text itself. */
  title?: string | readonly [key: string, options: { context: string }]
  /** Names the record. The column is strong and takes the spare width until the user resizes a column. */
  names?: true
  width?: number
  minWidth?: number
  maxWidth?: number
  /** A component of the list's own or a standard cell. */
  cell?: CellName | CellWithOptions | ComponentType<CellProps>
  filter?: FilterWithOptions['type'] | FilterWithOptions
  /** The server can sort by this column. A table that holds all its records sorts by every column. */
  sortable?: boolean
  groupable?: boolean
  /** The quick search includes this column. */
  quickSearch?: boolean
  hidden?: boolean
  /** The user cannot show, hide or move the column. */
  fixed?: boolean
  sticky?: 'left' | 'right'
  alignment?: 'left' | 'center' | 'right'
  /** The text key of the column's group in the column and filter menus. */
  group?: string
  noFooterSum?: boolean
  /** Draws the cell in the footer. By default amounts show their sum. */
  // biome-ignore lint/suspicious/noExplicitAny: each column has its own type of value
  FooterCell?: ComponentType<{ value: any }>
  required?: boolean
  /** Handles a click on the title if the column is not sortable. */
  onTitleClick?: () => void
  /** Marks the title of the column that the actions of the toolbar apply to. */
  chosen?: boolean
  /** The headers of groups also have a cell in this column. */
  inGroups?: true
  /** The editor of the cell in an editable grid. Without it the cell is read-only. */
  editor?: 'text' | 'line' | 'number' | 'date' | 'time'
  /** The only unit that can be typed behind the number in a row. Without it any known unit can. */
  typedUnit?: (record: TableRecord) => string | undefined
  /** The value is calculated from others, and marked as outdated for a moment when one of them changes. */
  calculated?: true
  /** Replaces the standard editor. */
  EditableCell?: ComponentType<EditableCellProps>
}

/** A column of a displayed table: its definition, the user's changes and its actions. */
export interface GridColumn extends Omit<Column, 'title'> {
  title: string
  width: number
  /** The column is at least `width` pixels wide and takes the spare width. */
  grows?: boolean
  /**
   * The name of the standard cell; undefined for a cell of the list's own. Alignment, editor, groups and date sections
   * depend on it.
   */
  cellType: string | undefined
  // biome-ignore lint/suspicious/noExplicitAny: each cell has its own parameters
  cellParams: Record<string, any> | undefined
  filterType: FilterType | undefined
  filterParams: FilterParams | undefined
  canSort: boolean
  canGroupBy: boolean
  isVisible: boolean
  isGrouped: boolean
  sorted: 'ascending' | 'descending' | undefined
  filterValue: TableFilterValue | undefined
  /** An empty value removes the filter. */
  setFilter: (value: TableFilterValue | null | undefined) => void
  toggleGroupBy: () => void
  /** Sorts by this column only. Repeated calls reverse the direction. */
  toggleSortBy: () => void
}

/** "Default" shows the plain value; "Number" does too, aligned right. "Text" also highlights the searched text. */
export type CellName = StandardCellName | 'Default' | 'Number' | 'Percentage'
export type StandardCellName =
  | 'Text'
  | 'Currency'
  | 'ArticleSinglePrice'
  | 'ArticleKind'
  | 'Date'
  | 'Time'
  | 'RequiredTime'
  | 'Checkbox'
  | 'Translated'
  | 'Enumeration'
  | 'FileIcon'
  | 'ArrayCell'
  | 'Avatars'
  | 'UserIcon'
  | 'Person'
  | 'Custom'
  | 'Placeholder'

type CellWithOptions =
  | { type: 'Currency'; hideUnit?: boolean; courseField?: string; currencyField?: string }
  | { type: 'Date'; format?: string; spanEnd?: string }
  | { type: 'Translated'; keyPrefix: string }
  /** Cards leave out the value `unless`, and `plain` values have no icon. */
  | { type: 'Enumeration'; of: EnumerationName; unless?: string; plain?: true }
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
/**
 * The chip of a primary filter is always visible, even without a value. `field` is the path sent to the server; it
 * defaults to the id.
 */
export type FilterWithOptions = { primary?: true; field?: string } & (
  | {
      type: 'Picker' | 'SalesOpportunitiesGroupPicker'
      entity: string
      multiple?: false
      lookupType?: string
      choices?: DataFilter
    }
  | { type: 'ClosedStatus'; closedTextKey: string }
  | { type: Exclude<FilterName, 'Picker' | 'SalesOpportunitiesGroupPicker' | 'ClosedStatus'>; entity?: string }
)

/** The types of a column's filter and cell, which may be defined with or without options. */
export const filterOf = ({ filter }: Pick<Column, 'filter'>) => (typeof filter === 'object' ? filter.type : filter)
export const standardCellOf = ({ cell }: Pick<Column, 'cell'>): CellName | undefined =>
  typeof cell === 'object' ? cell.type : typeof cell === 'string' ? cell : undefined
/** The path that a column's filter is sent to. */
export const filterPathOf = ({ id, filter }: Pick<Column, 'id' | 'filter'>) =>
  (typeof filter === 'object' && filter.field) || id

/** The props of a cell. The record is untyped, because cells are used for all entities. */
// biome-ignore lint/suspicious/noExplicitAny: the server defines the values
export interface CellProps<Value = any> {
  value: Value
  row: { id: string; original: TableRecord }
  column: Pick<GridColumn, 'id' | 'cellParams' | 'quickSearch' | 'accessor'>
  /** On cards, the icon cell shows a placeholder for a missing value. */
  placeholder?: boolean
  /** The row is being edited, so its controls can be reached with the Tab key. */
  isOpen?: boolean
  onEdit?: () => void
}

export interface EditableCellProps extends Omit<CellProps, 'column' | 'onEdit'> {
  column: GridColumn
  /** Receives the value in the type of the column. */
  onEdit: (value: unknown) => void
  autoFocus?: boolean
}

/** The places on a list's cards. The strings are column ids. Users can add lines with the other columns. */
export interface ListCard {
  /** The picture. A tap on it selects the card. */
  icon?: string
  title: string
  /** The second line, for example with whom. */
  second?: readonly string[]
  /** At the right of the title: when or how much. */
  above?: string
  /** At the right of the second line. */
  below?: readonly string[]
  /** A third line with text. */
  content?: string
  /** Columns that exist only on cards. */
  extra?: readonly Column[]
}

/** The look of rows in which all these fields have the given values. */
export interface RowRule {
  when: { readonly [path: string]: unknown }
  look: keyof RowDisplayModifiers
}

export type RowDisplayModifiers = Partial<
  Record<
    // `isUnread: false` marks a record as read in lists where reading matters, as in a mailbox.
    | 'isBold'
    | 'isUnread'
    | 'isStruckThrough'
    | 'isShade1'
    | 'isShade2'
    | 'isShade3'
    | 'isShade4'
    | 'isShade5'
    | 'isShade6',
    boolean
  >
>
