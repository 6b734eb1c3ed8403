import { useTenantNavigate } from '../core/tenant.tsx'
import { usePermissions } from '../data/permissions.ts'
import type { EntityType } from '../model/index.ts'
import { tellMissingRight } from '../tables/view/useMissingRight.ts'

/** Opens the form of a record if the user may edit such records. */
export function useOpenRecord() {
  const navigate = useTenantNavigate()
  const { untypedPermissions } = usePermissions()
  /** Only the form loads the owner of a record. So users who may create such records can open it, too. */
  const mayOpen = (entity: EntityType) => {
    const { canAdd, canEdit } = untypedPermissions(entity)
    return canEdit() || canAdd()
  }
  const open = (entity: EntityType, href: string) => (mayOpen(entity) ? navigate(href) : tellMissingRight(entity))
  return { mayOpen, open }
}
