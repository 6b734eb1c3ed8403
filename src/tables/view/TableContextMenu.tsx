import { ChevronLeft } from 'lucide-react'
import { type MouseEvent, type ReactNode, useState } from 'react'
import { useOpenInNewTab } from '../../core/tenant.tsx'
import { useT } from '../../i18n/texts.ts'
import { namedAction, namedActions } from '../../ui/buttons/actions.ts'
import { ContextMenu } from '../../ui/layers/ContextMenu.tsx'
import { ConvertTargets } from '../../ui/layers/ConvertPopover.tsx'
import { ActionMenuItem } from '../../ui/layers/ToolbarMenu.tsx'
import type { GridRow } from '../grid/types.ts'
import { useTable } from '../grid/useTable.tsx'
import type { TableActions } from './types.ts'
import { useListActions } from './useListActions.ts'

interface Props {
  actions: TableActions
  /** Renders the table. Without a handler the browser shows its own menu. */
  children: (onRowContextMenu?: (event: MouseEvent, row: GridRow) => void) => ReactNode
}

/** The context menu of a row. It applies to the selection, so a row outside the selection is selected first. */
export function TableContextMenu({ actions, children }: Props) {
  const table = useTable()
  // The table must keep its place in the tree: some lists only have actions while a record is selected.
  const hasEntries = !!(actions.edit || actions.remove || actions.openInNewTab)
  return (
    <ContextMenu content={<Entries actions={actions} />}>
      {({ onContextMenu }) =>
        children(
          hasEntries
            ? (event, row) => {
                if (!table.state.selectedRowIds[row.id]) table.setSelectedRows([row.id])
                onContextMenu(event)
              }
            : undefined,
        )
      }
    </ContextMenu>
  )
}

function Entries({ actions: { convert, ...others } }: { actions: TableActions }) {
  const t = useT()
  const { items } = useListActions(others)
  const openInNewTab = useOpenInNewTab()
  const [isConverting, setConverting] = useState(false)
  // The menu stays open and lists the targets of the conversion.
  const show = (isConverting: boolean) => ({
    onClick: (event: MouseEvent) => {
      event.stopPropagation()
      setConverting(isConverting)
    },
  })
  if (convert && isConverting)
    return (
      <>
        <ActionMenuItem action={{ ...namedAction('convert', show(false), t), IconComponent: ChevronLeft }} />
        <ConvertTargets convertTitle="" {...convert} />
      </>
    )
  const form = items.edit?.href
  const all = {
    ...items,
    // A record without a page opens in its form.
    open: items.open ?? (form ? { onClick: () => openInNewTab(form) } : undefined),
    convert: convert && show(true),
  }
  return namedActions(all, ['open', 'edit', 'convert', 'remove'], t).map((action) => (
    <ActionMenuItem key={action.title} action={action} />
  ))
}
