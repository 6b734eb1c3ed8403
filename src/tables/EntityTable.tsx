import { type MouseEvent, Suspense, useMemo } from 'react'
import { useT } from '../i18n/texts.ts'
import { useIsScreenFrom } from '../lib/dom.ts'
import type { EntityType } from '../model/index.ts'
import { useOpenMask } from '../ui/openMask.tsx'
import { type MaskProps, useScreens } from '../ui/screens.tsx'
import type { ListDefinition } from './defineList.ts'
import { SideFilters, sideColumns } from './filters/SideFilters.tsx'
import { useTable } from './grid/stateBag.tsx'
import type { GridRow, TableRecord } from './grid/types.ts'
import { neighbour } from './grid/useRowEvents.ts'
import { useColumnLayoutSettings } from './useColumnLayoutSettings.ts'
import { useDeleteEntityAction } from './useDeleteEntityAction.ts'
import { useEntityTableActions } from './useEntityTableActions.ts'
import { TableTroubleContext } from './view/contexts.tsx'
import { Table, type TableProps } from './view/Table.tsx'
import { TableLayoutContext, useTableLayout } from './view/tableLayout.tsx'
import type { EditAction } from './view/types.ts'

/** What `useEntityTable` gives, and whatever a page wants otherwise. */
export interface EntityTableProps
  extends Omit<TableProps, 'layout'>,
    Pick<ListDefinition, 'quickFilters' | 'objectToDelete'> {
  entityType: EntityType
  /** The record from which "new" fills a form. */
  template?: MaskProps['template']
  selectedEntity?: TableRecord | null
  selectedEntities?: readonly TableRecord[]
  /** The rows could not be loaded; `refetch` tries again. */
  failed?: boolean
  refetch?: () => Promise<void>
  /** The column by which the server cannot filter. */
  refused?: string
}

/** The list of one kind of record, with what every such list can do. What a page adds replaces the standard of the same name. */
export function EntityTable({
  entityType,
  template,
  actions,
  areas,
  selectedEntity: _selectedEntity,
  selectedEntities = [],
  quickFilters,
  objectToDelete,
  failed = false,
  refetch,
  refused,
  ...view
}: EntityTableProps) {
  const t = useT()
  const table = useTable()
  const layoutState = useTableLayout()
  const [layout] = layoutState
  table.receive(useColumnLayoutSettings({ layout, entityType }))
  const { create, edit, clone, share } = useEntityTableActions(entityType, useOpenMask(), template)
  const remove = useDeleteEntityAction({ entityType, objectToDelete })
  const { closed, group } = sideColumns(table.columns)
  const left = {
    content: <SideFilters entity={entityType} own={quickFilters} />,
    resizable: true,
    // Saved filters alone do not take the room from the columns unasked.
    collapseConfig: closed || group ? undefined : { title: t('COMMON.FILTER') },
  }
  const right = usePreview(entityType, selectedEntities, { edit, share })
  const trouble = useMemo(
    () => ({ refused, retry: failed && refetch ? () => void refetch() : undefined }),
    [refused, failed, refetch],
  )
  return (
    <TableLayoutContext value={layoutState}>
      <TableTroubleContext value={trouble}>
        <Table
          layout={layout}
          areas={{ left, right, ...areas }}
          actions={{ add: create, edit, remove, clone, resetColumns: table.resetColumns, ...actions }}
          onRowClick={useOpenByTap(entityType, view.forceSelection)}
          {...view}
        />
      </TableTroubleContext>
    </TableLayoutContext>
  )
}

/** The selected records, beside the list; on a phone, where it covers the list, the one that was tapped. */
function usePreview(
  entity: EntityType,
  selected: readonly TableRecord[],
  { edit, share }: { edit?: EditAction; share: () => Promise<void> },
) {
  const table = useTable()
  const Preview = useScreens().previews[entity]
  const isPhone = !useIsScreenFrom('sm')
  if (!Preview || !selected.length || (isPhone && table.state.underPressSelect)) return undefined
  const onClose = () => table.setSelectedRows([])
  const [only] = selected.length === 1 ? table.selectedFlatRows : []
  const neighbours = [1, -1].flatMap(
    (step) => table.rows[neighbour(table.rows, only?.id, step) ?? -1]?.original.id ?? [],
  )
  const content = (
    <Suspense>
      <Preview
        entity={entity}
        ids={selected.map(({ id }) => id)}
        neighbours={only && neighbours}
        onClose={onClose}
        onShare={selected.length === 1 ? () => void share() : undefined}
        onEdit={edit && !edit.disabled ? () => edit.handler() : undefined}
      />
    </Suspense>
  )
  return { content, onClose }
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
