import { asMarkup } from '../../../lib/text.ts'
import { safeHtml } from '../../../ui/richText/safeHtml.ts'

/** What printers do with a point: 300 dots an inch. */
const DOTS_PER_POINT = 300 / 72
const PIXELS_PER_POINT = 96 / 72

/**
 * A picture as a PDF can hold it, no finer than it is printed: from whatever the browser can draw, and from a photo of
 * 20 MB. Fails when it cannot be read.
 */
export async function printablePicture(address: string, width: number): Promise<string> {
  const picture = await readPicture(address)
  return drawn(picture, width * DOTS_PER_POINT)
}

/** A stored text as it can be printed: safe, and with its pictures inside it. Those that are gone are left out. */
export async function printableHtml(
  text: string | null | undefined,
  { width, load }: { width: number; load: (address: string) => Promise<Blob> },
) {
  if (!text) return ''
  const { body } = new DOMParser().parseFromString(safeHtml(asMarkup(text)), 'text/html')
  // The generator stumbles over tables without cells, and over colours that only a browser understands.
  for (const empty of body.querySelectorAll('table:not(:has(td, th)), tr:not(:has(td, th))')) empty.remove()
  for (const element of body.querySelectorAll<HTMLElement>('[style], [color]')) simplifyColours(element)
  await Promise.all(
    Array.from(body.querySelectorAll('img'), async (element) => {
      try {
        const address = element.getAttribute('src') ?? ''
        const local = address.startsWith('data:') ? address : URL.createObjectURL(await load(address))
        const picture = await readPicture(local)
        const shown = Math.min(
          element.width || picture.naturalWidth || Number.POSITIVE_INFINITY,
          width * PIXELS_PER_POINT,
        )
        element.src = drawn(picture, (shown / PIXELS_PER_POINT) * DOTS_PER_POINT)
        element.removeAttribute('style')
        element.removeAttribute('height')
        element.width = shown
        if (local !== address) URL.revokeObjectURL(local)
      } catch (error) {
        console.debug('A picture of a text cannot be printed.', error)
        element.remove()
      }
    }),
  )
  return body.innerHTML
}

function simplifyColours(element: HTMLElement) {
  const { style } = element
  for (const property of Array.from(style).filter((property) => property.endsWith('color'))) {
    const colour = simpleColour(style.getPropertyValue(property))
    if (colour) style.setProperty(property, colour)
    else style.removeProperty(property)
  }
  const colour = element.getAttribute('color')
  if (colour) element.setAttribute('color', simpleColour(colour) ?? '#000000')
}

/** As three pairs of figures; undefined for what is none, or cannot be seen. */
function simpleColour(colour: string) {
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
  // A drawing has no pixels, and some not even a size.
  const isDrawing = !naturalWidth || picture.src.startsWith('data:image/svg')
  const width = Math.ceil(isDrawing ? largest : Math.min(naturalWidth, largest))
  const canvas = document.createElement('canvas')
  canvas.width = width
  canvas.height = Math.ceil(naturalWidth ? (width * naturalHeight) / naturalWidth : width)
  // On white, as it will be printed: without transparency it is drawn at once.
  const context = canvas.getContext('2d', { alpha: false })!
  context.fillStyle = '#fff'
  context.fillRect(0, 0, canvas.width, canvas.height)
  context.drawImage(picture, 0, 0, canvas.width, canvas.height)
  return canvas.toDataURL('image/png')
}
