import { isEmailAddress } from '../../core/emailAddress.ts'
import { addressesIn } from '../../lib/text.ts'
import type { MailRecipient } from '../../masks/email/recipients.ts'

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
  const found = text.toLowerCase().match(/[^\s<>()[\]\\,;:"]+@[^\s<>()[\]\\,;:"]*/g) ?? []
  const isComplete = (address: string) => isEmailAddress(address)
  const parts = text.split(/[,;\n]/)
  const names = parts.filter((part, index) => part.trim() && !part.includes('@') && !parts[index + 1]?.includes('<'))
  return {
    complete: [...new Set(found.filter(isComplete))],
    rest: [...found.filter((address) => !isComplete(address)), ...names.map((name) => name.trim())],
  }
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
