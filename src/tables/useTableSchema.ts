import { useCallback, useMemo } from 'react'
import { useUser } from '../core/user.tsx'
import { customFieldColumn, TABLE_CUSTOM_FIELD_TYPES } from '../data/customFields.tsx'
import type { CustomFieldInfo } from '../data/customFieldsContext.ts'
import { useInaccessibleFields } from '../data/inaccessibleFields.ts'
import { useLanguage } from '../i18n/texts.ts'
import { CustomFieldCell } from './CustomFieldCell.tsx'
import {
  type CellRenderers,
  compileCard,
  compileCardColumns,
  compileColumns,
  requestFields,
  rowFlags,
} from './compileSchema.ts'
import { standardCells } from './grid/cells.tsx'
import {
  type ColumnConfig,
  OBJECT_LOCK_COLUMN_ID,
  type TableLayout,
  type TableSchema,
  type TableSchemaColumn,
} from './schema.ts'
import { UserIconCell } from './UserIconCell.tsx'

export interface TableSchemaOptions {
  layout: TableLayout
  schema: TableSchema
  customFields?: CustomFieldInfo[]
  /** Ready columns behind those of the schema; tables only. */
  additionalColumns?: ColumnConfig[]
}

/**
 * Compiles a schema into what the list asks for and what the list view draws. Everything keeps its identity while
 * nothing changed: new columns make the stored layout apply again.
 */
export function useTableSchema({ layout, schema, customFields, additionalColumns = none }: TableSchemaOptions) {
  const { isInaccessible } = useInaccessibleFields()
  const columns = useColumnsWithCustomFields(schema.columns, customFields)
  const userId = useUser()?.benutzerCode
  // Titles are texts.
  const language = useLanguage()

  const fields = useMemo(() => requestFields(schema, columns), [schema, columns])
  const { columnConfigs, cardConfig } = useMemo(() => {
    const isAccessible = ({ accessor }: TableSchemaColumn) =>
      typeof accessor !== 'string' || !isInaccessible(schema.entity, accessor)
    const cardConfig = compileCard(schema, columns, isAccessible)
    const columnConfigs =
      layout === 'cards' && cardConfig
        ? compileCardColumns(schema, columns, cardConfig, cells)
        : [...compileColumns(columns.filter(isAccessible), cells), ...additionalColumns, ...objectLockColumns]
    return { columnConfigs, cardConfig, language }
  }, [schema, columns, layout, additionalColumns, isInaccessible, language])

  const prepareRowDisplayModifiers = useCallback(
    (record: Record<string, unknown>) => rowFlags(record, schema, userId),
    [schema, userId],
  )
  return { fields, columnConfigs, cardConfig, prepareRowDisplayModifiers }
}
const none: ColumnConfig[] = []
const cells: CellRenderers = { ...standardCells, UserIcon: UserIconCell, Custom: CustomFieldCell }

/** The schema's columns, then one for each custom field that holds a value. */
export const useColumnsWithCustomFields = (
  columns: TableSchemaColumn[],
  customFields?: CustomFieldInfo[],
): TableSchemaColumn[] =>
  useMemo(() => {
    const listable = customFields?.filter(({ fieldType }) => TABLE_CUSTOM_FIELD_TYPES.includes(fieldType)) ?? []
    return listable.length > 0 ? [...columns, ...listable.map(customFieldColumn)] : columns
  }, [columns, customFields])

/** Says who is editing a row. The list view shows it only while somebody is. */
const objectLockColumns: ColumnConfig[] = [
  {
    id: OBJECT_LOCK_COLUMN_ID,
    accessor: OBJECT_LOCK_COLUMN_ID,
    title: '',
    Cell: UserIconCell,
    cellParams: { locked: true },
    width: 43,
    defaultHidden: true,
    sticky: 'right',
    disableColumnVisibility: true,
  },
]
