import { isEmailAddress } from '../../core/emailAddress.ts'
import type { AnyRecord } from '../../data/request.ts'
import { addressesIn } from '../../lib/text.ts'
import type { MailRecipient } from '../../masks/email/recipients.ts'
import type { FormValues } from '../../masks/record/values.ts'

/**
 * Returns the recipients of a mail, which are stored twice: as JSON with their records, and as plain addresses. The
 * addresses are the fallback if the JSON is unreadable.
 */
export function recipientsOf(stored: unknown, addresses: unknown): MailRecipient[] {
  const known = readList(stored).filter(({ mailAddress }) => typeof mailAddress === 'string')
  const all = known.length ? known : addressesIn(addresses).map(freeAddressRecipient)
  const seen = new Set<string>()
  return all.filter(({ mailAddress }) => !seen.has(mailAddress) && seen.add(mailAddress))
}

function readList(json: unknown): MailRecipient[] {
  if (!json) return []
  try {
    const list: unknown = JSON.parse(String(json))
    return Array.isArray(list) ? list.filter((one) => one && typeof one === 'object') : []
  } catch {
    return []
  }
}

/** Removes the name before an address: `"Anna, Einkauf" <anna@muster.example>`. */
export const withoutName = (address: string) => (/<([^<>]+)>\s*$/.exec(address)?.[1] ?? address).trim()

/** The same in lowercase, for comparing addresses. */
export const bareAddress = (address: string) => withoutName(address).toLowerCase()

/** A recipient without a record. */
export const freeAddressRecipient = (address: string): MailRecipient => ({
  id: `Email_${address.trim().toLowerCase()}`,
  mailAddress: address.trim(),
})

/**
 * The addresses in a typed or pasted text, such as "a@x.example, Berg, Anna <anna@y.example>". Also returns the rest:
 * incomplete addresses, and names without an address.
 */
export function typedAddresses(text: string) {
  const words = text.toLowerCase().match(/[^\s<>()[\]\\,;:"]+@[^\s<>()[\]\\,;:"]*/g) ?? []
  // An address from a sentence can have a full stop or quotation marks around it.
  const found = words.map((word) => word.replace(/^['‘’‚“”„«»]+|[.!?'‘’‚“”„«»]+$/g, ''))
  const parts = text.split(/[,;\n]/)
  const names = parts.filter((part, index) => part.trim() && !part.includes('@') && !parts[index + 1]?.includes('<'))
  return {
    complete: [...new Set(found.filter(isEmailAddress))],
    rest: [...found.filter((address) => !isEmailAddress(address)), ...names.map((name) => name.trim())],
  }
}

/**
 * Puts the results with a typed address first, because Enter takes the first one: a search for "anna@x.example" also
 * finds "hanna@x.example". Typed addresses without a result are added. If a colleague and a supplier have the same
 * address, the colleague comes first: otherwise a mail forwarded to the colleague would be filed under the supplier.
 */
export function withTyped(results: readonly (AnyRecord | null)[], typed: readonly string[]) {
  const addressOf = (item: AnyRecord | null) => bareAddress(item?.mailAddress ?? '')
  const isColleague = (item: AnyRecord | null) => item?.contact?.__typename === 'Benutzer'
  const colleagues = new Map(results.filter(isColleague).map((item) => [addressOf(item), item]))
  const found = results
    .flatMap((item) => (item ? [colleagues.get(addressOf(item)) ?? item, item] : [item]))
    .filter((item, index, all) => !item || all.indexOf(item) === index)
  const isTyped = (item: AnyRecord | null) => typed.includes(addressOf(item))
  const known = found.filter(isTyped)
  const free = typed.filter((address) => !known.some((item) => addressOf(item) === address)).map(freeAddressRecipient)
  return [...known, ...free, ...found.filter((item) => !isTyped(item))]
}

/** Converts recipients to the stored form. Skips those without an address. */
export function toStored(recipients: readonly MailRecipient[]): string {
  const kept = recipients.flatMap(({ id, mailAddress }) => (mailAddress?.trim() ? [{ id, mailAddress }] : []))
  return kept.length ? JSON.stringify(kept) : ''
}

export const toAddresses = (recipients: readonly MailRecipient[]) =>
  recipients
    .map(({ mailAddress }) => mailAddress)
    .filter((address) => address?.trim())
    .join(';')

/** Adds the recipients that a draft of another program has only as plain addresses. */
export function withAllRecipients({ to, toMailContacts, cc, ccMailContacts, bcc, bccMailContacts }: FormValues) {
  return {
    toMailContacts: toStored(recipientsOf(toMailContacts, to)),
    ccMailContacts: toStored(recipientsOf(ccMailContacts, cc)),
    bccMailContacts: toStored(recipientsOf(bccMailContacts, bcc)),
  }
}
