import { t } from '../../i18n/texts.ts'
import { addressesIn } from '../../lib/text.ts'
import { type EmailMode, emailModes } from '../../masks/email/emailActions.tsx'
import type { FormValues } from '../../masks/record/values.ts'
import { quotedRecipients } from '../templater/emailText.ts'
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
  // An answer to a sent mail goes to its recipients, because the user wants to add something.
  const isOwn = [own, ...mailboxes].some((address) => address && bareAddress(address) === bareAddress(from ?? ''))
  const others = (...lists: unknown[]) => addressesWithout(own, lists)
  switch (mode) {
    case 'reply':
      return { to: isOwn ? to : from, subject: withSubjectPrefix(`${t('MASK.AW')}: `, subject) }
    case 'replyAll': {
      const everyone = { to: isOwn ? others(to) : others(from, to), cc: others(cc) }
      const withoutSender = (list: string[]) => list.filter((address) => address !== bareAddress(sender)).join('; ')
      return {
        to: withoutSender(everyone.to),
        cc: withoutSender(everyone.cc),
        everyone,
        subject: withSubjectPrefix(`${t('MASK.AW')}: `, subject),
      }
    }
    case 'forward':
      return { subject: withSubjectPrefix(`${t('MASK.WG')}: `, subject) }
    case 'sendAgain':
      return { from: mailboxes.includes(from) ? from : own, to, cc, subject, priority }
  }
}

const addressesWithout = (own: string, lists: unknown[]) =>
  [...new Set(lists.flatMap(addressesIn).map(bareAddress))].filter((address) => address !== own.toLowerCase())

/** Everyone to whom a stored reply to all can go. A draft is one if it goes to all recipients of its quoted mail. */
export function everyoneOf({ from, to, cc, bodyHtml }: FormValues, own: string) {
  const quoted = addressesWithout(own, [quotedRecipients(bodyHtml ?? '')])
  const current = addressesWithout(own, [to, cc])
  const others = quoted.filter((address) => address !== bareAddress(from ?? ''))
  if (!others.length || !others.every((address) => current.includes(address))) return undefined
  return { to: addressesWithout(own, [to, quoted.join(';')]), cc: addressesWithout(own, [cc]) }
}

/**
 * Updates the recipients of a reply to all when the user changes its sender: the new one is left out, and the previous
 * one receives the mail again.
 */
export function withoutSender(from: string | null, previous: string | null, values: FormValues) {
  const { everyone } = values
  if (!everyone) return undefined
  const [left, back] = [from, previous].map((address) => bareAddress(address ?? ''))
  const next = (stored: unknown, plain: unknown, all: string[]) => {
    const kept = recipientsOf(stored, plain).filter(({ mailAddress }) => bareAddress(mailAddress) !== left)
    return toStored(all.includes(back!) ? [...kept, freeAddressRecipient(back!)] : kept)
  }
  return {
    toMailContacts: next(values.toMailContacts, values.to, everyone.to),
    ccMailContacts: next(values.ccMailContacts, values.cc, everyone.cc),
  }
}

/** Adds "AW: " to a subject that does not have it yet. */
const withSubjectPrefix = (prefix: string, subject: string | null | undefined) =>
  subject && !subject.trim().startsWith(prefix) ? prefix + subject : subject
