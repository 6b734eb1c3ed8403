import { DateTime } from 'luxon'
import { writeMoment } from '../../i18n/dates.ts'
import { isEqual } from '../../lib/equal.ts'
import type { Entities, EntityType } from '../../model/index.ts'

// biome-ignore lint/suspicious/noExplicitAny: the server's values are not typed
type Value = any
export type FormValues = Record<string, Value>

/** The form values of an entity, with checked names. For an unknown entity the names are not checked. */
export type ValuesOf<E extends EntityType> = EntityType extends E
  ? FormValues
  : { [field in keyof Entities[E]['fields']]?: Value } & { _customFields?: FormValues }

/** 0001-01-01 00:00 with the offset +00:53. The server sends it for missing dates. */
const NO_DATE = -62_135_599_980_000

/**
 * Converts a record for a form: uniform line breaks, times in the local time zone, and null for missing dates.
 */
export const normalizeMaskValues = (record: FormValues | null | undefined): FormValues =>
  Object.fromEntries(Object.entries(record ?? {}).map(([name, value]) => [name, normalize(value)]))

function normalize(value: unknown) {
  if (typeof value !== 'string') return value
  const text = value.replaceAll('\r', '')
  if (!MOMENT.test(text)) return text
  const date = DateTime.fromISO(text)
  if (!date.isValid) return text
  return date.toMillis() === NO_DATE ? null : writeMoment(date)
}
const MOMENT = /^\d{4}-\d\d-\d\dT\d\d:\d\d:\d\d\.\d{3}(Z|[+-]\d\d:\d\d)$/

/**
 * Returns the values that differ from the stored ones, without the id. A list counts as a whole; custom fields are
 * compared one by one.
 */
export function changesOf(values: FormValues, stored: FormValues): FormValues {
  const changes: FormValues = {}
  for (const [name, value] of Object.entries(values)) {
    const old = stored[name]
    if (name === 'id' || value === undefined || isEqual(value, old) || (isNothing(value) && isNothing(old))) continue
    const change = name === '_customFields' ? changesOf(value, old ?? {}) : value
    if (change === value || hasAny(change)) changes[name] = change
  }
  return changes
}
const hasAny = (changes: FormValues) => Object.keys(changes).length > 0
export const isChanged = (values: FormValues, stored: FormValues) => hasAny(changesOf(values, stored))

/**
 * A field for a part of a missing record ("address.partner") creates an empty record when it is rendered. This does not
 * count as a change.
 */
const isNothing = (value: Value): boolean =>
  value == null || (typeof value === 'object' && !Array.isArray(value) && Object.values(value).every(isNothing))
