import type { FormValues } from '../../masks/record/values.ts'

/**
 * Returns the list with one entry added or replaced. Only one account can be the main one. Stored entries are found by
 * id, because a colleague may have changed the list.
 */
export function withBankDetail(list: FormValues[], entry: FormValues, place = list.length): FormValues[] {
  const known = entry.id === undefined ? place : list.findIndex(({ id }) => id === entry.id)
  const index = known < 0 ? list.length : known
  const next = [...list]
  next[index] = entry
  return entry.isMainBank
    ? next.map((other, at) => (at !== index && other.isMainBank ? { ...other, isMainBank: false } : other))
    : next
}
