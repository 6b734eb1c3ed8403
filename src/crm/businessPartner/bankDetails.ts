import type { FormValues } from '../../masks/record/values.ts'

/**
 * The list with one entry added, or put in the place of another. Only one account can be the main one. A colleague may
 * have changed the list meanwhile: what is stored is found by its id, wherever it stands now.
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
