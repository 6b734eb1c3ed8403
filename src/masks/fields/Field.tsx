import { useState } from 'react'
import { get } from 'react-hook-form'
import { isWindowChange } from '../../ui/fields/fieldEntry.ts'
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
  /** Convert between the value and its text if they differ, for example days shown as hours. */
  // biome-ignore lint/suspicious/noExplicitAny: each field has its own type of value
  format?: (value: any) => string
  parse?: (text: string) => unknown
}

/** A text field of a form. Typing redraws only this field. */
export function Field({ name, label, layout, format = asText, parse, ...input }: FieldProps) {
  const { field, formState } = useMaskController({ name })
  // While the user types, the field shows their text, not the parsed value ("1" for "1,") or the server's version.
  const [typedText, setTypedText] = useState<string>()
  const text = format(field.value)
  const store = (typed: string) => {
    // Restores an undefined or null value if the field is empty again, so that it does not count as changed.
    const stored = get(formState.defaultValues, name)
    field.onChange(typed === '' && (stored ?? '') === '' ? stored : parse ? parse(typed) : typed)
  }
  const change = (typed: string) => {
    setTypedText(typed)
    // Users often paste addresses with a blank, which would make them invalid.
    store(input.inputMode === 'email' ? typed.trim() : typed)
  }
  return (
    <MaskLabeledInput
      autoComplete="off"
      {...input}
      {...field}
      required={field.required || input.required}
      className={layoutClass(layout)}
      label={useLabel(label)}
      value={typedText ?? text}
      onChange={(event) => change(event.target.value)}
      onBlur={(event) => {
        if (!isWindowChange(event)) {
          // Phones add a blank to a suggested word. A long text, such as a text module, can end with one on purpose.
          const isLong = input.multiline || input.multilineWithDynamicHeight
          if (!isLong && typedText?.endsWith(' ')) store(typedText.trim())
          setTypedText(undefined)
        }
        field.onBlur()
        input.onBlur?.(event)
      }}
    />
  )
}

const asText = (value: unknown) => String(value ?? '')
