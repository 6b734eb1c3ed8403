import MenuItem from '@mui/material/MenuItem'
import { ChevronLeft } from 'lucide-react'
import { type MouseEvent, type ReactNode, useState } from 'react'
import { useOpenInNewTab } from '../../core/tenant.tsx'
import { entityName, useT } from '../../i18n/texts.ts'
import { ContextMenu, ContextMenuDismissTrigger } from '../../ui/ContextMenu.tsx'
import { useTableStateBag } from '../grid/stateBag.tsx'
import type { GridRow } from '../grid/types.ts'
import { menuEntries } from './ActionBar.tsx'
import css from './menu.module.css'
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
  const openInNewTab = useOpenInNewTab()
  const [isConverting, setConverting] = useState(false)
  const { convert } = actions
  if (convert && isConverting)
    return (
      <>
        <MenuItem autoFocus className={css.entry} onClick={() => setConverting(false)}>
          <ChevronLeft size={20} aria-hidden />
          {t('MASK.CONVERT')}
        </MenuItem>
        {convert.convertTypes.map((target) => (
          <MenuItem key={target} className={ContextMenuDismissTrigger} onClick={() => convert.onClick(target)}>
            {entityName(target)}
          </MenuItem>
        ))}
      </>
    )
  const showTargets = (event: MouseEvent) => {
    // The menu stays open.
    event.stopPropagation()
    setConverting(true)
  }
  const form = items.edit?.href
  const all = {
    ...items,
    // What has no page of its own is shown in its form.
    open: items.open ?? (form ? { onClick: () => openInNewTab(form) } : undefined),
    convert: convert && { onClick: showTargets },
  }
  return menuEntries(all, ['open', 'edit', 'convert', 'remove'], t).map((entry) => (
    <MenuEntryItem key={entry.label} entry={entry} />
  ))
}
