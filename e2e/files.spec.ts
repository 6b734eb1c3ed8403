import { expect, signIn, storeSession, test } from './support.ts'

test.use({ viewport: { width: 1440, height: 900 } })

test('the arrow keys browse through documents, and one with several files can be paged through in full screen', async ({
  page,
  server,
  baseURL,
}) => {
  const put = (code: number, name: string, mimeType: string, documentParentCode = 0) => {
    const address = (path: string) => `${baseURL}/api/file/${path}?id=${encodeURIComponent(`sample-${code}-${name}`)}`
    return server('put', 'document', {
      code,
      documentParentCode,
      infofensterName: '',
      datum: `2099-01-01T00:00:${99 - (code % 100)}Z`,
      notizHtml: `Notiz zu <b>${name}</b>`,
      fileInfos: {
        fileEntityFilename: name,
        previewMimeType: mimeType,
        previewUrl: address('preview'),
        downloadUrl: address('download'),
      },
    })
  }
  // The user leaves the PDF before its second page has loaded.
  await page.addInitScript(() => {
    window.Worker = class extends Worker {
      override postMessage(message: { action?: string; data?: { pageIndex?: number } }, options?: object) {
        const isLater = message.action === 'GetPage' && !!message.data?.pageIndex
        setTimeout(() => super.postMessage(message, options), isLater ? 400 : 0)
      }
    }
  })
  await put(9050, 'Datenblatt.pdf', 'application/pdf')
  await put(9051, 'Halle.png', 'image/png')
  await put(9052, 'Schaden.jpg', 'image/jpeg', 9051)
  await storeSession(page)
  await page.goto('/t-1/more/entity/document')

  const preview = page.getByRole('region', { name: 'Vorschau' })
  const button = (name: string) => page.getByRole('button', { name, exact: true })
  await page.getByRole('row').filter({ hasText: 'Datenblatt' }).first().click()
  await expect(preview.getByRole('region', { name: 'Datenblatt.pdf' }).getByText(/^1 \/ \d+$/)).toBeVisible()
  await expect(preview.getByPlaceholder('Datenblatt.pdf'), 'names a document without a subject').toBeVisible()
  await expect(preview.getByText('Notiz zu Datenblatt.pdf')).toBeVisible()
  await expect(preview.locator('.textLayer .endOfContent').first()).toBeAttached()

  await page.keyboard.press('ArrowDown')
  await button('Schaden.jpg').click()
  await expect(preview.getByRole('img', { name: 'Schaden.jpg' })).toBeVisible()
  await expect(preview.getByText('2/2')).toBeVisible()

  await button('Vollbild').click()
  const screen = page.getByRole('dialog', { name: 'Schaden.jpg' })
  await expect(screen.getByRole('img', { name: 'Schaden.jpg' })).toBeVisible()
  await button('Nächste Datei').click()
  await expect(page.getByRole('dialog').getByRole('img', { name: 'Halle.png' })).toBeVisible()
  const download = page.waitForEvent('download')
  await button('Herunterladen').click()
  expect((await download).suggestedFilename()).toBe('Halle.png')
  await page.goBack()
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await expect(preview.getByRole('img', { name: 'Halle.png' })).toBeVisible()
})

test('text marks can be added to a PDF template, moved and removed', async ({ page }) => {
  await storeSession(page)
  const open = async () => {
    await page.goto('/t-1/more/entity/wordDocumentTemplate')
    await page.getByRole('row').filter({ hasText: 'Abnahmeprotokoll' }).first().click()
  }
  await open()
  await page.getByRole('button', { name: 'Textmarke' }).click()
  await page.getByPlaceholder('Suchen').fill('Projekt / Nummer')
  await page.getByRole('treeitem', { name: 'Projekt / Nummer' }).click()
  const pdf = page.getByRole('region', { name: 'Abnahmeprotokoll.pdf' })
  const mark = pdf.getByText('Projekt / Nummer')
  const before = (await mark.boundingBox())!
  const saved = page.waitForResponse((response) => !!response.request().postData()?.includes('upsertDocumentTemplate('))
  await page.mouse.move(before.x + 10, before.y + 10)
  await page.mouse.down()
  await page.mouse.move(before.x - 90, before.y + 110, { steps: 5 })
  await page.mouse.up()
  await saved
  await open()
  const after = (await mark.boundingBox())!
  expect(Math.abs(after.x - before.x + 100)).toBeLessThan(2)
  expect(Math.abs(after.y - before.y - 100)).toBeLessThan(2)
  await pdf.getByRole('button', { name: 'Entfernen: Projekt / Nummer' }).click()
  await expect(mark).toHaveCount(0)
})

test('settings of a template that cannot be loaded are not overwritten', async ({ page, server }) => {
  await server('put', 'wordDocumentTemplate', { code: 2, settings: '{"pdfTextmarkItems": [' })
  await signIn(page, undefined, '/t-1/more/entity/wordDocumentTemplate')
  await page.getByRole('row').filter({ hasText: 'Abnahmeprotokoll' }).first().click()
  await expect(page.getByRole('region', { name: 'Abnahmeprotokoll.pdf' })).toBeVisible()
  await expect(page.getByRole('button', { name: 'Textmarke' })).toHaveCount(0)
})

test('a letter can be a web page', async ({ page, server }) => {
  const address = 'https://handbuch.example/brief'
  await server('put', 'letter', { code: 1, dateiPfad: address, notiz: 'Netzbrief', datum: '2099-01-01T00:00:00Z' })
  await signIn(page, undefined, '/t-1/more/entity/letter')
  await page.getByRole('row').filter({ hasText: 'Netzbrief' }).first().click()
  await expect(page.getByRole('region', { name: 'Vorschau' }).getByTitle(address).first()).toBeVisible()
  await expect(page.locator('iframe')).toHaveAttribute('src', address)
})

test('a mail stored as a file is shown with its attachments', async ({ page }) => {
  await signIn(page, undefined, '/t-1/more/entity/document')
  await page.getByRole('row').filter({ hasText: 'EML' }).first().click()
  await page.getByRole('button', { name: /\.eml/ }).click()
  const preview = page.getByRole('region', { name: 'Vorschau' })
  await expect(preview.getByText('einkauf@kunde.example')).toBeVisible()
  await expect(preview.frameLocator('iframe').getByText('Bitte achten Sie auf die Maße')).toBeVisible()
  await page.getByRole('button', { name: 'Angebot.pdf' }).click()
  await expect(preview.getByRole('region', { name: 'Angebot.pdf' }).getByText(/^1 \/ \d+$/)).toBeVisible()
})
