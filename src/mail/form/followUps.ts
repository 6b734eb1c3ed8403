import { t } from '../../i18n/texts.ts'
import { addressesIn } from '../../lib/text.ts'
import { type EmailMode, emailModes } from '../../masks/email/emailActions.tsx'
import type { FormValues } from '../../masks/record/values.ts'
import { bareAddress } from './recipients.ts'

export const isEmailMode = (mode: string | undefined): mode is EmailMode => emailModes.some((known) => known === mode)

interface Sender {
  /** The user's own address: he does not answer himself. */
  own: string
  /** The addresses from which he can send. */
  mailboxes: readonly string[]
}

/** Whom a follow-up goes to and what it is called. */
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

/** "AW: " stands before a subject once, however often it goes back and forth. */
const withSubjectPrefix = (prefix: string, subject: string | null | undefined) =>
  subject && !subject.trim().startsWith(prefix) ? prefix + subject : subject
