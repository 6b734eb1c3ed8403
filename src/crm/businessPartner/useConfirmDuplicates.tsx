import { useReadRecords } from '../../data/readRecords.ts'
import type { AnyRecord } from '../../data/request.ts'
import { useIsThere } from '../../lib/useIsThere.ts'
import type { MaskConfig } from '../../masks/mask.tsx'
import type { ValuesOf } from '../../masks/values.ts'
import { useDialogs } from '../../ui/dialogs.tsx'
import { DuplicatesDialog } from './DuplicatesDialog.tsx'

type Values = ValuesOf<'customer' | 'supplier'>

/** Looks for business partners at the same address before a new one is saved, and asks whether it is another one. */
export function useConfirmDuplicates({ entity }: MaskConfig) {
  const read = useReadRecords()
  const { open, close } = useDialogs()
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
    // Without an answer the save itself will tell what is wrong.
    const duplicates = await findDuplicates(values).catch(() => [])
    if (!isThere()) return false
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
