import type { UseFormReturn } from 'react-hook-form'
import { isEqual } from '../../lib/equal.ts'
import { decidedWith } from '../record/linkedRecords.ts'
import { isRecordList, mergeLists } from '../record/lists.ts'
import { changedFields, type FormValues, pickSelectedFields } from '../record/values.ts'

/**
 * Lets a form go on with a newer record: that changes the fields which nobody has touched since `before`, and nothing
 * else; errors, focus and caret stay where they are. Answers what counts as stored from now on, and the fields that
 * were changed on both sides.
 */
export function follow(form: UseFormReturn, record: FormValues, before: FormValues) {
  const values = form.getValues()
  const changed = changedFields(values, before)
  const { id: _, _customFields, ...typed } = pickSelectedFields(values, changed)
  for (const name of Object.keys(typed).flatMap((field) => decidedWith[field] ?? []))
    if (name in values) typed[name] = values[name]
  // Ids of picked records are in the form only.
  const stored = { ...before, ...record }
  const contested: string[] = []
  for (const [name, value] of Object.entries(typed)) {
    const [theirs, known] = [stored[name], before[name]]
    // What a new record did not hold was filled by its own save or by a default: that is no colleague.
    if (known === undefined || isEqual(theirs, known)) continue
    if (isRecordList(value) && isRecordList(theirs) && isRecordList(known)) {
      const { list, isContested } = mergeLists(value, theirs, known)
      typed[name] = list
      if (isContested) contested.push(name)
    } else if (!isEqual(theirs, value)) contested.push(name)
  }
  form.setValues({ ...stored, ...typed, _customFields: { ...stored._customFields, ..._customFields } })
  form.resetDefaultValues(stored)
  return { stored, contested }
}
