import { useCallback, useEffect, useMemo, useState } from 'react'
import { useUser } from '../core/user.tsx'
import { mayHaveCustomFields } from '../data/customFields.tsx'
import { useCustomFieldsContext } from '../data/customFieldsContext.ts'
import { useEntityChanged, useEntityEvents } from '../data/events.tsx'
import { useInaccessibleFields } from '../data/inaccessibleFields.ts'
import type { AnyRequest, DataFilter } from '../data/request.ts'
import { useDataMutation } from '../data/save.ts'
import { useDataProvider } from '../data/useDataProvider.ts'
import { useIsScreenFrom } from '../lib/dom.ts'
import { useToday } from '../lib/useToday.ts'
import type { TableLayout } from '../ui/buttons/LayoutSwitch.tsx'
import { cardColumns, completeCard, isUnreadBy, requestFields, rowFlags, withCustomFields } from './columns.ts'
import { useGroupedTableData } from './data/useGroupedTableData.ts'
import type { ListDefinition } from './defineList.ts'
import { useTable } from './grid/stateBag.tsx'
import type { ColumnFilterEntry, TableRecord } from './grid/types.ts'
import { listFilter } from './listFilter.ts'
import type { Column } from './schema.ts'
import { useFooterSums } from './useFooterSums.ts'
import { useTableEntity } from './view/contexts.tsx'

export interface EntityTableDataOptions {
  schema: ListDefinition
  layout?: TableLayout
  /** Holds whatever the person filters by. */
  prefilter?: DataFilter | null
  /** Columns behind those of the schema. */
  additionalColumns?: readonly Column[]
}

const PAGE_SIZE = 100

export type EntityTableData = ReturnType<typeof useEntityTableData>

/** The data of a list: what its schema and the person's filters, sort, groups and search ask for, always up to date. */
export function useEntityTableData({
  schema,
  layout = 'table',
  prefilter,
  additionalColumns = none,
}: EntityTableDataOptions) {
  const { entity, defaultSort } = schema
  const table = useTable()
  const { filters, sortBy, groupBy, searchFilterText } = table.state
  const { customFields } = useCustomFieldsContext()
  const { isInaccessible } = useInaccessibleFields()

  const { columns, listColumns, shown, cardConfig, fields } = useMemo(() => {
    const known = [...schema.columns, ...additionalColumns]
    const columns = withCustomFields(known, customFields)
    const isHidden = ({ id, accessor = id }: Column) => typeof accessor === 'string' && isInaccessible(entity, accessor)
    const cardConfig = schema.card && completeCard(schema.card, columns, isHidden)
    const isCards = layout === 'cards' && !!cardConfig
    const shown = isCards ? cardColumns(cardConfig, columns) : columns.filter((column) => !isHidden(column))
    // The rows do not wait until the fields are known that the customer has defined himself.
    const fields = requestFields(schema, mayHaveCustomFields(entity) ? [...known, anyCustomField] : known)
    const listColumns = schema.viewOf ? withCustomFields(schema.viewOf.columns, customFields) : columns
    return { columns, listColumns, shown, cardConfig, fields }
  }, [schema, additionalColumns, customFields, layout, entity, isInaccessible])

  const today = useToday()
  const toFilter = useCallback(
    (filters: readonly ColumnFilterEntry[], search?: string) =>
      listFilter(schema, columns, filters, search, prefilter ?? []),
    // oxlint-disable-next-line react/exhaustive-deps -- a filter by "today" means another day after midnight
    [schema, columns, prefilter, today],
  )
  const { filter, refused } = useMemo(() => toFilter(filters, searchFilterText), [toFilter, filters, searchFilterText])

  const [sort] = sortBy
  const request: AnyRequest = {
    untyped: true,
    live: true,
    // The first rows do not wait for slower answers.
    batch: 'rows',
    entity,
    data: fields,
    filter,
    sort: sort
      ? [{ field: sortPath(columns, sort.id), direction: sort.desc ? 'DESCENDING' : 'ASCENDING' }]
      : defaultSort && [defaultSort],
    skip: refused !== undefined,
  }
  const isGrouped = groupBy.length > 0
  const flat = useDataProvider(request, isGrouped, PAGE_SIZE)
  const grouped = useGroupedTableData(request, isGrouped ? columns : none, PAGE_SIZE)
  const { data, total, pending, failed, refetch, visible } = isGrouped ? grouped : flat

  table.receive({ columns: shown, listColumns, data, mode: 'server', manualGroupBy: true })
  table.receive({ entity, toFilter, defaultSort, loadRows: flat.fetchMore })
  useSelectedByChange(request, schema.keepsPlace)
  const selectedEntities = table.selectedFlatRows.map((row) => row.original)
  const selectedEntity = selectedEntities.length === 1 ? selectedEntities[0]! : null
  useReadMark(schema, selectedEntity)
  const userId = useUser()?.benutzerCode
  const prepareRowDisplayModifiers = useCallback(
    (record: TableRecord) => rowFlags(record, schema, userId),
    [schema, userId],
  )
  const footerData = useFooterSums({ skip: !schema.sums || !!refused, entity, filter, columns: shown })
  return {
    entityType: entity,
    data,
    total,
    pending,
    failed,
    /** The column by which the server cannot filter: nothing was asked. */
    refused,
    refetch,
    visible,
    cardConfig,
    prepareRowDisplayModifiers,
    selectedEntity,
    selectedEntities,
    footerData,
  }
}
const none: readonly Column[] = []
const anyCustomField: Column = { id: 'customField', accessor: () => undefined }

function sortPath(columns: readonly Column[], id: string) {
  const accessor = columns.find((column) => column.id === id)?.accessor
  return typeof accessor === 'string' ? accessor : id
}

/** Whoever has made a record finds it selected, also where nothing is loaded yet. What is deleted is selected no more. */
function useSelectedByChange(request: AnyRequest, keepsPlace = false) {
  const { entity, filter = [] } = request
  const table = useTable()
  const [created, setCreated] = useState('')
  const isElsewhere = !!table.state.selectedRowIds[created] && !table.selectedFlatRows.some(({ id }) => id === created)
  const { data } = useDataProvider({ ...request, filter: [...filter, { id: { $eq: created } }] }, !isElsewhere, 1)
  table.receive({ elsewhere: data })

  // On a phone its preview would cover the form that goes on.
  const hasRoom = useIsScreenFrom('sm')
  const deselect = (ids: readonly unknown[]) => {
    const gone = table.selectedFlatRows.filter(({ original }) => ids.some((id) => String(id) === String(original.id)))
    const others = Object.keys(table.state.selectedRowIds).filter((id) => !gone.some((row) => row.id === id))
    if (gone.length) table.setSelectedRows(others)
  }
  // The records may have forms of another kind than the rows, as incoming invoices do.
  const recordEntity = useTableEntity() ?? entity
  useEntityEvents((event) => {
    if (event.entity !== recordEntity) return
    if (event.type === 'delete') return deselect(event.ids)
    const selected = Object.keys(table.state.selectedRowIds).length
    if (!hasRoom || !event.isNew || selected > (keepsPlace ? 0 : 1)) return
    const id = String(event.data?.id)
    setCreated(id)
    table.setSelectedRows([id])
  })
  useEntityChanged({
    entity,
    onEntityChanged: ({ changeType, objCode, objId }) => changeType === 'ITEM_DELETED' && deselect([objCode ?? objId]),
  })
}

/** Opening one's own unread record marks it as read. */
function useReadMark({ entity, readMark: mark }: ListDefinition, selected: TableRecord | null) {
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
