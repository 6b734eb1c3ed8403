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

/** Selects fields of a record: true for a whole value, or a nested selection. */
interface FieldSelection {
  [field: string]: boolean | FieldSelection | (boolean | FieldSelection)[]
}

/** Returns the id and the selected values. A changed list entry stays at its index. */
export function pickSelectedFields(record: FormValues, selection: FieldSelection): FormValues {
  return { ...('id' in record && { id: record.id }), ...pick(record, selection) }
}

function pick(from: Value, selection: FieldSelection | (boolean | FieldSelection)[]): Value {
  const picked: Value = Array.isArray(from) ? [] : {}
  for (const [name, part] of Object.entries(selection)) {
    const value = from[name]
    if (value === undefined || !isSelected(part)) continue
    picked[name] = typeof part === 'boolean' || value === null || typeof value !== 'object' ? value : pick(value, part)
  }
  return picked
}

/** Whether a selection contains any field. */
export const isSelected = (part: boolean | FieldSelection | (boolean | FieldSelection)[] | undefined): boolean =>
  typeof part === 'object' ? Object.values(part).some(isSelected) : !!part

/**
 * Selects the fields that differ from the stored values. A list counts as a whole; custom fields are compared one by
 * one.
 */
export function changedFields(values: FormValues, stored: FormValues): FieldSelection {
  const isSame = (value: Value, old: Value) => isEqual(value, old) || (isNothing(value) && isNothing(old))
  const names = Object.keys(values).filter((name) => !isSame(values[name], stored[name]))
  const selectionOf = (name: string) =>
    name === '_customFields' ? changedFields(values[name], stored[name] ?? {}) : true
  return Object.fromEntries(names.map((name) => [name, selectionOf(name)]))
}

/**
 * A field for a part of a missing record ("address.partner") creates an empty record when it is rendered. This does not
 * count as a change.
 */
const isNothing = (value: Value): boolean =>
  value == null || (typeof value === 'object' && !Array.isArray(value) && Object.values(value).every(isNothing))
