import { useCallback, useState } from 'react'
import { trackEvent } from '../../core/analytics.ts'
import { useIsScreenFrom } from '../../lib/dom.ts'
import { FilterOverlay } from '../filters/FilterOverlay.tsx'
import { useTable } from '../grid/useTable.tsx'
import { DeskToolbar } from './DeskToolbar.tsx'
import { MobileTableToolbar } from './MobileTableToolbar.tsx'
import { InPageHead } from './pageHead.tsx'
import { TableSettingsOverlay } from './TableSettingsOverlay.tsx'
import { ToolbarPopover } from './ToolbarPopover.tsx'
import { useTableLayout } from './tableLayout.ts'
import type { ToolbarProps } from './useViewActions.ts'

interface Props extends Pick<ToolbarProps, 'actions' | 'leftArea' | 'isPreviewed'> {
  /** The list can be shown as cards. */
  hasCards?: boolean
  /** Also puts the toolbar on one line on narrow screens, for lists with little height. */
  isOneLine?: boolean
  isInPageHead?: boolean
}

/** All actions for a list and its records. On phones most of them are in a menu. */
export function TableToolbar({ hasCards = false, isOneLine = false, isInPageHead = false, ...bar }: Props) {
  const { entity } = useTable()
  const layoutState = useTableLayout()
  const layout = hasCards ? layoutState : undefined
  const isWide = useIsScreenFrom('md')
  const [opened, setOpened] = useState<{ what: Parameters<ToolbarProps['open']>[0]; anchor?: HTMLElement }>()
  const close = useCallback(() => setOpened(undefined), [])
  const open: ToolbarProps['open'] = (what, anchor) => {
    if (what === 'filter') trackEvent('TabFilter', { name: entity })
    setOpened({ what, anchor })
  }
  const Toolbar = isWide || isOneLine ? DeskToolbar : MobileTableToolbar
  const toolbar = <Toolbar {...bar} layout={layout} open={open} />
  const what = opened?.what
  return (
    <>
      {/* Only the toolbar moves when a phone is turned: what it has opened stays open. */}
      {isInPageHead ? <InPageHead>{toolbar}</InPageHead> : toolbar}
      {what === 'filter' && <FilterOverlay onClose={close} />}
      {what === 'settings' && <TableSettingsOverlay close={close} entityType={entity} />}
      {what && what !== 'filter' && what !== 'settings' && (
        <ToolbarPopover
          type={what}
          layout={layout}
          anchor={opened.anchor}
          onClose={close}
          resetColumns={bar.actions.resetColumns}
        />
      )}
    </>
  )
}
