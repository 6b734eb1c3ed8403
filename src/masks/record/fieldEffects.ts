import { useEffect, useState } from 'react'
import { type Control, get, type UseFormReturn } from 'react-hook-form'
import { isEqual } from '../../lib/equal.ts'
import type { EntityType } from '../../model/index.ts'
import type { OpenEntries } from '../../ui/fields/openEntry.ts'
import { isPartOf } from '../saving/formErrors.ts'
import type { FormValues, ValuesOf } from './values.ts'

/** If the user corrects a choice, these are the values from before the first one, as if they had only made the last. */
export interface FieldChange<Values = FormValues> {
  /** All values after the change. */
  values: Values
  /** All values before the change. */
  before: Values
  /** The fields whose values the user has typed or chosen. The others were set by an effect or not changed. */
  chosen: ReadonlySet<string>
}

/**
 * Returns the new values of all fields that belong to the choice, also of those that stay the same. `previous` equals the
 * value if the user has returned to the first one.
 */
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

/** What a form remembers of the user's choices. */
interface Memory {
  chosen: Set<string>
  /** By field: the values that its effect has set, and all values that were replaced since before the first choice. */
  choices: Map<string, { set: FormValues; replaced: FormValues }>
}
const memoryWith = (...chosen: string[]): Memory => ({ chosen: new Set(chosen), choices: new Map() })

const memories = new WeakMap<Control, Memory>()
function memoryOf(control: Control) {
  const memory = memories.get(control) ?? memoryWith()
  memories.set(control, memory)
  return memory
}

/** Whether the user has typed or chosen the value of a field. */
export const isChosen = (control: Control, field: string) => memoryOf(control).chosen.has(field)

/**
 * Returns every value that a changed field sets, in order. A value set by an effect can cause further effects; the chain
 * ends when a value stays the same. An effect fills in nothing below an open entry. It can empty the field, and replaces a
 * picked record, which would return when the user removes the entry.
 */
export function effectsOfChange(
  effects: FieldEffects,
  changed: string,
  { values, before }: Pick<FieldChange, 'values' | 'before'>,
  { chosen, choices } = memoryWith(changed),
  isOpen = (_field: string) => false,
): Caused {
  const caused: Caused = []
  let now = values
  const follow = (name: string, last: FormValues) => {
    const after = now
    for (const [field, effect] of Object.entries(effects)) {
      if (!isPartOf(name, field) && !isPartOf(field, name)) continue
      const [value, previous] = [get(after, field), get(last, field)]
      // The form library also reports a field that it only registers.
      if (!effect || isSame(previous, value)) continue
      const first = { set: {}, replaced: { [field]: previous } }
      const earlier = choices.get(field) ?? first
      // If something else has changed one of these values since, such as a colleague, this counts as a first choice.
      const isInPlace = Object.entries(earlier.set).every(([target, set]) => isSame(get(now, target), set))
      const { set, replaced } = isInPlace ? earlier : first
      const before = withValues(last, replaced)
      const change = { values: withValues(now, { ...replaced, [field]: value }), before, chosen }
      const dependent: FormValues = effect(value, get(before, field), change) ?? {}
      const shown = Object.fromEntries(Object.keys(dependent).map((target) => [target, get(now, target)]))
      // A copy, because the form changes nested values in place.
      choices.set(field, structuredClone({ set: { ...set, ...dependent }, replaced: { ...shown, ...replaced } }))
      for (const [target, next] of Object.entries(dependent)) {
        const below = get(now, target)
        const isKept = next && target !== changed && isOpen(target) && idOfRecord(below) === undefined
        if (isSame(below, next) || isKept) continue
        const last = now
        now = withValue(now, target, next)
        caused.push([target, next])
        chosen.delete(target)
        follow(target, last)
      }
    }
  }
  follow(changed, before)
  return caused
}

/** The server can describe a picked record with other fields than the picker. */
const isSame = (shown: unknown, next: unknown) =>
  isEqual(shown, next) || isSameRecord(shown, next) || (next === '' && !shown)

/** Whether two values are the same picked record. */
export function isSameRecord(one: unknown, other: unknown) {
  const id = idOfRecord(one)
  return id !== undefined && id === idOfRecord(other)
}
function idOfRecord(value: unknown) {
  const { data, id, businessPartnerType = '' } = (value ?? {}) as FormValues
  const known = data?.id ?? id
  return known === undefined || known === null ? undefined : `${businessPartnerType} ${known}`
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
      const change = { values, before: stored, chosen: new Set([changed]) }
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

const withValues = (values: FormValues, others: FormValues) =>
  Object.entries(others).reduce((all, [path, value]) => withValue(all, path, value), values)

/**
 * Sets dependent fields when a field changes, but not when the form is loaded or reset. Only the effects of the first
 * render are used.
 */
export function useFieldChangeEffects(effects: FieldEffects, form: UseFormReturn, openEntries?: OpenEntries) {
  const [first] = useState(effects)
  const { control, subscribe, getValues, setValue, setValues } = form
  useEffect(() => {
    const fields = Object.keys(first)
    // A copy, because the form changes nested values in place.
    const snapshot = () => structuredClone(fields.map((field) => [field, get(getValues(), field)]))
    const memory = memoryOf(control)
    const isOpen = (field: string) => !!openEntries?.stateOf(field)
    let last = snapshot()
    let isSetting = false

    return subscribe({
      formState: { values: true },
      callback: ({ name, type }) => {
        if (isSetting) return
        const known = last
        last = snapshot()
        if (!name) return
        if (type === 'change') {
          memory.chosen.add(name)
          // A value that the user has chosen is never taken back.
          for (const [field, { set }] of memory.choices) if (name in set) memory.choices.delete(field)
        }
        const values = getValues()
        const change = { values, before: withValues(values, Object.fromEntries(known)) }
        const caused = effectsOfChange(first, name, change, memory, isOpen)
        if (!caused.length) return
        isSetting = true
        for (const [target, value] of caused) setValue(target, value, { shouldDirty: true, shouldValidate: true })
        isSetting = false
        last = snapshot()
        // A subscriber that is notified after the effects of this change would store its older values. Notifies all
        // subscribers again.
        queueMicrotask(() => setValues({}, { shouldTouch: true }))
      },
    })
  }, [first, control, subscribe, getValues, setValue, setValues, openEntries])
}

/**
 * Creates an effect that updates a composed text, such as a short name. Use it for every field that `compose` reads. It
 * changes the text only if it is empty or equals the one composed from the previous values: a text written by the user
 * stays, also if they have just cleared it. Sets an empty text instead of undefined, which would not be sent.
 */
export const filledIn =
  <const Name extends string>(name: Name, compose: (values: FormValues) => string | undefined) =>
  (_value: unknown, _previous: unknown, { values, before, chosen }: FieldChange): { [name in Name]?: string } => {
    const text = values[name] || ''
    const isComposed = text === (compose(before) || '') || (!text && !chosen.has(name))
    return isComposed ? ({ [name]: compose(values) || '' } as object) : {}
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
