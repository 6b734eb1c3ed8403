import { readFile } from 'node:fs/promises'
import type { Download, Page } from '@playwright/test'
import { getDocument } from 'pdfjs-dist/legacy/build/pdf.mjs'
import { startForeignServer } from './beacons.ts'
import { expect, signIn, test } from './support.ts'

test.use({ viewport: { width: 1440, height: 900 } })

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
const openPaper = (page: Page) => button(page, 'PDF-Ansicht').first().click()
const closePaper = (page: Page) => page.keyboard.press('Escape')
/** Waits for a text in the PDF, which takes a while to be created and drawn. */
const read = (page: Page, text: string | RegExp) =>
  expect(page.getByRole('region', { name: /\.pdf$/ })).toContainText(text, { timeout: 30_000 })

/** Extracts the text of a downloaded PDF. */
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

/** An editable document in euros with net prices, which is the first in its list. */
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
  // The browser logs the failed upload and the missing picture.
  test.use({ expectedErrors: [/Failed to load resource/] })

  test('an offer is edited, printed, saved and sent by mail with the same sum everywhere', async ({ page, server }) => {
    await page.addInitScript(() => Object.defineProperty(navigator, 'pdfViewerEnabled', { value: false }))
    await signIn(page, undefined, '/t-1/more/entity/offer/details/345')
    await page.getByRole('tab', { name: 'Positionen' }).click()
    await page.getByRole('grid').last().locator('[data-column=amount]').nth(1).click()
    await page.keyboard.type('9')
    await openPaper(page)
    const [net, tax, total] = ['2.899,91', '550,98', '3.450,89']
    await read(page, `${total} €`)
    // Safari lowers the page while the user searches it, which keeps the zoom.
    const width = async () => (await page.locator('.pdfViewer .page').boundingBox())!.width
    const fitted = await width()
    await button(page, 'Vergrößern').click()
    await expect.poll(width).toBeGreaterThan(fitted * 1.2)
    await page.setViewportSize({ width: 1440, height: 850 })
    await page.evaluate(() => new Promise((done) => requestAnimationFrame(() => requestAnimationFrame(done))))
    expect(await width()).toBeGreaterThan(fitted * 1.2)
    const file = await download(page, 'Herunterladen')
    expect(file.suggestedFilename()).toBe('ANGEBOT - 20345.pdf')
    const words = await wordsOf(file)
    expect(words).toContain(`Gesamt netto ${net} € MwSt 19 % auf ${net} € ${tax} € Gesamtbetrag ${total} €`)
    // Headless Chromium crashes when it prints a PDF. Browsers without a viewer download it.
    expect(await wordsOf(await download(page, 'Drucken'))).toBe(words)

    // The form and the list below the PDF show the same sum.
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
    await expect(page.getByRole('textbox', { name: 'Betreff' })).toHaveValue('Unser Angebot')
    // The stored PDF changes the offer, but not as a colleague would, also when the form looks for missed changes.
    const connection = page.waitForEvent('websocket')
    await server('dropSockets')
    await connection
    await page.waitForTimeout(2000)
    await expect(page.getByText('von jemand anderem geändert')).toHaveCount(0)
  })

  test('any header text can be printed, and the company selects the content of the document', async ({
    page,
    server,
  }) => {
    const cells = Array.from({ length: 40 }, (_, column) => `<td>Spalte${column}</td>`).join('')
    const foreign = await startForeignServer()
    const picture = `<img src="https://weg.example/bild.png"><img src="${foreign.origin}/bild.gif">`
    const rtfKopftext = `<p>Guten Tag${picture}</p><table><tr>${cells}</tr></table>`
    await server('put', 'offer', { code: 345, rtfKopftext, rtfSchlusstext: 'Erste Zeile\nZweite <Zeile>' })
    await signIn(page, undefined, '/t-1/more/entity/offer/details/345')
    await openPaper(page)
    for (const text of ['Guten Tag', 'Spalte39', 'Zweite <Zeile>', 'Gesamtbetrag']) await read(page, text)
    expect(foreign.requests).toEqual([])
    await button(page, 'Anzeigen').click()
    await expect.poll(() => foreign.requests).toEqual(['/bild.gif'])
    await expect(button(page, 'Anzeigen')).toHaveCount(0)
    foreign.close()
    await button(page, 'Einstellungen anzeigen').click()
    await page.getByRole('button', { name: 'Positionen' }).last().click()
    await page.getByLabel('Preise zeigen').uncheck()
    await expect(page.getByRole('region', { name: /\.pdf$/ })).not.toContainText('Gesamtbetrag')
  })
})

test('the company edits margins, footer and logo, and an unreadable file does not replace the logo', async ({
  page,
}) => {
  await signIn(page, undefined, '/t-1/more/entity/offer/details/345')
  await openPaper(page)
  await read(page, 'Gesamtbetrag')
  await button(page, 'Einstellungen anzeigen').click()
  await button(page, 'Kopfzeile').click()
  const margin = page.getByLabel('Unten').nth(1)
  await expect(margin, 'as it is printed').toHaveValue('0')
  await margin.fill('12')
  await margin.fill('0')
  await margin.blur()
  await expect(margin).toHaveValue('0')

  const upload = async (name: string, content: string) => {
    const choosing = page.waitForEvent('filechooser')
    await button(page, 'Company Logo').click()
    await (await choosing).setFiles({ name, mimeType: 'image/svg+xml', buffer: Buffer.from(content) })
  }
  const logo = page.getByRole('img', { name: 'Company Logo' })
  const old = await logo.getAttribute('src')
  await upload('kaputt.svg', 'kein Bild')
  await expect(page.getByText('„kaputt.svg“ kann nicht als Bild gelesen werden')).toBeVisible()
  expect(await logo.getAttribute('src')).toBe(old)
  await upload(
    'neu.svg',
    '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 4 1"><rect width="4" height="1"/></svg>',
  )
  await expect(logo).not.toHaveAttribute('src', old!)

  await button(page, 'Fußzeile').click()
  for (const [index, text] of ['Musterwerk GmbH', 'Sparkasse', 'HRB 4711'].entries()) {
    await button(page, 'Spalte hinzufügen').click()
    await page.getByLabel('Text', { exact: true }).nth(index).fill(text)
  }
  await page.getByRole('button', { name: /Spalte 2/ }).click()
  await read(page, /Musterwerk GmbH\s*HRB 4711/)
})

test('a customer signs a delivery note on the screen, and only the user can reuse their own signature', async ({
  page,
}) => {
  const dialog = page.getByRole('dialog', { name: 'Unterschrift' })
  const confirm = dialog.getByRole('button', { name: 'Bestätigen' })
  const byUser = dialog.getByLabel('unterschreibt selbst')
  const reuse = dialog.getByRole('button', { name: 'Gespeicherte Unterschrift verwenden' })
  const sign = async () => {
    await expect(confirm).toBeDisabled()
    await dialog.locator('canvas').hover()
    await page.mouse.down()
    await page.mouse.move(700, 400, { steps: 5 })
    await page.mouse.up()
    await confirm.click()
    await expect(dialog).toHaveCount(0)
  }
  const remove = async () => {
    await button(page, 'Signatur').click()
    await dialog.getByRole('button', { name: 'Löschen' }).click()
    await page.getByRole('dialog', { name: 'Unterschrift löschen' }).getByRole('button', { name: 'Löschen' }).click()
    await expect(dialog).toHaveCount(0)
    await button(page, 'Signatur').click()
  }
  await signIn(page, undefined, '/t-1/more/entity/deliveryNote/details/126')
  await button(page, 'Signatur').click()
  await expect(dialog.getByLabel('Unterschrift speichern')).toHaveCount(0)
  await sign()

  await openPaper(page)
  await page.getByLabel('Unterschrieben von').click()
  const signer = page.getByRole('option', { name: /^Verantwortlicher \(/ })
  const [, name] = /\((.+)\)/.exec(await signer.innerText())!
  await signer.click()
  await read(page, name!)
  await closePaper(page)

  await remove()
  await byUser.check()
  await expect(reuse, 'the signature of the customer').toHaveCount(0)
  await expect(dialog.getByLabel('Unterschrift speichern')).toBeChecked()
  await sign()
  await remove()
  await expect(reuse).toHaveCount(0)
  await byUser.check()
  await reuse.click()
  await confirm.click()
  await button(page, 'Speichern').click()
  const row = page.getByRole('row', { name: /40126/ })
  await row.click()
  const preview = page.getByRole('region', { name: 'Vorschau' })
  await expect(preview.getByText('Unterschrift').locator('img')).toBeVisible()
  await row.dblclick()
  await page.getByRole('tab', { name: 'Einfacher Modus' }).click()
  await expect(page.getByRole('article').getByRole('img', { name: 'Unterschrift' })).toBeVisible()
})

test('the simple mode and the PDF of an invoice show the billing address', async ({ page, server }) => {
  await server('put', 'invoice', { code: 3, nebenadresse2Text: 'Zentrale Buchhaltung' })
  await signIn(page, undefined, '/t-1/more/entity/invoice/details/3')
  await page.getByRole('tab', { name: 'Einfacher Modus' }).click()
  await expect(page.getByRole('article')).toContainText('Zentrale Buchhaltung')
  await openPaper(page)
  await read(page, 'Zentrale Buchhaltung')
})

test('a user who may only read prints a document, also a frozen one', async ({ page, server }) => {
  await server('put', 'offer', { code: 345, eingefroren: true })
  await signIn(page, 'nur-lesen@musterwerk.example', '/t-1/more/entity/offer/details/345')
  await openPaper(page)
  await read(page, 'Angebot 20345')
})

test('a report of the server is printed with the selected options, which are saved', async ({ page, server }) => {
  await server('put', 'offer', { code: 345, rtfKopftext: '<p>Müller &amp; Söhne</p>' })
  // A report can lack a name.
  await server('put', 'report', { code: 1, notiz: '' })
  await signIn(page, undefined, '/t-1/more/entity/offer/details/345')
  await button(page, 'Vorschau').click()
  await read(page, 'Angebot 20345')
  await read(page, 'Müller & Söhne')
  await page.getByRole('checkbox', { name: 'Mit Rabattspalte' }).check()
  await read(page, 'Mit Rabattspalte')
  await closePaper(page)
  await button(page, 'Vorschau').click()
  await expect(page.getByRole('checkbox', { name: 'Mit Rabattspalte' })).toBeChecked()
  await read(page, 'Mit Rabattspalte')

  // The master user sets an option for everybody.
  await button(page, 'Einstellungen: Ohne Einzelpreise').click()
  await page.getByLabel('Standardmäßig aktiv').check()
  await page.getByLabel('Vom Benutzer änderbar').uncheck()
  await page.keyboard.press('Escape')
  const option = page.getByRole('checkbox', { name: 'Ohne Einzelpreise' })
  await expect(option).toBeChecked()
  await expect(option).toBeDisabled()
  await read(page, 'Ohne Einzelpreise')
})

test.describe('on a phone', () => {
  test.use({ viewport: { width: 390, height: 844 }, hasTouch: true, isMobile: true })

  test('a new delivery note opens with its positions', async ({ page }) => {
    await signIn(page, undefined, '/t-1/more/entity/deliveryNote/details/new')
    await page.getByRole('option').first().tap()
    await page
      .getByLabel(/^Notiz/)
      .first()
      .fill('Neue Pumpe')
    await page.getByRole('tab', { name: 'Positionen' }).tap()
    await button(page, 'Position hinzufügen').tap()
    await page.getByRole('option', { name: /Filter L24/ }).tap()
    await page.getByLabel('Menge').fill('3')
    await page.goBack()
    await button(page, 'Speichern').tap()
    await page.getByRole('row', { name: /Neue Pumpe/ }).tap()
    await expect(page.getByRole('listitem').filter({ hasText: 'Filter Baugröße L' })).toContainText(/3 m$/)
  })

  test('a new offer is saved and shown as a PDF', async ({ page }) => {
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

  test('one step back closes the first document that is shown', async ({ page }) => {
    await signIn(page, undefined, '/t-1/more/entity/deliveryNote')
    await page.getByRole('row').nth(1).tap()
    await page.getByRole('link', { name: 'Bearbeiten' }).tap()
    await openPaper(page)
    await read(page, /Lieferschein/)
    await page.goBack()
    await expect(page.getByRole('region', { name: /\.pdf$/ })).toBeHidden()
    await expect(page.getByRole('tab', { name: 'Positionen' })).toBeVisible()
  })
})
