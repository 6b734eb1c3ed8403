/*
 * Turns a refused edit into an error notice: the hook binds the table's entity to the user's
 * rights, and the function it returns checks one record at a time.
 */
import { notify } from '../../core/notify.ts'
import { usePermissions } from '../../data/permissions.ts'
import { entityName, t } from '../../i18n/texts.ts'
import type { EntityType } from '../../model/index.ts'
import type { TableRecord } from '../columns.ts'
import { useTable } from '../grid/useTable.tsx'

/** Tells the user why a double click does not open a record. */
export function useMissingRight() {
  const { entity } = useTable()
  const rights = usePermissions()
  return (record: TableRecord) => {
    // Without an entity there is no right to ask about, so nothing is told.
    if (entity && !rights.untypedPermissions(entity).canEdit(record)) tellMissingRight(entity)
  }
}

export const tellMissingRight = (entity: EntityType) =>
  notify({
    text: t('ERROR.MISSING_RIGHTS', { entity: entityName(entity, 2) }),
    variant: 'error',
    autoHideDuration: 6000,
  })
