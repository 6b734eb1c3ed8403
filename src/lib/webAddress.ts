const schemes = ['http:', 'https:', 'ftp:']

/** The address that a stored text leads to, or nothing: stored links may hold anything, scripts included. */
export function webAddress(text: unknown): string | undefined {
  if (typeof text !== 'string' || !text.trim()) return undefined
  const address = /^www\./i.test(text.trim()) ? `https://${text.trim()}` : text.trim()
  return URL.canParse(address) && schemes.includes(new URL(address).protocol) ? address : undefined
}

/** The same of a company's site, which is often stored without its "https://". */
export const siteAddress = (website: string) =>
  webAddress(/^https?:\/\//i.test(website.trim()) ? website : `https://${website.trim()}`)
