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
 * Checks a form's values against a schema and, if given, by a rule of the form's own.
 * The messages are in the user's language. `matters` can leave out fields of the schema: `shown` are those of the form.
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

/** The values, or what is wrong with them under the path of each field. */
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

/** An emptied date is no date. */
function clean<T extends FieldValues>(schema: EntityJsonSchema | null | undefined, values: T): T {
  const isEmptyDate = ([name, value]: [string, unknown]) =>
    value === '' && schema?.properties[name]?.format === 'date-time'
  const entries = Object.entries(values) as [string, unknown][]
  return { ...values, ...Object.fromEntries(entries.filter(isEmptyDate).map(([name]) => [name, null])) }
}

function findErrors(schema: EntityJsonSchema | null | undefined, values: FieldValues, language: Language) {
  const check = schema && compile(schema)
  // An emptied number field gives NaN, which counts as no value.
  const present = Object.fromEntries(Object.entries(values).filter(([, value]) => !Number.isNaN(value)))
  if (!check || check(present)) return []
  const localize = language === 'de' ? german : english
  localize(check.errors)
  return (check.errors ?? []).map((error) => ({ ...error, path: fieldPath(error), message: messageOf(error) }))
}

/** Whoever left a field empty need not read what type or length it should have. */
const messageOf = ({ keyword, message, data }: ErrorObject) =>
  keyword === 'required' || data === null || data === '' ? t('ERROR.FIELD_REQUIRED') : capitalize(message)

function fieldPath({ instancePath, keyword, params }: ErrorObject) {
  const path = instancePath.split('/').slice(1)
  if (keyword === 'required') path.push(params.missingProperty)
  return path.join('.')
}

const compiled = new WeakMap<object, ValidateFunction | null>()

/** Null for a schema that cannot be used: the form then has only its own rules. */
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

/** An older dialect names itself, and says of a limit only whether it is part of the range. */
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
