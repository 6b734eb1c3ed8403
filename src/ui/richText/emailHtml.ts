// The texts of mails, mail templates and signatures on their way between the editor and the server, which finds text
// marks by their classes and attributes.

/** The letters that mails are written in. */
export const MAIL_FONT = { fontSize: '12pt', fontFamily: 'Calibri, sans-serif' } as const

/** The class of a place that the server fills in, and the attributes with its field and the key of its label. */
const MARK = 'textmarke'
const ITEM = 'data-item'
const NAME = 'data-name'
/** Wraps the formatted label of a text mark, for the server only. */
const WRAPPER = 'api-cleanable'
/** Where the classes of such a mark wait meanwhile. */
const CLASSES = 'fr-original-class'

const parse = (html: string) => new DOMParser().parseFromString(html, 'text/html').body

/** A mail keeps its letters wherever it is read. The hidden marks by which the server files answers stay as they are. */
function writeFonts(body: HTMLElement) {
  for (const element of body.children) {
    if (!(element instanceof HTMLElement) || element.id.startsWith('tnw-')) continue
    for (const property of ['fontSize', 'fontFamily'] as const)
      if (!element.style[property]) element.style[property] = MAIL_FONT[property]
  }
  return body.innerHTML
}

/** The text with the letters of mails where it has none. */
export const applyInlineStyles = (html: string) => html && writeFonts(parse(html))

/**
 * What the server gets. It looks for a text mark directly around its label: where the label has formats, it gets a mark
 * inside them. `toEditor` takes that back.
 */
export function toApi(html: string) {
  const body = parse(html)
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
  const body = parse(html)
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

/** A mail has one signature; an empty one removes what is there. */
export function replaceSignature(html: string, signature: string) {
  const body = parse(html)
  const old = body.querySelector('.signature')
  if (old && !signature) old.remove()
  else {
    const block = old ?? body.appendChild(Object.assign(document.createElement('div'), { className: 'signature' }))
    block.innerHTML = signature
  }
  return writeFonts(body)
}

/** For the mail that an answer quotes: the server must not fill our records into what somebody else has sent. */
export function disableTextmarks(html: string) {
  const body = parse(html)
  // A conversation holds several; the answer has one of its own.
  for (const signature of body.querySelectorAll('.signature')) signature.classList.remove('signature')
  for (const name of [ITEM, NAME])
    for (const mark of body.querySelectorAll(`[${name}]`)) {
      mark.setAttribute(`${name}-disabled`, mark.getAttribute(name)!)
      mark.removeAttribute(name)
    }
  return body.innerHTML
}

/** The element directly around the label of a mark: the mark itself, or the innermost of its formats. */
function formattedLabel(mark: Element) {
  let element = mark
  while (element.firstChild instanceof Element) element = element.firstChild
  return element.firstChild ? element : undefined
}

const isEmpty = (node: Node) =>
  !node.textContent && !(node instanceof Element && (node.matches(SEEN) || node.querySelector(SEEN)))

/** What is seen though it has no text. */
const SEEN = 'br, hr, img, table'

/** Stored texts are HTML or plain; the server does not say which. */
export const isHtmlText = (text: string) => text.startsWith('<')

/** What the editor gives, to be stored where it will be told from plain text by how it begins. */
export const markedAsHtml = (html: string) => (html && !isHtmlText(html) ? `<div>${html}</div>` : html)

/** A stored text for the editor, which knows only HTML. */
export function asHtml(text: string) {
  if (isHtmlText(text)) return text
  const plain = document.createElement('p')
  plain.textContent = text
  return text && plain.outerHTML.replaceAll('\n', '<br>')
}
