import { isEqual } from '../../lib/equal.ts'
import { choiceOf, type FieldEffects, isSameRecord } from '../record/fieldEffects.ts'
import { isRecordList, mergeLists } from '../record/recordLists.ts'
import { changesOf, type FormValues } from '../record/values.ts'

/** What the user's changes are compared with. */
export interface Base {
  stored: FormValues
  /**
   * The versions of fields that the user has seen or sent since they were last saved. If the stored one is none of them, it
   * is a colleague's. Fields without an entry were not changed by a colleague.
   */
  known: Record<string, readonly unknown[]>
}

/** Adds versions that the user has seen or sent. */
export const learn = ({ stored, known }: Base, versions: FormValues): Base['known'] => ({
  ...known,
  ...Object.fromEntries(
    Object.entries(versions).map(([name, version]) => [name, [...(known[name] ?? [stored[name]]), version]]),
  ),
})

/** Returns the changed fields that a colleague has changed, too. */
export const contestedFields = ({ stored, known }: Base, changes: FormValues) =>
  Object.keys(changes).filter((name) => known[name]?.every((version) => !isEqual(version, stored[name])))

/** In ms: how long a user needs to notice a warning. */
const REACTION = 1000
/**
 * Whether a warning has appeared so recently that the user has not seen it yet. A click is then no answer to it, for
 * example the second one of a double click.
 */
export const isUnnoticed = (appeared: number) => Date.now() - appeared < REACTION

/** Which fields of a form change together. */
export interface Ties {
  effects?: FieldEffects
  /** Groups of fields that belong together although no effect connects them. */
  inseparable?: readonly (readonly string[])[]
}

/** Returns the fields of every choice that includes one of the given fields. */
export function choicesWith(fields: readonly string[], changes: FormValues, stored: FormValues, ties: Ties): string[] {
  const { effects = {}, inseparable = [] } = ties
  return Object.entries(changes)
    .map(([name, value]) => [
      ...choiceOf(effects, name, value, stored),
      ...inseparable.filter((group) => group.includes(name)).flat(),
    ])
    .filter((choice) => choice.some((name) => fields.includes(name)))
    .flat()
}

/** Returns the changes that a colleague's change concerns: the same fields, and those that were chosen with them. */
export function contestedChanges(base: Base, changes: FormValues, ties: Ties) {
  const contested = choicesWith(contestedFields(base, changes), changes, base.stored, ties)
  return pick(changes, (name) => contested.includes(name))
}

/** Merges a newer record into the values of a form. Only changes fields that do not belong to a choice of the user. */
export function merge(values: FormValues, record: FormValues, { stored: before, known }: Base, ties: Ties) {
  const { _customFields, ...typed } = changesOf(values, before)
  // The ids of picked records are only in the form.
  const stored = { ...before, ...record }
  for (const name of choicesWith(Object.keys(typed), typed, stored, ties))
    if (values[name] !== undefined) typed[name] = values[name]
  const versions: Record<string, readonly unknown[]> = {}
  for (const [name, value] of Object.entries(typed)) {
    const [theirs, old] = [stored[name], before[name]]
    if (isSameRecord(value, theirs)) {
      typed[name] = theirs
      continue
    }
    const seen = known[name] ?? [old]
    versions[name] = seen
    if (isEqual(theirs, old)) continue
    // If the field was empty before, it was filled by the first save or a default, not by a colleague.
    let isMerged = old === undefined
    if (isRecordList(value) && isRecordList(theirs) && isRecordList(old)) {
      const { list, isContested } = mergeLists(value, theirs, old)
      typed[name] = list
      isMerged = !isContested && seen.some((version) => isEqual(version, old))
    }
    if (isMerged) versions[name] = [...seen, theirs]
  }
  const custom = { ...stored._customFields, ..._customFields }
  return { values: { ...stored, ...typed, _customFields: custom }, base: { stored, known: versions } }
}

export const pick = (values: FormValues, isPicked: (name: string) => boolean): FormValues =>
  Object.fromEntries(Object.entries(values).filter(([name]) => isPicked(name)))
