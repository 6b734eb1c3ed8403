import type { ComponentType } from 'react'
import type { SortOrderStyle } from '../data/enums.ts'
import type { AnyShape, DataFilter, KnownFilter, KnownPath } from '../data/request.ts'
import type { TextKey } from '../i18n/texts.ts'
import type { Known } from '../model/fields.ts'
import type { EntityType } from '../model/index.ts'
import type { Column, ListCard, RowRule, TableRecord } from './columns.ts'
import type { TableInputs } from './grid/types.ts'
import type { TableProps } from './view/Table.tsx'
import type { CustomAction } from './view/types.ts'

/** A list is data. Its own components and hooks are part of it, and may be loaded lazily. */
export interface ListDefinition {
  entity: EntityType
  columns: readonly Column[]
  card?: ListCard
  /** Applies until the user chooses another sort order. */
  defaultSort?: { field: string; direction: SortOrderStyle }
  rowRules?: readonly RowRule[]
  /** Records that their owner has not opened yet are bold. Selecting one marks it as read. */
  readMark?: { field: string; owner: string }
  /** Users answer these records one after another, so a new answer does not take over the selection. */
  keepsPlace?: true
  /** Fields that rules, rights, actions or cells read although no column shows them. */
  fields?: AnyShape
  /** Always applies. */
  prefilter?: DataFilter
  /** Shows sums below the columns of amounts. */
  sums?: true
  /**
   * The list is another view of this one: it does not store changes to its columns, and saved filters refer to the
   * columns of the original.
   */
  viewOf?: ListDefinition
  /** Filters beside the list, in addition to groups, categories and saved filters. */
  quickFilters?: ComponentType
  /**
   * Returns the reason why a record cannot be deleted, if there is one. Only for kinds whose forms cannot delete them. The
   * users' rights are in `data/permissions.ts`.
   */
  objectToDelete?: (record: TableRecord) => string | undefined
  /** Actions of this list, in addition to the standard ones. */
  useActions?: (list: ListSelection) => CustomAction[]
  /** Columns that are not known before the list opens. */
  useColumns?: () => readonly Column[]
  /** Hides copies of other rows. Only for lists whose server query has no condition for it. */
  isCopy?: (record: TableRecord) => boolean
  /** Converts the server's rows into the rows that the list shows. */
  useRows?: (rows: TableInputs['data']) => TableInputs['data']
  /** Changes the standard view, depending on the selected records. If it returns actions, they replace those of `useActions`. */
  useView?: (selected: readonly TableRecord[]) => TableProps
}

export interface ListSelection {
  entity: EntityType
  selected: readonly TableRecord[]
}

/** A column as written in the definition of a list. */
interface ListColumn extends Column {
  accessor?: string
  title: TextKey | '' | readonly [key: string, options: { context: string }]
  width: number
  group?: TextKey
}

/** Every path sent to the server must exist in the model: the paths of the value, the filter and the group. */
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

interface Written<E extends EntityType, C extends readonly ListColumn[], S, P extends string, F extends DataFilter>
  extends ListDefinition {
  entity: E
  columns: { [I in keyof C]: C[I] & CheckedColumn<E, C[I]> }
  defaultSort?: { field: P & KnownPath<E, P>; direction: SortOrderStyle }
  fields?: S & Known<E, S> & AnyShape
  prefilter?: F & KnownFilter<E, F>
}

/** Defines a list. A field that the entity does not have is a compile error. */
export const defineList = <
  E extends EntityType,
  const C extends readonly ListColumn[],
  const S extends AnyShape,
  const P extends string,
  const F extends DataFilter,
>(
  list: Written<E, C, S, P, F>,
): ListDefinition => list
