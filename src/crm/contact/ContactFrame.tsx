import { type ReactNode, useEffect, useEffectEvent, useMemo, useRef, useState } from 'react'
import { useFormContext, useWatch } from 'react-hook-form'
import { useDataProvider } from '../../data/useDataProvider.ts'
import { useT } from '../../i18n/texts.ts'
import { FormBanner } from '../../masks/frame/FormBanner.tsx'
import { useMask } from '../../masks/mask.tsx'
import { EmailSuggestionContext } from './EmailSuggestionContext.ts'
import { useContactEmailSuggestions } from './emailSuggestions.ts'
import { contactGreeting } from './greeting.ts'
import { partnerOf } from './partner.ts'
import { usePartnerContacts } from './usePartnerContacts.ts'

/** What a contact's form fills in by itself, whatever tab is open. */
export function ContactFrame({ children }: { children: ReactNode }) {
  const { template, isEditMode } = useMask()
  const { hasColleagues } = usePartnerContacts(partnerOf(template), isEditMode)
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

/** The usual salutation can arrive after a name was typed: the greeting begins with it, too. */
function LateSalutation() {
  const { isCreateMode, data } = useMask()
  const { getValues, setValue } = useFormContext()
  const greet = useEffectEvent(() => {
    const values = getValues()
    if (values.letterSalutation === contactGreeting({ ...values, salutation: null }))
      setValue('letterSalutation', contactGreeting(values), { shouldDirty: true, shouldValidate: true })
  })
  const hasCome = isCreateMode && !!data?.salutation
  useEffect(() => {
    if (hasCome) greet()
  }, [hasCome])
  return null
}

/** Fills in the address that the colleagues' addresses suggest, until somebody writes another one. */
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
    // An address for half a name must not be saved: it goes until the next one is there.
    if (filled.current === (suggestion ?? '')) return
    filled.current = suggestion ?? ''
    setValue('eMail', filled.current, { shouldDirty: true, shouldValidate: true })
  }, [suggestion, setValue])
  return null
}

/** Somebody may have deleted the company, also while the form is open. */
function MissingPartnerBanner() {
  const t = useT()
  const partner = partnerOf(useMask().template)!
  const { entity } = partner
  const { data, pending, failed } = useDataProvider(
    { live: true, entity, data: { id: null }, filter: [{ id: { $eq: partner.id } }] },
    false,
    1,
  )
  if (pending || failed || data.length) return null
  return <FormBanner title={t('MASK.PARTNER_DELETED')} text={t('MASK.PARTNER_DELETED_HINT')} />
}
