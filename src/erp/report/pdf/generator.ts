import htmlToPdfmake from 'html-to-pdfmake'
import italic from 'pdfmake/build/fonts/Roboto/Roboto-Italic.ttf?url'
import medium from 'pdfmake/build/fonts/Roboto/Roboto-Medium.ttf?url'
import mediumItalic from 'pdfmake/build/fonts/Roboto/Roboto-MediumItalic.ttf?url'
import regular from 'pdfmake/build/fonts/Roboto/Roboto-Regular.ttf?url'
import generator from 'pdfmake/build/pdfmake.min.js'
import type { PdfBlock, PdfDefinition } from './blocks.ts'

const [normal, bold, italics, bolditalics] = [regular, medium, italic, mediumItalic].map(
  (path) => new URL(path, location.href).href,
)
// Loads the fonts once for all PDFs.
generator.setUrlResourceCaching(true)
generator.addFonts({ Roboto: { normal, bold, italics, bolditalics } })
// Only allows the fonts: a document must not make the generator load other addresses.
generator.setUrlAccessPolicy((url) => [normal, bold, italics, bolditalics].includes(url))

/**
 * Makes a PDF. The generator changes `definition`, so callers must not use it again. This module has half a megabyte
 * and is loaded with the first PDF.
 */
export const renderPdf = (definition: PdfDefinition): Promise<Blob> => generator.createPdf(definition).getBlob()

/** The space is above each block, because space below the last line of a full page would add an empty page. */
const paragraphs = {
  p: { margin: [0, 8, 0, 0] },
  ul: { marginTop: 5, marginBottom: 0 },
  table: { marginTop: 5, marginBottom: 0 },
}

export const htmlToBlocks = (html: string): PdfBlock[] =>
  [
    htmlToPdfmake(html, {
      defaultStyles: paragraphs,
      customTag: ({ element, ret }) => (element.nodeName === 'TABLE' ? fitted(ret) : ret),
    }) as PdfBlock,
  ].flat() as PdfBlock[]

/** Tables with many columns get a small font and break words, so that they fit on the page. */
const fitted = (block: { table?: { body: unknown[][] } }) =>
  (block.table?.body[0]?.length ?? 0) > 10 ? { ...block, fontSize: 5, wordBreak: 'break-all' } : block
