import type { MouseEvent, ReactNode } from 'react'
import { useT } from '../../i18n/texts.ts'
import { ContextMenu } from '../../ui/ContextMenu.tsx'
import { useTableStateBag } from '../grid/stateBag.tsx'
import type { GridRow } from '../grid/types.ts'
import { menuEntries } from './ActionBar.tsx'
import { MenuEntryItem } from './ToolbarMenu.tsx'
import type { TableActions } from './types.ts'
import { useListActions } from './useListActions.ts'

interface Props {
  actions: TableActions
  /** Draws the table; without a handler the browser's own menu shows. */
  children: (onRowContextMenu?: (event: MouseEvent, row: GridRow) => void) => ReactNode
}

/** The menu at a row. It works on the selection; a row outside it is selected first. */
export function TableContextMenu({ actions, children }: Props) {
  const table = useTableStateBag()?.tableInstance
  if (!actions.edit && !actions.remove && !actions.openInNewTab) return children()
  return (
    <ContextMenu content={<Entries actions={actions} />}>
      {({ onContextMenu }) =>
        children((event, row) => {
          if (!table?.state.selectedRowIds[row.id]) table?.setSelectedRows([row.id])
          onContextMenu(event)
        })
      }
    </ContextMenu>
  )
}

function Entries({ actions }: { actions: TableActions }) {
  const t = useT()
  const { items } = useListActions(actions)
  return menuEntries(items, ['open', 'edit', 'remove'], t).map((entry) => (
    <MenuEntryItem key={entry.label} entry={entry} />
  ))
}
