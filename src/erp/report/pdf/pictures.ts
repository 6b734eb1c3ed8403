import { parseHtml } from '../../../lib/parseHtml.ts'
import { asMarkup } from '../../../lib/text.ts'
import { safeHtml } from '../../../ui/richText/safeHtml.ts'

/** The usual print resolution of 300 dpi. */
const DOTS_PER_POINT = 300 / 72
const PIXELS_PER_POINT = 96 / 72

/**
 * Converts any picture that the browser can draw to a data URL for the PDF, at print resolution at most. Rejects if the
 * picture cannot be read.
 */
export async function printablePicture(address: string, width: number): Promise<string> {
  const picture = await readPicture(address)
  return drawn(picture, width * DOTS_PER_POINT)
}

/** Makes a stored text printable: sanitized, and with embedded pictures. Missing pictures are removed. */
export async function printableHtml(
  text: string | null | undefined,
  { width, load }: { width: number; load: (address: string) => Promise<Blob> },
) {
  if (!text) return ''
  const { body } = parseHtml(safeHtml(asMarkup(text)))
  // The generator crashes on tables without cells.
  for (const empty of body.querySelectorAll('table:not(:has(td, th)), tr:not(:has(td, th))')) empty.remove()
  await Promise.all(
    Array.from(body.querySelectorAll('img'), async (element) => {
      try {
        const address = element.getAttribute('src') ?? ''
        const local = address.startsWith('data:') ? address : URL.createObjectURL(await load(address))
        const picture = await readPicture(local)
        const chosen = element.style.width.endsWith('px') ? Number.parseFloat(element.style.width) : element.width
        const shown = Math.min(chosen || picture.naturalWidth || Number.POSITIVE_INFINITY, width * PIXELS_PER_POINT)
        element.src = drawn(picture, (shown / PIXELS_PER_POINT) * DOTS_PER_POINT)
        element.removeAttribute('style')
        element.width = shown
        if (local !== address) URL.revokeObjectURL(local)
      } catch (error) {
        console.debug('A picture of a text cannot be printed.', error)
        element.remove()
      }
    }),
  )
  for (const element of body.querySelectorAll<HTMLElement>('*')) keepPrinted(element)
  // The generator needs the width of a horizontal rule.
  for (const rule of body.querySelectorAll('hr')) rule.dataset.pdfmake = JSON.stringify({ width })
  for (const element of [body, ...body.querySelectorAll(`:is(blockquote, div, li, td, th):has(> :is(${BLOCKS}))`)])
    joinWords(element)
  return body.innerHTML
}

/**
 * Removes all other attributes. The generator would interpret them: it fails, for example, if a text pasted from a word
 * processor names a font that it does not have.
 */
function keepPrinted(element: HTMLElement) {
  const style = printedStyle(element)
  const kept = element.tagName === 'IMG' ? ['src', 'width'] : ['colspan', 'href', 'rowspan', 'start', 'type']
  for (const name of element.getAttributeNames()) if (!kept.includes(name)) element.removeAttribute(name)
  if (style) element.setAttribute('style', style)
}

const BLOCKS = 'blockquote, div, dl, h1, h2, h3, h4, h5, h6, hr, img, ol, p, pre, table, ul'

/**
 * Wraps loose text beside block elements in a `div`. Otherwise the generator begins a new line at each change of
 * format.
 */
function joinWords(container: Element) {
  let line: Element | undefined
  for (const node of Array.from(container.childNodes)) {
    const isBlock = node instanceof Element && (node.matches(BLOCKS) || !!node.querySelector(BLOCKS))
    if (isBlock) line = undefined
    else if (line) line.append(node)
    else if (node.textContent?.trim()) {
      line = document.createElement('div')
      node.before(line)
      line.append(node)
    }
  }
}

/** Limits lengths, so that the text stays on the page. */
const LENGTH = /^(0[a-z]*|[12]?\d{1,2}(\.\d+)?(px|pt)|\d(\.\d+)?cm)$/
/** The styles that are kept. Fonts and sizes are those of the document. */
const printedValues: Record<string, RegExp> = {
  'font-style': /^italic$/,
  'font-weight': /^(bold|normal|\d+)$/,
  'line-height': /^[123](\.\d+)?$/,
  'margin-bottom': LENGTH,
  'margin-left': LENGTH,
  'margin-top': LENGTH,
  'text-align': /^(left|center|right|justify)$/,
}

function printedStyle(element: HTMLElement) {
  const { style } = element
  const printed = Object.entries(printedValues).flatMap(([property, values]) => {
    const value = style.getPropertyValue(property)
    return values.test(value) ? [`${property}:${value}`] : []
  })
  const colour = simpleColour(style.color || element.getAttribute('color') || '')
  if (colour) printed.push(`color:${colour}`)
  if (style.textDecorationLine) printed.push(`text-decoration:${style.textDecorationLine}`)
  for (const side of ['top', 'right', 'bottom', 'left']) {
    const [line, width] = ['style', 'width'].map((part) => style.getPropertyValue(`border-${side}-${part}`))
    const colour = simpleColour(style.getPropertyValue(`border-${side}-color`))
    if (line === 'none' || Number.parseFloat(width!) === 0) printed.push(`border-${side}-width:0`)
    if (colour) printed.push(`border-${side}-color:${colour}`)
  }
  return printed.join(';')
}

/** Converts a colour to `rgb()`; undefined for invalid and transparent colours. */
function simpleColour(colour: string) {
  if (!colour) return undefined
  const context = document.createElement('canvas').getContext('2d')!
  context.fillStyle = colour
  context.fillRect(0, 0, 1, 1)
  const [red, green, blue, opacity] = context.getImageData(0, 0, 1, 1).data
  return CSS.supports('color', colour) && opacity ? `rgb(${red},${green},${blue})` : undefined
}

async function readPicture(address: string) {
  const picture = new Image()
  picture.src = address
  await picture.decode()
  return picture
}

function drawn(picture: HTMLImageElement, largest: number) {
  const { naturalWidth, naturalHeight } = picture
  // SVG pictures have no pixels, and some have no size.
  const isDrawing = !naturalWidth || picture.src.startsWith('data:image/svg')
  const width = Math.ceil(isDrawing ? largest : Math.min(naturalWidth, largest))
  const canvas = document.createElement('canvas')
  canvas.width = width
  canvas.height = Math.ceil(naturalWidth ? (width * naturalHeight) / naturalWidth : width)
  // Opaque on white, which the generator draws faster than transparency.
  const context = canvas.getContext('2d', { alpha: false })!
  context.fillStyle = '#fff'
  context.fillRect(0, 0, canvas.width, canvas.height)
  context.drawImage(picture, 0, 0, canvas.width, canvas.height)
  return canvas.toDataURL('image/png')
}
