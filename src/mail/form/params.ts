import type { AnyRecord } from '../../data/request.ts'
import type { MailRecipient } from '../../masks/email/recipients.ts'
import type { EmailTemplate } from '../../masks/email/useEmailTemplates.ts'
import type { TemplateVariables } from '../templater/processTemplate.ts'

/** What another screen gives to a new mail, as texts: it may also stand in an address. */
export function readParams(params: Record<string, string>) {
  const isFromTemplate = params.basedon === 'EmailTemplate'
  const ticket = read<AnyRecord>(params.ticketTemplateContext)
  return {
    template: isFromTemplate ? read<EmailTemplate>(params.emailTemplate) : undefined,
    /** The mail is written from it, and its answers belong there. */
    ticket,
    receivers: listOf<MailRecipient>(read(params.receivers)),
    /** Uploaded already. */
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
