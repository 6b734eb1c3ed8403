import { readWordListItems, wrapWordListItems } from 'jodit/esm/core/helpers/html/word-lists.js'
import { parseHtml } from '../../lib/parseHtml.ts'

/** Cleans up HTML from the clipboard. `ink` is the text colour of the editor. */
export const fromClipboard = (html: string, ink: string) =>
  withLists(html)
    // Browsers add the computed styles of the copied text. In the dark theme it would be white in a mail.
    .replace('font-size: medium;', '')
    // Safari replaces them by those of an empty page, whose text is black and has another font.
    .replace(/caret-color: [^;]+; color: rgb\(0, 0, 0\);|font-family: -webkit-standard;/g, '')
    .replace(new RegExp(`([\\s";])color: ${ink.replace(/[()]/g, '\\$&')};`, 'g'), '$1')

/**
 * Safari describes copied pictures as HTML, with addresses that only this page can read. Returns them as files, and the
 * HTML without them.
 */
export function takePictures(html: string) {
  const addresses = Array.from(html.matchAll(PICTURE), ([, address]) => address!)
  return { rest: html.replace(PICTURE, ''), pictures: addresses.map(readPicture) }
}
const PICTURE = /<img[^>]+src="(blob:[^"]+)"[^>]*>/g

/** Returns no file if the picture belongs to another page. */
async function readPicture(address: string) {
  const content = await fetch(address).then(
    (answer) => answer.blob(),
    () => undefined,
  )
  return content ? [new File([content], `image.${content.type.split('/')[1]}`, { type: content.type })] : []
}

/** Word writes lists as paragraphs that start with a bullet. */
function withLists(html: string) {
  if (!html.includes('mso-list')) return html
  const page = parseHtml(html)
  wrapWordListItems(readWordListItems(page.body))
  return page.documentElement.outerHTML
}
