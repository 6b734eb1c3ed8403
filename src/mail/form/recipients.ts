import { addressesIn } from '../../lib/text.ts'
import type { MailRecipient } from '../../masks/email/recipients.ts'

/**
 * A mail holds its recipients twice: with who they are, as JSON, and as plain addresses. Where the first cannot be read,
 * the second can.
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

/** Without the name that may stand before it: `"Anna, Einkauf" <anna@muster.example>`. */
export const withoutName = (address: string) => (/<([^<>]+)>\s*$/.exec(address)?.[1] ?? address).trim()

/** The same for comparing. */
export const bareAddress = (address: string) => withoutName(address).toLowerCase()

/** Somebody of whom only the address is known. */
export const freeAddressRecipient = (address: string): MailRecipient => ({
  id: `Email_${address.trim().toLowerCase()}`,
  mailAddress: address.trim(),
})

/** Recipients as a mail stores them; who has no address is left out. */
export function toStored(recipients: readonly MailRecipient[]): string {
  const kept = recipients.flatMap(({ id, mailAddress }) => (mailAddress?.trim() ? [{ id, mailAddress }] : []))
  return kept.length ? JSON.stringify(kept) : ''
}

export const toAddresses = (recipients: readonly MailRecipient[]) =>
  recipients
    .map(({ mailAddress }) => mailAddress)
    .filter((address) => address?.trim())
    .join(';')
