import { parseHtml } from '../../lib/parseHtml.ts'

// Converts mails, mail templates and signatures between the editor and the server. The server finds text marks by their
// classes and attributes.

/** The font of mails. */
export const MAIL_FONT = { fontSize: '12pt', fontFamily: 'Calibri, sans-serif' } as const

/** The class of the line above a quoted mail. */
export const QUOTE = 'quoted-mail'
/** What follows the user's own text in a mail: the signature, a quoted mail, and the markers for filing replies. */
export const BELOW_TEXT = `.signature, .${QUOTE}, [id^="tnw-"]`

/** The class of a text mark, and the attributes with its field and the text key of its label. */
const MARK = 'textmarke'
const ITEM = 'data-item'
const NAME = 'data-name'
/** The class of an additional element around the formatted label of a text mark. Only the server needs it. */
const WRAPPER = 'api-cleanable'
/** The attribute that stores the original classes of such a text mark. */
const CLASSES = 'fr-original-class'

/**
 * Writes the font into the elements, so that every mail program shows it. Skips the hidden markers that the server uses
 * to file replies.
 */
function writeFonts(body: HTMLElement) {
  for (const element of body.children) {
    if (!(element instanceof HTMLElement) || element.id.startsWith('tnw-')) continue
    for (const property of ['fontSize', 'fontFamily'] as const)
      if (!element.style[property]) element.style[property] = MAIL_FONT[property]
  }
  return body.innerHTML
}

/** Adds the font for mails where a text has none. */
export const applyInlineStyles = (html: string) => html && writeFonts(parseHtml(html).body)

/**
 * Converts a text for the server, which expects a text mark directly around its label. If the label is formatted, it
 * gets another mark inside the formats. `toEditor` reverts this.
 */
export function toApi(html: string) {
  const body = parseHtml(html).body
  for (const mark of body.querySelectorAll(`[${CLASSES}~=${MARK}], .${MARK}[${ITEM}]`)) {
    const classes = mark.getAttribute(CLASSES) ?? mark.className
    const label = formattedLabel(mark)
    if (label === mark) mark.className = classes
    else if (label) {
      const wrapper = document.createElement('span')
      const [item, name] = [mark.getAttribute(ITEM), mark.getAttribute(NAME)]
      wrapper.className = item && name ? `${WRAPPER} ${MARK}` : WRAPPER
      if (item !== null) wrapper.setAttribute(ITEM, item)
      if (name !== null) wrapper.setAttribute(NAME, name)
      wrapper.append(...label.childNodes)
      label.append(wrapper)
      mark.setAttribute(CLASSES, classes)
      mark.className = ''
    }
  }
  for (const mark of body.querySelectorAll(`[${ITEM}-disabled].${MARK}`)) mark.classList.remove(MARK)
  return writeFonts(body)
}

export function toEditor(html: string) {
  const body = parseHtml(html).body
  for (const wrapper of body.querySelectorAll(`.${WRAPPER}`)) wrapper.replaceWith(...wrapper.childNodes)
  for (const mark of body.querySelectorAll(`[${CLASSES}]`)) {
    mark.className = mark.getAttribute(CLASSES)!
    mark.removeAttribute(CLASSES)
  }
  for (const node of [...body.childNodes]) if (isEmpty(node)) node.remove()
  return writeFonts(body)
}

export const asSignature = (signature?: string | null) =>
  applyInlineStyles(`<div class="signature">${signature ?? ''}</div>`)

/** Replaces the signature of a mail. An empty one removes it. */
export function replaceSignature(html: string, signature: string) {
  const body = parseHtml(html).body
  const old = body.querySelector('.signature')
  if (old && !signature) old.remove()
  else {
    const block = old ?? body.appendChild(Object.assign(document.createElement('div'), { className: 'signature' }))
    block.innerHTML = signature
  }
  return writeFonts(body)
}

/**
 * Disables the text marks in a quoted mail. Otherwise the server would insert values of our records into a foreign
 * text.
 */
export function disableTextmarks(html: string) {
  const body = parseHtml(html).body
  // A conversation contains several signatures. The reply has its own.
  for (const signature of body.querySelectorAll('.signature')) signature.classList.remove('signature')
  for (const name of [ITEM, NAME])
    for (const mark of body.querySelectorAll(`[${name}]`)) {
      mark.setAttribute(`${name}-disabled`, mark.getAttribute(name)!)
      mark.removeAttribute(name)
    }
  return body.innerHTML
}

/** The innermost element around the label of a text mark: one of its formats, or the mark itself. */
function formattedLabel(mark: Element) {
  let element = mark
  while (element.firstChild instanceof Element) element = element.firstChild
  return element.firstChild ? element : undefined
}

const isEmpty = (node: Node) =>
  !node.textContent && !(node instanceof Element && (node.matches(SEEN) || node.querySelector(SEEN)))

/** Elements that are visible without text. */
const SEEN = 'br, hr, img, table'

/** Stored texts are HTML or plain text. Only the first character tells which. */
export const isHtmlText = (text: string) => text.startsWith('<')

/** Prepares a text of the editor for storing: HTML must start with a tag to be recognised later. */
export const markedAsHtml = (html: string) => (html && !isHtmlText(html) ? `<div>${html}</div>` : html)

/** Converts a stored text to HTML for the editor. */
export function asHtml(text: string) {
  if (isHtmlText(text)) return text
  const plain = document.createElement('p')
  plain.textContent = text
  return text && plain.outerHTML.replaceAll('\n', '<br>')
}
