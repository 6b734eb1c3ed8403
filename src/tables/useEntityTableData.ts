import { use, useEffect, useMemo } from 'react'
import { useUser } from '../core/user.tsx'
import { useCustomFieldsContext } from '../data/customFieldsContext.ts'
import { useEntityChangedRefetch } from '../data/events.tsx'
import type { AnyRequest, DataFilter, DataFilterItem } from '../data/request.ts'
import { useDataMutation } from '../data/save.ts'
import { isUnreadBy } from './compileSchema.ts'
import { type CustomFilterMapping, useTableQueryFilter } from './data/tableQuery.ts'
import { useTableData } from './data/useTableData.ts'
import type { ListDefinition } from './defineList.ts'
import type { TableRecord, TableStateBag } from './grid/types.ts'
import { getColumnId, type TableLayout, type TableSchema, type TableSchemaColumn } from './schema.ts'
import { ListRestoredContext } from './TableStateUrlProvider.tsx'
import { useFooterSums } from './useFooterSums.ts'
import { useSelectionSync } from './useSelectionSync.ts'
import { type TableSchemaOptions, useColumnsWithCustomFields, useTableSchema } from './useTableSchema.ts'

export interface EntityTableDataOptions extends Omit<TableSchemaOptions, 'layout' | 'customFields'> {
  layout?: TableLayout
  schema: ListDefinition
  tableStateBag: TableStateBag
  /** Holds whatever the person filters by. */
  prefilter?: DataFilter | null
  customFilterMapping?: CustomFilterMapping
}

export type EntityTableData = ReturnType<typeof useEntityTableData>

/** The data of a list: what its schema and the person's filters, sort, groups and search ask for, always up to date. */
export function useEntityTableData({
  layout = 'table',
  tableStateBag,
  prefilter,
  customFilterMapping,
  ...schemaOptions
}: EntityTableDataOptions) {
  const { schema } = schemaOptions
  const { entity, defaultSort, sums } = schema
  const { customFields } = useCustomFieldsContext()
  const compiled = useTableSchema({ layout, customFields, ...schemaOptions })
  const columns = useColumnsWithCustomFields(schema.columns, customFields)
  const { tableState, searchFilterText } = tableStateBag
  const isRestored = use(ListRestoredContext)

  const filters = useMemo(
    () =>
      tableState?.filters.map((filter) => ({
        ...filter,
        id: schema.columns.find((column) => getColumnId(column) === filter.id)?.filterField || filter.id,
      })),
    [tableState?.filters, schema],
  )
  const { filter, sort } = useTableQueryFilter(filters, tableState?.sortBy, customFilterMapping, entity)

  const request = useMemo((): AnyRequest => {
    const combined = [
      ...(filter ?? []),
      ...(schema.prefilter ?? []),
      ...(prefilter ?? []),
      ...quickSearch(schema.columns, searchFilterText),
    ]
    const sortColumn = columns.find((column) => getColumnId(column) === sort?.id)
    const sortField = typeof sortColumn?.accessor === 'string' ? sortColumn.accessor : sort?.id
    return {
      untyped: true,
      entity,
      data: compiled.fields,
      ...(combined.length > 0 && { filter: combined }),
      sort: sortField
        ? [{ field: sortField, direction: sort?.desc ? 'DESCENDING' : 'ASCENDING' }]
        : defaultSort && [defaultSort],
      // Nothing is asked before the grid holds the filters with which the list opens.
      skip: !tableState || !isRestored,
    }
  }, [
    compiled.fields,
    filter,
    prefilter,
    sort,
    schema,
    columns,
    searchFilterText,
    defaultSort,
    entity,
    tableState,
    isRestored,
  ])

  const resolveGroupColumn = (id: string) => {
    const column = columns.find((column) => getColumnId(column) === id)
    if (!column) throw new Error(`Could not find a column with id ${id}`)
    return { id: getColumnId(column), label: typeof column.accessor === 'string' ? column.accessor : null }
  }
  const tableData = useTableData(request, resolveGroupColumn, 100, customFields)
  const { data, refetch } = tableData
  useEntityChangedRefetch({ entity, refetch })

  const selection = useSelectionSync({ data, tableStateBag })
  useReadMark(schema, selection.selectedEntity)
  const footerData = useFooterSums({
    skip: !sums,
    entity,
    filter: request.filter,
    columns: compiled.columnConfigs,
  })
  const initialSortBy = useMemo(
    () => (defaultSort ? [{ id: defaultSort.field, desc: defaultSort.direction === 'DESCENDING' }] : []),
    [defaultSort],
  )
  const { fields: _, ...view } = compiled
  return { ...tableData, ...view, ...selection, initialSortBy, footerData, entityType: entity }
}

/** Any searchable column may hold the text. A number is looked for by the figures that the text begins with. */
function quickSearch(columns: TableSchemaColumn[], text: string): DataFilter {
  const wanted = text.trim()
  if (!wanted) return []
  const conditions = columns.flatMap((column): DataFilterItem[] => {
    if (!column.quickSearchable || typeof column.accessor !== 'string') return []
    const isNumber = column.filterable && column.filterable.type === 'Number'
    const value = isNumber ? Number.parseInt(wanted, 10) : wanted
    return value ? [{ [column.accessor]: { $eq: `%${value}%` } }] : []
  })
  return conditions.length > 0 ? [{ $or: conditions }] : []
}

/** Opening one's own unread record marks it as read. */
function useReadMark({ entity, readMark: mark }: TableSchema, selected: TableRecord | null) {
  const userId = useUser()?.benutzerCode
  const [save] = useDataMutation({
    untyped: true,
    entity,
    responseData: { id: null, ...(mark && { [mark.field]: null }) },
  })
  const id = mark && selected && isUnreadBy(userId, selected, mark) ? selected.id : undefined
  const field = mark?.field
  useEffect(() => {
    if (id !== undefined && field) void save({ id, [field]: true })
  }, [id, field, save])
}
