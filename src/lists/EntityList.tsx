import { useT } from '../i18n/texts.ts'
import { useIsScreenFrom } from '../lib/dom.ts'
import type { ListDefinition } from '../tables/defineList.ts'
import { TableContext, useTableValue } from '../tables/grid/useTable.tsx'
import { ListAddress, useListTable } from '../tables/listTable.tsx'
import { useColumnLayoutSettings } from '../tables/useColumnLayoutSettings.ts'
import { useDeleteEntityAction } from '../tables/useDeleteEntityAction.ts'
import { useEntityTableData } from '../tables/useEntityTableData.ts'
import { SelectionPreview } from '../tables/view/SelectionPreview.tsx'
import { Table } from '../tables/view/Table.tsx'
import { useTableLayout } from '../tables/view/tableLayout.ts'
import { useOpenMask } from '../ui/screens/openMask.tsx'
import { type ListProps, useScreens } from '../ui/screens/screens.tsx'
import { filtersAtSide, SideFilters } from './SideFilters.tsx'
import { useCreateWidget } from './useCreateWidget.ts'
import { useEntityTableActions } from './useEntityTableActions.ts'

interface Props extends ListProps {
  list: ListDefinition
}

/** Shows a list from its definition, with the features that all lists share. */
export function EntityList({ list, entityType, prefilter = null, isPage = false, choose, onChoose, children }: Props) {
  const t = useT()
  const table = useListTable({ list, entity: entityType, isPage })
  const [chosenLayout] = useTableLayout()
  const layout = list.card ? chosenLayout : 'table'
  const arrangement = useColumnLayoutSettings({ layout, entityType })
  const hasPreview = !!useScreens().previews[entityType] && !choose
  const { selected, ...view } = useEntityTableData({
    table,
    list,
    isPage,
    layout,
    prefilter,
    additionalColumns: list.useColumns?.(),
    hasPreview,
    // A second view of a list does not store the arrangement of its columns.
    ...(!list.viewOf && arrangement),
  })
  const own = list.useView?.(selected)

  const { create, edit, clone, share, convert } = useEntityTableActions(table, selected)
  const custom = list.useActions?.({ entity: entityType, selected })
  const createWidget = useCreateWidget(table, prefilter)
  const actions = {
    add: create,
    edit,
    remove: useDeleteEntityAction({ entityType, objectToDelete: list.objectToDelete, selected }),
    clone,
    convert,
    resetColumns: table.resetColumns,
    ...(own?.actions ?? { createWidget: choose ? undefined : createWidget, custom: custom && { left: custom } }),
  }

  const { handler: openMask } = useOpenMask()
  const isPhone = !useIsScreenFrom('sm')
  const isSelecting = useTableValue(({ state }) => state.underPressSelect, table)
  // On a phone a tap opens records without a preview. After a long press, taps select.
  const opensByTap = isPhone && !choose && !isSelecting && !hasPreview
  // On a phone the preview covers the list, so it stays closed while the user selects several records.
  const isPreviewed = hasPreview && !(isPhone && isSelecting) && selected.length > 0
  const onClose = () => table.setSelectedRows([])
  const onShare = selected.length === 1 ? () => void share() : undefined
  const hasSideFilters = useTableValue(filtersAtSide, table)
  const areas = {
    left: {
      content: <SideFilters own={list.quickFilters} />,
      // An area with only saved filters starts collapsed, so that the columns have more space.
      title: hasSideFilters ? undefined : t('COMMON.FILTER_AREA'),
    },
    right: isPreviewed
      ? { onClose, content: <SelectionPreview actions={actions} onClose={onClose} onShare={onShare} /> }
      : undefined,
  }
  return (
    <TableContext value={table}>
      {isPage && <ListAddress list={list} entity={entityType} />}
      {children}
      <Table
        layout={layout}
        displayFooter={list.sums}
        forceSelection={!!choose}
        selectableMultiple={choose !== 'one'}
        onRowClick={opensByTap ? (_, { original }) => openMask({ entity: entityType, id: original.id }) : undefined}
        {...view}
        {...own}
        {...(onChoose && { onRowDoubleClick: (id) => (onChoose(id), true) })}
        actions={actions}
        areas={{ ...areas, ...own?.areas }}
      />
    </TableContext>
  )
}
