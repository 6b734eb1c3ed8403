import { type ComponentType, useMemo } from 'react'
import { useTenantLocation, useTenantNavigate } from '../core/tenant.tsx'
import { CustomFieldsProvider } from '../data/customFields.tsx'
import { LockObjectProvider } from '../data/locks.tsx'
import type { DataFilter } from '../data/request.ts'
import type { EntityType } from '../model/index.ts'
import { TablePrefilterProvider } from '../tables/prefilter.tsx'
import { TableStateUrlProvider } from '../tables/TableStateUrlProvider.tsx'
import { TableEntityContext } from '../tables/view/contexts.tsx'
import { NEW_RECORD_ID, OpenMaskProvider } from '../ui/openMask.tsx'
import type { ListProps, OnOpenMask, OpenMaskRequest } from '../ui/screens.tsx'

interface Props {
  entityType: EntityType
  prefilter: DataFilter | null
  List: ComponentType<ListProps>
}

/** A list with everything that lists rely on: its filters from the address, its locks, its custom fields, the way to its forms. */
export function EntityListView({ entityType, prefilter, List }: Props) {
  const onOpenMask = useOpenOverList(entityType)
  const entity = useMemo(() => ({ entityType }), [entityType])
  return (
    <TablePrefilterProvider prefilter={prefilter}>
      <OpenMaskProvider onOpenMask={onOpenMask}>
        <LockObjectProvider entity={entityType}>
          <TableEntityContext value={entity}>
            <CustomFieldsProvider key={entityType} entity={entityType}>
              <TableStateUrlProvider entityType={entityType}>
                <List entityType={entityType} />
              </TableStateUrlProvider>
            </CustomFieldsProvider>
          </TableEntityContext>
        </LockObjectProvider>
      </OpenMaskProvider>
    </TablePrefilterProvider>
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
