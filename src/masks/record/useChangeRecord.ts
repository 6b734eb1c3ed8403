/*
 * Turns a few changed fields into a complete save. It reads the values that the rules need, adds
 * what the changes cause in other fields, and then either shows the objection or saves.
 */
import { notify } from '../../core/notify.ts'
import { useReadRecords } from '../../data/readRecords.ts'
import { useDataMutation } from '../../data/save.ts'
import { t } from '../../i18n/texts.ts'
import { isEqual } from '../../lib/equal.ts'
import { consequencesOf, fieldsWithRules, objectionTo, type RecordRules } from './record.ts'
import type { FormValues } from './values.ts'

/** Returns a function that changes a record from a list. It first loads the fields that the record's rules need. */
export function useChangeRecord(record: RecordRules) {
  const { entity } = record
  const read = useReadRecords()
  const [save] = useDataMutation({ untyped: true, entity, responseData: { id: null } })
  return async (id: number | string, changes: FormValues) => {
    const changed = { id: null, ...Object.fromEntries(Object.keys(changes).map((name) => [name, null])) }
    const request = { untyped: true, entity, filter: [{ id: { $eq: id } }] } as const
    const data = fieldsWithRules(changed, record)
    // Rules only ever add fields, so an equal count means that none applies and the read can be
    // skipped.
    const isFree = Object.keys(data).length === Object.keys(changed).length
    const [stored] = isFree ? [{}] : await read({ ...request, data })
    if (!stored) return void notify({ text: t('MASK.RECORD_NOT_FOUND'), variant: 'error' })
    const all = { ...changes, ...consequencesOf(record, changes, stored) }
    const objection = objectionTo(record, { ...stored, ...all }, stored)
    if (objection) notify({ text: t(objection), variant: 'error', autoHideDuration: 3000 })
    else {
      const find = async () => {
        const [now] = await read({ ...request, data: changed, background: true })
        // Laying the changes over the record alters nothing only if all of them are stored
        // already. Values caused by effects are not compared, as `changed` does not request them.
        return now && isEqual({ ...now, ...changes }, now) ? now : undefined
      }
      // The id comes last so that no change can replace it.
      await save({ ...all, id }, { find })
    }
  }
}
