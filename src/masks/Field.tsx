import { useState } from 'react'
import { get } from 'react-hook-form'
import { type TextKey, useT } from '../i18n/texts.ts'
import { LabeledInput, type LabeledInputProps } from '../ui/LabeledInput.tsx'
import { useMaskController } from './binding.tsx'
import { type FieldLayout, layoutClass } from './MaskGrid.tsx'
import { withMaskLock } from './withMaskLock.tsx'

export const MaskLabeledInput = withMaskLock(LabeledInput)

export interface FieldProps extends Omit<LabeledInputProps, 'name' | 'label' | 'value' | 'onChange'> {
  name: string
  label: TextKey
  layout?: FieldLayout
  /** For values that are not the text itself, such as days shown as hours. */
  // biome-ignore lint/suspicious/noExplicitAny: each field has its own kind of value
  format?: (value: any) => string
  parse?: (text: string) => unknown
}

/** One line of a form: a text bound to a value. A keystroke draws this field and no other. */
export function Field({ name, label, layout, format = asText, parse, ...input }: FieldProps) {
  const t = useT()
  const { field, formState } = useMaskController({ name })
  // While somebody types "1,", the field shows that and not what it means so far.
  const [draft, setDraft] = useState<string>()
  const change = (text: string) => {
    if (parse) setDraft(text)
    // A field that was never filled and is empty again has not changed.
    const stored = get(formState.defaultValues, name)
    field.onChange(text === '' && (stored ?? '') === '' ? stored : parse ? parse(text) : text)
  }
  return (
    <MaskLabeledInput
      autoComplete="off"
      {...input}
      {...field}
      className={layoutClass(layout)}
      label={t(label)}
      value={draft ?? format(field.value)}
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
