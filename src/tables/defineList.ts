import type { ComponentType } from 'react'
import type { SortOrderStyle } from '../data/enums.ts'
import type { AnyShape, DataFilter, KnownFilter, KnownPath } from '../data/request.ts'
import type { TextKey } from '../i18n/texts.ts'
import type { Known } from '../model/fields.ts'
import type { EntityType } from '../model/index.ts'
import type { TableInputs, TableRecord } from './grid/types.ts'
import type { Column, ListCard, RowRule } from './schema.ts'
import type { TableProps } from './view/Table.tsx'
import type { CustomAction } from './view/types.ts'

/** A list is data; what is particular to it stands here as a component or a hook, and may be loaded lazily. */
export interface ListDefinition {
  entity: EntityType
  columns: readonly Column[]
  card?: ListCard
  /** While the person has chosen no other. */
  defaultSort?: { field: string; direction: SortOrderStyle }
  rowRules?: readonly RowRule[]
  /** A record that its owner has not opened yet is bold, and is marked as read when he selects it. */
  readMark?: { field: string; owner: string }
  /** Its records are answered one after another: what is selected stays so when the answer has joined the list. */
  keepsPlace?: true
  /** What rules, rights, actions or cells read although no column shows it. */
  fields?: AnyShape
  /** Holds whatever the list is opened with. */
  prefilter?: DataFilter
  /** Shows the sums of the amounts below their columns. */
  sums?: true
  /** It is another view of that list: each visit begins with these columns, and saved filters are about those there. */
  viewOf?: ListDefinition
  /** What narrows the list down from the side besides its groups, its categories and the saved filters. */
  quickFilters?: ComponentType
  /** Why a record cannot be deleted, if so. */
  objectToDelete?: (record: TableRecord) => string | undefined
  /** What can be done here besides the usual. */
  useActions?: (list: { entity: EntityType; selected: readonly TableRecord[] }) => CustomAction[]
  /** Columns that are only known when the list opens. */
  useColumns?: () => readonly Column[]
  /** Turns the rows from the server into those that the list shows. */
  useRows?: (rows: TableInputs['data']) => TableInputs['data']
  /** Changes the standard view, depending on the selected records. If it returns actions, they replace those of `useActions`. */
  useView?: (selected: readonly TableRecord[]) => TableProps
}

/** A column as a list writes it down: one line each. */
interface ListColumn extends Column {
  accessor?: string
  title: TextKey | '' | readonly [key: string, options: { context: string }]
  width: number
  group?: TextKey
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

interface Written<E extends EntityType, C extends readonly ListColumn[], S, P extends string, F extends DataFilter>
  extends ListDefinition {
  entity: E
  columns: { [I in keyof C]: C[I] & CheckedColumn<E, C[I]> }
  defaultSort?: { field: P & KnownPath<E, P>; direction: SortOrderStyle }
  fields?: S & Known<E, S> & AnyShape
  prefilter?: F & KnownFilter<E, F>
}

/** Writes a list down, a line a column; a field that the entity does not have does not compile. */
export const defineList = <
  E extends EntityType,
  const C extends readonly ListColumn[],
  const S extends AnyShape,
  const P extends string,
  const F extends DataFilter,
>(
  list: Written<E, C, S, P, F>,
): ListDefinition => list
