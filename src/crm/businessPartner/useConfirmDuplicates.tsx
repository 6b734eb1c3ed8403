import { useReadRecords } from '../../data/readRecords.ts'
import type { AnyRecord } from '../../data/request.ts'
import { t } from '../../i18n/texts.ts'
import { useIsThere } from '../../lib/useIsThere.ts'
import type { MaskConfig } from '../../masks/mask.tsx'
import type { ValuesOf } from '../../masks/record/values.ts'
import { useDialogs } from '../../ui/layers/dialogs.tsx'
import { DuplicatesDialog } from './DuplicatesDialog.tsx'

type Values = ValuesOf<'customer' | 'supplier'>

/**
 * Before a new business partner is saved, shows others with the same address and asks whether to continue. If the
 * search fails, the user decides whether to save without it.
 */
export function useConfirmDuplicates({ entity }: MaskConfig) {
  const read = useReadRecords()
  const { open, close, confirm } = useDialogs()
  const isThere = useIsThere()

  const findDuplicates = async ({ postalCode, street }: Values): Promise<AnyRecord[]> => {
    const address = { postalCode, street }
    const filter = Object.entries(address).flatMap(([field, text]) =>
      text?.trim() ? [{ [field]: { $eq: text } }] : [],
    )
    if (!entity || !filter.length) return []
    const data = { id: null, postalCode: null, street: null, firm1: null, city: null }
    return read({ untyped: true, entity, data, filter, background: true })
  }

  return async (values: Values) => {
    const duplicates = await findDuplicates(values).catch(() => undefined)
    if (!isThere()) return false
    if (!duplicates)
      return confirm({
        title: t('MASK.DUPLICATES_DIALOG.FAILED_TITLE'),
        description: t('MASK.DUPLICATES_DIALOG.FAILED'),
        confirmLabel: t('MASK.DUPLICATES_DIALOG.SAVE_UNCHECKED'),
        cancelLabel: t('ALERTS.BTN_ABORT'),
      })
    if (!duplicates.length) return true
    return new Promise<boolean>((resolve) => {
      const { id } = open(DuplicatesDialog, {
        duplicates,
        onAnswer: (save) => {
          close(id)
          resolve(save)
        },
      })
    })
  }
}
