import { isEqual } from '../../lib/equal.ts'
import { type FormValues, normalizeMaskValues } from '../record/values.ts'

/** The values that all records share. A field with different values is undefined. */
export function commonValues(records: readonly FormValues[]): FormValues {
  const [first = {}, ...others] = records.map(normalizeMaskValues)
  return Object.fromEntries(
    Object.entries(first).map(([name, value]) => [
      name,
      others.every((other) => isEqual(other[name], value)) ? value : undefined,
    ]),
  )
}
