import { use, useEffect, useMemo } from 'react'
import { useUser } from '../core/user.tsx'
import { useCustomFieldsContext } from '../data/customFieldsContext.ts'
import { useEntityChangedRefetch } from '../data/events.tsx'
import type { AnyRequest, AnyShape, DataFilter, DataFilterItem } from '../data/request.ts'
import { useDataMutation } from '../data/save.ts'
import { valueAt } from '../lib/paths.ts'
import { type CustomFilterMapping, useTableQueryFilter } from './data/tableQuery.ts'
import { useTableData } from './data/useTableData.ts'
import type { TableRecord, TableStateBag } from './grid/types.ts'
import { getColumnId, type TableLayout, type TableSchema, type TableSchemaColumn } from './schema.ts'
import { ListRestoredContext } from './TableStateUrlProvider.tsx'
import { useFooterSums } from './useFooterSums.ts'
import { useSelectionSync } from './useSelectionSync.ts'
import { type TableSchemaOptions, useColumnsWithCustomFields, useTableSchema } from './useTableSchema.ts'

export interface EntityTableDataOptions extends Omit<TableSchemaOptions, 'layout' | 'customFields'> {
  layout?: TableLayout
  schema: TableSchema
  tableStateBag: TableStateBag
  /** Holds whatever the person filters by. */
  prefilter?: DataFilter | null
  /** The sort while the person has chosen none. */
  defaultSort?: AnyRequest['sort']
  /** Fields that row rules, rights or actions read although no column shows them. */
  forceRequestFields?: AnyShape
  customFilterMapping?: CustomFilterMapping
  enableFooter?: boolean
}

/** The data of a list: what its schema and the person's filters, sort, groups and search ask for, always up to date. */
export function useEntityTableData({
  layout = 'table',
  tableStateBag,
  prefilter,
  defaultSort,
  forceRequestFields,
  customFilterMapping,
  enableFooter = false,
  ...schemaOptions
}: EntityTableDataOptions) {
  const { schema } = schemaOptions
  const { entity } = schema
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
    const combined = [...(filter ?? []), ...(prefilter ?? []), ...quickSearch(schema.columns, searchFilterText)]
    const sortColumn = columns.find((column) => getColumnId(column) === sort?.id)
    const sortField = typeof sortColumn?.accessor === 'string' ? sortColumn.accessor : sort?.id
    return {
      untyped: true,
      entity,
      data: mergeShapes(compiled.fields, forceRequestFields),
      ...(combined.length > 0 && { filter: combined }),
      sort: sortField ? [{ field: sortField, direction: sort?.desc ? 'DESCENDING' : 'ASCENDING' }] : defaultSort,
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
    forceRequestFields,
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
    skip: !enableFooter,
    entity,
    filter: request.filter,
    columns: compiled.columnConfigs,
  })
  const initialSortBy = useMemo(
    () => (defaultSort ?? []).map(({ field, direction }) => ({ id: field, desc: direction === 'DESCENDING' })),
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

function mergeShapes(shape: AnyShape, more: AnyShape = {}): AnyShape {
  const merged: Record<string, AnyShape[string]> = { ...shape }
  for (const [name, wanted] of Object.entries(more)) {
    const present = merged[name]
    merged[name] = present && wanted ? mergeShapes(shapeOf(present), shapeOf(wanted)) : (wanted ?? present ?? null)
  }
  return merged
}
const shapeOf = (shape: AnyShape | readonly [AnyShape]) => (Array.isArray(shape) ? shape[0] : shape) as AnyShape

/** Opening one's own unread record marks it as read. */
function useReadMark({ entity, rowModifiers }: TableSchema, selected: TableRecord | null) {
  const userId = useUser()?.benutzerCode
  const mark = rowModifiers.find((modifier) => modifier.type === 'ReadStatus')?.params
  const [save] = useDataMutation({
    untyped: true,
    entity,
    responseData: { id: null, ...(mark && { [mark.field]: null }) },
  })
  const isUnread =
    mark && selected && valueAt(selected, mark.field) === false && valueAt(selected, mark.ownerIdField) === userId
  const id = isUnread ? selected.id : undefined
  const field = mark?.field
  useEffect(() => {
    if (id !== undefined && field) void save({ id, [field]: true })
  }, [id, field, save])
}
