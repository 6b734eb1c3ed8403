import { type ReactNode, useEffect, useEffectEvent } from 'react'
import { useFormContext } from 'react-hook-form'
import { useDataProvider } from '../../data/useDataProvider.ts'
import { useT } from '../../i18n/texts.ts'
import { MaskBanner } from '../../masks/frame/MaskBanner.tsx'
import { useMask } from '../../masks/mask.tsx'
import { contactGreeting } from './greeting.ts'
import { partnerOf } from './partner.ts'

/** Fills fields automatically. It surrounds all tabs, so that this works on each of them. */
export const ContactFrame = ({ children }: { children: ReactNode }) => (
  <>
    <LateSalutation />
    <MissingPartnerBanner />
    {children}
  </>
)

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
