import { useCallback, useState } from 'react'
import { trackEvent } from '../../core/analytics.ts'
import { useIsScreenFrom } from '../../lib/dom.ts'
import { FilterOverlay } from '../filters/FilterOverlay.tsx'
import { useTable } from '../grid/useTable.tsx'
import { DeskToolbar } from './DeskToolbar.tsx'
import { MobileTableToolbar } from './MobileTableToolbar.tsx'
import { TableSettingsOverlay } from './TableSettingsOverlay.tsx'
import { ToolbarPopover, type ToolbarPopoverType } from './ToolbarPopover.tsx'
import { type LayoutState, useTableLayout } from './tableLayout.ts'
import type { TableActions } from './types.ts'

export interface ToolbarProps {
  actions: TableActions
  /** Undefined if the list has no cards. */
  layout: LayoutState | undefined
  /** Opens the popover or overlay of a button or menu entry, popovers at the given element. */
  open: (what: ToolbarPopoverType | 'filter' | 'settings', anchor?: HTMLElement) => void
}

interface Props extends Pick<ToolbarProps, 'actions'> {
  /** The list can be shown as cards. */
  hasCards?: boolean
  /** Also puts the toolbar on one line on narrow screens, for lists with little height. */
  isOneLine?: boolean
}

/** All actions for a list and its records. On small screens most of them are in a menu. */
export function TableToolbar({ actions, hasCards = false, isOneLine = false }: Props) {
  const { entity } = useTable()
  const layoutState = useTableLayout()
  const layout = hasCards ? layoutState : undefined
  const isDesk = useIsScreenFrom('xl')
  const [opened, setOpened] = useState<{ what: Parameters<ToolbarProps['open']>[0]; anchor?: HTMLElement }>()
  const close = useCallback(() => setOpened(undefined), [])
  const open: ToolbarProps['open'] = (what, anchor) => {
    if (what === 'filter') trackEvent('TabFilter', { name: entity })
    setOpened({ what, anchor })
  }
  const Toolbar = isDesk || isOneLine ? DeskToolbar : MobileTableToolbar
  const what = opened?.what
  return (
    <>
      <Toolbar actions={actions} layout={layout} open={open} />
      {what === 'filter' && <FilterOverlay onClose={close} />}
      {what === 'settings' && <TableSettingsOverlay close={close} entityType={entity} />}
      {what && what !== 'filter' && what !== 'settings' && (
        <ToolbarPopover
          type={what}
          layout={layout}
          anchor={opened.anchor}
          onClose={close}
          resetColumns={actions.resetColumns}
        />
      )}
    </>
  )
}
