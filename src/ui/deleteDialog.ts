import { useCallback } from 'react'
import { useT } from '../i18n/texts.ts'
import { useDialogs } from './dialogs.tsx'

/** Asks whether these records may go, or says why they may not. */
export type DeleteDialogConfig =
  | { type: 'confirm'; ids: (number | string)[] }
  | { type: 'prevent'; preventMessage: string }
  | { type: 'tooMany'; maxCount: number }

/** The question before records are deleted, the same everywhere. There is nothing to draw: the dialogs are the page's. */
export function useDeleteDialog() {
  const { confirm, alert } = useDialogs()
  const t = useT()
  const showDeleteDialog = useCallback(
    async (config: DeleteDialogConfig): Promise<'delete' | 'close'> => {
      if (config.type === 'confirm') {
        const sure = await confirm({
          title: t('ALERTS.HINT'),
          description: t('ALERTS.DELETE.REASSURE', { count: config.ids.length }),
          confirmLabel: t('ALERTS.BTN_DELETE'),
          cancelLabel: t('ALERTS.BTN_ABORT'),
        })
        return sure ? 'delete' : 'close'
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
    [confirm, alert, t],
  )
  return { showDeleteDialog }
}
