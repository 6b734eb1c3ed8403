import type { FormValues } from '../masks/record/values.ts'

/** Records are compared by id, because pickers load more fields than forms. */
const meaning = (value: FormValues[string]) => value?.id ?? value ?? ''

/**
 * Whether the fields have their stored values again. A value derived from them can then be restored, which may have
 * been edited by hand.
 */
export const isTakenBack = (fields: readonly string[], values: FormValues, stored: FormValues) =>
  fields.every((field) => meaning(values[field]) === meaning(stored[field]))
