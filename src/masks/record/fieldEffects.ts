import { useEffect, useState } from 'react'
import { get, type UseFormReturn } from 'react-hook-form'
import { isEqual } from '../../lib/equal.ts'
import type { EntityType } from '../../model/index.ts'
import { isPartOf } from '../saving/formErrors.ts'
import type { FormValues, ValuesOf } from './values.ts'

interface FieldChange<E extends EntityType = EntityType> {
  /** All values, the changed one included. */
  values: ValuesOf<E>
  /** False for what another effect or the program itself has set. */
  byUser: boolean
  /** What the server has; of a new record what it began with. */
  stored: ValuesOf<E>
}

export type FieldEffect<E extends EntityType = EntityType> = (
  // biome-ignore lint/suspicious/noExplicitAny: each field has its own kind of value
  value: any,
  // biome-ignore lint/suspicious/noExplicitAny: as above
  previous: any,
  change: FieldChange<E>,
) => (ValuesOf<E> & { [part: `${string}.${string}`]: unknown }) | undefined

/** What else changes when a field does, by the field's (dotted) name. */
export type FieldEffects = Partial<Record<string, FieldEffect>>

/**
 * Sets the dependent fields when somebody changes a field; loading and resetting a form changes nothing.
 * A field set here can have effects of its own. The map of the first render counts.
 */
export function useFieldChangeEffects(effects: FieldEffects, form: UseFormReturn) {
  const [first] = useState(effects)
  const { subscribe, getValues, setValue, setValues } = form
  useEffect(() => {
    const fields = Object.keys(first)
    // A copy: the form writes into its nested values.
    const snapshot = () => structuredClone(fields.map((field) => get(getValues(), field)))
    let before = snapshot()

    return subscribe({
      formState: { values: true },
      callback: ({ name, type, defaultValues: stored = {} }) => {
        const previous = before
        const now = snapshot()
        before = now
        if (!name) return
        let isStale = false
        for (const [index, field] of fields.entries()) {
          // A field that is drawn for the first time writes its place into the record without telling.
          if (!isPartOf(name, field) && !isPartOf(field, name)) continue
          if (isEqual(now[index], previous[index])) continue
          const change = { values: getValues(), byUser: type === 'change', stored }
          const dependent = first[field]!(now[index], previous[index], change)
          for (const [target, value] of Object.entries(dependent ?? {})) {
            if (isEqual(get(getValues(), target), value)) continue
            setValue(target, value, { shouldDirty: true, shouldValidate: true })
            isStale = true
          }
        }
        // Who hears of this change only now takes its values for the latest: all are told again.
        if (isStale) queueMicrotask(() => setValues({}, { shouldTouch: true }))
      },
    })
  }, [first, subscribe, getValues, setValue, setValues])
}

/** Only ids reach the server: where the id of a picked record goes, and what stands there when nothing is picked. */
export interface IdLink<E extends EntityType = EntityType> {
  to: keyof ValuesOf<E> & string
  empty?: number | string | null
  /** The same for whether a business partner is a customer or a supplier: their ids overlap. */
  type?: { to: keyof ValuesOf<E> & string; empty: 'KUNDE' | 'LIEFERANT' }
}
type IdLinks = Partial<Record<string, IdLink>>

const idOf = ({ to, empty, type }: IdLink, record: FormValues | null | undefined): FormValues => ({
  [to]: record?.id ?? empty,
  ...(type && { [type.to]: record?.businessPartnerType ?? type.empty }),
})

export const idLinkEffects = (links: IdLinks): FieldEffects =>
  Object.fromEntries(Object.entries(links).map(([field, link]) => [field, (record) => link && idOf(link, record)]))

/** The ids of the records among some values. An id that is given without its record stays. */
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

/** One map out of several; where a field stands in more than one, all its effects happen. */
export function joinEffects(...maps: FieldEffects[]): FieldEffects {
  const joined: FieldEffects = {}
  for (const [field, effect] of maps.flatMap((map) => Object.entries(map))) {
    const earlier = joined[field]
    joined[field] = earlier ? (...change) => ({ ...earlier(...change), ...effect?.(...change) }) : effect
  }
  return joined
}
