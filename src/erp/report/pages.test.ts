// @vitest-environment node
import { createRequire } from 'node:module'
import { getDocument } from 'pdfjs-dist/legacy/build/pdf.mjs'
import generator from 'pdfmake/build/pdfmake.min.js'
import { expect, test } from 'vitest'
import { SettingsCatalogue } from '../../core/settings/catalogue.ts'
import { simpleReport } from './simpleReport.ts'

const fonts = createRequire(import.meta.url)('pdfmake/build/vfs_fonts.js')
generator.addVirtualFileSystem(fonts)

const conf = SettingsCatalogue.simpleReportConf().defaultValue
const row = (number: number, longtext = `Zeile\nEnde ${number}`) => ({
  positionKind: 'STANDARD',
  number,
  longtext,
  amount: 3.75,
  unit: 'Stk.',
  singlePriceNet: 1,
  totalPriceNet: 3.75,
})
const title = { positionKind: 'TITEL', number: 'T', longtext: 'Halle' }
const pageBreak = { positionKind: 'SEITENUMBRUCH' }

/** The texts of each page, as the generator prints them. */
async function pagesOf(positionList: object[], more = {}) {
  const document = {
    number: 7,
    language: { id: 0 },
    currency: { name: 'EUR' },
    value: 1,
    paymentDeadline: 8,
    positionList,
  }
  const closing = [{ text: 'Bis bald' }]
  const definition = simpleReport({
    kind: 'offer',
    document,
    conf: { ...conf, ...more },
    sender: 'Musterwerk',
    closing,
  })
  const data = new Uint8Array(await (await generator.createPdf(definition).getBlob()).arrayBuffer())
  const pdf = await getDocument({ data, verbosity: 0 }).promise
  return Promise.all(
    Array.from({ length: pdf.numPages }, async (_, index) => {
      const { items } = await (await pdf.getPage(index + 1)).getTextContent()
      return items.flatMap((item) => ('str' in item && item.str.trim() ? [item.str] : []))
    }),
  )
}

test('no page is empty, no position is torn and no title is alone, however much fits on a page', async () => {
  // Each description has another height, so that pages end at different places.
  for (let height = 1; height <= 20; height++) {
    const high = row(0, `Zeile\n${'Text\n'.repeat(height)}Ende 0`)
    const rows = Array.from({ length: 12 }, (_, index) => row(index + 1))
    const titled = rows.flatMap((row, index) => (index % 2 ? row : [title, row]))
    const pages = await pagesOf([high, ...titled, pageBreak, row(99), title])
    for (const [index, page] of pages.entries()) {
      const beginnings = page.filter((text) => text === 'Zeile')
      if (index < pages.length - 1)
        for (const text of ['T', 'Halle']) expect(page.lastIndexOf(text)).toBeLessThan(page.lastIndexOf('Zeile'))
      expect(beginnings.length).toBeGreaterThan(0)
      expect(page.filter((text) => /^Ende \d+$/.test(text))).toHaveLength(beginnings.length)
      expect(page.includes(`Angebot 7 · Seite ${index + 1}`)).toBe(index > 0)
    }
  }
})

test('the closing text is on a page with the sums, however much fits on a page', async () => {
  for (let height = 1; height <= 20; height += 2) {
    const pages = await pagesOf([row(1, 'Text\n'.repeat(25)), row(2, 'Text\n'.repeat(height))])
    expect(pages.at(-1)).toEqual(expect.arrayContaining(['Gesamt netto', 'Zahlungsziel', 'Bis bald']))
  }
})

test('long texts are complete: a position longer than a page, and a footer higher than its margin', async () => {
  const lines = (word: string, count: number) => Array.from({ length: count }, (_, index) => `${word} ${index + 1}`)
  const description = lines('Punkt', 150)
  const footer = lines('Angabe', 20)
  const footerColumns = [{ text: footer.join('\n') }, { text: 'Musterwerk GmbH' }]
  for (const before of [[], [pageBreak], [pageBreak, title]]) {
    const pages = await pagesOf([row(1), ...before, row(2, description.join('\n')), row(3)], { footerColumns })
    expect(pages.flat().filter((text) => text.startsWith('Punkt'))).toEqual(description)
    // A long position begins directly below the previous one, not on a new page.
    expect(pages[before.length ? 1 : 0]).toContain('Punkt 1')
    for (const page of pages) expect(page).toEqual(expect.arrayContaining(footer))
  }
})
