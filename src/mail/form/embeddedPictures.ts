import { parseHtml } from '../../lib/parseHtml.ts'

/** The address of an embedded picture in the text ("cid:logo@1"), and the one on the server. */
type EmbeddedPicture = [stored: string, shown: string]

/**
 * Finds the addresses at which a browser can load the embedded pictures of a mail. The server has them in a second
 * version of the text, which is otherwise the same.
 */
export function embeddedPictures(html: string, rewritten: string | null | undefined): EmbeddedPicture[] {
  const [stored, shown] = [html, rewritten ?? ''].map((text) =>
    Array.from(parseHtml(text).images, (picture) => picture.getAttribute('src') ?? ''),
  ) as [string[], string[]]
  if (stored.length !== shown.length) return []
  return stored.flatMap((address, place) =>
    /^cid:/i.test(address) && address !== shown[place] ? [[address, shown[place]!] as const] : [],
  ) as EmbeddedPicture[]
}

/** Replaces the stored addresses with those on the server, for the editor. */
export const withShownPictures = (html: string, pictures: readonly EmbeddedPicture[] = []) =>
  pictures.reduce((text, [stored, shown]) => text.replaceAll(inHtml(stored), inHtml(shown)), html)

/** Reverts `withShownPictures`, for storing: the addresses on the server are only for the user. */
export const withStoredPictures = (html: string, pictures: readonly EmbeddedPicture[] = []) =>
  pictures.reduce((text, [stored, shown]) => text.replaceAll(inHtml(shown), inHtml(stored)), html)

const inHtml = (address: string) => `"${address.replaceAll('&', '&amp;').replaceAll('"', '&quot;')}"`
