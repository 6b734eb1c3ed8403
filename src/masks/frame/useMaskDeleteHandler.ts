import { trackEvent } from '../../core/analytics.ts'
import { useDeleteAndTell } from '../../data/deleting.ts'
import { useConfirmDelete } from '../../ui/layers/deleteDialog.ts'
import type { MaskConfig } from '../mask.tsx'
import { useLeaveForm } from '../saving/useAfterSaveClose.ts'

interface Options {
  /** Where the entity alone does not say what the server deletes. */
  objectType?: string
  /** Hears false again when the record is still there. */
  onDeleting?: (isDeleting: boolean) => void
  /** In place of leaving the form, when the record is not the form's own. */
  onDeleted?: () => void
  analyticsEntryPoint?: string
}

/** Asks, deletes the form's record and leaves the form. What the server refuses to delete stays open and says why. */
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
