import { useMemo, useState } from 'react'
import { useIsScreenFrom } from '../../lib/dom.ts'
import { useMask } from '../../masks/mask.tsx'
import { businessPartnerEntity } from '../../model/objectTypes.ts'
import { defineList } from '../../tables/defineList.ts'
import { createTable } from '../../tables/grid/table.ts'
import { TableContext, useTableValue } from '../../tables/grid/useTable.tsx'
import { useEntityTableData } from '../../tables/useEntityTableData.ts'
import { Table } from '../../tables/view/Table.tsx'
import { useTableLayout } from '../../tables/view/tableLayout.ts'
import { useScreens } from '../../ui/screens/screens.tsx'
import { partnerOf } from '../contact/partner.ts'
import { RelationPopover } from '../relations/RelationPopover.tsx'
import { useDeleteRelations } from '../relations/useDeleteRelations.ts'

const relationList = defineList({
  entity: 'addressConnection',
  defaultSort: { field: 'id', direction: 'ASCENDING' },
  columns: [
    { id: 'connection.name', title: 'COMMON.RELATION_TYPE', width: 200, filter: 'Search' },
    { id: 'businessPartnerB.data.name', title: 'COMMON.BUSINESSPARTNER', width: 440, names: true, groupable: false },
  ],
  card: { title: 'businessPartnerB.data.name', second: ['connection.name'] },
})

export function RelationsTable() {
  const mask = useMask()
  const partner = partnerOf({ entity: mask.entity!, id: mask.id! })!
  const { recordPath } = useScreens()
  const prefilter = useMemo(
    // The type is needed because customers and suppliers can have the same id.
    () => [{ sdObjMemberIdA: { $eq: partner.id } }, { sdObjTypeA: { $eq: partner.type } }] as const,
    [partner.id, partner.type],
  )
  const [table] = useState(() => createTable({ entity: 'addressConnection' }))
  const [layout] = useTableLayout()
  const { selected, ...view } = useEntityTableData({ table, list: relationList, layout, prefilter })
  const [opened, open] = useState<{ relationId?: number }>()
  const isPhone = !useIsScreenFrom('sm')
  const isSelecting = useTableValue(({ state }) => state.underPressSelect, table)
  return (
    <TableContext value={table}>
      <Table
        {...view}
        layout={layout}
        noLockableEntity
        onRowClick={isPhone && !isSelecting ? (_, { original }) => open({ relationId: original.id }) : undefined}
        actions={{
          add: { handler: () => open({}) },
          edit: { handler: (id = selected[0]?.id) => open({ relationId: Number(id) }) },
          remove: useDeleteRelations(partner.id, selected),
          openInNewTab: {
            getPath: (id) => {
              const other = table.rows.find(({ original }) => original.id === id)?.original.businessPartnerB?.data
              return other?.id && other.__typename ? recordPath(businessPartnerEntity(other), other.id) : undefined
            },
          },
        }}
      />
      <RelationPopover
        open={!!opened}
        fullScreenMode
        isCreateMode={opened?.relationId === undefined}
        relationId={opened?.relationId}
        businessPartnerId={partner.id}
        businessPartnerType={partner.type}
        onClose={() => open(undefined)}
      />
    </TableContext>
  )
}
