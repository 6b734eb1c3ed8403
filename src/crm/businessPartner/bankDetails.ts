import type { FormValues } from '../../masks/values.ts'

/** The list with one entry added, or put in the place of another. Only one account can be the main one. */
export function withBankDetail(list: FormValues[], entry: FormValues, index = list.length): FormValues[] {
  const next = [...list]
  next[index] = entry
  return entry.isMainBank
    ? next.map((other, place) => (place !== index && other.isMainBank ? { ...other, isMainBank: false } : other))
    : next
}
