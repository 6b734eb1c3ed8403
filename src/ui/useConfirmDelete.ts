import { useCallback } from 'react'
import { t } from '../i18n/texts.ts'
import { useDialogs } from './dialogs.tsx'

/** Asks before records are deleted for good: true when the user means it. */
export function useConfirmDelete() {
  const { confirm } = useDialogs()
  return useCallback(
    ({ count = 1 } = {}) =>
      confirm({
        title: t('ALERTS.DELETE.TITLE'),
        description: t('ALERTS.DELETE.REASSURE', { count }),
        confirmLabel: t('ALERTS.BTN_DELETE'),
        cancelLabel: t('ALERTS.BTN_ABORT'),
      }),
    [confirm],
  )
}
