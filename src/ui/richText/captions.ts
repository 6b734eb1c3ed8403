/** Holds a picture and the words below it. */
export const CAPTIONED = 'captioned'

const frameOf = (picture: Element) => picture.closest<HTMLElement>(`.${CAPTIONED}`)

export const captionOf = (picture: Element) => frameOf(picture)?.lastElementChild?.textContent ?? ''

/** The words stay below the picture and are no wider than it, wherever the text is read; without words the frame goes. */
export function setCaption(picture: HTMLElement, text: string) {
  const old = frameOf(picture)
  // A picture may lead somewhere.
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
  // Some mail programs know no such tables: there the line break keeps the words below the picture.
  frame.append(content, document.createElement('br'), caption)
  align(frame, picture)
}

/** Puts one in the place of the other: at a side with the text around it, in the middle, or in its line. */
function align({ style, className }: HTMLElement, { style: old }: HTMLElement) {
  const isFrame = className === CAPTIONED
  const isCentred = old.marginLeft === 'auto'
  style.display = isFrame ? (isCentred ? 'table' : 'inline-table') : isCentred ? 'block' : ''
  style.float = old.float
  style.marginLeft = old.marginLeft
  style.marginRight = old.marginRight
  for (const property of ['display', 'float', 'margin-left', 'margin-right']) old.removeProperty(property)
}
