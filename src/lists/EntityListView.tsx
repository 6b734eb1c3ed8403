import { type ComponentType, useMemo } from 'react'
import { useTenantLocation, useTenantNavigate } from '../core/tenant.tsx'
import type { DataFilter } from '../data/request.ts'
import type { EntityType } from '../model/index.ts'
import { TableStateUrlProvider } from '../tables/TableStateUrlProvider.tsx'
import { NEW_RECORD_ID } from '../ui/openMask.tsx'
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
    <EntityListProviders entityType={entityType} prefilter={prefilter} onOpenMask={useOpenOverList(entityType)}>
      <TableStateUrlProvider entityType={entityType}>
        <List entityType={entityType} />
      </TableStateUrlProvider>
    </EntityListProviders>
  )
}

/** Forms open over the list, at an address below its own. */
function useOpenOverList(entityType: EntityType): OnOpenMask {
  const navigate = useTenantNavigate()
  const { pathname } = useTenantLocation()
  const [listPath] = pathname.split('/details/') as [string]
  // "/more/entity/customer/details/5" names its entity once, "/customers/details/customer/5" with the form.
  const isNamed = listPath.includes('/entity/')
  return useMemo(() => {
    const getHref = ({ entity, id, template, openTab, params = {} }: OpenMaskRequest) => {
      const query = new URLSearchParams({
        ...(template && { template: `${template.entity}:${template.id}` }),
        ...(openTab && { openTab }),
        ...Object.fromEntries(Object.entries(params).filter(([, value]) => value != null)),
      })
      const path = [
        listPath,
        'details',
        ...(isNamed && entity === entityType ? [] : [entity]),
        id ?? NEW_RECORD_ID,
      ].join('/')
      return query.size > 0 ? `${path}?${query}` : path
    }
    const opening = { getHref, handler: (request: OpenMaskRequest) => navigate(getHref(request)) }
    return () => opening
  }, [entityType, listPath, isNamed, navigate])
}
