import { SettingsCatalogue } from '../../core/settings/catalogue.ts'
import { useSetting } from '../../core/settings/SettingsProvider.tsx'
import { ticketEmail } from '../../masks/email/ticketEmail.ts'
import { useTemplateEmailAction } from '../../masks/email/useTemplateEmail.tsx'
import type { ListSelection } from '../../tables/defineList.ts'

/** Writes a mail to the person who reported the selected ticket. */
export function useTicketEmail({ selected }: ListSelection) {
  const { value: senderAddress } = useSetting(SettingsCatalogue.defaultTicketSenderAddress())
  const action = useTemplateEmailAction(selected[0], {
    kind: ['TICKET'],
    mainKinds: ['TICKET'],
    getEmailParams: (ticket) => ticketEmail(ticket, senderAddress),
  })
  return [action]
}
