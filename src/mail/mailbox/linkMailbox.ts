import { deployment } from '../../core/deployment.ts'
import { type HttpClient, HttpError } from '../../core/http.ts'
import type { TextKey } from '../../i18n/texts.ts'
import { webAddress } from '../../lib/webAddress.ts'

export const mailboxEncryptions = ['None', 'Unknown', 'SSL', 'STARTTLS'] as const
export type MailboxEncryption = (typeof mailboxEncryptions)[number]

/** Linking a Microsoft account redirects to a return address, which the deployment must set. */
export const mailboxLinkTypes = deployment.mailboxReturnAddress
  ? (['microsoft', 'manual'] as const)
  : (['manual'] as const)
export type MailboxLinkType = 'microsoft' | 'manual'

export interface LinkMailboxForm {
  type: MailboxLinkType
  email: string
  password: string
  smtpHost: string
  smtpPort: number | null
  smtpSecurity: MailboxEncryption | null
  imapHost: string
  imapPort: number | null
  imapSecurity: MailboxEncryption | null
}

export const emptyForm: LinkMailboxForm = {
  type: mailboxLinkTypes[0],
  email: '',
  password: '',
  smtpHost: '',
  smtpPort: null,
  smtpSecurity: null,
  imapHost: '',
  imapPort: null,
  imapSecurity: null,
}

/** Links a mailbox. Returns the address of a sign-in page if the user has to sign in. */
export async function linkMailbox(client: HttpClient, baseUrl: string, form: LinkMailboxForm) {
  const { type, email, ...credentials } = form
  const path = `${baseUrl}/api/ExternalAuth`
  if (type === 'manual') {
    await client.post({
      url: `${path}/ImapSmtp/StoreCredentials`,
      params: { smtpAddress: email },
      contentType: 'application/json',
      body: { username: email, ...credentials },
      // The content of the response does not matter, only its status.
      responseType: 'blob',
    })
    return undefined
  }
  const { data } = await client.get({
    url: `${path}/Microsoft/GenerateAuthUrl`,
    params: { smtpAddress: email, redirectUrl: deployment.mailboxReturnAddress! },
    headers: { Accept: 'application/json' },
    cache: 'no-store',
  })
  const address = webAddress(data)
  if (!address) throw new Error('Unexpected response')
  return address
}

/** The error message for a mailbox that could not be linked. */
export function textOfRefusal(error: unknown, type: MailboxLinkType): TextKey {
  const said = error instanceof HttpError ? messageIn(error.data) || (type === 'manual' && REFUSED) : undefined
  if (said === 'Mailbox with this address has already been linked for this user')
    return 'LINK_MAILBOX.ERROR.ALREADY_LINKED'
  return said === REFUSED ? 'LINK_MAILBOX.ERROR.CONFIGURATION_ERROR' : 'LINK_MAILBOX.ERROR.DEFAULT'
}
const REFUSED = 'SMTP configuration error'

/** The server returns either a text or an object with a text. */
function messageIn(body: string): string | undefined {
  try {
    const answer = JSON.parse(body)
    return typeof answer === 'string' ? answer : answer?.detail
  } catch {
    return undefined
  }
}
