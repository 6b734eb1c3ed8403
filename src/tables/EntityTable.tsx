import type { MouseEvent } from 'react'
import { useT } from '../i18n/texts.ts'
import { useIsScreenFrom } from '../lib/dom.ts'
import type { EntityType } from '../model/index.ts'
import { useOpenMask } from '../ui/openMask.tsx'
import type { MaskProps } from '../ui/screens.tsx'
import { SavedListFilters } from './filters/SavedListFilters.tsx'
import { useTableStateBag } from './grid/stateBag.tsx'
import type { GridRow, TableRecord } from './grid/types.ts'
import { useColumnLayoutSettings } from './useColumnLayoutSettings.ts'
import { useDeleteEntityAction } from './useDeleteEntityAction.ts'
import { useEntityTableActions } from './useEntityTableActions.ts'
import { TableRetryContext } from './view/contexts.tsx'
import { Table, type TableProps } from './view/Table.tsx'
import { TableLayoutContext, useTableLayout } from './view/tableLayout.tsx'

/** What `useEntityTable` gives, and whatever a page wants otherwise. */
export interface EntityTableProps extends Omit<TableProps, 'layout'> {
  entityType: EntityType
  /** The record from which "new" fills a form. */
  template?: MaskProps['template']
  /** Wins over everything else. */
  overrides?: Partial<TableProps>
  selectedEntity?: TableRecord | null
  selectedEntities?: TableRecord[] | null
  loading?: boolean
  /** The rows could not be loaded; `refetch` tries again. */
  failed?: boolean
  refetch?: () => Promise<void>
}

/** The list of one kind of record, with what every such list can do. What a page adds replaces the standard of the same name. */
export function EntityTable({
  entityType,
  columnConfigs,
  template,
  overrides,
  actions,
  areas,
  selectedEntity: _selectedEntity,
  selectedEntities: _selectedEntities,
  loading: _loading,
  failed = false,
  refetch,
  ...view
}: EntityTableProps) {
  const t = useT()
  const layoutState = useTableLayout()
  const [layout] = layoutState
  const { create, edit, clone } = useEntityTableActions(entityType, useOpenMask(), template)
  const remove = useDeleteEntityAction({ entityType })
  const [columns, { remove: resetColumns }] = useColumnLayoutSettings({ layout, entityType, columnConfigs })
  const savedFilters = {
    content: <SavedListFilters entity={entityType} />,
    resizable: true,
    collapseConfig: { title: t('COMMON.FILTER') },
  }
  return (
    <TableLayoutContext value={layoutState}>
      <TableRetryContext value={failed && refetch ? () => void refetch() : null}>
        <Table
          layout={layout}
          columnConfigs={columns}
          areas={{ left: savedFilters, ...areas }}
          actions={{ add: create, edit, remove, clone, resetColumns, ...actions }}
          onRowClick={useOpenByTap(entityType)}
          {...view}
          {...overrides}
        />
      </TableRetryContext>
    </TableLayoutContext>
  )
}

/** On a phone a tap opens a record; after a long press taps select, and always where one is to choose. */
function useOpenByTap(entity: EntityType) {
  const { handler: openMask } = useOpenMask()
  const isPhone = !useIsScreenFrom('sm')
  const bag = useTableStateBag()
  const isSelecting = bag?.underPressSelect || bag?.initialState?.forceSelection
  if (!isPhone || isSelecting) return undefined
  return (_: MouseEvent, { original }: GridRow) => {
    if (!original.isGrouped) openMask({ entity, id: original.id })
  }
}
