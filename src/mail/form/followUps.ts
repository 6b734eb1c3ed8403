import { t } from '../../i18n/texts.ts'
import { addressesIn } from '../../lib/text.ts'
import { type EmailMode, emailModes } from '../../masks/email/emailActions.tsx'
import type { FormValues } from '../../masks/record/values.ts'
import { bareAddress } from './recipients.ts'

export const isEmailMode = (mode: string | undefined): mode is EmailMode => emailModes.some((known) => known === mode)

interface Sender {
  /** The user's own address, which is removed from the recipients. */
  own: string
  /** The addresses that the user can send from. */
  mailboxes: readonly string[]
}

/** The recipients, the subject and other values of a reply, a forwarded mail or a repeated one. */
export function followUpOf(mode: EmailMode, source: FormValues, { own, mailboxes }: Sender): FormValues {
  const others = (...lists: unknown[]) => {
    const addresses = lists.flatMap(addressesIn).map(bareAddress)
    return [...new Set(addresses)].filter((address) => address !== own.toLowerCase()).join('; ')
  }
  const { from, to, cc, subject, priority } = source
  switch (mode) {
    case 'reply':
      return { to: from, subject: withSubjectPrefix(`${t('MASK.AW')}: `, subject) }
    case 'replyAll':
      return { to: others(from, to), cc: others(cc), subject: withSubjectPrefix(`${t('MASK.AW')}: `, subject) }
    case 'forward':
      return { subject: withSubjectPrefix(`${t('MASK.WG')}: `, subject) }
    case 'sendAgain':
      return { from: mailboxes.includes(from) ? from : own, to, cc, subject, priority }
  }
}

/** Adds "AW: " to a subject that does not have it yet. */
const withSubjectPrefix = (prefix: string, subject: string | null | undefined) =>
  subject && !subject.trim().startsWith(prefix) ? prefix + subject : subject
