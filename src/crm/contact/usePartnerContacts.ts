import { useDataProvider } from '../../data/useDataProvider.ts'
import { type ContactPartner, contactsOf } from './partner.ts'

/** What a new contact has to know of its colleagues. */
export function usePartnerContacts(partner: ContactPartner | undefined, skip = false) {
  const { data, total, pending, failed } = useDataProvider(
    { entity: 'contact', data: { id: null, eMail: null }, filter: partner && contactsOf(partner) },
    skip || !partner,
  )
  const isKnown = !skip && !!partner && !pending && !failed
  return {
    /** Nobody works there yet, as far as the server knows. */
    isFirst: isKnown && total === 0,
    hasColleagues: isKnown && total > 0,
    /** Somebody's address shows how the company builds them. */
    hasEmailScheme: isKnown && data.some((contact) => contact?.eMail),
  }
}
