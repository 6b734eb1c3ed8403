import { useDataProvider } from '../../data/useDataProvider.ts'
import { COMING } from '../../masks/record/form.ts'
import { type ContactPartner, contactsOf } from './partner.ts'

/** Facts about the other contacts of a partner, for a new contact. */
export function usePartnerContacts(partner: ContactPartner | undefined) {
  const { data, total, pending, failed } = useDataProvider({
    entity: 'contact',
    data: { id: null, eMail: null },
    filter: partner && contactsOf(partner),
    skip: !partner,
  })
  return {
    /** Whether the partner has no contacts yet; false if the request fails. */
    isFirst: pending ? COMING : !failed && total === 0,
    /** Whether a colleague has an address from which the pattern can be derived. */
    hasEmailScheme: data.some((contact) => contact?.eMail),
  }
}
