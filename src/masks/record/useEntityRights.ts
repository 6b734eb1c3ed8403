import { usePermissions } from '../../data/permissions.ts'
import type { MaskConfig, MaskRights } from '../mask.tsx'
import type { FormValues } from './values.ts'

/** The rights from the permission rules of the entity. For contacts they depend on the kind of their company. */
export function useEntityRights({ entity, template }: MaskConfig, record: FormValues | undefined): MaskRights {
  const may = usePermissions().untypedPermissions(entity ?? '', template?.entity)
  return { create: may.canAdd(), read: true, update: may.canEdit(record), delete: may.canDelete(record) }
}
