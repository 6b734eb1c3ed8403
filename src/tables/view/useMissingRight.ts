import { notify } from '../../core/notify.ts'
import { usePermissions } from '../../data/permissions.ts'
import { findText, t } from '../../i18n/texts.ts'
import type { EntityType } from '../../model/index.ts'
import type { TableRecord } from '../grid/types.ts'
import { useTableEntity } from './contexts.tsx'

/** Says why a double click does not open a record. */
export function useMissingRight() {
  const entity = useTableEntity()
  const rights = usePermissions()
  return (record: TableRecord) => {
    if (entity && !rights.untypedPermissions(entity).canEdit(record)) tellMissingRight(entity)
  }
}

export function tellMissingRight(entity: EntityType) {
  const key = `MORE.${entity.toUpperCase()}`
  notify({
    text: t('ERROR.MISSING_RIGHTS', { entity: findText(key) ?? findText(`${key}S`) }),
    variant: 'error',
    autoHideDuration: 6000,
  })
}
