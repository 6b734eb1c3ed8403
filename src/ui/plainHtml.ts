/** Elements that only say where a line ends. */
const LINE_ELEMENTS = ['BR', 'P', 'DIV']

const bodyOf = (html?: string | null) => new DOMParser().parseFromString(html ?? '', 'text/html').body

/** Whether an HTML text has no formats, so that nothing is lost when it is edited as plain text. */
export const isPlain = (html?: string | null) =>
  [...bodyOf(html).querySelectorAll('*')].every(
    ({ tagName, attributes }) => LINE_ELEMENTS.includes(tagName) && !attributes.length,
  )

/** The text of an HTML text, with its lines. */
export function textOfHtml(html?: string | null) {
  const body = bodyOf(html)
  for (const lineEnd of body.querySelectorAll('br')) lineEnd.replaceWith('\n')
  for (const block of body.querySelectorAll('p, div')) if (block.nextSibling) block.append('\n')
  return body.textContent ?? ''
}

const escapes: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;' }

/** A typed text as HTML; what looks like markup stays text. */
export const htmlOf = (text: string) =>
  text.replace(/[&<>]/g, (character) => escapes[character]!).replaceAll('\n', '<br>')
