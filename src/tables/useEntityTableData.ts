import { useCallback, useEffect, useMemo } from 'react'
import { useUser } from '../core/user.tsx'
import { mayHaveCustomFields } from '../data/customFields.tsx'
import { useCustomFieldsContext } from '../data/customFieldsContext.ts'
import { useInaccessibleFields } from '../data/inaccessibleFields.ts'
import type { AnyRequest, DataFilter } from '../data/request.ts'
import { useDataMutation } from '../data/save.ts'
import { useDataProvider } from '../data/useDataProvider.ts'
import { useToday } from '../lib/useToday.ts'
import type { TableLayout } from '../ui/buttons/LayoutSwitch.tsx'
import type { Column, TableRecord } from './columns.ts'
import { useGroupedTableData } from './data/useGroupedTableData.ts'
import { useWithoutCopies } from './data/useWithoutCopies.ts'
import type { ListDefinition } from './defineList.ts'
import type { ColumnFilterEntry, TableInputs, TableInstance } from './grid/types.ts'
import { useTableInputs, useTableValue } from './grid/useTable.tsx'
import { cardColumns, isUnreadBy, requestFields, rowFlags, withCommonColumns } from './listColumns.ts'
import { listFilter } from './listFilter.ts'
import { useFooterSums } from './useFooterSums.ts'
import { useListSelection } from './useListSelection.ts'

interface Options extends Pick<TableInputs, 'arrangement' | 'onArrange'> {
  table: TableInstance
  list: ListDefinition
  isPage?: boolean
  layout?: TableLayout
  /** Applies in addition to the user's filters. */
  prefilter?: DataFilter | null
  /** Columns after those of the list definition. */
  additionalColumns?: readonly Column[]
  /** A preview shows the selected record. */
  hasPreview?: boolean
}

const PAGE_SIZE = 100

/** Loads the rows that match the user's filters, sort order, groups and search, and gives them to the table. */
export function useEntityTableData({
  table,
  list,
  isPage = false,
  layout = 'table',
  prefilter,
  additionalColumns = none,
  hasPreview,
  ...given
}: Options) {
  const { entity, defaultSort } = list
  const { filters, sortBy, groupBy } = useTableValue(({ view }) => view, table)
  const search = useTableValue(({ state }) => state.searchFilterText, table)
  const { customFields } = useCustomFieldsContext()
  const { isInaccessible } = useInaccessibleFields()

  const { columns, listColumns, shown, fields } = useMemo(() => {
    const known = [...list.columns, ...additionalColumns]
    const columns = withCommonColumns(known, customFields)
    const isHidden = ({ id, accessor = id }: Column) => typeof accessor === 'string' && isInaccessible(entity, accessor)
    const readable = columns.filter((column) => !isHidden(column))
    const shown = layout === 'cards' && list.card ? cardColumns(list.card, readable) : readable
    // The rows do not wait for the definitions of the custom fields.
    const fields = requestFields(list, mayHaveCustomFields(entity) ? [...known, anyCustomField] : known)
    const listColumns = list.viewOf ? withCommonColumns(list.viewOf.columns, customFields) : columns
    return { columns, listColumns, shown, fields }
  }, [list, additionalColumns, customFields, layout, entity, isInaccessible])

  const today = useToday()
  const toFilter = useCallback(
    (filters: readonly ColumnFilterEntry[], search?: string) =>
      listFilter(list, columns, filters, search, prefilter ?? []),
    // oxlint-disable-next-line react/exhaustive-deps -- a filter by "today" means another day after midnight
    [list, columns, prefilter, today],
  )
  const { filter, refused } = useMemo(() => toFilter(filters, search), [toFilter, filters, search])

  const isRefused = refused !== undefined

  const [sort] = sortBy
  const request: AnyRequest = {
    untyped: true,
    live: true,
    // The request is not batched, because rendering the rest of the page would delay the batch.
    batch: false,
    entity,
    data: fields,
    filter,
    sort: sort
      ? [{ field: sortPath(columns, sort.id), direction: sort.desc ? 'DESCENDING' : 'ASCENDING' }]
      : defaultSort && [defaultSort],
    skip: isRefused,
  }
  const groups = groupBy.flatMap((id) => columns.find((column) => column.id === id) ?? [])
  const isGrouped = groupBy.length > 0
  const ungrouped = { ...request, first: isPage, skip: isRefused || isGrouped }
  const flat = useWithoutCopies(useDataProvider(ungrouped, PAGE_SIZE), list.isCopy)
  const grouped = useGroupedTableData(request, groups, PAGE_SIZE)
  // The loaded groups do not tell how many records the others have.
  const inGroups = useDataProvider(
    { ...request, data: { id: null }, sort: undefined, skip: isRefused || !isGrouped },
    1,
  )
  const { data: loaded, total, pending, failed, refetch, visible } = isGrouped ? grouped : flat
  const data = list.useRows?.(loaded) ?? loaded

  const isAnswered = !pending && !refused && !failed
  const { keepsPlace } = list
  const elsewhere = useListSelection(table, { request, data, isGrouped, isAnswered, keepsPlace, hasPreview })
  useTableInputs(table, {
    ...given,
    elsewhere,
    mode: 'server',
    rowEntity: entity,
    columns: shown,
    listColumns,
    data,
    pending,
    total: isGrouped ? inGroups.total : flat.total,
    toFilter,
    defaultSort,
    loadRows: isGrouped ? grouped.fetchMore : flat.fetchMore,
  })
  const selected = useTableValue(({ selectedFlatRows }) => selectedFlatRows, table).map((row) => row.original)
  useReadMark(list, selected)
  const userId = useUser()?.benutzerCode
  const prepareRowDisplayModifiers = useCallback(
    (record: TableRecord) => rowFlags(record, list, userId),
    [list, userId],
  )
  const footerData = useFooterSums({ skip: !list.sums || isRefused, entity, filter, columns: shown })
  return {
    total,
    pending,
    failed,
    /** The column whose filter cannot be sent. Nothing was requested. */
    refused,
    refetch,
    visible,
    cardConfig: list.card,
    prepareRowDisplayModifiers,
    selected,
    footerData,
  }
}
const none: readonly Column[] = []
const anyCustomField: Column = { id: 'customField', accessor: () => undefined }

function sortPath(columns: readonly Column[], id: string) {
  const accessor = columns.find((column) => column.id === id)?.accessor
  return typeof accessor === 'string' ? accessor : id
}

/** Marks the user's own unread record as read when they select it. */
function useReadMark({ entity, readMark: mark }: ListDefinition, [selected, ...others]: readonly TableRecord[]) {
  const userId = useUser()?.benutzerCode
  const [save] = useDataMutation({
    untyped: true,
    entity,
    responseData: { id: null, ...(mark && { [mark.field]: null }) },
  })
  const isRead = mark && selected && !others.length && isUnreadBy(userId, selected, mark)
  const id = isRead ? selected.id : undefined
  const field = mark?.field
  useEffect(() => {
    if (id !== undefined && field) void save({ id, [field]: true })
  }, [id, field, save])
}
