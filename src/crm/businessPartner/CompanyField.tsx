import { useState } from 'react'
import { useFormContext, useWatch } from 'react-hook-form'
import { useT } from '../../i18n/texts.ts'
import { useMaskController } from '../../masks/binding.tsx'
import { MaskLabeledInput } from '../../masks/Field.tsx'
import { layoutClass } from '../../masks/MaskGrid.tsx'

const LINES = ['firm1', 'firm2', 'firm3']

/** The name of a company as it stands on an envelope; the server keeps its lines apart. */
export function CompanyField() {
  const t = useT()
  const { setValue } = useFormContext()
  const { required, error, ref, onBlur } = useMaskController({ name: 'firm1' }).field
  const { error: secondError } = useMaskController({ name: 'firm2' }).field
  const { error: thirdError } = useMaskController({ name: 'firm3' }).field
  const lines: (string | null | undefined)[] = useWatch({ name: LINES })
  // Empty lines stay while somebody types, and are gone when he leaves the field.
  const [draft, setDraft] = useState<string>()
  const write = (text: string) => {
    setDraft(text)
    const [first = '', second = '', ...others] = text.split('\n')
    for (const [index, line] of [first, second, others.join('\n')].entries())
      setValue(LINES[index]!, line, { shouldDirty: true, shouldValidate: true })
  }
  return (
    <MaskLabeledInput
      className={layoutClass('tall')}
      label={t('INPUTS.FIRM')}
      multiline
      ref={ref}
      required={required}
      error={error ?? secondError ?? thirdError}
      value={draft ?? lines.filter(Boolean).join('\n')}
      onChange={(event) => write(event.target.value)}
      onBlur={() => {
        setDraft(undefined)
        onBlur()
      }}
    />
  )
}
