import { useState } from 'react'
import { get } from 'react-hook-form'
import { LabeledInput, type LabeledInputProps } from '../../ui/fields/LabeledInput.tsx'
import { type FieldLayout, layoutClass } from '../frame/MaskGrid.tsx'
import { withMaskLock } from '../frame/withMaskLock.tsx'
import { useMaskController } from './binding.tsx'
import { type Label, useLabel } from './label.ts'

export const MaskLabeledInput = withMaskLock(LabeledInput)

export interface FieldProps extends Omit<LabeledInputProps, 'name' | 'label' | 'value' | 'onChange'> {
  name: string
  label: Label
  layout?: FieldLayout
  /** For values that are not the text itself, such as days shown as hours. */
  // biome-ignore lint/suspicious/noExplicitAny: each field has its own kind of value
  format?: (value: any) => string
  parse?: (text: string) => unknown
}

/** One line of a form: a text bound to a value. A keystroke draws this field and no other. */
export function Field({ name, label, layout, format = asText, parse, ...input }: FieldProps) {
  const { field, formState } = useMaskController({ name })
  // While somebody types, the field shows that: not what "1," means so far, nor what a server makes of it.
  const [draft, setDraft] = useState<string>()
  const text = format(field.value)
  const change = (typed: string) => {
    setDraft(typed)
    // A field that was never filled and is empty again has not changed.
    const stored = get(formState.defaultValues, name)
    field.onChange(typed === '' && (stored ?? '') === '' ? stored : parse ? parse(typed) : typed)
  }
  return (
    <MaskLabeledInput
      autoComplete="off"
      {...input}
      {...field}
      required={field.required || input.required}
      className={layoutClass(layout)}
      label={useLabel(label)}
      value={draft ?? text}
      onChange={(event) => change(event.target.value)}
      onBlur={(event) => {
        setDraft(undefined)
        field.onBlur()
        input.onBlur?.(event)
      }}
    />
  )
}

const asText = (value: unknown) => String(value ?? '')
