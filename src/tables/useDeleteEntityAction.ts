import { trackEvent } from '../core/analytics.ts'
import { appConfig } from '../core/deployment.ts'
import { useDeleteEntity } from '../data/deleting.ts'
import { useMostAtOnce, usePermissions } from '../data/permissions.ts'
import type { EntityType } from '../model/index.ts'
import type { TableRecord } from './grid/types.ts'
import type { RemoveAction } from './view/types.ts'

interface Options {
  entityType: EntityType
  /** Why a record of this list cannot be deleted, if so. */
  objectToDelete?: (record: TableRecord) => string | undefined
  selected: readonly TableRecord[]
}

/** Deletes records of a list. The list view asks before, and says afterwards what the server refused. */
export function useDeleteEntityAction({ entityType, objectToDelete, selected }: Options): RemoveAction {
  const [remove] = useDeleteEntity()
  const permissions = usePermissions()
  const { canDelete } = permissions.untypedPermissions(entityType)

  return {
    disabled: !appConfig.entities[entityType] || !selected.every((record) => canDelete(record)),
    maxCount: useMostAtOnce(),
    canDeleteEntity:
      objectToDelete &&
      ((id) => {
        const preventMessage = objectToDelete(selected.find((record) => record.id === id) ?? {})
        return { value: !preventMessage, preventMessage }
      }),
    async handler(ids = selected.map(({ id }) => id)) {
      const result = await remove({ type: entityType, ids })
      trackEvent('DeleteElement', { entryPoint: `${entityType}List` })
      return result
    },
  }
}
