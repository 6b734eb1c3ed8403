import { SettingsCatalogue } from '../../core/settings/catalogue.ts'
import { useSetting } from '../../core/settings/SettingsProvider.tsx'
import { useTemplateEmailAction } from '../../masks/email/useTemplateEmail.tsx'

/** Writes to whoever has reported the selected ticket. His answer finds its way back to the ticket. */
export function useTicketEmail() {
  const { value: senderAddress } = useSetting(SettingsCatalogue.defaultTicketSenderAddress())
  const action = useTemplateEmailAction({
    kind: ['TICKET'],
    mainKind: 'TICKET',
    getEmailParams: ({ id, __typename, contact, businessPartner, businessPartnerType, project }) => {
      const partner = businessPartner?.data
      const entity = businessPartnerType === 'LIEFERANT' ? 'supplier' : 'customer'
      return {
        entityTemplate: partner?.id
          ? contact?.id
            ? { entity: 'contact', id: `${contact.id}:${entity}:${partner.id}` }
            : { entity, id: partner.id }
          : undefined,
        params: { ticketTemplateContext: JSON.stringify({ id, __typename, project }), senderAddress },
      }
    },
  })
  return [action]
}
