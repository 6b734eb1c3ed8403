import { useEffectEvent, useLayoutEffect, useRef, useState } from 'react'
import type { UseFormReturn } from 'react-hook-form'
import { isEqual } from '../lib/equal.ts'
import { toServerCustomFields } from './fields/customFields.ts'
import type { FormDraft } from './record/form.ts'
import type { FormValues } from './record/values.ts'
import { isPartOf } from './saving/formErrors.ts'
import type { useMaskForm } from './useMaskForm.ts'

interface Options extends Pick<ReturnType<typeof useMaskForm>, 'findInvalid'> {
  form: UseFormReturn<FormValues>
  data: FormValues
  draft?: FormDraft
}

/**
 * Sends every valid change to the draft. An invalid value stays in the form until it is corrected, by itself or by a
 * change of another field. Returns whether there is one. The draft contains everything else that the user has typed, so
 * all other differences in its answers come from the server.
 */
export function useFormDraft({ form, findInvalid, data, draft }: Options) {
  const { subscribe, getValues, setValues } = form
  const hasDraft = !!draft
  const invalid = useRef<readonly string[]>([])
  const [hasInvalid, setHasInvalid] = useState(false)
  useLayoutEffect(() => {
    if (!hasDraft) return
    const values = getValues()
    const isKept = (name: string) => invalid.current.some((field) => isPartOf(field, name))
    const news = Object.entries(data).filter(([name, value]) => !isEqual(values[name], value) && !isKept(name))
    if (news.length) setValues(Object.fromEntries(news))
  }, [getValues, setValues, data, hasDraft])

  const tell = useEffectEvent((changed: string, values: FormValues) => {
    const names = [...new Set([...invalid.current, changed])]
    invalid.current = findInvalid(values, names)
    setHasInvalid(invalid.current.length > 0)
    for (const name of names) if (!invalid.current.includes(name)) draft?.change(changeOf(name, values))
  })
  // A layout effect, because the fields are editable as soon as there is a draft, and no change may be missed.
  useLayoutEffect(() => {
    if (!hasDraft) return
    return subscribe({
      formState: { values: true },
      callback: ({ name, values }) => {
        const [field, part] = name?.split('.') ?? []
        if (field) tell(field === CUSTOM_FIELDS && part ? `${field}.${part}` : field, values)
      },
    })
  }, [subscribe, hasDraft])
  return hasInvalid
}

const CUSTOM_FIELDS = '_customFields'

/** Custom fields are sent one by one. */
function changeOf(name: string, values: FormValues) {
  const [field, part] = name.split('.') as [string, string?]
  return part ? toServerCustomFields({ [field]: { [part]: values[field][part] } }) : { [field]: values[field] }
}
