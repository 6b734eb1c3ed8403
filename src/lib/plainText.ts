import { parseHtml } from './parseHtml.ts'

/**
 * Converts HTML to text, with a space between blocks. Plain text is returned unchanged, because it may contain
 * addresses in angle brackets that look like tags.
 */
export function plainText<Value>(html: Value): Value | string {
  if (typeof html !== 'string' || !/<\/\w+>|<br\b|&\w+;/i.test(html)) return html
  // A row shows only a few words, so the rest of a long text is not parsed.
  const start = html.slice(Math.max(0, html.search(/<body\b/i))).slice(0, READ_FOR_A_ROW)
  const { body } = parseHtml(start.replace(/<(br|\/p|\/div|\/li|\/tr)\b/gi, ' $&'))
  for (const element of body.querySelectorAll('style, script')) element.remove()
  return body.textContent.trim().slice(0, SHOWN_IN_A_ROW)
}
const READ_FOR_A_ROW = 200_000
const SHOWN_IN_A_ROW = 1000
