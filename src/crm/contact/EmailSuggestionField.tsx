import { useWatch } from 'react-hook-form'
import { useT } from '../../i18n/texts.ts'
import { useMaskController } from '../../masks/fields/binding.tsx'
import { useMask } from '../../masks/mask.tsx'
import { Tooltip } from '../../ui/layers/Tooltip.tsx'
import { useContactEmailSuggestions } from './emailSuggestions.ts'
import { partnerOf } from './partner.ts'
import { SuggestionInput } from './SuggestionInput.tsx'

/**
 * The business email address with suggestions. The pattern of the colleagues' addresses is only a guess, so it is never
 * filled in by itself.
 */
export function EmailSuggestionField() {
  const t = useT()
  const { template } = useMask()
  const { ref: _, ...field } = useMaskController({ name: 'eMail' }).field
  const [firstname, lastname] = useWatch({ name: ['firstName', 'name'] })
  const { options, distinctEmailSuggestion } = useContactEmailSuggestions({
    firstname,
    lastname,
    partner: partnerOf(template),
  })
  const suggested = field.value ? undefined : distinctEmailSuggestion
  const isWhole = /@[^@\s]+\.\p{L}{2,}\s*$/u.test(field.value ?? '')
  return (
    <Tooltip title={t('EMAIL_SUGGESTION.TOOLTIP')} disableHoverListener={!suggested}>
      <div>
        <SuggestionInput
          {...field}
          label={t('COMMON.EMAIL')}
          inputMode="email"
          placeholder={suggested}
          // The list covers the next field, so it closes when nothing is left to complete.
          options={isWhole ? [] : options}
          openOnFocus
          onBlur={() => {
            // Addresses are often pasted with a blank.
            if (field.value) field.onChange(field.value.trim())
            field.onBlur()
          }}
        />
      </div>
    </Tooltip>
  )
}
