import type { MouseEvent } from 'react'
import { useT } from '../i18n/texts.ts'
import { useIsScreenFrom } from '../lib/dom.ts'
import type { EntityType } from '../model/index.ts'
import { useOpenMask } from '../ui/openMask.tsx'
import { type MaskProps, useScreens } from '../ui/screens.tsx'
import type { ListDefinition } from './defineList.ts'
import { SideFilters, sideColumns } from './filters/SideFilters.tsx'
import { useTable } from './grid/stateBag.tsx'
import type { GridRow } from './grid/types.ts'
import { useColumnLayoutSettings } from './useColumnLayoutSettings.ts'
import { useDeleteEntityAction } from './useDeleteEntityAction.ts'
import { useEntityTableActions } from './useEntityTableActions.ts'
import { SelectionPreview } from './view/SelectionPreview.tsx'
import { Table, type TableProps } from './view/Table.tsx'
import { TableLayoutContext, useTableLayout } from './view/tableLayout.tsx'

/** What `useEntityTable` gives, and whatever a page wants otherwise. */
export interface EntityTableProps
  extends Omit<TableProps, 'layout'>,
    Pick<ListDefinition, 'quickFilters' | 'objectToDelete'> {
  entityType: EntityType
  /** The record from which "new" fills a form. */
  template?: MaskProps['template']
  /** Each visit begins with the columns as the list defines them, however somebody has arranged those of this entity. */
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
  ownColumns = false,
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
