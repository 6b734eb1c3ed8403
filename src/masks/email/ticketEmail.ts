import type { AnyRecord } from '../../data/request.ts'
import { businessPartnerEntity } from '../../model/objectTypes.ts'
import type { EmailStart } from './useTemplateEmail.tsx'

/** A mail to the person who reported a ticket. The server assigns the answer to the ticket. */
export function ticketEmail(ticket: AnyRecord, senderAddress: string): EmailStart {
  const { id, __typename = 'Ticket', contact, businessPartner, project } = ticket
  const partner = businessPartner?.data
  const entity = businessPartnerEntity(ticket)
  return {
    entityTemplate: partner?.id
      ? contact?.id
        ? { entity: 'contact', id: `${contact.id}:${entity}:${partner.id}` }
        : { entity, id: partner.id }
      : undefined,
    params: { ticketTemplateContext: JSON.stringify({ id, __typename, project }), senderAddress },
  }
}
