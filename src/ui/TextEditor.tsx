import { t } from '../i18n/texts.ts'
import { LabeledInput, type LabeledInputProps } from './LabeledInput.tsx'
import { htmlOf, isPlain, textOfHtml } from './plainHtml.ts'

interface Props extends Pick<LabeledInputProps, 'label' | 'error' | 'disabled' | 'minRows'> {
  /** HTML. */
  value?: string | null
  onChange: (html: string) => void
}

/**
 * Edits texts that are stored as HTML. It has no formats yet: a text that uses some can be read, and is not
 * changed, for they would be lost.
 */
export function TextEditor({ value, onChange, disabled, minRows = 8, ...field }: Props) {
  const isEditable = isPlain(value)
  return (
    <div title={isEditable ? undefined : t('MASK.FORMATTED_TEXT_HINT')}>
      <LabeledInput
        {...field}
        multiline
        minRows={minRows}
        disabled={disabled || !isEditable}
        value={textOfHtml(value)}
        onChange={(event) => onChange(htmlOf(event.target.value))}
      />
    </div>
  )
}
