const schemes = ['http:', 'https:', 'ftp:']

/** Returns the address of a stored link, or undefined when it is not safe to open, such as "javascript:". */
export function webAddress(text: unknown): string | undefined {
  if (typeof text !== 'string' || !text.trim()) return undefined
  const address = /^www\./i.test(text.trim()) ? `https://${text.trim()}` : text.trim()
  return URL.canParse(address) && schemes.includes(new URL(address).protocol) ? address : undefined
}

/** The same for a company's website, which is often stored without "https://". */
export const siteAddress = (website: string) =>
  webAddress(/^https?:\/\//i.test(website.trim()) ? website : `https://${website.trim()}`)

/** Converts a typed address to a link: "www.x.de" and "a@b.de" need a protocol. */
export function linkAddress(typed: string) {
  const address = typed.trim()
  if (/^(https?:|mailto:|tel:|ftp:)/i.test(address) || !address) return address
  if (/^[^\s/@]+@[^\s/@]+$/.test(address)) return `mailto:${address}`
  return `https://${address.replace(/^[a-z]*:?\/+/i, '')}`
}

/**
 * Splits a plain text. Every second part is a web address, without the full stop or bracket behind it. A bracket that
 * opens in the address belongs to it.
 */
export const splitAtAddresses = (text: string) =>
  text
    .split(/((?:https?:\/\/|(?<![\w@.-])www\.)(?:[^\s<>"]*\([^\s<>"()]*\))?(?:[^\s<>"]*[^\s<>".,;:!?)])?)/i)
    .map((part, index) => ({
      part,
      href: index % 2 ? webAddress(part) : undefined,
    }))
