import { useCallback, useState } from 'react'
import { trackEvent } from '../../core/analytics.ts'
import { useIsScreenFrom } from '../../lib/dom.ts'
import { FilterOverlay } from '../filters/FilterOverlay.tsx'
import { useTableEntity } from './contexts.tsx'
import { DeskToolbar } from './DeskToolbar.tsx'
import { MobileTableToolbar } from './MobileTableToolbar.tsx'
import { TableSettingsOverlay } from './TableSettingsOverlay.tsx'
import { ToolbarPopover, type ToolbarPopoverType } from './ToolbarPopover.tsx'
import type { TableActions } from './types.ts'

export interface ToolbarProps {
  actions: TableActions
  /** The list has no cards. */
  hideLayoutSelect: boolean
  /** Opens what a button or a menu entry promises; popovers at the given element. */
  open: (what: ToolbarPopoverType | 'filter' | 'settings', anchor?: HTMLElement) => void
}

interface Props extends Omit<ToolbarProps, 'open'> {
  /** Also where the screen is narrow: the list itself is low. */
  isOneLine?: boolean
}

/** Everything that can be done with a list and its records; on small screens most of it stands in a menu. */
export function TableToolbar({ actions, hideLayoutSelect, isOneLine = false }: Props) {
  const entityType = useTableEntity()
  const isDesk = useIsScreenFrom('xl')
  const [opened, setOpened] = useState<{ what: Parameters<ToolbarProps['open']>[0]; anchor?: HTMLElement }>()
  const close = useCallback(() => setOpened(undefined), [])
  const open: ToolbarProps['open'] = (what, anchor) => {
    if (what === 'filter') trackEvent('TabFilter', { name: entityType })
    setOpened({ what, anchor })
  }
  const Toolbar = isDesk || isOneLine ? DeskToolbar : MobileTableToolbar
  const what = opened?.what
  return (
    <>
      <Toolbar actions={actions} hideLayoutSelect={hideLayoutSelect} open={open} />
      {what === 'filter' && <FilterOverlay onClose={close} />}
      {what === 'settings' && <TableSettingsOverlay close={close} entityType={entityType} />}
      {what && what !== 'filter' && what !== 'settings' && (
        <ToolbarPopover type={what} anchor={opened.anchor} onClose={close} resetColumns={actions.resetColumns} />
      )}
    </>
  )
}
