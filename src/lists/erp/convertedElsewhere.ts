import { type TextKey, t } from '../../i18n/texts.ts'
import type { TableRecord } from '../../tables/columns.ts'

/**
 * Documents whose positions all come from another document cannot be deleted: only the desktop program can remove the
 * references.
 */
export const convertedElsewhere =
  (name: TextKey) =>
  ({ positionList }: TableRecord) => {
    const isRemovable = !positionList?.length || positionList.some(({ originalId }: TableRecord) => originalId === 0)
    return isRemovable ? undefined : t('ALERTS.ERP_PREVENT_DELETE_MESSAGE', { entity: t(name, { count: 1 }) })
  }
