import { trackEvent } from '../core/analytics.ts'
import { appConfig } from '../core/deployment.ts'
import { useUser } from '../core/user.tsx'
import { useDeleteEntity } from '../data/deleting.ts'
import { usePermissions } from '../data/permissions.ts'
import type { EntityType } from '../model/index.ts'
import { useTableStateBag } from './grid/stateBag.tsx'
import type { RemoveAction } from './view/types.ts'

/** Deletes records of a list. The list view asks before, and says afterwards what the server refused. */
export function useDeleteEntityAction({ entityType }: { entityType: EntityType }): RemoveAction {
  const [remove] = useDeleteEntity()
  const permissions = usePermissions()
  const selected = useTableStateBag()?.tableInstance?.selectedFlatRows.map((row) => row.original) ?? []
  const { canDelete } = permissions.untypedPermissions(entityType)

  return {
    disabled: !appConfig.entities[entityType] || !selected.every((record) => canDelete(record)),
    maxCount: useUser()?.isMaster ? 100 : 10,
    async handler(ids = selected.map(({ id }) => id)) {
      const result = await remove({ type: entityType, ids })
      trackEvent('DeleteElement', { entryPoint: `${entityType}List` })
      return result
    },
  }
}
