import { useFormContext } from 'react-hook-form'
import { type TextKey, useT } from '../../i18n/texts.ts'
import type { TextEditorProps } from '../../ui/fields/TextEditor.tsx'
import { layoutClass } from '../frame/MaskGrid.tsx'
import { useMaskController } from './binding.tsx'
import { MaskTextEditor } from './MaskTextEditor.tsx'

export interface TextEditorFieldProps extends Omit<TextEditorProps, 'label' | 'value' | 'onChange' | 'error'> {
  name: string
  label: TextKey
  /** The label is already visible elsewhere, for example on a tab. */
  hidesLabel?: boolean
}

/** A field for formatted text over the full width. */
export function TextEditorField({ name, label, hidesLabel, ...editor }: TextEditorFieldProps) {
  const t = useT()
  const { field, formState } = useMaskController({ name })
  const { getValues } = useFormContext()
  const stored = formState.defaultValues?.[name]
  return (
    <div className={layoutClass('full')}>
      <MaskTextEditor
        {...editor}
        name={name}
        {...{ [hidesLabel ? 'aria-label' : 'label']: t(label) }}
        value={field.value}
        laterText={() => getValues(name) ?? ''}
        required={field.required}
        error={field.error}
        onBlur={field.onBlur}
        // Restores an undefined or null value if the text is empty again, so that it does not count as changed.
        onChange={(html) => field.onChange(html || stored ? html : stored)}
      />
    </div>
  )
}
