import { useReadRecords } from '../../data/readRecords.ts'
import type { AnyRecord, AnyRequest } from '../../data/request.ts'
import { useT } from '../../i18n/texts.ts'
import { useDialogs } from '../../ui/layers/dialogs.tsx'

/**
 * For texts that are edited without locking their record: asks before the user replaces a text that a colleague has
 * saved in the meantime. `from` is the stored text from which the user began. `to` is stored already if the answer to an
 * earlier attempt was lost. With `mustExist`, a deleted record is not created again.
 */
export function useMayReplace(
  request: Pick<AnyRequest, 'entity' | 'data' | 'filter'>,
  textOf: (record: AnyRecord) => string | null | undefined,
  { mustExist = false } = {},
) {
  const t = useT()
  const read = useReadRecords()
  const { alert, confirm } = useDialogs()
  const mayReplace = async (from: string, to: string): Promise<boolean> => {
    const records = await read({ untyped: true, ...request }).catch(() => undefined)
    if (!records) return false
    if (mustExist && !records.length) {
      await alert({ title: t('MASK.RECORD_DELETED'), description: t('MASK.RECORD_DELETED_HINT') })
      return false
    }
    const stored = (records[0] && textOf(records[0])) ?? ''
    if ([from, to].includes(stored)) return true
    const isSure = await confirm({
      title: t('MASK.RECORD_CHANGED'),
      description: t('MASK.RECORD_CHANGED_HINT'),
      confirmLabel: t('COMMON.SAVE'),
      cancelLabel: t('ALERTS.BTN_ABORT'),
    })
    // Meanwhile a colleague may have changed it again, or deleted the record.
    return isSure && mayReplace(stored, to)
  }
  return mayReplace
}
