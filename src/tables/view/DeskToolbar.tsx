import { use } from 'react'
import { useIsScreenFrom } from '../../lib/dom.ts'
import { useDrop } from '../../lib/dragging.ts'
import { AddButton } from '../../ui/buttons/AddButton.tsx'
import type { ActionName } from '../../ui/buttons/actions.ts'
import { ActionIconButton } from '../../ui/buttons/iconButtons.tsx'
import { LayoutSwitch } from '../../ui/buttons/LayoutSwitch.tsx'
import { ConvertButton } from '../../ui/layers/ConvertPopover.tsx'
import { ToolbarMenu } from '../../ui/layers/ToolbarMenu.tsx'
import { isFilterValueEmpty } from '../filters/filterKinds.ts'
import { type ColumnDragItem, DragItemType } from '../grid/dragItems.ts'
import { useTable, useTableValue } from '../grid/useTable.tsx'
import { CountBubble, hasRoomFor } from './CountBubble.tsx'
import { CustomActionButtons } from './customActions.tsx'
import { FilterChips, useFilterChips } from './FilterChips.tsx'
import { GroupByChips } from './GroupByChips.tsx'
import { LeftAreaButton } from './LeftArea.tsx'
import { PageHeadContext } from './pageHead.tsx'
import { hasQuickSearch, TableSearchField } from './TableSearchField.tsx'
import css from './toolbar.module.css'
import { useListActions } from './useListActions.ts'
import { type ToolbarProps, useViewActions } from './useViewActions.ts'

/**
 * The toolbar of a list on large screens, on one line. It contains the actions of a record only if no preview shows
 * them.
 */
export function DeskToolbar({ actions, layout, open, leftArea, isPreviewed }: ToolbarProps) {
  const table = useTable()
  // Only a page needs a filled button here, because forms and dialogs have their own.
  const isOnPage = use(PageHeadContext) !== undefined
  // In a narrow window, the style sheet hides the area beside a preview.
  const hasLeftArea = useIsScreenFrom('lg') || !isPreviewed
  const { items, own } = useListActions(actions, 'toolbar')
  const { add, ...ofRecords } = items
  const { group, createWidget, print, settings } = useViewActions({ actions, layout, open })
  const allChips = useFilterChips()
  // Without room for all of them, only the conditions of the list stay: they explain why records are missing.
  const chips = hasRoomFor(allChips?.length ?? 0) ? allChips : allChips?.filter((column) => !isFilterValueEmpty(column))
  const groupBy = useTableValue(({ state }) => state.groupBy)
  const isSearchable = useTableValue(hasQuickSearch)
  const [, dropOnGroup] = useDrop<ColumnDragItem>({
    accept: DragItemType.BASIC_TABLE_COL,
    drop: (column, monitor) => {
      if (!monitor.didDrop() && table.columnsById[column.id]?.canGroupBy) table.toggleGroupBy(column.id, true)
    },
  })

  return (
    <div className={css.desk} data-toolbar="">
      {hasLeftArea && <LeftAreaButton title={leftArea?.title} />}
      {!isPreviewed &&
        Object.entries(ofRecords).map(([name, item]) => (
          <ActionIconButton key={name} action={name as ActionName} {...item} />
        ))}
      {!isPreviewed && actions.convert && <ConvertButton {...actions.convert} />}
      <CustomActionButtons actions={own.left.filter(({ mode }) => !isPreviewed || mode === 'always')} />
      <div className={css.filters}>
        {chips && (
          <>
            <ActionIconButton quiet action="filter" onClick={() => open('filter')} />
            <CountBubble count={chips.length}>
              <FilterChips chips={chips} />
            </CountBubble>
          </>
        )}
        {groupBy.length > 0 && (
          <div
            ref={(element) => {
              dropOnGroup(element)
            }}
            className={css.groups}
          >
            <ActionIconButton quiet action="group" onClick={(event) => open('group', event.currentTarget)} />
            <CountBubble count={groupBy.length}>
              <GroupByChips />
            </CountBubble>
          </div>
        )}
      </div>
      {isSearchable && <TableSearchField />}
      {layout && <LayoutSwitch layout={layout[0]} handleClick={layout[1]} />}
      <ActionIconButton quiet action="columns" onClick={(event) => open('columns', event.currentTarget)} />
      <ToolbarMenu quiet sections={[[group, createWidget, print, settings]]} />
      {add && (isOnPage ? <AddButton {...add} /> : <ActionIconButton action="add" {...add} />)}
    </div>
  )
}
