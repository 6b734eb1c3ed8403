import { useState } from 'react'
import { useT } from '../../i18n/texts.ts'
import { mailMarkup } from '../../lib/text.ts'
import { linkPartner } from '../../masks/record/linkedRecords.ts'
import { RecordPicker } from '../../pickers/RecordPicker.tsx'
import { BaseActionButton } from '../../ui/buttons/BaseActionButton.tsx'
import { Dialog } from '../../ui/layers/Dialog.tsx'
import { AddIcon } from '../../ui/look/icons.tsx'
import { safeHtml } from '../../ui/richText/safeHtml.ts'
import { useMaskModal } from '../../ui/screens/useMaskModal.tsx'
import { Spinner } from '../../ui/waiting/Spinner.tsx'
import type { Choice } from './choices.ts'
import css from './mailbox.module.css'
import { companyOf, companyType, isContactPerson, type MailboxContent } from './mailboxContent.ts'

interface Props {
  open: boolean
  onClose: () => void
  mail: MailboxContent
  choice: Choice
  /** Files the mail in the ticket. Rejects on failure. */
  onAssign: (ticketId: number | string) => Promise<void>
}

/** Files a mail in an existing ticket of its sender's company, or in a new ticket with the content of the mail. */
export function CreateTicketDialog({ open, onClose, mail, choice, onAssign }: Props) {
  const t = useT()
  const openMask = useMaskModal()
  const [state, setState] = useState<'choosing' | 'saving' | 'failed'>('choosing')
  const assign = async (ticketId: number | string) => {
    setState('saving')
    try {
      await onAssign(ticketId)
      onClose()
    } catch {
      setState('failed')
    }
  }
  const company = companyOf(choice.contact)
  return (
    <Dialog open={open} title={t('ASSIGN_INCOMING_EMAILS.TICKET')} onClose={onClose} paperClass={css.ticket}>
      {state === 'choosing' && (
        <>
          <div className={css.tickets}>
            <RecordPicker
              of="ticket"
              layout="advanced"
              maxItems={8}
              sortBy="creationDate"
              sortByDirection="DESCENDING"
              prefilter={
                company
                  ? [{ businessPartnerId: { $eq: company.id } }, { businessPartnerType: { $eq: companyType(company) } }]
                  : []
              }
              onChange={(ticket) => ticket && void assign(ticket.id)}
            />
          </div>
          <BaseActionButton
            className={css.newTicket}
            icon={<AddIcon />}
            title={t('ASSIGN_INCOMING_EMAILS.CREATE_TICKET')}
            onClick={() =>
              openMask({
                entity: 'ticket',
                presets: buildTicketPresetFields(mail, choice),
                onSaved: ({ id }) => void assign(id as string),
              })
            }
          />
        </>
      )}
      {state === 'saving' && (
        <div className={css.message}>
          <Spinner />
          {t('ASSIGN_INCOMING_EMAILS.CREATE_TICKET_LOADING')}
        </div>
      )}
      {state === 'failed' && (
        <div className={css.message} role="alert">
          {t('ASSIGN_INCOMING_EMAILS.CREATE_TICKET_ERROR')}
          <BaseActionButton title={t('ALERTS.CLOSE')} onClick={onClose} />
        </div>
      )}
    </Dialog>
  )
}

/** The values of a new ticket that come from the mail. */
function buildTicketPresetFields(mail: MailboxContent, { contact, project }: Choice) {
  const company = companyOf(contact)
  return {
    title: mail.title ?? '',
    problemDescription: safeHtml(mailMarkup(mail.body)),
    ...(company && {
      businessPartner: linkPartner(company),
      businessPartnerId: company.id,
      businessPartnerType: companyType(company),
    }),
    ...(contact && isContactPerson(contact) && { contact, contactId: contact.id }),
    ...(project && { project, projectId: project.id }),
  }
}
