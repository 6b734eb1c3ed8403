import { type MouseEvent, Suspense } from 'react'
import { useT } from '../i18n/texts.ts'
import { useIsScreenFrom } from '../lib/dom.ts'
import type { EntityType } from '../model/index.ts'
import { useOpenMask } from '../ui/openMask.tsx'
import type { MaskProps } from '../ui/screens.tsx'
import type { ListDefinition } from './defineList.ts'
import { SideFilters, sideColumns } from './filters/SideFilters.tsx'
import { useTableStateBag } from './grid/stateBag.tsx'
import type { GridRow, TableRecord } from './grid/types.ts'
import { useColumnLayoutSettings } from './useColumnLayoutSettings.ts'
import { useDeleteEntityAction } from './useDeleteEntityAction.ts'
import { useEntityTableActions } from './useEntityTableActions.ts'
import { TableRetryContext } from './view/contexts.tsx'
import { Table, type TableProps } from './view/Table.tsx'
import { TableLayoutContext, useTableLayout } from './view/tableLayout.tsx'
import type { EditAction } from './view/types.ts'

/** What `useEntityTable` gives, and whatever a page wants otherwise. */
export interface EntityTableProps
  extends Omit<TableProps, 'layout'>,
    Pick<ListDefinition, 'quickFilters' | 'preview' | 'objectToDelete'> {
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
  selectedEntities,
  quickFilters,
  preview,
  objectToDelete,
  loading: _loading,
  failed = false,
  refetch,
  ...view
}: EntityTableProps) {
  const t = useT()
  const layoutState = useTableLayout()
  const [layout] = layoutState
  const { create, edit, clone } = useEntityTableActions(entityType, useOpenMask(), template)
  const remove = useDeleteEntityAction({ entityType, objectToDelete })
  const [columns, { remove: resetColumns }] = useColumnLayoutSettings({ layout, entityType, columnConfigs })
  const { closed, group } = sideColumns(Object.values(useTableStateBag()?.columnsById ?? {}))
  const left = {
    content: <SideFilters entity={entityType} own={quickFilters} />,
    resizable: true,
    // Saved filters alone do not take the room from the columns unasked.
    collapseConfig: closed || group ? undefined : { title: t('COMMON.FILTER') },
  }
  const right = usePreview(entityType, preview, selectedEntities, edit)
  return (
    <TableLayoutContext value={layoutState}>
      <TableRetryContext value={failed && refetch ? () => void refetch() : null}>
        <Table
          layout={layout}
          columnConfigs={columns}
          areas={{ left, right, ...areas }}
          actions={{ add: create, edit, remove, clone, resetColumns, ...actions }}
          onRowClick={useOpenByTap(entityType)}
          {...view}
          {...overrides}
        />
      </TableRetryContext>
    </TableLayoutContext>
  )
}

/** The selected records beside the list, where there is room for both. */
function usePreview(
  entity: EntityType,
  Preview: ListDefinition['preview'],
  selected: TableRecord[] | null | undefined,
  edit: EditAction | undefined,
) {
  const bag = useTableStateBag()
  const isWide = useIsScreenFrom('sm')
  if (!Preview || !selected?.length || !isWide) return undefined
  const content = (
    <Suspense>
      <Preview
        entity={entity}
        ids={selected.map(({ id }) => id)}
        onClose={() => bag?.tableInstance?.setSelectedRows([])}
        onEdit={edit && !edit.disabled ? () => edit.handler() : undefined}
      />
    </Suspense>
  )
  return { content }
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
