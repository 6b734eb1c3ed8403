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
// Fetched once, not for every paper.
generator.setUrlResourceCaching(true)
generator.addFonts({ Roboto: { normal, bold, italics, bolditalics } })
// A document brings everything along: the generator itself fetches nothing for it.
generator.setUrlAccessPolicy((url) => [normal, bold, italics, bolditalics].includes(url))

/** Half a megabyte, loaded when the first PDF is made. Who calls it gives the definition away: it is written into. */
export const renderPdf = (definition: PdfDefinition): Promise<Blob> => generator.createPdf(definition).getBlob()

export const htmlToBlocks = (html: string): PdfBlock[] =>
  [
    htmlToPdfmake(html, {
      customTag: ({ element, ret }) => (element.nodeName === 'TABLE' ? fitted(ret) : ret),
    }) as PdfBlock,
  ].flat() as PdfBlock[]

/** A table of many columns stays on the page, however narrow they become. */
const fitted = (block: { table?: { body: unknown[][] } }) =>
  (block.table?.body[0]?.length ?? 0) > 10 ? { ...block, fontSize: 5, wordBreak: 'break-all' } : block
