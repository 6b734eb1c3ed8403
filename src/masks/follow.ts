import type { UseFormReturn } from 'react-hook-form'
import { isEqual } from '../lib/equal.ts'
import { changedFields, type FormValues, pickSelectedFields } from './values.ts'

/**
 * Lets a form go on with a newer record: that changes the fields which nobody has touched since `before`, and nothing
 * else; errors, focus and caret stay where they are. Answers what counts as stored from now on, and the fields that
 * were changed on both sides.
 */
export function follow(form: UseFormReturn, record: FormValues, before: FormValues) {
  const values = form.getValues()
  const changed = changedFields(values, before)
  const { id: _, _customFields, ...typed } = pickSelectedFields(values, changed)
  // Ids of picked records are in the form only.
  const stored = { ...before, ...record }
  form.setValues({ ...stored, ...typed, _customFields: { ...stored._customFields, ..._customFields } })
  form.resetDefaultValues(stored)
  const contested = Object.keys(typed).filter(
    (name) => !isEqual(stored[name], before[name]) && !isEqual(stored[name], values[name]),
  )
  return { stored, contested }
}
