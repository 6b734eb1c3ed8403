import type { ListDefinition } from '../tables/defineList.ts'
import { TableStateUrlProvider } from '../tables/TableStateUrlProvider.tsx'
import type { ListProps } from '../ui/screens/screens.tsx'
import { EntityTable } from './EntityTable.tsx'
import { useCreateWidget } from './useCreateWidget.ts'
import { useEntityTable } from './useEntityTable.ts'
import { useTemplateFromFilter } from './useEntityTableActions.ts'

interface Props extends ListProps {
  list: ListDefinition
}

/** Any list, as its definition wants it. The entity is that of the forms, which may be another than the rows'. */
export const EntityList = ({ isPage = false, children, ...props }: Props) => (
  <TableStateUrlProvider list={props.list} entityType={props.entityType} isPage={isPage}>
    {children}
    <DefinedTable {...props} />
  </TableStateUrlProvider>
)

function DefinedTable({ list, entityType, choose, onChoose }: Omit<Props, 'isPage' | 'children'>) {
  const data = useEntityTable({ schema: list, additionalColumns: list.useColumns?.() })
  const createWidget = useCreateWidget(entityType)
  const actions = list.useActions?.({ entity: entityType, selected: data.selectedEntities })
  return (
    <EntityTable
      quickFilters={list.quickFilters}
      actions={{ createWidget: choose ? undefined : createWidget, ...(actions && { custom: { left: actions } }) }}
      template={useTemplateFromFilter()}
      objectToDelete={list.objectToDelete}
      ownColumns={!!list.viewOf}
      displayFooter={list.sums}
      forceSelection={!!choose}
      selectableMultiple={choose !== 'one'}
      {...data}
      entityType={entityType}
      {...list.useView?.(data)}
      {...(onChoose && { onRowDoubleClick: (id) => (onChoose(id), true) })}
    />
  )
}
