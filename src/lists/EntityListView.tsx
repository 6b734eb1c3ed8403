import type { ComponentType } from 'react'
import { useTenantLocation } from '../core/tenant.tsx'
import type { DataFilter } from '../data/request.ts'
import type { EntityType } from '../model/index.ts'
import { useOpenOverPage } from '../ui/openMask.tsx'
import type { ListProps } from '../ui/screens.tsx'
import { EntityListProviders } from './EntityListProviders.tsx'

interface Props {
  entityType: EntityType
  prefilter: DataFilter | null
  List: ComponentType<ListProps>
}

/** The list of a page: its filters stand in the address, its forms open over it. */
export function EntityListView({ entityType, prefilter, List }: Props) {
  const { pathname } = useTenantLocation()
  const [listPath = ''] = pathname.split('/details/')
  return (
    <EntityListProviders entityType={entityType} prefilter={prefilter} onOpenMask={useOpenOverPage(listPath)}>
      <List isPage entityType={entityType} />
    </EntityListProviders>
  )
}
