import { trackEvent } from '../../core/analytics.ts'
import { useDeleteAndTell } from '../../data/deleting.ts'
import { useConfirmDelete } from '../../ui/layers/deleteDialog.ts'
import type { MaskConfig } from '../mask.tsx'
import { useLeaveForm } from '../saving/useAfterSaveClose.ts'

interface Options {
  /** The server's type of the record, if the entity has several. */
  objectType?: string
  /** Called with true before deleting, and with false if the record still exists afterwards. */
  onDeleting?: (isDeleting: boolean) => void
  /** Replaces leaving the form, if the deleted record is not that of the form. */
  onDeleted?: () => void
  analyticsEntryPoint?: string
}

/**
 * Asks for confirmation, deletes the record and leaves the form. If the server refuses, the form stays open and shows
 * the reason.
 */
export function useMaskDeleteHandler(
  { entity, id }: Pick<MaskConfig, 'entity' | 'id'>,
  { objectType, onDeleting, onDeleted, analyticsEntryPoint = `${entity}Mask` }: Options = {},
) {
  const remove = useDeleteAndTell()
  const confirm = useConfirmDelete()
  const leave = useLeaveForm()
  return async () => {
    if (!entity || id === undefined || id === null || !(await confirm())) return
    onDeleting?.(true)
    const deleted = await remove({ type: entity, ids: [id], fallbackType: objectType })
    if (!deleted.length) return onDeleting?.(false)
    trackEvent('DeleteElement', { name: entity, entryPoint: analyticsEntryPoint })
    if (onDeleted) onDeleted()
    else leave()
  }
}
