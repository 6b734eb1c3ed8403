import type { AnyShape } from '../../data/request.ts'
import type { TextKey } from '../../i18n/texts.ts'
import type { Known } from '../../model/fields.ts'
import type { EntityType } from '../../model/index.ts'
import { effectsOfChange, type FieldChange, type FieldEffects, type IdLink, joinEffects } from './fieldEffects.ts'
import type { FormDefinition } from './form.ts'
import { effectsOf } from './linkedRecords.ts'
import type { FormValues, ValuesOf } from './values.ts'

// biome-ignore lint/suspicious/noExplicitAny: the server's values are not typed
type Value = any
type Read<Names extends PropertyKey> = { [name in Names]?: Value }

/** Refuses rules for fields that the entity does not have. */
type If<E extends EntityType, Name, T> = Name extends keyof ValuesOf<E> ? T : never

interface Effect<E extends EntityType, Name extends string, S> {
  /** What the effect reads or sets beside its own field. Every screen that loads the field loads this, too. */
  with: S & Known<E, S>
  set: (
    value: Value,
    previous: Value,
    change: FieldChange<Read<Name | keyof S>>,
  ) => If<E, Name, { [name in keyof ValuesOf<E>]?: Value } | undefined>
}

interface Check<S, Answer = boolean> {
  /** What the check reads. Every screen that loads one of these fields loads all. */
  of: S
  /** `opened` are the values at the beginning. */
  isWrong: (values: Read<keyof S>, opened: Read<keyof S>) => Answer
  /** Said at the field. */
  message: TextKey
  /** Said where the field is not shown. */
  elsewhere?: TextKey
}

/** The rules of one kind of record. They hold wherever it is changed: in its form, its preview, a row of a list. */
export interface RecordRules<E extends EntityType = EntityType> {
  entity: E
  /** Fields that are loaded together because they share rules, such as those of `partnerWithContact`. */
  together?: object
  /** Where the ids of picked records go: only these reach the server. */
  idLinks?: { [field in keyof ValuesOf<E>]?: IdLink<E> }
  /** What else changes when a field does. */
  effects?: Partial<Record<string, { with: object; set: FieldEffects[string] & {} }>>
  /** What the server's schema does not say, by the field that is wrong. */
  checks?: Partial<Record<string, Check<object>>>
}

/** Checks the names of the fields; does nothing else. */
export const defineRecord = <E extends EntityType, const R, const C>(
  record: Pick<RecordRules<E>, 'entity' | 'together' | 'idLinks'> & {
    effects?: { [name in keyof R]: Effect<E, name & string, R[name]> }
    checks?: { [name in keyof C]: Check<C[name] & Known<E, C[name]>, If<E, name, boolean>> }
  },
) => record as unknown as RecordRules<E>

/** For a field that must not be empty. */
export const required = <const Name extends string>(name: Name) => ({
  of: { [name]: null } as { [field in Name]: null },
  isWrong: (values: Read<Name>) => !values[name],
  message: 'ERROR.FIELD_REQUIRED' as const,
})

/** What a screen loads to show some fields of a record: also everything that the rules of these fields need. */
export function fieldsWithRules(
  fields: object,
  { together = {}, effects = {}, checks = {} }: Omit<RecordRules, 'entity'>,
): AnyShape {
  const isLoaded = (names: readonly string[]) => names.some((name) => name in fields)
  const needed = [
    ...(isLoaded(Object.keys(together)) ? [together] : []),
    ...Object.entries(effects).flatMap(([name, effect]) => (effect && isLoaded([name]) ? [effect.with] : [])),
    ...Object.values(checks).flatMap((check) => (check && isLoaded(Object.keys(check.of)) ? [check.of] : [])),
  ]
  const whole = needed.reduce(merged, fields)
  // What was added can have rules of its own.
  return Object.keys(whole).length > Object.keys(fields).length
    ? fieldsWithRules(whole, { together, effects, checks })
    : (whole as AnyShape)
}

/** Both shapes in one, down to the fields of linked records. */
function merged(shape: object, other: object): object {
  const both: Record<string, unknown> = { ...shape }
  for (const [name, part] of Object.entries(other)) {
    const own = both[name]
    both[name] =
      Array.isArray(own) && Array.isArray(part)
        ? [merged(own[0], part[0])]
        : own && part
          ? merged(own, part)
          : (own ?? part)
  }
  return both
}

/** The rules of a record for a screen that shows some of its fields, and has perhaps rules of its own. */
export const rulesOnScreen = (fields: object, record: RecordRules, own: Partial<FormDefinition> = {}) => ({
  fields: fieldsWithRules(fields, record),
  idLinks: { ...record.idLinks, ...own.idLinks },
  effects: joinEffects(effectsIn(record), own.effects ?? {}),
})

const effectsIn = ({ effects = {} }: RecordRules): FieldEffects =>
  Object.fromEntries(Object.entries(effects).map(([name, effect]) => [name, effect?.set]))

/** Why a record cannot be changed like that. What was wrong before may stay so: nobody can put it right here. */
export function objectionTo(record: RecordRules, changed: FormValues, stored: FormValues): TextKey | undefined {
  const wrong = Object.values(record.checks ?? {}).find(
    (check) => check?.isWrong(changed, stored) && !check.isWrong(stored, stored),
  )
  return wrong?.elsewhere ?? wrong?.message
}

/**
 * What some changes cause in one record beside themselves. For screens that do not show its own values: several records
 * that are changed together, a button in a row.
 */
export function consequencesOf(record: RecordRules, changes: FormValues, stored: FormValues): FormValues {
  const effects = effectsOf({ fields: stored, idLinks: record.idLinks, effects: effectsIn(record) })
  const caused: FormValues = {}
  for (const name of Object.keys(changes)) {
    const values = { ...stored, ...caused, ...changes }
    const change = { values, before: { ...values, [name]: stored[name] }, byUser: true, stored }
    for (const [target, value] of effectsOfChange(effects, name, change))
      if (!(target in changes)) caused[target] = value
  }
  return caused
}
