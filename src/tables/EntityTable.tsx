import type { Ref } from 'react'
import type { EntityType } from '../model/index.ts'
import { useOpenMask } from '../ui/openMask.tsx'
import type { MaskProps } from '../ui/screens.tsx'
import type { TableInstance, TableRecord } from './grid/types.ts'
import type { ColumnConfig } from './schema.ts'
import { useColumnLayoutSettings } from './useColumnLayoutSettings.ts'
import { useDeleteEntityAction } from './useDeleteEntityAction.ts'
import { useEntityTableActions } from './useEntityTableActions.ts'
import { Table, type TableProps } from './view/Table.tsx'
import { TableLayoutContext, useTableLayout } from './view/tableLayout.tsx'

export interface EntityTableProps extends Omit<TableProps, 'layout'> {
  entityType: EntityType
  columnConfigs: ColumnConfig[]
  selectedEntities?: TableRecord[] | null
  /** The record from which "new" fills a form. */
  template?: MaskProps['template']
  /** Wins over everything else. */
  overrides?: Partial<TableProps>
  ref?: Ref<TableInstance>
}

/** The list of one kind of record, with what every such list can do. What a page adds replaces the standard of the same name. */
export function EntityTable({
  entityType,
  columnConfigs,
  selectedEntities: _,
  template,
  overrides,
  actions,
  areas,
  ...view
}: EntityTableProps) {
  const layoutState = useTableLayout()
  const [layout] = layoutState
  const { onOpenMask } = useOpenMask()
  const { create, edit, clone } = useEntityTableActions(entityType, onOpenMask, template)
  const remove = useDeleteEntityAction({ entityType })
  const [columns, { remove: resetColumns }] = useColumnLayoutSettings({ layout, entityType, columnConfigs })
  return (
    <TableLayoutContext value={layoutState}>
      <Table
        layout={layout}
        columnConfigs={columns}
        areas={areas}
        actions={{
          add: create,
          edit,
          remove,
          clone,
          resetColumns,
          ...actions,
        }}
        {...view}
        {...overrides}
      />
    </TableLayoutContext>
  )
}
