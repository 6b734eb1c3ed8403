import { trackEvent } from '../core/analytics.ts'
import { appConfig } from '../core/deployment.ts'
import { useDeleteEntity } from '../data/deleting.ts'
import { useMostAtOnce, usePermissions } from '../data/permissions.ts'
import type { EntityType } from '../model/index.ts'
import type { TableRecord } from './columns.ts'
import type { RemoveAction } from './view/types.ts'

interface Options {
  entityType: EntityType
  /** Returns the reason why a record cannot be deleted, if there is one. */
  objectToDelete?: (record: TableRecord) => string | undefined
  selected: readonly TableRecord[]
}

/** The delete action of a list. The table asks for confirmation and shows what the server refused. */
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
