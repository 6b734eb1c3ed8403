import { useEffect, useState } from 'react'
import { get, type UseFormReturn } from 'react-hook-form'
import { isEqual } from '../../lib/equal.ts'
import type { EntityType } from '../../model/index.ts'
import type { OpenEntries } from '../../ui/fields/openEntry.ts'
import { isPartOf } from '../saving/formErrors.ts'
import type { FormValues, ValuesOf } from './values.ts'

export interface FieldChange<Values = FormValues> {
  /** All values after the change. */
  values: Values
  /** All values before the change. */
  before: Values
  /** False if another effect or the program has set the value. */
  byUser: boolean
  /** The stored values before the user's first change, which a preview saves at once. For a new record its initial values. */
  stored: Values
  /** The fields whose values the user has typed or chosen since the screen was opened. */
  typed?: ReadonlySet<string>
  /** Whether a field shows a typed text that is not a value yet, such as a misspelt name. */
  isUnread?: (field: string) => boolean
  /**
   * All values, but without what earlier effects have set: those fields have the value that was replaced. An effect that
   * reads it treats a corrected typing error as if the error had never been made.
   */
  given: Values
}

export type FieldEffect<E extends EntityType = EntityType> = (
  // biome-ignore lint/suspicious/noExplicitAny: each field has its own type of value
  value: any,
  // biome-ignore lint/suspicious/noExplicitAny: as above
  previous: any,
  change: FieldChange<ValuesOf<E>>,
) => (ValuesOf<E> & { [part: `${string}.${string}`]: unknown }) | undefined

/** The effects of a changed field, by its (dotted) name. */
export type FieldEffects = Partial<Record<string, FieldEffect>>

/** The rules for the fields of one screen. Names can be dotted. */
export interface FieldRules<E extends EntityType = EntityType> {
  /** The fields for the ids of picked records. Only the ids are sent to the server. */
  idLinks?: { [field in keyof ValuesOf<E> | `${string}.${string}`]?: IdLink<E> }
  /** The effects of changed fields. */
  effects?: { [field in keyof ValuesOf<E> | `${string}.${string}`]?: FieldEffect<E> }
}

type Caused = [name: string, value: unknown][]

/**
 * Returns every value that a changed field sets, in order. A value set by an effect can cause further effects; the chain
 * ends when a value stays the same.
 */
export function effectsOfChange(
  effects: FieldEffects,
  changed: string,
  { values, given = values, ...change }: Omit<FieldChange, 'given'> & Partial<FieldChange>,
): Caused {
  const caused: Caused = []
  let now = values
  const follow = (name: string, before: FormValues, byUser: boolean) => {
    const after = now
    for (const [field, effect] of Object.entries(effects)) {
      if (!isPartOf(name, field) && !isPartOf(field, name)) continue
      const [value, previous] = [get(after, field), get(before, field)]
      // The form library also reports a field that it only registers.
      if (isEqual(value, previous)) continue
      const dependent = effect?.(value, previous, { ...change, values: now, before, byUser, given })
      for (const [target, next] of Object.entries(dependent ?? {})) {
        if (isEqual(get(now, target), next)) continue
        const last = now
        now = withValue(now, target, next)
        caused.push([target, next])
        follow(target, last, false)
      }
    }
  }
  follow(changed, change.before, change.byUser)
  return caused
}

/**
 * Returns a changed field and all fields that its effects set, including those that keep their value. They are one choice:
 * a colleague's contact does not belong to the user's company, even if that company has none.
 */
export function choiceOf(effects: FieldEffects, changed: string, value: unknown, stored: FormValues): string[] {
  let values = withValue(stored, changed, value)
  const choice = new Set([changed])
  // The loop also visits the fields that it adds.
  for (const name of choice)
    for (const [field, effect] of Object.entries(effects)) {
      if (!isPartOf(field, name)) continue
      const change = { values, given: values, before: stored, stored, byUser: name === changed }
      for (const [target, next] of Object.entries(effect?.(get(values, field), get(stored, field), change) ?? {})) {
        values = withValue(values, target, next)
        choice.add(target.split('.')[0]!)
      }
    }
  return [...choice]
}

/** Copies the values and changes one (dotted) field. */
function withValue(values: FormValues | null | undefined, path: string, value: unknown): FormValues {
  const [field = '', ...rest] = path.split('.')
  return { ...values, [field]: rest.length ? withValue(values?.[field], rest.join('.'), value) : value }
}

/**
 * Sets dependent fields when a field changes, but not when the form is loaded or reset. Only the effects of the first
 * render are used.
 */
export function useFieldChangeEffects(effects: FieldEffects, form: UseFormReturn, openEntries?: OpenEntries) {
  const [first] = useState(effects)
  const { subscribe, getValues, setValue, setValues } = form
  useEffect(() => {
    const fields = Object.keys(first)
    // A copy, because the form changes nested values in place.
    const snapshot = () => structuredClone(fields.map((field) => get(getValues(), field)))
    let last = snapshot()
    let isSetting = false
    const typed = new Set<string>()
    let opened: FormValues | undefined
    const isUnread = (field: string) => !!openEntries?.stateOf(field)
    /** The values that effects have set, with those that they have replaced. */
    const replaced = new Map<string, { value: unknown; by: unknown }>()

    return subscribe({
      formState: { values: true },
      callback: ({ name, type, defaultValues = {} }) => {
        if (isSetting) return
        const known = last
        last = snapshot()
        if (!name) return
        const values = getValues()
        const before = fields.reduce((record, field, index) => withValue(record, field, known[index]), values)
        const byUser = type === 'change'
        if (byUser) {
          opened ??= { ...defaultValues }
          typed.add(name)
          replaced.delete(name)
        }
        const given = [...replaced].reduce(
          (all, [field, { value, by }]) =>
            isStill(by as FormValues, get(values, field)) ? withValue(all, field, value) : all,
          values,
        )
        const stored = opened ?? defaultValues
        const caused = effectsOfChange(first, name, { values, before, byUser, stored, typed, isUnread, given })
        if (!caused.length) return
        isSetting = true
        for (const [target, value] of caused) {
          typed.delete(target)
          replaced.set(target, structuredClone({ value: get(given, target), by: value }))
          setValue(target, value, { shouldDirty: true, shouldValidate: true })
        }
        isSetting = false
        last = snapshot()
        // A subscriber that is notified after the effects of this change would store its older values. Notifies all
        // subscribers again.
        queueMicrotask(() => setValues({}, { shouldTouch: true }))
      },
    })
  }, [first, subscribe, getValues, setValue, setValues, openEntries])
}

/** A save reloads a linked record, which can then have other fields. */
const isStill = (set: FormValues | null, value: FormValues | null | undefined) =>
  isEqual(set, value) ||
  (!!set?.data && set.data.id === value?.data?.id && set.businessPartnerType === value?.businessPartnerType)

/**
 * Creates an effect that updates a composed text, such as a short name. Use it for every field that `compose` reads. It
 * changes the text only if it is empty or equals the one composed from the previous values: a text written by the user
 * stays, also if they have just cleared it. Sets an empty text instead of undefined, which would not be sent.
 */
export const filledIn =
  <const Name extends string>(name: Name, compose: (values: FormValues) => string | undefined) =>
  (
    _value: unknown,
    _previous: unknown,
    { values, before, typed }: FieldChange,
  ): { [name in Name]?: string } | undefined => {
    const [text, next] = [values[name] || '', compose(values) || '']
    const isComposed = text === (compose(before) || '') || (!text && !typed?.has(name))
    return isComposed && text !== next ? ({ [name]: next } as object) : undefined
  }

/** The field for the id of a picked record, and its value if none is picked. Only ids are sent to the server. */
export interface IdLink<E extends EntityType = EntityType> {
  to: keyof ValuesOf<E> & string
  empty?: number | string | null
  /** The field for the type of a business partner, because customers and suppliers can have the same id. */
  type?: { to: keyof ValuesOf<E> & string; empty: 'KUNDE' | 'LIEFERANT' }
}
type IdLinks = Partial<Record<string, IdLink>>

const idOf = ({ to, empty, type }: IdLink, record: FormValues | null | undefined): FormValues => ({
  [to]: record?.id ?? empty,
  ...(type && { [type.to]: record?.businessPartnerType ?? type.empty }),
})

export const idLinkEffects = (links: IdLinks): FieldEffects =>
  Object.fromEntries(Object.entries(links).map(([field, link]) => [field, (record) => link && idOf(link, record)]))

/** The ids of the records in some values. An id without its record is kept. */
export function idsOf(links: IdLinks, values: FormValues): FormValues {
  const ids: FormValues = {}
  for (const [field, link] of Object.entries(links)) {
    const record = get(values, field)
    if (!link || record === undefined) continue
    for (const [name, id] of Object.entries(idOf(link, record)))
      if (record || values[name] === undefined) ids[name] = id
  }
  return ids
}

/** Combines several maps. If a field is in more than one, all its effects run. */
export function joinEffects(...maps: FieldEffects[]): FieldEffects {
  const joined: FieldEffects = {}
  for (const [field, effect] of maps.flatMap((map) => Object.entries(map))) {
    const earlier = joined[field]
    joined[field] = earlier ? (...change) => ({ ...earlier(...change), ...effect?.(...change) }) : effect
  }
  return joined
}
