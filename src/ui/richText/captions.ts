/** The class of the frame around a picture and its caption. */
export const CAPTIONED = 'captioned'

const frameOf = (picture: Element) => picture.closest<HTMLElement>(`.${CAPTIONED}`)

export const captionOf = (picture: Element) => frameOf(picture)?.lastElementChild?.textContent ?? ''

/**
 * Sets the caption below a picture, with the width of the picture in every mail program. An empty text removes the
 * frame.
 */
export function setCaption(picture: HTMLElement, text: string) {
  const old = frameOf(picture)
  // The picture can be inside a link.
  const content = picture.closest('a') ?? picture
  if (!text.trim()) {
    if (!old) return
    align(picture, old)
    return old.replaceWith(content)
  }
  if (old) {
    old.lastElementChild!.textContent = text.trim()
    return
  }
  const frame = document.createElement('span')
  frame.contentEditable = 'false'
  frame.className = CAPTIONED
  content.replaceWith(frame)
  const caption = document.createElement('span')
  caption.style.cssText = 'display: table-caption; caption-side: bottom; text-align: center; font-size: 10pt'
  caption.textContent = text.trim()
  // Some mail programs do not support `table-caption`. There the line break keeps the caption below the picture.
  frame.append(content, document.createElement('br'), caption)
  align(frame, picture)
}

/** Copies the alignment of one element to the other: floating, centred or inline. */
function align({ style, className }: HTMLElement, { style: old }: HTMLElement) {
  const isFrame = className === CAPTIONED
  const isCentred = old.marginLeft === 'auto'
  style.display = isFrame ? (isCentred ? 'table' : 'inline-table') : isCentred ? 'block' : ''
  style.float = old.float
  style.marginLeft = old.marginLeft
  style.marginRight = old.marginRight
  for (const property of ['display', 'float', 'margin-left', 'margin-right']) old.removeProperty(property)
}
