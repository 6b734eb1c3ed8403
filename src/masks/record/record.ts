import { type AnyShape, mergeShapes } from '../../data/request.ts'
import type { TextKey } from '../../i18n/texts.ts'
import { isEqual } from '../../lib/equal.ts'
import type { Known } from '../../model/fields.ts'
import type { EntityType } from '../../model/index.ts'
import { descriptionOf } from '../../model/kinds.ts'
import {
  effectsOfChange,
  type FieldChange,
  type FieldEffects,
  type FieldRules,
  type IdLink,
  joinEffects,
} from './fieldEffects.ts'
import { effectsOf } from './linkedRecords.ts'
import type { FormValues, ValuesOf } from './values.ts'

// biome-ignore lint/suspicious/noExplicitAny: the server's values are not typed
type Value = any
type Read<Names extends PropertyKey> = { [name in Names]?: Value }

/** Makes rules for unknown fields a compile error. */
type If<E extends EntityType, Name, T> = Name extends keyof ValuesOf<E> ? T : never

interface Effect<E extends EntityType, Name extends string, S> {
  /** The other fields that the effect reads or sets. Screens that load the effect's field load them, too. */
  with: S & Known<E, S>
  set: (
    value: Value,
    previous: Value,
    change: FieldChange<Read<Name | keyof S>>,
  ) => If<E, Name, { [name in keyof ValuesOf<E>]?: Value } | undefined>
}

interface Check<S, Answer = boolean> {
  /** The fields that the check reads. Screens that load one of them load all. */
  of: S
  /** `opened` are the values before the user changed them. */
  isWrong: (values: Read<keyof S>, opened: Read<keyof S>) => Answer
  /** The message at the field. */
  message: TextKey
  /** The message on screens that do not show the field. */
  elsewhere?: TextKey
}

/** The rules of an entity. They apply wherever its records are edited: in the form, the preview and lists. */
export interface RecordRules<E extends EntityType = EntityType> {
  entity: E
  /** Fields that share rules, such as those of `partnerWithContact`. Screens that load one of them load all. */
  together?: AnyShape
  /** The fields for the ids of picked records. Only the ids are sent. */
  idLinks?: { [field in keyof ValuesOf<E>]?: IdLink<E> }
  /** The effects of changing a field, by its name. */
  effects?: Partial<Record<string, { with: AnyShape; set: FieldEffects[string] & {} }>>
  /** The checks that the server's schema does not contain, by the field that shows the message. */
  checks?: Partial<Record<string, Check<AnyShape>>>
}

/** Returns its argument. Only the types matter: they check the names of the fields. */
export const defineRecord = <E extends EntityType, const R, const C>(
  record: Pick<RecordRules<E>, 'entity' | 'together' | 'idLinks'> & {
    effects?: { [name in keyof R]: Effect<E, name & string, R[name]> }
    checks?: { [name in keyof C]: Check<C[name] & Known<E, C[name]>, If<E, name, boolean>> }
  },
) => record as unknown as RecordRules<E>

/** Creates a check for a field that must not be empty or blank. */
export const required = <const Name extends string>(name: Name) => ({
  of: { [name]: null } as { [field in Name]: null },
  isWrong: (values: Read<Name>) => !String(values[name] ?? '').trim(),
  message: 'ERROR.FIELD_REQUIRED' as const,
})

/** The checks of a record, including the one for its name. */
export function checksOf({ entity, checks }: RecordRules): RecordRules['checks'] & {} {
  const name = descriptionOf(entity)?.name
  return { ...(name && { [name]: required(name) }), ...checks }
}

/** Adds the fields that the rules of the given ones need. */
export function fieldsWithRules(
  fields: AnyShape,
  { together = {}, effects = {}, checks = {} }: Omit<RecordRules, 'entity'>,
): AnyShape {
  const isLoaded = (names: readonly string[]) => names.some((name) => name in fields)
  const needed = [
    ...(isLoaded(Object.keys(together)) ? [together] : []),
    ...Object.entries(effects).flatMap(([name, effect]) => (effect && isLoaded([name]) ? [effect.with] : [])),
    ...Object.values(checks).flatMap((check) => (check && isLoaded(Object.keys(check.of)) ? [check.of] : [])),
  ]
  const whole = needed.reduce<AnyShape>(mergeShapes, fields)
  // The added fields can have rules, too.
  return Object.keys(whole).length > Object.keys(fields).length
    ? fieldsWithRules(whole, { together, effects, checks })
    : whole
}

/** Returns what a screen with these fields loads, and its rules: those of the record and its own. */
export const rulesOnScreen = (fields: AnyShape, record: RecordRules, own: FieldRules = {}) => ({
  fields: fieldsWithRules(fields, record),
  idLinks: { ...record.idLinks, ...own.idLinks },
  effects: joinEffects(effectsIn(record), own.effects ?? {}),
})

const effectsIn = ({ effects = {} }: RecordRules): FieldEffects =>
  Object.fromEntries(Object.entries(effects).map(([name, effect]) => [name, effect?.set]))

/** Returns why a change is refused. Errors that the stored record already has do not count: the user may not see the field. */
export function objectionTo(record: RecordRules, changed: FormValues, stored: FormValues): TextKey | undefined {
  const [wrong] = failedChecks(record, changed, stored)
  return wrong?.elsewhere ?? wrong?.message
}

const failedChecks = (record: RecordRules, changed: FormValues, stored: FormValues) =>
  Object.values(checksOf(record)).flatMap((check) =>
    check?.isWrong(changed, stored) && !check.isWrong(stored, stored) ? [check] : [],
  )

/** Returns the changes that cause an objection, with the values that they have set in other fields. */
export function refusedChanges(record: RecordRules, changes: FormValues, stored: FormValues): string[] {
  const read = failedChecks(record, { ...stored, ...changes }, stored).flatMap(({ of }) => Object.keys(of))
  const causes = Object.fromEntries(Object.entries(changes).filter(([name]) => read.includes(name)))
  // An effect of any change can be wrong, too.
  if (!Object.keys(causes).length) return Object.keys(changes)
  const caused = Object.entries(consequencesOf(record, causes, stored))
  return [
    ...Object.keys(causes),
    ...caused.flatMap(([name, value]) => (name in changes && isEqual(changes[name], value) ? [name] : [])),
  ]
}

/**
 * Returns the values that some changes set in a record. For screens that do not show the record's values: when several
 * records are changed together, and for buttons in lists.
 */
export function consequencesOf(record: RecordRules, changes: FormValues, stored: FormValues): FormValues {
  const effects = effectsOf(rulesOnScreen({ ...record.together }, record))
  const caused: FormValues = {}
  for (const name of Object.keys(changes)) {
    const values = { ...stored, ...caused, ...changes }
    const change = { values, before: { ...values, [name]: stored[name] } }
    for (const [target, value] of effectsOfChange(effects, name, change))
      if (!(target in changes)) caused[target] = value
  }
  return caused
}
