import { trackEvent } from '../core/analytics.ts'
import { notify } from '../core/notify.ts'
import { useDeleteEntity } from '../data/deleting.ts'
import { useConfirmDelete } from '../ui/useConfirmDelete.ts'
import type { MaskConfig } from './mask.tsx'
import { useLeaveForm } from './useAfterSaveClose.ts'

/**
 * Asks, deletes the form's record and leaves the form. What the server refuses to delete stays open and says why.
 * `onDeleting` hears false again when the record is still there.
 */
export function useMaskDeleteHandler(
  { entity, id }: MaskConfig,
  {
    objectType,
    onDeleting,
    analyticsEntryPoint = `${entity}Mask`,
  }: {
    /** Where the entity alone does not say what the server deletes. */
    objectType?: string
    onDeleting?: (isDeleting: boolean) => void
    analyticsEntryPoint?: string
  } = {},
) {
  const [remove] = useDeleteEntity()
  const confirm = useConfirmDelete()
  const leave = useLeaveForm()
  return async () => {
    if (!entity || id === undefined || id === null || !(await confirm())) return
    onDeleting?.(true)
    const result = await remove({ type: entity, ids: [id], fallbackType: objectType }).catch(() => undefined)
    for (const { message } of result?.refused ?? []) notify({ text: message, variant: 'error' })
    if (!result?.deleted.length) return onDeleting?.(false)
    trackEvent('DeleteElement', { name: entity, entryPoint: analyticsEntryPoint })
    leave()
  }
}
