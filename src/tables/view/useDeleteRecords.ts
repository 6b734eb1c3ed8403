import { useCallback } from 'react'
import { useT } from '../../i18n/texts.ts'
import { useDeleteDialog } from '../../ui/layers/deleteDialog.ts'
import { useDialogs } from '../../ui/layers/dialogs.tsx'
import type { TableInstance } from '../grid/types.ts'
import { useTable } from '../grid/useTable.tsx'
import type { RecordId, RemoveAction } from './types.ts'

/**
 * Deletes selected records of a list: asks for confirmation, respects limits and guards, and shows what was refused. The
 * question closes if a record is deselected meanwhile, for example by the late answer to a search.
 */
export function useDeleteRecords() {
  const table = useTable()
  const t = useT()
  const { alert } = useDialogs()
  const { showDeleteDialog } = useDeleteDialog()
  return useCallback(
    async ({ handler, maxCount = Number.POSITIVE_INFINITY, canDeleteEntity }: RemoveAction, ids: RecordId[]) => {
      if (ids.length > maxCount) {
        await showDeleteDialog({ type: 'tooMany', maxCount })
        return
      }
      const { signal, stop } = whileSelected(table, ids)
      const confirmed: RecordId[] = []
      for (const asked of canDeleteEntity ? ids.map((id) => [id]) : [ids]) {
        const verdict = canDeleteEntity?.(asked[0]!) ?? { value: true }
        const answer = await showDeleteDialog(
          verdict.value
            ? { type: 'confirm', ids: asked, signal }
            : { type: 'prevent', preventMessage: verdict.preventMessage ?? t('RIGHTS.MISSING') },
        )
        if (answer === 'delete') confirmed.push(...asked)
      }
      stop()
      if (!confirmed.length || signal.aborted) return
      // The client has already shown the error of a failed request.
      const result = await handler(confirmed).catch(() => undefined)
      if (!result?.refused.length) return
      const { deleted, refused } = result
      const reasons = [...new Set(refused.map(({ message }) => message))]
      const counts = { deleted: deleted.length, refused: refused.length }
      await alert({
        title: t(deleted.length ? 'ALERTS.HINT' : 'ALERTS.DELETE.NOT_ALLOWED'),
        description: [...(deleted.length ? [t('ALERTS.DELETE.PARTLY', counts)] : []), ...reasons].join('\n'),
      })
    },
    [t, table, alert, showDeleteDialog],
  )
}

/** The signal aborts as soon as one of the records is no longer selected. */
function whileSelected(table: TableInstance, ids: RecordId[]) {
  const deselected = new AbortController()
  const stop = table.subscribe(() => {
    const selected = new Set(table.selectedFlatRows.map(({ original }) => original.id))
    if (!ids.every((id) => selected.has(id))) deselected.abort()
  })
  return { signal: deselected.signal, stop }
}
