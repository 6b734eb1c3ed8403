import { readWordListItems, wrapWordListItems } from 'jodit/esm/core/helpers/html/word-lists.js'
import { parseHtml } from '../../lib/parseHtml.ts'

/** Cleans up HTML from the clipboard. `ink` is the text colour of the editor. */
export const fromClipboard = (html: string, ink: string) =>
  withLists(html)
    // Browsers add the computed styles of the copied text. In the dark theme it would be white in a mail.
    .replace('font-size: medium;', '')
    // Safari replaces them by those of an empty page, which is black and has another font.
    .replace(/caret-color: [^;]+; color: rgb\(0, 0, 0\);|font-family: -webkit-standard;/g, '')
    .replace(new RegExp(`([\\s";])color: ${ink.replace(/[()]/g, '\\$&')};`, 'g'), '$1')

/** Word writes lists as paragraphs that start with a bullet. */
function withLists(html: string) {
  if (!html.includes('mso-list')) return html
  const page = parseHtml(html)
  wrapWordListItems(readWordListItems(page.body))
  return page.documentElement.outerHTML
}
