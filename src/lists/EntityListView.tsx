import { type ComponentType, useMemo } from 'react'
import { useTenantLocation, useTenantNavigate } from '../core/tenant.tsx'
import type { DataFilter } from '../data/request.ts'
import type { EntityType } from '../model/index.ts'
import { maskPath } from '../ui/openMask.tsx'
import type { ListProps, OnOpenMask, OpenMaskRequest } from '../ui/screens.tsx'
import { EntityListProviders } from './EntityListProviders.tsx'

interface Props {
  entityType: EntityType
  prefilter: DataFilter | null
  List: ComponentType<ListProps>
}

/** The list of a page: its filters stand in the address, its forms open over it. */
export function EntityListView({ entityType, prefilter, List }: Props) {
  return (
    <EntityListProviders entityType={entityType} prefilter={prefilter} onOpenMask={useOpenOverList()}>
      <List isPage entityType={entityType} />
    </EntityListProviders>
  )
}

/** Forms open over the list, at an address below its own. */
function useOpenOverList(): OnOpenMask {
  const navigate = useTenantNavigate()
  const { pathname } = useTenantLocation()
  const [listPath] = pathname.split('/details/') as [string]
  return useMemo(() => {
    const getHref = (request: OpenMaskRequest) => maskPath(listPath, request)
    return { getHref, handler: (request) => navigate(getHref(request)) }
  }, [listPath, navigate])
}
