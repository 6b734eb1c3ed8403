import { ChevronLeft } from 'lucide-react'
import { type MouseEvent, type ReactNode, useState } from 'react'
import { useOpenInNewTab } from '../../core/tenant.tsx'
import { useT } from '../../i18n/texts.ts'
import { menuEntries, menuEntry } from '../../ui/buttons/actions.ts'
import { ContextMenu } from '../../ui/layers/ContextMenu.tsx'
import { ConvertTargets } from '../../ui/layers/ConvertPopover.tsx'
import { MenuEntryItem } from '../../ui/layers/ToolbarMenu.tsx'
import type { GridRow } from '../grid/types.ts'
import { useTable } from '../grid/useTable.tsx'
import type { TableActions } from './types.ts'
import { useListActions } from './useListActions.ts'

interface Props {
  actions: TableActions
  /** Draws the table; without a handler the browser's own menu shows. */
  children: (onRowContextMenu?: (event: MouseEvent, row: GridRow) => void) => ReactNode
}

/** The menu at a row. It works on the selection; a row outside it is selected first. */
export function TableContextMenu({ actions, children }: Props) {
  const table = useTable()
  if (!actions.edit && !actions.remove && !actions.openInNewTab) return children()
  return (
    <ContextMenu content={<Entries actions={actions} />}>
      {({ onContextMenu }) =>
        children((event, row) => {
          if (!table.state.selectedRowIds[row.id]) table.setSelectedRows([row.id])
          onContextMenu(event)
        })
      }
    </ContextMenu>
  )
}

function Entries({ actions: { convert, ...others } }: { actions: TableActions }) {
  const t = useT()
  const { items } = useListActions(others)
  const openInNewTab = useOpenInNewTab()
  const [isConverting, setConverting] = useState(false)
  // The menu stays open, and asks into what.
  const show = (isConverting: boolean) => ({
    onClick: (event: MouseEvent) => {
      event.stopPropagation()
      setConverting(isConverting)
    },
  })
  if (convert && isConverting)
    return (
      <>
        <MenuEntryItem entry={{ ...menuEntry('convert', show(false), t), Icon: ChevronLeft }} />
        <ConvertTargets convertTitle="" {...convert} />
      </>
    )
  const form = items.edit?.href
  const all = {
    ...items,
    // What has no page of its own is shown in its form.
    open: items.open ?? (form ? { onClick: () => openInNewTab(form) } : undefined),
    convert: convert && show(true),
  }
  return menuEntries(all, ['open', 'edit', 'convert', 'remove'], t).map((entry) => (
    <MenuEntryItem key={entry.label} entry={entry} />
  ))
}
