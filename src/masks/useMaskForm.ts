import { useCallback, useMemo, useState } from 'react'
import { type ResolverResult, useForm } from 'react-hook-form'
import { useEntityJsonSchema } from '../data/jsonSchemas.tsx'
import { useJsonSchemaResolver } from '../data/jsonSchemaValidation.ts'
import { descriptionOf } from '../model/kinds.ts'
import { useMaskKind } from './mask.tsx'
import type { FormDefinition } from './record/form.ts'
import { idLinksOf } from './record/linkedRecords.ts'
import { changesOf, type FormValues } from './record/values.ts'
import { isPartOf, listErrors } from './saving/formErrors.ts'

/** Creates the form, which checks every change against the server's schema and the rules of the definition. */
export function useMaskForm(definition: FormDefinition, defaultValues: FormValues) {
  const schema = useEntityJsonSchema(definition.entity)
  const { relaxed } = definition
  const [idLinks] = useState(() => idLinksOf(definition))
  const rules = useMemo(() => (schema && relaxed ? relaxed(schema) : schema), [schema, relaxed])
  const resolver = useJsonSchemaResolver(
    rules,
    useCheck(definition, defaultValues),
    useMatters(idLinks, useMaskKind().mode === 'edit' ? defaultValues : nothing),
  )
  const form = useForm<FormValues>({
    defaultValues,
    resolver,
    context: { schema, idLinks, named: descriptionOf(definition.entity)?.name },
    mode: 'onChange',
    shouldFocusError: false,
  })
  /** Returns the names of the invalid fields among the given ones, without waiting for the form's own check. */
  const findInvalid = (values: FormValues, names: readonly string[]) => {
    const { errors } = resolver(values, undefined, {
      names: [...names],
      fields: {},
      shouldUseNativeValidation: false,
    }) as ResolverResult
    const wrong = listErrors(errors)
    return names.filter((name) => wrong.some((error) => isPartOf(error.name, name)))
  }
  return { form, schema, findInvalid }
}

/** Converts the checks of the definition for the form library. */
function useCheck({ check }: FormDefinition, opened: FormValues) {
  return useCallback(
    (values: FormValues) => {
      const wrong = Object.entries(check?.(values, opened) ?? {}).flatMap(([name, message]) =>
        message ? [[name, { type: 'custom', message }]] : [],
      )
      return wrong.length ? Object.fromEntries(wrong) : true
    },
    [check, opened],
  )
}

const nothing: FormValues = {}

/**
 * Ignores errors of fields that the form neither shows nor sends: the user cannot correct them, and they are not saved.
 */
function useMatters(idLinks: ReturnType<typeof idLinksOf>, stored: FormValues) {
  return useCallback(
    (field: string, values: FormValues, shown: readonly string[]) =>
      shown.some((name) => isPartOf(field, name) || idLinks[name]?.to === field) ||
      field.split('.')[0]! in changesOf(values, stored),
    [idLinks, stored],
  )
}
