import { type OutputUnit, type Schema, Validator } from '@cfworker/json-schema'
import { useCallback } from 'react'
import { type FieldErrors, type FieldValues, type Resolver, type ResolverResult, set } from 'react-hook-form'
import { t } from '../i18n/texts.ts'
import { valueAt } from '../lib/paths.ts'
import type { EntityJsonSchema } from './jsonSchemas.tsx'

/**
 * Validates the values of a form against a schema and an optional rule of the form. The messages are in the user's
 * language. `matters` can exclude fields of the schema; its `shown` are the fields of the form.
 */
export function useJsonSchemaResolver<T extends FieldValues>(
  schema: EntityJsonSchema | null | undefined,
  extraCheck: (values: T) => true | FieldErrors<T> = alwaysTrue,
  matters: (field: string, values: T, shown: readonly string[]) => boolean = alwaysTrue,
): Resolver<T> {
  return useCallback(
    (values, _context, { names = [] }) =>
      validate(schema, values, extraCheck, (field) => matters(field, values, names)),
    [schema, extraCheck, matters],
  )
}

const alwaysTrue = () => true as const

/** Returns the values, or the errors by field path. */
function validate<T extends FieldValues>(
  schema: EntityJsonSchema | null | undefined,
  values: T,
  extraCheck: (values: T) => true | FieldErrors<T>,
  matters: (field: string) => boolean,
): ResolverResult<T> {
  const given = clean(schema, values)
  const extra = extraCheck(given)
  const errors: Record<string, unknown> = extra === true ? {} : { ...extra }
  for (const { path, type, message } of schema ? findErrors(schema, given) : [])
    if (matters(path)) set(errors, path, { type, message })
  return Object.keys(errors).length ? { values: {}, errors: errors as FieldErrors<T> } : { values: given, errors: {} }
}

/** Converts an emptied date to null. */
function clean<T extends FieldValues>(schema: EntityJsonSchema | null | undefined, values: T): T {
  const isEmptyDate = ([name, value]: [string, unknown]) =>
    value === '' && schema?.properties[name]?.format === 'date-time'
  const entries = Object.entries(values) as [string, unknown][]
  return { ...values, ...Object.fromEntries(entries.filter(isEmptyDate).map(([name]) => [name, null])) }
}

function findErrors(schema: EntityJsonSchema, values: FieldValues) {
  // An emptied number field contains NaN, which counts as no value.
  const given = Object.fromEntries(Object.entries(values).filter(([, value]) => !Number.isNaN(value)))
  try {
    // The validator only accepts JSON, which has no undefined parts.
    const present = JSON.parse(JSON.stringify(given))
    return new Validator(schema as Schema, '4', false)
      .validate(present)
      .errors.filter(({ keyword }) => !containers.includes(keyword))
      .map((error) => {
        const path = fieldPath(error)
        return { path, type: error.keyword, message: messageOf(error, schema, valueAt(present, path)) }
      })
  } catch (error) {
    // With an invalid schema, only the form's own rules apply.
    console.error(error)
    return []
  }
}

/** These only repeat that something inside them is wrong. */
const containers = ['properties', 'items']

/** "#/address/city" → "address.city" */
const pathOf = (pointer: string) => pointer.split('/').slice(1).join('.')

const fieldPath = ({ keyword, instanceLocation, error }: OutputUnit) =>
  // The name of a missing field is only part of the validator's message.
  [pathOf(instanceLocation), keyword === 'required' && error.split('"')[1]].filter(Boolean).join('.')

/** An empty field needs no message about its type or length. */
function messageOf({ keyword, keywordLocation }: OutputUnit, schema: EntityJsonSchema, value: unknown) {
  if (value === undefined || value === null || value === '') return t('ERROR.FIELD_REQUIRED')
  const rules = valueAt(schema, pathOf(keywordLocation).slice(0, -keyword.length - 1)) as Schema | undefined
  if (rules && keyword === 'maxLength') return t('ERROR.TOO_LONG', { limit: rules.maxLength })
  if (rules && keyword === 'minLength') return t('ERROR.TOO_SHORT', { limit: rules.minLength })
  if (rules && keyword === 'minimum')
    return t('ERROR.OUT_OF_RANGE', { limit: `${rules.exclusiveMinimum ? '>' : '>='} ${rules.minimum}` })
  if (rules && keyword === 'maximum')
    return t('ERROR.OUT_OF_RANGE', { limit: `${rules.exclusiveMaximum ? '<' : '<='} ${rules.maximum}` })
  return t('ERROR.INVALID_VALUE')
}
