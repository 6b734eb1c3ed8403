import { readFile } from 'node:fs/promises'
import type { Download, Page } from '@playwright/test'
import { getDocument } from 'pdfjs-dist/legacy/build/pdf.mjs'
import { expect, signIn, test } from './support.ts'

test.use({ viewport: { width: 1440, height: 900 } })

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
const openPaper = (page: Page) => button(page, 'PDF-Ansicht').first().click()
const closePaper = (page: Page) => page.keyboard.press('Escape')
/** What somebody reads on the paper, which is made and drawn first. */
const read = (page: Page, text: string | RegExp) =>
  expect(page.getByRole('region', { name: /\.pdf$/ })).toContainText(text, { timeout: 30_000 })

/** The words of a finished PDF, as another program reads them. */
async function wordsOf(download: Download) {
  const data = new Uint8Array(await readFile(await download.path()))
  const pdf = await getDocument({ data, verbosity: 0 }).promise
  const pages = Array.from({ length: pdf.numPages }, async (_, index) => {
    const { items } = await (await pdf.getPage(index + 1)).getTextContent()
    return items.map((item) => ('str' in item ? item.str : '')).join(' ')
  })
  return (await Promise.all(pages)).join(' ').replace(/\s+/g, ' ')
}

async function download(page: Page, by: string) {
  const arriving = page.waitForEvent('download')
  await button(page, by).click()
  return arriving
}

/** Neither frozen nor closed, in euros and net; the first of its list. */
const open = {
  datum: '2099-01-01T08:00:00Z',
  eingefroren: false,
  abgeschlossen: false,
  waehrungCode: 1,
  preisgruppe: 1,
}
const offer = {
  ...open,
  code: 345,
  positionen: [2000, 99.99].map((einzelpreis, index) => ({
    __typename: 'Position',
    code: 900_001 + index,
    posCode: 0,
    positionsArt: 'STANDARD',
    langtext: `Artikel ${index}`,
    anzahl: 1,
    einheit: 'Stk.',
    einzelpreis,
    rabatt: 0,
    mwst: 19,
    customFields: [],
  })),
}

test.beforeEach(async ({ server }) => {
  test.slow()
  await server('put', 'offer', offer)
  await server('put', 'deliveryNote', { ...open, code: 126 })
})

test.describe(() => {
  // An upload that fails, a picture that is gone.
  test.use({ expectedErrors: [/Failed to load resource/] })

  test('an offer is corrected, printed, saved and mailed, everywhere with the same sum', async ({ page, server }) => {
    await signIn(page, undefined, '/t-1/more/entity/offer/details/345')
    await page.getByRole('tab', { name: 'Positionen' }).click()
    await page.getByRole('grid').last().locator('[data-column=amount]').nth(1).click()
    await page.keyboard.type('9')
    await openPaper(page)
    const [net, tax, total] = ['2.899,91', '550,98', '3.450,89']
    await read(page, `${total} €`)
    const file = await download(page, 'Herunterladen')
    expect(file.suggestedFilename()).toBe('ANGEBOT - 20345.pdf')
    const words = await wordsOf(file)
    expect(words).toContain(`Gesamt netto ${net} € MwSt 19% ${tax} € Gesamtbetrag ${total} €`)
    // Without a printer for PDFs the browser hands it to a program that has one.
    expect(await wordsOf(await download(page, 'Drucken'))).toBe(words)

    // So say the form and the list behind the paper.
    await expect(page.locator('[role=grid]', { hasText: 'Artikel 1' }).last()).toContainText(net)
    await expect(page.locator('[role=row]', { hasText: '20345' })).toContainText(net)

    await server('fault', { on: '/api/file', status: 500 })
    await button(page, 'E-Mail').click()
    await expect(page.getByText('„ANGEBOT - 20345.pdf“ konnte nicht hochgeladen werden')).toBeVisible()
    const archived = page.waitForRequest(/converttempfile/)
    await button(page, 'E-Mail').click()
    expect((await archived).postDataJSON()).toMatchObject({ target: 'ArchivPdf', targetCode: 345 })
    await expect(page.getByTitle('ANGEBOT - 20345.pdf')).toBeVisible()
    await expect(page.getByText(/@kontakt-/).first()).toBeVisible()
  })

  test('whatever a head text holds, there is a paper; the company decides what is on it', async ({ page, server }) => {
    const cells = Array.from({ length: 40 }, (_, column) => `<td>Spalte${column}</td>`).join('')
    const rtfKopftext = `<p>Guten Tag<img src="https://weg.example/bild.png"></p><table><tr>${cells}</tr></table>`
    await server('put', 'offer', { code: 345, rtfKopftext, rtfSchlusstext: 'Erste Zeile\nZweite <Zeile>' })
    await signIn(page, undefined, '/t-1/more/entity/offer/details/345')
    await openPaper(page)
    for (const text of ['Guten Tag', 'Spalte39', 'Zweite <Zeile>', 'Gesamtbetrag']) await read(page, text)
    await button(page, 'Einstellungen anzeigen').click()
    await page.getByRole('button', { name: 'Positionen' }).last().click()
    await page.getByLabel('Preise zeigen').uncheck()
    await expect(page.getByRole('region', { name: /\.pdf$/ })).not.toContainText('Gesamtbetrag')
  })
})

test('goods are signed for on the screen, which is printed; the next signature is taken from there', async ({
  page,
}) => {
  const dialog = page.getByRole('dialog', { name: 'Unterschrift' })
  const confirm = dialog.getByRole('button', { name: 'Bestätigen' })
  await signIn(page, undefined, '/t-1/more/entity/deliveryNote/details/126')
  await button(page, 'Signatur').click()
  await expect(confirm).toBeDisabled()
  await dialog.locator('canvas').hover()
  await page.mouse.down()
  await page.mouse.move(700, 400, { steps: 5 })
  await page.mouse.up()
  await confirm.click()
  await expect(dialog).toHaveCount(0)

  await openPaper(page)
  await page.getByLabel('Unterschrieben von').click()
  await page.getByRole('option', { name: /^Verantwortlicher \(/ }).click()
  await read(page, /\d\d\.\d\d\.\d{4}, \w+/)
  await closePaper(page)
  await button(page, 'Signatur').click()
  await dialog.getByRole('button', { name: 'Löschen' }).click()
  await page.getByRole('dialog', { name: 'Unterschrift löschen' }).getByRole('button', { name: 'Löschen' }).click()
  await expect(dialog).toHaveCount(0)

  await button(page, 'Signatur').click()
  await dialog.getByRole('button', { name: 'Gespeicherte Unterschrift verwenden' }).click()
  await confirm.click()
  await button(page, 'Speichern').click()
  await page.getByRole('row', { name: /40126/ }).dblclick()
  await page.getByRole('tab', { name: 'Einfacher Modus' }).click()
  await expect(page.getByRole('article').getByRole('img', { name: 'Unterschrift' })).toBeVisible()
})

test('a form of the server is printed with the options that were chosen, also the next time', async ({ page }) => {
  await signIn(page, undefined, '/t-1/more/entity/offer/details/345')
  await button(page, 'Vorschau').click()
  await read(page, 'Angebot Standard 20345')
  await page.getByRole('checkbox', { name: 'Mit Rabattspalte' }).check()
  await read(page, 'Mit Rabattspalte')
  await closePaper(page)
  await button(page, 'Vorschau').click()
  await expect(page.getByRole('checkbox', { name: 'Mit Rabattspalte' })).toBeChecked()
  await read(page, 'Mit Rabattspalte')
})

test.describe('on a phone', () => {
  test.use({ viewport: { width: 390, height: 844 }, hasTouch: true, isMobile: true })

  test('a new offer is saved and lies there as paper', async ({ page }) => {
    await signIn(page, undefined, '/t-1/more/entity/offer/details/new')
    await page.getByRole('option').first().tap()
    await page
      .getByLabel(/^Notiz/)
      .first()
      .fill('Unterwegs')
    await openPaper(page)
    await read(page, 'Angebot 20351')
    await closePaper(page)
    await expect(page.getByLabel(/^Notiz/).first()).toHaveValue('Unterwegs')
  })
})
