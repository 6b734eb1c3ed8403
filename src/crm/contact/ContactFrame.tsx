import { type ReactNode, useEffect, useEffectEvent, useMemo, useRef, useState } from 'react'
import { useFormContext, useWatch } from 'react-hook-form'
import { useDataProvider } from '../../data/useDataProvider.ts'
import { useT } from '../../i18n/texts.ts'
import { MaskBanner } from '../../masks/frame/MaskBanner.tsx'
import { useMask } from '../../masks/mask.tsx'
import { EmailSuggestionContext } from './EmailSuggestionContext.ts'
import { useContactEmailSuggestions } from './emailSuggestions.ts'
import { contactGreeting } from './greeting.ts'
import { partnerOf } from './partner.ts'
import { usePartnerContacts } from './usePartnerContacts.ts'

/** Fills fields automatically. It surrounds all tabs, so that this works on each of them. */
export function ContactFrame({ children }: { children: ReactNode }) {
  const { template, isEditMode } = useMask()
  const { hasColleagues } = usePartnerContacts(isEditMode ? undefined : partnerOf(template))
  const [isWanted, setWanted] = useState(true)
  const enableEMailSuggestions = hasColleagues && isWanted
  const suggestions = useMemo(
    () => ({ enableEMailSuggestions, setEnableEMailSuggestions: setWanted }),
    [enableEMailSuggestions],
  )
  return (
    <EmailSuggestionContext value={suggestions}>
      <LateSalutation />
      {enableEMailSuggestions && <SuggestedEmail />}
      <MissingPartnerBanner />
      {children}
    </EmailSuggestionContext>
  )
}

/** Adds the default salutation to the letter salutation if it loads after the user has typed a name. */
function LateSalutation() {
  const { isCreateMode, data } = useMask()
  const { getValues, setValue } = useFormContext()
  const greet = useEffectEvent(() => {
    const values = getValues()
    if (values.letterSalutation === contactGreeting({ ...values, salutation: null }))
      setValue('letterSalutation', contactGreeting(values), { shouldDirty: true, shouldValidate: true })
  })
  const hasLoaded = isCreateMode && !!data?.salutation
  useEffect(() => {
    if (hasLoaded) greet()
  }, [hasLoaded])
  return null
}

/**
 * Fills in an email address that follows the pattern of the colleagues' addresses, until the user types another one.
 */
function SuggestedEmail() {
  const { template } = useMask()
  const { setValue } = useFormContext()
  const [firstname, lastname] = useWatch({ name: ['firstName', 'name'] })
  const { distinctEmailSuggestion: suggestion } = useContactEmailSuggestions({
    firstname,
    lastname,
    partner: partnerOf(template),
  })
  const filled = useRef('')
  useEffect(() => {
    // Clears the previous suggestion at once, because it can be for an incomplete name and must not be saved.
    if (filled.current === (suggestion ?? '')) return
    filled.current = suggestion ?? ''
    setValue('eMail', filled.current, { shouldDirty: true, shouldValidate: true })
  }, [suggestion, setValue])
  return null
}

/** Warns if the company has been deleted, even while the form is open. */
function MissingPartnerBanner() {
  const t = useT()
  const partner = partnerOf(useMask().template)!
  const { entity } = partner
  const { data, pending, failed } = useDataProvider(
    { live: true, entity, data: { id: null }, filter: [{ id: { $eq: partner.id } }] },
    1,
  )
  if (pending || failed || data.length) return null
  return <MaskBanner title={t('MASK.PARTNER_DELETED')} text={t('MASK.PARTNER_DELETED_HINT')} />
}
