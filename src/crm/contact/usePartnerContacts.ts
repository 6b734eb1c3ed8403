import { useDataProvider } from '../../data/useDataProvider.ts'
import { COMING } from '../../masks/record/form.ts'
import { type ContactPartner, contactsOf } from './partner.ts'

/** What a new contact has to know of its colleagues. */
export function usePartnerContacts(partner: ContactPartner | undefined, skip = false) {
  const { data, total, pending, failed } = useDataProvider(
    { entity: 'contact', data: { id: null, eMail: null }, filter: partner && contactsOf(partner) },
    skip || !partner,
  )
  return {
    /** Nobody works there yet, as far as the server knows. */
    isFirst: pending ? COMING : !failed && total === 0,
    hasColleagues: total > 0,
    /** Somebody's address shows how the company builds them. */
    hasEmailScheme: data.some((contact) => contact?.eMail),
  }
}
