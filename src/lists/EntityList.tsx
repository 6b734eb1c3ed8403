import type { ListDefinition } from '../tables/defineList.ts'
import { EntityTable, type EntityTableProps } from '../tables/EntityTable.tsx'
import { useEntityTable } from '../tables/useEntityTable.ts'
import { useTemplateFromFilter } from '../tables/useEntityTableActions.ts'
import type { ListProps } from '../ui/screens.tsx'

interface Props extends ListProps, Pick<EntityTableProps, 'selectableMultiple'> {
  list: ListDefinition
}

/** Any list, as its definition wants it. The entity is that of the forms, which may be another than the rows'. */
export function EntityList({ list, entityType, selectableMultiple }: Props) {
  const data = useEntityTable({ schema: list, additionalColumns: list.useColumns?.() })
  const actions = list.useActions?.({ entity: entityType, selected: data.selectedEntities ?? [] })
  return (
    <EntityTable
      quickFilters={list.quickFilters}
      actions={actions && { custom: { left: actions } }}
      template={useTemplateFromFilter(list.newRecordFor)}
      objectToDelete={list.objectToDelete}
      preview={list.preview}
      displayFooter={list.sums}
      selectableMultiple={selectableMultiple}
      {...data}
      entityType={entityType}
      {...list.useView?.(data)}
    />
  )
}
