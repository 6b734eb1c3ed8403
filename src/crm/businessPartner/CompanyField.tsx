import { useState } from 'react'
import { useWatch } from 'react-hook-form'
import { useT } from '../../i18n/texts.ts'
import { useMaskController } from '../../masks/fields/binding.tsx'
import { MaskLabeledInput } from '../../masks/fields/Field.tsx'
import { layoutClass } from '../../masks/frame/MaskGrid.tsx'
import { isWindowChange } from '../../ui/fields/fieldEntry.ts'

const LINES = ['firm1', 'firm2', 'firm3']

/** The name of a company as one multiline field. The server stores its lines in three fields. */
export function CompanyField() {
  const t = useT()
  const first = useMaskController({ name: 'firm1' }).field
  const second = useMaskController({ name: 'firm2' }).field
  const third = useMaskController({ name: 'firm3' }).field
  const lines: (string | null | undefined)[] = useWatch({ name: LINES })
  // Empty lines stay while the user types, and are removed when they leave the field.
  const [draft, setDraft] = useState<string>()
  const write = (text: string) => {
    setDraft(text)
    const [line1 = '', line2 = '', ...others] = text.split('\n')
    first.onChange(line1)
    second.onChange(line2)
    third.onChange(others.join('\n'))
  }
  return (
    <MaskLabeledInput
      className={layoutClass('tall')}
      label={t('INPUTS.FIRM')}
      multiline
      name="firm1"
      ref={first.ref}
      required={first.required}
      error={first.error ?? second.error ?? third.error}
      value={draft ?? lines.filter(Boolean).join('\n')}
      onChange={(event) => write(event.target.value)}
      onBlur={(event) => {
        if (!isWindowChange(event)) setDraft(undefined)
        first.onBlur()
      }}
    />
  )
}
