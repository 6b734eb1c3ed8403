import { useDrop } from 'react-dnd'
import { LayoutSwitch } from '../../ui/buttons/LayoutSwitch.tsx'
import { ConvertButton } from '../../ui/layers/ConvertPopover.tsx'
import { ToolbarMenu } from '../../ui/layers/ToolbarMenu.tsx'
import { type ColumnDragItem, DragItemType } from '../grid/dragItems.ts'
import { useTable, useTableValue } from '../grid/useTable.tsx'
import { ActionBar } from './ActionBar.tsx'
import { CountBubble } from './CountBubble.tsx'
import { FilterChips, useFilterChips } from './FilterChips.tsx'
import { GroupByChips } from './GroupByChips.tsx'
import { hasQuickSearch, TableSearchField } from './TableSearchField.tsx'
import type { ToolbarProps } from './TableToolbar.tsx'
import css from './toolbar.module.css'
import { useListActions } from './useListActions.ts'
import { useViewActions } from './useViewActions.ts'

export function DeskToolbar({ actions, layout, open }: ToolbarProps) {
  const table = useTable()
  const { items, own } = useListActions(actions, 'toolbar')
  const { group, createWidget, print, settings } = useViewActions({ actions, layout, open })
  const chips = useFilterChips()
  const groupBy = useTableValue(({ state }) => state.groupBy)
  const isSearchable = useTableValue(hasQuickSearch)
  const [, dropOnGroup] = useDrop<ColumnDragItem>({
    accept: DragItemType.BASIC_TABLE_COL,
    drop: (column, monitor) => {
      if (!monitor.didDrop() && table.columnsById[column.id]?.canGroupBy) table.toggleGroupBy(column.id, true)
    },
  })

  return (
    <div className={css.desk}>
      <ActionBar
        {...items}
        convert={actions.convert && { control: <ConvertButton {...actions.convert} /> }}
        customActions={own}
        filter={
          chips && {
            onClick: () => open('filter'),
            children: (
              <CountBubble count={chips.length}>
                <FilterChips chips={chips} />
              </CountBubble>
            ),
          }
        }
        group={
          groupBy.length
            ? {
                onClick: (event) => open('group', event.currentTarget),
                rootRef: (element) => {
                  dropOnGroup(element)
                },
                children: (
                  <CountBubble count={groupBy.length}>
                    <GroupByChips />
                  </CountBubble>
                ),
              }
            : undefined
        }
        search={isSearchable ? { control: <TableSearchField fieldStyle="underline" /> } : undefined}
        layout={layout && { control: <LayoutSwitch layout={layout[0]} handleClick={layout[1]} /> }}
        columns={{ onClick: (event) => open('columns', event.currentTarget) }}
        menu={<ToolbarMenu sections={[[group, createWidget, print, settings]]} />}
      />
    </div>
  )
}
