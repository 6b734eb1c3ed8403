import type { MouseEvent } from 'react'
import { useT } from '../i18n/texts.ts'
import { useIsScreenFrom } from '../lib/dom.ts'
import type { EntityType } from '../model/index.ts'
import type { ListDefinition } from '../tables/defineList.ts'
import { useTable } from '../tables/grid/stateBag.tsx'
import type { GridRow } from '../tables/grid/types.ts'
import { useColumnLayoutSettings } from '../tables/useColumnLayoutSettings.ts'
import { useDeleteEntityAction } from '../tables/useDeleteEntityAction.ts'
import { SelectionPreview } from '../tables/view/SelectionPreview.tsx'
import { Table, type TableProps } from '../tables/view/Table.tsx'
import { TableLayoutContext, useTableLayout } from '../tables/view/tableLayout.tsx'
import { useOpenMask } from '../ui/screens/openMask.tsx'
import { type MaskProps, useScreens } from '../ui/screens/screens.tsx'
import { SideFilters, sideColumns } from './SideFilters.tsx'
import { useEntityTableActions } from './useEntityTableActions.ts'

/** What `useEntityTable` gives, and whatever a page wants otherwise. */
interface EntityTableProps extends Omit<TableProps, 'layout'>, Pick<ListDefinition, 'quickFilters' | 'objectToDelete'> {
  entityType: EntityType
  /** The record from which "new" fills a form. */
  template?: MaskProps['template']
  /** Each visit begins with the same columns. */
  ownColumns?: boolean
}

/** The list of one kind of record, with what every such list can do. What a page adds replaces the standard of the same name. */
export function EntityTable({
  entityType,
  template,
  actions,
  areas,
  quickFilters,
  objectToDelete,
  ownColumns,
  ...view
}: EntityTableProps) {
  const t = useT()
  const table = useTable()
  const layoutState = useTableLayout()
  const layout = view.cardConfig ? layoutState[0] : 'table'
  const arrangement = useColumnLayoutSettings({ layout, entityType })
  if (!ownColumns) table.receive(arrangement)
  const { create, edit, clone, share, convert } = useEntityTableActions(entityType, useOpenMask(), template)
  const remove = useDeleteEntityAction({ entityType, objectToDelete })
  const { columns, toFilter } = table
  const { closed, group } = sideColumns(columns)
  const left = {
    content: <SideFilters entity={entityType} columns={columns} toFilter={toFilter} own={quickFilters} />,
    resizable: true,
    // Saved filters alone do not take the room from the columns unasked.
    collapseConfig: closed || group ? undefined : { title: t('COMMON.FILTER') },
  }
  const allActions = { add: create, edit, remove, clone, convert, resetColumns: table.resetColumns, ...actions }
  const selected = table.selectedFlatRows.length
  const onClose = () => table.setSelectedRows([])
  const preview = {
    onClose,
    content: (
      <SelectionPreview
        entity={entityType}
        actions={allActions}
        onClose={onClose}
        onShare={selected === 1 ? () => void share() : undefined}
      />
    ),
  }
  const right = useHasPreview(entityType, view.forceSelection) && selected > 0 ? preview : undefined
  return (
    <TableLayoutContext value={layoutState}>
      <Table
        layout={layout}
        areas={{ left, right, ...areas }}
        actions={allActions}
        onRowClick={useOpenByTap(entityType, view.forceSelection)}
        {...view}
      />
    </TableLayoutContext>
  )
}

/** Not where records are to be chosen, and on a phone, where it covers the list, not while several are. */
function useHasPreview(entity: EntityType, isChoosing = false) {
  const isPhone = !useIsScreenFrom('sm')
  const { underPressSelect } = useTable().state
  return !!useScreens().previews[entity] && !isChoosing && !(isPhone && underPressSelect)
}

/** On a phone a tap opens what has no preview; after a long press taps select, and always where one is to choose. */
function useOpenByTap(entity: EntityType, isChoosing = false) {
  const { handler: openMask } = useOpenMask()
  const isPhone = !useIsScreenFrom('sm')
  const { underPressSelect } = useTable().state
  const hasPreview = !!useScreens().previews[entity]
  if (!isPhone || isChoosing || underPressSelect || hasPreview) return undefined
  return (_: MouseEvent, { original }: GridRow) => openMask({ entity, id: original.id })
}
