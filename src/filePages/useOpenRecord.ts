import { useTenantNavigate } from '../core/tenant.tsx'
import { usePermissions } from '../data/permissions.ts'
import type { EntityType } from '../model/index.ts'
import { tellMissingRight } from '../tables/view/useMissingRight.ts'

/** How records that are filed here open in their forms, where somebody may edit them. */
export function useOpenRecord() {
  const navigate = useTenantNavigate()
  const { untypedPermissions } = usePermissions()
  /** Whose a record is, only its form knows: who may write records of this kind may look whether it is his. */
  const mayOpen = (entity: EntityType) => {
    const { canAdd, canEdit } = untypedPermissions(entity)
    return canEdit() || canAdd()
  }
  const open = (entity: EntityType, href: string) => (mayOpen(entity) ? navigate(href) : tellMissingRight(entity))
  return { mayOpen, open }
}
