import { type Ref, useMemo, useRef } from 'react'
import { mergeRefs, useIsScreenFrom } from '../../lib/dom.ts'
import { ColumnFilter } from '../filters/ColumnFilter.tsx'
import { BasicTable, type BasicTableProps } from '../grid/BasicTable.tsx'
import { ColumnVisibilityProvider, useColumnVisibility } from '../grid/columnVisibility.tsx'
import { useTableStateBag } from '../grid/stateBag.tsx'
import type { GridColumnDef, GridRow, TableInstance, TableRecord } from '../grid/types.ts'
import { type ColumnConfig, OBJECT_LOCK_COLUMN_ID, type TableLayout } from '../schema.ts'
import { useTableEntity } from './contexts.tsx'
import { DeselectButton } from './DeselectButton.tsx'
import { LeftArea } from './LeftArea.tsx'
import { PreviewArea } from './PreviewArea.tsx'
import css from './Table.module.css'
import { TableContextMenu } from './TableContextMenu.tsx'
import { TableNoResults } from './TableNoResults.tsx'
import { useTableBorders } from './TableSettingsOverlay.tsx'
import { TableToolbar } from './TableToolbar.tsx'
import type { RecordId, TableActions, TableAreas } from './types.ts'
import { useLockedRows } from './useLockedRows.ts'
import { useMissingRight } from './useMissingRight.ts'

type GridProps = Pick<
  BasicTableProps,
  | 'loadMoreItems'
  | 'isItemLoaded'
  | 'initialSortBy'
  | 'cardConfig'
  | 'selectableMultiple'
  | 'onSelectedRowsChange'
  | 'onRowClick'
  | 'prepareRowDisplayModifiers'
  | 'displayFooter'
  | 'footerData'
  | 'scrollRef'
  | 'rowHeightRem'
  | 'noRowsRenderer'
>

export interface TableProps extends GridProps {
  /** The same list as long as nothing changed. */
  columnConfigs: ColumnConfig[]
  data: readonly (TableRecord | null)[]
  total?: BasicTableProps['allItemsCount']
  pending?: boolean
  /** The same as `loadMoreItems`, which wins. */
  fetchMore?: BasicTableProps['loadMoreItems']
  manualGroupBy?: boolean
  layout?: TableLayout
  areas?: TableAreas
  actions?: TableActions
  hideToolbar?: boolean
  /** Nobody can hold these records while editing them. */
  noLockableEntity?: boolean
  /** Columns that the user cannot show or hide. */
  disabledColumns?: string[]
  /** Answers whether it has dealt with the double click; else the record opens for editing. */
  onRowDoubleClick?: (id: RecordId) => boolean
  className?: string
  basicClasses?: BasicTableProps['classes']
  ref?: Ref<TableInstance>
}

/** The view of every list: the grid with its toolbar above, what narrows it down on the left and what is selected on the right. */
export function Table({
  columnConfigs,
  data,
  total,
  pending: isLoading = false,
  fetchMore,
  loadMoreItems = fetchMore,
  manualGroupBy = true,
  layout = 'table',
  areas = {},
  actions = noActions,
  hideToolbar = false,
  noLockableEntity = false,
  disabledColumns,
  onRowDoubleClick,
  noRowsRenderer = TableNoResults,
  className = '',
  basicClasses,
  ref,
  ...grid
}: TableProps) {
  const instance = useRef<TableInstance>(null)
  const gridRef = useMemo(() => mergeRefs(instance, ref), [ref])
  const entity = useTableEntity()
  // nothing can have been asked for before the grid has told its filters
  const hasState = !!useTableStateBag()?.tableState
  const pending = isLoading || !hasState
  const visibility = useColumnVisibility({ getInstance: () => instance.current, disabledColumns })
  const borders = useTableBorders()
  const isWide = useIsScreenFrom('md')
  const isDesk = useIsScreenFrom('xl')
  const columns = useMemo(() => columnConfigs.map(toGridColumn), [columnConfigs])
  const defaultHidden = useMemo(
    // who holds a record is shown once somebody does
    () => [OBJECT_LOCK_COLUMN_ID, ...columnConfigs.filter((column) => column.defaultHidden).map(({ id }) => id)],
    [columnConfigs],
  )
  const rows = useLockedRows(data, instance, noLockableEntity)
  const explainMissingRight = useMissingRight()

  const open = (_: string, { original }: GridRow) => {
    if (onRowDoubleClick?.(original.id)) return
    if (!onRowDoubleClick && actions.edit && !actions.edit.disabled) actions.edit.handler(original.id)
    else explainMissingRight(original)
  }

  return (
    <ColumnVisibilityProvider value={visibility}>
      <div className={`${css.table} ${className}`} data-test-id="table">
        {!hideToolbar && (
          <div className={css.toolbar}>
            <TableToolbar actions={actions} hideLayoutSelect={!grid.cardConfig} />
          </div>
        )}
        {pending && <div className={css.progress} role="progressbar" data-test-id="loading-progress-indicator" />}
        <div className={css.body}>
          {isWide && areas.left && <LeftArea {...areas.left} />}
          <div className={css.main} data-center={areas.center ? '' : undefined}>
            <div className={css.grid}>
              {areas.top?.content}
              <TableContextMenu actions={actions}>
                {(onRowContextMenu) => (
                  <BasicTable
                    {...grid}
                    ref={gridRef}
                    mode="server"
                    columns={columns}
                    defaultHidden={defaultHidden}
                    data={rows}
                    allItemsCount={total}
                    loadMoreItems={loadMoreItems}
                    manualGroupBy={manualGroupBy}
                    pending={pending}
                    noRowsRenderer={noRowsRenderer}
                    entity={entity}
                    cardsView={layout === 'cards'}
                    reordableColumns
                    resizableColumns
                    selectableRows
                    bottomPadding={ROOM_FOR_BUTTONS}
                    lines={borders.value}
                    classes={basicClasses}
                    onRowDoubleClick={open}
                    onRowContextMenu={onRowContextMenu}
                  />
                )}
              </TableContextMenu>
            </div>
            {isDesk && <DeselectButton />}
            {areas.center && <div className={css.center}>{areas.center.content}</div>}
            {areas.bottom && <div className={css.bottom}>{areas.bottom.content}</div>}
          </div>
          <PreviewArea rightArea={areas.right} />
        </div>
      </div>
    </ColumnVisibilityProvider>
  )
}

const noActions: TableActions = {}
/** So that the last record can be scrolled out from under what floats over the list. */
const ROOM_FOR_BUTTONS = '5rem'

function toGridColumn({ title, columnSubGroupPath, defaultHidden: _, ...column }: ColumnConfig): GridColumnDef {
  return {
    ...column,
    Header: title,
    Filter: ColumnFilter,
    filterSubgroupPath: columnSubGroupPath,
    disableFilters: column.disableFilters || !column.filterType,
  } as GridColumnDef
}
