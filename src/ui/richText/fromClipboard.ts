import { readWordListItems, wrapWordListItems } from 'jodit/esm/core/helpers/html/word-lists.js'

/** What other programs put onto the clipboard, as they meant it. `ink` is the colour of the text into which it goes. */
export const fromClipboard = (html: string, ink: string) =>
  withLists(html)
    // A browser adds the look that the text has on its page: in the dark theme white letters, which no mail may take along.
    .replace('font-size: medium;', '')
    .replace(new RegExp(`([\\s";])color: ${ink.replace(/[()]/g, '\\$&')};`, 'g'), '$1')

/** A word processor writes a list as lines that begin with a sign. */
function withLists(html: string) {
  if (!html.includes('mso-list')) return html
  const page = new DOMParser().parseFromString(html, 'text/html')
  wrapWordListItems(readWordListItems(page.body))
  return page.documentElement.outerHTML
}
