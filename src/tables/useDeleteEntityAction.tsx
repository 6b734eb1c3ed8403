import { trackEvent } from '../core/analytics.ts'
import { appConfig } from '../core/deployment.ts'
import { SettingsCatalogue } from '../core/settings/catalogue.ts'
import { useSetting } from '../core/settings/SettingsProvider.tsx'
import { useUser } from '../core/user.tsx'
import { useDeleteEntity } from '../data/deleting.ts'
import { usePermissions } from '../data/permissions.ts'
import { useT } from '../i18n/texts.ts'
import type { EntityType } from '../model/index.ts'
import { useDialogs } from '../ui/dialogs.tsx'
import { useTableStateBag } from './grid/stateBag.tsx'
import type { RecordId, RemoveAction } from './view/types.ts'

/** Deletes records of a list and says which of them the server kept. Nothing is asked here: the toolbar does that. */
export function useDeleteEntityAction({ entityType }: { entityType: EntityType }): RemoveAction {
  const t = useT()
  const { alert } = useDialogs()
  const [remove] = useDeleteEntity()
  const { untypedPermissions } = usePermissions()
  const forget = useForgetSearched(entityType)
  const selected = useTableStateBag()?.tableInstance?.selectedFlatRows.map((row) => row.original) ?? []
  const { canDelete } = untypedPermissions(entityType)

  return {
    disabled: !appConfig.entities[entityType] || !selected.every((record) => canDelete(record)),
    maxCount: useUser()?.isMaster ? 100 : 10,
    async handler(ids = selected.map(({ id }) => id)) {
      const { deleted, refused } = await remove({ type: entityType, ids })
      trackEvent('DeleteElement', { entryPoint: `${entityType}List` })
      forget(deleted)
      if (refused.length > 0)
        await alert({
          title: t('ALERTS.DELETE.NOT_ALLOWED'),
          description: refused.map(({ id, message }) => <div key={id}>{message}</div>),
        })
    },
  }
}

/** A deleted business partner or project is proposed no longer. */
function useForgetSearched(entityType: EntityType) {
  const { value, set } = useSetting(SettingsCatalogue.searchHistory())
  return (ids: RecordId[]) => {
    const found = value[entityType]
    const remaining = found?.filter(({ id }) => !ids.some((deleted) => String(deleted) === String(id)))
    if (found && remaining && remaining.length < found.length) set({ ...value, [entityType]: remaining.slice(0, 10) })
  }
}
