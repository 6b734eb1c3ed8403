import { useCallback } from 'react'
import { useT } from '../../i18n/texts.ts'
import { useDeleteDialog } from '../../ui/deleteDialog.ts'
import { useDialogs } from '../../ui/dialogs.tsx'
import type { RecordId, RemoveAction } from './types.ts'

/** The one way in which lists delete records: it asks, it heeds limits and guards, and it says what was refused. */
export function useDeleteRecords() {
  const t = useT()
  const { alert } = useDialogs()
  const { showDeleteDialog } = useDeleteDialog()
  return useCallback(
    async ({ handler, maxCount = Number.POSITIVE_INFINITY, canDeleteEntity }: RemoveAction, ids: RecordId[]) => {
      if (ids.length > maxCount) {
        await showDeleteDialog({ type: 'tooMany', maxCount })
        return
      }
      const confirmed: RecordId[] = []
      for (const asked of canDeleteEntity ? ids.map((id) => [id]) : [ids]) {
        const verdict = canDeleteEntity?.(asked[0]!) ?? { value: true }
        const answer = await showDeleteDialog(
          verdict.value
            ? { type: 'confirm', ids: asked }
            : { type: 'prevent', preventMessage: verdict.preventMessage ?? t('RIGHTS.MISSING') },
        )
        if (answer === 'delete') confirmed.push(...asked)
      }
      if (!confirmed.length) return
      // a request that failed altogether has been told by the client
      const result = await handler(confirmed).catch(() => undefined)
      if (result?.refused.length)
        await alert({
          title: t('ALERTS.DELETE.NOT_ALLOWED'),
          description: [...new Set(result.refused.map(({ message }) => message))].join('\n'),
        })
    },
    [t, alert, showDeleteDialog],
  )
}
