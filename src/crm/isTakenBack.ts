import type { FormValues } from '../masks/record/values.ts'

/** A chosen record counts by its id: pickers load more of it than forms do. */
const meaning = (value: FormValues[string]) => value?.id ?? value ?? ''

/** Whether these fields say again what is stored. What was derived from them may have been written by hand then. */
export const isTakenBack = (fields: readonly string[], values: FormValues, stored: FormValues) =>
  fields.every((field) => meaning(values[field]) === meaning(stored[field]))
