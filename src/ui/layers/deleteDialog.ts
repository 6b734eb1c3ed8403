import { useCallback } from 'react'
import { t } from '../../i18n/texts.ts'
import { useDialogs } from './dialogs.tsx'

interface Question {
  count?: number
  title?: string
  description?: string
  /** Closes the question when it no longer applies. */
  signal?: AbortSignal
}

/**
 * Asks before something is deleted permanently. Resolves with true if the user confirms. The default texts are for
 * records.
 */
export function useConfirmDelete() {
  const { confirm } = useDialogs()
  return useCallback(
    ({ count = 1, signal, ...words }: Question = {}) =>
      confirm(
        {
          title: t('ALERTS.HINT'),
          description: t('ALERTS.DELETE.REASSURE', { count }),
          confirmLabel: t('ALERTS.BTN_DELETE'),
          cancelLabel: t('ALERTS.BTN_ABORT'),
          ...words,
        },
        signal,
      ),
    [confirm],
  )
}

/** Either asks for confirmation or explains why the records cannot be deleted. */
export type DeleteDialogConfig =
  | { type: 'confirm'; ids: (number | string)[]; signal?: AbortSignal }
  | { type: 'prevent'; preventMessage: string }
  | { type: 'tooMany'; maxCount: number }

/** The dialogs before records of a list are deleted. Callers do not need to render anything. */
export function useDeleteDialog() {
  const { alert } = useDialogs()
  const confirmDelete = useConfirmDelete()
  const showDeleteDialog = useCallback(
    async (config: DeleteDialogConfig): Promise<'delete' | 'close'> => {
      if (config.type === 'confirm') {
        const { ids, signal } = config
        return (await confirmDelete({ count: ids.length, signal })) ? 'delete' : 'close'
      }
      if (config.type === 'prevent')
        await alert({ title: t('ALERTS.HINT'), description: config.preventMessage, closeLabel: t('ALERTS.OK') })
      else
        await alert({
          title: t('ALERTS.DELETE.NOT_ALLOWED'),
          description: t('ALERTS.DELETE.MAX_WARNING', { count: config.maxCount }),
        })
      return 'close'
    },
    [alert, confirmDelete],
  )
  return { showDeleteDialog }
}
