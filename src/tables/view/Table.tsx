import { useMemo } from 'react'
import { useObjectLocks } from '../../data/locks.tsx'
import { useIsScreenFrom, useIsUpright } from '../../lib/dom.ts'
import { UnansweredSearches } from '../../pickers/unansweredSearch.tsx'
import type { TableLayout } from '../../ui/buttons/LayoutSwitch.tsx'
import { LoadingLine } from '../../ui/waiting/Spinner.tsx'
import type { TableRecord } from '../columns.ts'
import { ColumnFilter } from '../filters/ColumnFilter.tsx'
import { BasicTable, type BasicTableProps } from '../grid/BasicTable.tsx'
import { allRows } from '../grid/rows.ts'
import type { GridRow } from '../grid/types.ts'
import { useFilterAnalytics } from '../grid/useFilterAnalytics.ts'
import { useTable, useTableValue } from '../grid/useTable.tsx'
import { LeftArea } from './LeftArea.tsx'
import { PreviewArea } from './PreviewArea.tsx'
import { PrintHead } from './PrintHead.tsx'
import { SelectionBar } from './SelectionBar.tsx'
import css from './Table.module.css'
import { TableContextMenu } from './TableContextMenu.tsx'
import { TableNoResults } from './TableNoResults.tsx'
import { useTableBorders } from './TableSettingsOverlay.tsx'
import { TableToolbar } from './TableToolbar.tsx'
import type { RecordId, TableActions, TableAreas } from './types.ts'
import { useMissingRight } from './useMissingRight.ts'
import { usePrinting } from './usePrinting.ts'

type GridProps = Pick<
  BasicTableProps,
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
  | 'forceSelection'
>

export interface TableProps extends GridProps {
  total?: BasicTableProps['allItemsCount']
  pending?: boolean
  visible?: BasicTableProps['onVisibleRows']
  /** The rows could not be loaded. `refetch` tries again. */
  failed?: boolean
  refetch?: () => Promise<void>
  /** The column whose filter cannot be sent to the server. */
  refused?: string
  layout?: TableLayout
  areas?: TableAreas
  actions?: TableActions
  hideToolbar?: boolean
  /** These records have no edit locks. */
  noLockableEntity?: boolean
  /** Returns whether it has handled the double click. Otherwise the record opens for editing. */
  onRowDoubleClick?: (id: RecordId) => boolean
  className?: string
}

/** The view of every list: the grid with its toolbar, the filters on the left and the preview on the right. */
export const Table = (props: TableProps) => (
  <UnansweredSearches>
    <TableView {...props} />
  </UnansweredSearches>
)

function TableView({
  total,
  pending = false,
  visible,
  failed = false,
  refetch,
  refused,
  layout = 'table',
  areas = {},
  actions = noActions,
  hideToolbar = false,
  noLockableEntity = false,
  onRowDoubleClick,
  noRowsRenderer,
  className = '',
  ...grid
}: TableProps) {
  const table = useTable()
  const borders = useTableBorders()
  const isUpright = useIsUpright()
  const isDesk = useIsScreenFrom('md')
  const lockHolder = useLockHolder(noLockableEntity)
  const explainMissingRight = useMissingRight()
  useFilterAnalytics()
  usePrinting()
  const retry = failed && refetch ? () => void refetch() : undefined
  const showsSums = grid.displayFooter && layout !== 'cards'

  const open = (_: string, { original }: GridRow) => {
    if (onRowDoubleClick?.(original.id)) return
    if (!onRowDoubleClick && actions.edit && !actions.edit.disabled) actions.edit.handler(original.id)
    else explainMissingRight(original)
  }

  const prepare = ({ original }: GridRow) => {
    if (!onRowDoubleClick && !actions.edit?.disabled) actions.edit?.prepare?.(original.id)
  }

  return (
    <div className={`${css.table} ${className}`} data-test-id="table">
      {!hideToolbar && (
        <TableToolbar
          isInPageHead={isDesk || !isUpright}
          actions={actions}
          hasCards={!!grid.cardConfig}
          leftArea={areas.left}
          isPreviewed={!!areas.right?.content}
        />
      )}
      {pending && <LoadingLine className={css.progress} />}
      <div className={css.body}>
        {isDesk && areas.left && <LeftArea {...areas.left} />}
        <div className={css.beside}>
          <div className={css.main} data-center={areas.center ? '' : undefined} data-sums={showsSums ? '' : undefined}>
            <div className={css.grid} data-cards={layout === 'cards' ? '' : undefined}>
              {areas.top?.content}
              <TableContextMenu actions={actions}>
                {(onRowContextMenu) => (
                  <BasicTable
                    {...grid}
                    table={table}
                    allItemsCount={total}
                    onVisibleRows={visible}
                    pending={pending}
                    noRowsRenderer={
                      noRowsRenderer ?? <TableNoResults retry={retry} refused={refused} add={actions.add} />
                    }
                    cardsView={layout === 'cards'}
                    reordableColumns
                    resizableColumns
                    selectableRows
                    bottomPadding={isDesk ? ROOM_FOR_BUTTONS : undefined}
                    lines={borders.value}
                    HeaderFilter={ColumnFilter}
                    printHead={printHead}
                    lockHolder={lockHolder}
                    onRowDoubleClick={open}
                    onRowSecondPress={prepare}
                    onRowContextMenu={onRowContextMenu}
                  />
                )}
              </TableContextMenu>
            </div>
            {isDesk && <SelectionBar actions={actions} />}
            {areas.center && <div className={css.center}>{areas.center.content}</div>}
            {areas.bottom && <div className={css.bottom}>{areas.bottom.content}</div>}
          </div>
          <PreviewArea rightArea={areas.right} />
        </div>
      </div>
    </div>
  )
}

const noActions: TableActions = {}
const printHead = <PrintHead />
/** Space below the last record, so that the floating buttons do not cover it. */
const ROOM_FOR_BUTTONS = '5rem'

/** Returns the user who is editing a record; undefined if no record of the list is locked. */
function useLockHolder(isOff: boolean) {
  const { objectLocks } = useObjectLocks(isOff)
  const rows = useTableValue((table) => table.rows)
  return useMemo(() => {
    if (isOff || !objectLocks.length) return undefined
    // Contains each id as a string and as a number: converting the ids of all rows would be the slowest part of a
    // render.
    const holders = new Map<unknown, number>(
      objectLocks.flatMap(({ entityId, userId }) => [[entityId, userId] as const, [Number(entityId), userId] as const]),
    )
    const isAnyHeld = allRows(rows).some(({ original }) => holders.has(original.id))
    return isAnyHeld ? ({ id }: TableRecord) => holders.get(id) : undefined
  }, [rows, objectLocks, isOff])
}
