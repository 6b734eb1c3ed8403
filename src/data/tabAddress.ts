import { isOwnServer } from '../core/http.ts'
import { webAddress } from '../lib/webAddress.ts'

/** Types that browsers show without running scripts. */
const harmless = /^(application\/pdf|text\/plain|image\/(?!svg))/i

export interface LinkedFile {
  fspUrl?: string | null
  mimeType?: string | null
}

/**
 * Returns the address that shows a stored file in a new tab; undefined if the file must be downloaded instead. A script
 * in a file of the own server could use the session of the user who opens it.
 */
export function tabAddress({ fspUrl, mimeType }: LinkedFile, baseUrl: string) {
  const address = webAddress(fspUrl)
  return address && (harmless.test(mimeType ?? '') || !isOwnServer(address, baseUrl)) ? address : undefined
}
