import { t } from '../../i18n/texts.ts'
import { addressesIn } from '../../lib/text.ts'
import { type EmailMode, emailModes } from '../../masks/email/emailActions.tsx'
import type { MailRecipient } from '../../masks/email/recipients.ts'
import type { FormValues } from '../../masks/record/values.ts'
import { bareAddress, freeAddressRecipient, recipientsOf, toStored } from './storedRecipients.ts'

export const isEmailMode = (mode: string | undefined): mode is EmailMode => emailModes.some((known) => known === mode)

interface Sender {
  /** The user's own address, which is removed from the recipients. */
  own: string
  /** The address from which the new mail will be sent. It is removed, too. */
  from: string
  /** The addresses that the user can send from. */
  mailboxes: readonly string[]
}

/** The recipients, the subject and other values of a reply, a forwarded mail or a repeated one. */
export function followUpOf(mode: EmailMode, source: FormValues, { own, from: sender, mailboxes }: Sender): FormValues {
  const { from, to, cc, subject, priority } = source
  // A reply to one's own mail goes to its recipients, not to the user.
  const isOwn = [own, ...mailboxes].some((address) => address && bareAddress(address) === bareAddress(from ?? ''))
  const others = (...lists: unknown[]) =>
    [...new Set(lists.flatMap(addressesIn).map(bareAddress))].filter((address) => address !== own.toLowerCase())
  switch (mode) {
    case 'reply':
      return { to: isOwn ? to : from, subject: withSubjectPrefix(`${t('MASK.AW')}: `, subject) }
    case 'replyAll': {
      const everyone = { to: isOwn ? others(to) : others(from, to), cc: others(cc) }
      const isSender = (address: string) => address === bareAddress(sender)
      const receivers = (list: string[]) => list.filter((address) => !isSender(address)).join('; ')
      const leftOut = (list: string[]) => list.filter(isSender).map(freeAddressRecipient)
      return {
        to: receivers(everyone.to),
        cc: receivers(everyone.cc),
        leftOut: { to: leftOut(everyone.to), cc: leftOut(everyone.cc) },
        subject: withSubjectPrefix(`${t('MASK.AW')}: `, subject),
      }
    }
    case 'forward':
      return { subject: withSubjectPrefix(`${t('MASK.WG')}: `, subject) }
    case 'sendAgain':
      return { from: mailboxes.includes(from) ? from : own, to, cc, subject, priority }
  }
}

/**
 * Returns empty lists for a stored reply, because it can be a reply to all, and a draft does not store who was left out.
 */
export const leftOutOfDraft = ({ subject }: FormValues) =>
  subject?.trim().startsWith(`${t('MASK.AW')}: `) ? { to: [], cc: [] } : undefined

/**
 * Updates the recipients of a reply to all when the user changes its sender: the new one is left out, and the one that
 * was left out before receives the mail again.
 */
export function withoutSender(from: string | null, { leftOut, to, toMailContacts, cc, ccMailContacts }: FormValues) {
  if (!leftOut) return undefined
  const isSender = ({ mailAddress }: MailRecipient) => bareAddress(mailAddress) === bareAddress(from ?? '')
  const isOther = (one: MailRecipient) => !isSender(one)
  const allTo = [...recipientsOf(toMailContacts, to), ...leftOut.to]
  const allCc = [...recipientsOf(ccMailContacts, cc), ...leftOut.cc]
  return {
    toMailContacts: toStored(allTo.filter(isOther)),
    ccMailContacts: toStored(allCc.filter(isOther)),
    leftOut: { to: allTo.filter(isSender), cc: allCc.filter(isSender) },
  }
}

/** Adds "AW: " to a subject that does not have it yet. */
const withSubjectPrefix = (prefix: string, subject: string | null | undefined) =>
  subject && !subject.trim().startsWith(prefix) ? prefix + subject : subject
