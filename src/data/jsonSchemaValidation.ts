import { Ajv, type ErrorObject, type ValidateFunction } from 'ajv'
import addFormats from 'ajv-formats'
import german from 'ajv-i18n/localize/de/index.js'
import english from 'ajv-i18n/localize/en/index.js'
import { useCallback } from 'react'
import { type FieldErrors, type FieldValues, type Resolver, type ResolverResult, set } from 'react-hook-form'
import { type Language, language, t } from '../i18n/texts.ts'
import { capitalize } from '../lib/text.ts'
import type { EntityJsonSchema } from './jsonSchemas.tsx'

const ajv = new Ajv({ allErrors: true, strict: false, verbose: true, addUsedSchema: false })
addFormats(ajv)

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
      validate(schema, values, extraCheck, language(), (field) => matters(field, values, names)),
    [schema, extraCheck, matters],
  )
}

const alwaysTrue = () => true as const

/** Returns the values, or the errors by field path. */
function validate<T extends FieldValues>(
  schema: EntityJsonSchema | null | undefined,
  values: T,
  extraCheck: (values: T) => true | FieldErrors<T>,
  language: Language,
  matters: (field: string) => boolean,
): ResolverResult<T> {
  const given = clean(schema, values)
  const extra = extraCheck(given)
  const errors: Record<string, unknown> = extra === true ? {} : { ...extra }
  for (const { path, keyword, message } of findErrors(schema, given, language))
    if (matters(path)) set(errors, path, { type: keyword || 'validation', message })
  return Object.keys(errors).length ? { values: {}, errors: errors as FieldErrors<T> } : { values: given, errors: {} }
}

/** Converts an emptied date to null. */
function clean<T extends FieldValues>(schema: EntityJsonSchema | null | undefined, values: T): T {
  const isEmptyDate = ([name, value]: [string, unknown]) =>
    value === '' && schema?.properties[name]?.format === 'date-time'
  const entries = Object.entries(values) as [string, unknown][]
  return { ...values, ...Object.fromEntries(entries.filter(isEmptyDate).map(([name]) => [name, null])) }
}

function findErrors(schema: EntityJsonSchema | null | undefined, values: FieldValues, language: Language) {
  const check = schema && compile(schema)
  // An emptied number field contains NaN, which counts as no value.
  const present = Object.fromEntries(Object.entries(values).filter(([, value]) => !Number.isNaN(value)))
  if (!check || check(present)) return []
  const localize = language === 'de' ? german : english
  localize(check.errors)
  return (check.errors ?? []).map((error) => ({ ...error, path: fieldPath(error), message: messageOf(error) }))
}

/** An empty field needs no message about its type or length. */
function messageOf({ keyword, message, data }: ErrorObject) {
  if (keyword === 'required' || data === null || data === '') return t('ERROR.FIELD_REQUIRED')
  // The validator names the types of its schema: "number,null".
  return keyword === 'type' ? t('ERROR.INVALID_VALUE') : capitalize(message)
}

function fieldPath({ instancePath, keyword, params }: ErrorObject) {
  const path = instancePath.split('/').slice(1)
  if (keyword === 'required') path.push(params.missingProperty)
  return path.join('.')
}

const compiled = new WeakMap<object, ValidateFunction | null>()

/** Null for an invalid schema. Then only the form's own rules apply. */
function compile(schema: EntityJsonSchema) {
  let check = compiled.get(schema)
  if (check === undefined) {
    try {
      check = ajv.compile(JSON.parse(JSON.stringify(schema), inCurrentDialect))
    } catch (error) {
      console.error(error)
      check = null
    }
    compiled.set(schema, check)
  }
  return check
}

/** Older schemas name their dialect in `$schema` and mark exclusive limits with a boolean. */
function inCurrentDialect(key: string, value: unknown) {
  if (key === '$schema') return undefined
  if (!value || typeof value !== 'object') return value
  const rules = value as Record<string, unknown>
  for (const [exclusive, limit] of [
    ['exclusiveMinimum', 'minimum'],
    ['exclusiveMaximum', 'maximum'],
  ] as const) {
    if (typeof rules[exclusive] !== 'boolean') continue
    if (rules[exclusive]) rules[exclusive] = rules[limit]
    else delete rules[exclusive]
  }
  return value
}
