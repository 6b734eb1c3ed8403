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
  canvas.getContext('2d')!.drawImage(picture, 0, 0, canvas.width, canvas.height)
  return canvas.toDataURL('image/png')
}
