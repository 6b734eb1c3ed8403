import type { AnyRecord } from '../../data/request.ts'
import type { MailRecipient } from '../../masks/email/recipients.ts'
import type { EmailTemplate } from '../../masks/email/useEmailTemplates.ts'
import type { TemplateVariables } from '../templater/processTemplate.ts'

/**
 * Parses the parameters that another screen passes to a new mail. They are texts, because they can be in an address.
 */
export function readParams(params: Record<string, string>) {
  const isFromTemplate = params.basedon === 'EmailTemplate'
  const ticket = read<AnyRecord>(params.ticketTemplateContext)
  return {
    template: isFromTemplate ? read<EmailTemplate>(params.emailTemplate) : undefined,
    /** The ticket that the mail is written from. Replies are filed there. */
    ticket,
    receivers: listOf<MailRecipient>(read(params.receivers)),
    /** Files that have already been uploaded. */
    files: listOf<AnyRecord & { id: string; fileName: string }>(read(params.tempFileAttachements)),
    variables: {
      ...(ticket && { ticketId: String(ticket.id) }),
      ...(isFromTemplate && read<TemplateVariables>(params.processedMailTemplateArgs)),
    },
  }
}

function read<T>(json: string | undefined): T | undefined {
  if (!json) return undefined
  try {
    return (JSON.parse(json) as T | null) ?? undefined
  } catch {
    console.warn('A parameter of the e-mail form cannot be read.')
    return undefined
  }
}

const listOf = <T>(value: unknown): T[] => (Array.isArray(value) ? value.filter((one) => one?.id) : [])
