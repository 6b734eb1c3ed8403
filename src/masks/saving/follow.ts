import type { UseFormReturn } from 'react-hook-form'
import { isEqual } from '../../lib/equal.ts'
import { decidedWith } from '../record/linkedRecords.ts'
import { isRecordList, mergeLists } from '../record/lists.ts'
import { changedFields, type FormValues, pickSelectedFields } from '../record/values.ts'

/**
 * Updates a form with a newer record. Only changes fields that the user has not changed since `before`, and keeps
 * errors, focus and caret. Returns the new stored values and the fields that both sides have changed.
 */
export function follow(form: UseFormReturn, record: FormValues, before: FormValues) {
  const values = form.getValues()
  const changed = changedFields(values, before)
  const { id: _, _customFields, ...typed } = pickSelectedFields(values, changed)
  for (const name of Object.keys(typed).flatMap((field) => decidedWith[field] ?? []))
    if (name in values) typed[name] = values[name]
  // The ids of picked records are only in the form.
  const stored = { ...before, ...record }
  const contested: string[] = []
  for (const [name, value] of Object.entries(typed)) {
    const [theirs, known] = [stored[name], before[name]]
    // If the field was empty before, it was filled by the first save or a default, not by a colleague.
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
