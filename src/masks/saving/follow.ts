import { isEqual } from '../../lib/equal.ts'
import { decidedWith } from '../record/linkedRecords.ts'
import { isRecordList, mergeLists } from '../record/lists.ts'
import { changedFields, type FormValues, pickSelectedFields } from '../record/values.ts'

/**
 * Merges a newer record into the values of a form: only fields that nobody has touched since `before` change. Answers
 * what counts as stored from now on, and the fields that were changed on both sides.
 */
export function follow(values: FormValues, record: FormValues, before: FormValues) {
  const { id: _, _customFields, ...typed } = pickSelectedFields(values, changedFields(values, before))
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
  return {
    values: { ...stored, ...typed, _customFields: { ...stored._customFields, ..._customFields } },
    stored,
    contested,
  }
}
