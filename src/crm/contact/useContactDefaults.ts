/*
 * Derives the defaults of a new contact from the template's partner, the partner's existing
 * contacts, a setting and the list of salutations. While a request is pending, its value can be
 * the marker `COMING`, which differs from undefined for a default that does not exist.
 */
import { SettingsCatalogue } from '../../core/settings/catalogue.ts'
import { useSetting } from '../../core/settings/SettingsProvider.tsx'
import { useDataProvider } from '../../data/useDataProvider.ts'
import type { MaskConfig } from '../../masks/mask.tsx'
import { COMING } from '../../masks/record/form.ts'
import type { ValuesOf } from '../../masks/record/values.ts'
import { partnerOf } from './partner.ts'
import { usePartnerContacts } from './usePartnerContacts.ts'

/**
 * The defaults of a new contact. A company's first contact becomes its main contact. The parameter `isFemale` chooses the
 * salutation.
 */
export function useContactDefaults({ template, isEditMode, params }: MaskConfig): ValuesOf<'contact'> {
  const partner = partnerOf(template)
  // Without a partner the hook skips its request, so editing does not load the colleagues; the
  // salutations are skipped likewise.
  const { isFirst } = usePartnerContacts(isEditMode ? undefined : partner)
  // If the setting is on, `isMainContact` is false at once, even while the contacts are still
  // loading.
  const isNeverMain = useSetting(SettingsCatalogue.mainContactFlag()).value
  const { data: salutations, pending } = useDataProvider({
    entity: 'salutation',
    data: {
      id: null,
      name: null,
      standardletterSalutation: null,
      isMale: null,
      isFemale: null,
      number: null,
      nameOrFirstName: null,
    },
    skip: isEditMode,
  })
  // The lowest number wins: of two matching salutations numbered 4 and 2, the second is taken.
  // `filter` returns a new array, so `sort` leaves the loaded data in its order.
  const salutation = salutations
    .filter(({ isFemale, isMale }) => (params.isFemale ? isFemale : isMale))
    .sort((a, b) => a.number - b.number)[0]
  return {
    businessPartnerType: partner?.type,
    businessPartnerId: partner?.id,
    businessPartner: { id: partner?.id, businessPartnerType: partner?.type },
    salutation: pending ? COMING : salutation,
    isMainContact: !isNeverMain && isFirst,
  }
}
