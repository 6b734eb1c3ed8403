import type { Page } from '@playwright/test'
import { expect, noticeChange, signIn, test } from './support.ts'

test.use({ viewport: { width: 1440, height: 900 } })

const editor = (page: Page) => page.getByRole('dialog', { name: 'PDF-Editor' })
const viewer = (page: Page) => page.frameLocator('iframe[title="PDF Editor"]')

/** Opens a stored PDF beside its list. */
async function openPdf(page: Page, server: (name: 'put', ...args: [string, Record<string, unknown>]) => Promise<void>) {
  const address = (path: string) =>
    `${new URL(page.url()).origin}/api/file/${path}?id=${encodeURIComponent('sample-9060-Plan.pdf')}`
  await server('put', 'document', {
    code: 9060,
    documentParentCode: 0,
    infofensterName: '',
    notiz: 'Plan',
    datum: '2099-01-01T00:00:00Z',
    fileInfos: {
      fileEntityFilename: 'Plan.pdf',
      previewMimeType: 'application/pdf',
      previewUrl: address('preview'),
      downloadUrl: address('download'),
      fileServiceProviderInfos: { id: 'sample-9060-Plan.pdf', exists: true },
    },
  })
  await page.goto('/t-1/more/entity/document')
  await page.getByRole('row').filter({ hasText: 'Plan' }).first().click()
  await expect(shownPdf(page).getByText(/^1 \/ \d+$/)).toBeVisible()
}
const shownPdf = (page: Page) => page.getByRole('region', { name: 'Plan.pdf' })

async function mark(page: Page, text: string) {
  await page.getByRole('button', { name: 'Kopie bearbeiten' }).click()
  await viewer(page).getByRole('button', { name: 'Text', exact: true }).click()
  await viewer(page)
    .locator('.annotationEditorLayer')
    .first()
    .click({ position: { x: 300, y: 300 } })
  await page.keyboard.type(text)
}

const save = (page: Page) => editor(page).getByRole('button', { name: 'Speichern' }).click()

test('annotations in a PDF are visible immediately and after a reload', async ({ page, server }) => {
  await signIn(page)
  await openPdf(page, server)
  await mark(page, 'Bitte prüfen')
  await save(page)
  await expect(editor(page)).toHaveCount(0)
  await expect(shownPdf(page).getByText('Bitte prüfen')).toBeAttached()
  await page.reload()
  await page.getByRole('row').filter({ hasText: 'Plan' }).first().click()
  await expect(shownPdf(page).getByText('Bitte prüfen')).toBeAttached()
})

test('closing asks first, however the user leaves', async ({ page, server }) => {
  await signIn(page)
  await openPdf(page, server)
  await mark(page, 'Verworfen')
  const question = page.getByRole('dialog', { name: 'Nicht gespeicherte Änderungen' })
  await page.goBack()
  await question.getByRole('button', { name: 'Fortfahren' }).click()
  await editor(page).getByRole('button', { name: 'Schließen' }).click()
  await question.getByRole('button', { name: 'Verwerfen' }).click()
  await expect(editor(page)).toHaveCount(0)
  await expect(shownPdf(page).getByText('Verworfen')).toHaveCount(0)
})

test('the user is warned if another user has changed the PDF meanwhile', async ({ page, server, browser, baseURL }) => {
  await signIn(page)
  await openPdf(page, server)
  const other = await (await browser.newContext({ baseURL, viewport: { width: 1440, height: 900 } })).newPage()
  await signIn(other, 'kollegin@musterwerk.example')
  await openPdf(other, server)
  await mark(page, 'Meine')
  await mark(other, 'Ihre')
  await save(other)
  // A click in the moment in which the warning appears is no answer to it.
  await editor(page)
    .getByRole('button', { name: 'Speichern' })
    .evaluate(async (button: HTMLElement) => {
      while (!button.closest('section')!.textContent.includes('gerade von jemand anderem geändert'))
        await new Promise(requestAnimationFrame)
      button.click()
    })
  await noticeChange(page)
  await expect(viewer(page).getByText('Meine')).toBeVisible()
  await save(page)
  await expect(shownPdf(page).getByText('Meine')).toBeAttached()
  await expect(shownPdf(other).getByText('Meine')).toBeAttached()
})

test('keys typed in an annotation do not turn the page and are not lost', async ({ page, server }) => {
  await signIn(page)
  await openPdf(page, server)
  await mark(page, 'Erster')
  await page.keyboard.press('Escape')
  await page.keyboard.press('Escape')
  await page.keyboard.type('nr')
  const pages = viewer(page).locator('.annotationEditorLayer')
  await expect(pages.first()).toHaveAttribute('data-main-rotation', '0')
  await pages.first().click({ position: { x: 300, y: 400 } })
  await page.keyboard.type('Zweiter', { delay: 20 })
  await expect(viewer(page).getByText('Zweiter')).toBeVisible()
})

test.describe('if the session ends while annotations are being saved', () => {
  test.use({ expectedErrors: [/401/] })

  test('they are saved after the user has signed in again', async ({ page, server }) => {
    await signIn(page)
    await openPdf(page, server)
    await mark(page, 'Nicht verloren')
    await server('endSessions')
    await save(page)
    const signInPage = page.getByRole('dialog', { name: /Ihre Sitzung ist abgelaufen/ })
    await signInPage.getByLabel(/Passwort/).fill('demo')
    await page.keyboard.press('Enter')
    await expect(signInPage).toHaveCount(0)
    await save(page)
    await expect(editor(page)).toHaveCount(0)
    await expect(shownPdf(page).getByText('Nicht verloren')).toBeAttached()
  })
})

test('the original receipt of an invoice stays unchanged, and the annotations are in a copy', async ({ page }) => {
  await signIn(page, undefined, '/t-1/more/entity/inboundInvoice')
  const preview = page.getByRole('region', { name: 'Vorschau' })
  await page.getByRole('row').nth(2).click()
  const [name] = (await preview.getByText(/^Rechnung \d+\.pdf$/).textContent())!.split('.')
  await mark(page, 'Geprüft')
  await save(page)
  await expect(editor(page)).toHaveCount(0)
  await expect(preview.getByText('1/2')).toBeVisible()
  await expect(preview.getByRole('region', { name }).getByText('Geprüft')).toHaveCount(0)
  await page.getByRole('button', { name: 'Nächste Datei' }).click()
  await expect(preview.getByText('Dies ist eine Kopie')).toBeVisible()
  await expect(preview.getByRole('region', { name }).getByText('Geprüft')).toBeAttached()
})

/** Draws a line with a finger. */
async function stroke(page: Page, from: { x: number; y: number }, to: { x: number; y: number }) {
  const touch = await page.context().newCDPSession(page)
  const send = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: { x: number; y: number }[]) =>
    touch.send('Input.dispatchTouchEvent', { type, touchPoints })
  await send('touchStart', from)
  for (let part = 0; part <= 1; part += 0.1)
    await send('touchMove', { x: from.x + (to.x - from.x) * part, y: from.y + (to.y - from.y) * part })
  await send('touchEnd')
}

test.describe('on a phone', () => {
  test.use({ viewport: { width: 390, height: 844 }, hasTouch: true, isMobile: true })

  test('a finger draws a whole signature', async ({ page, server }) => {
    await signIn(page)
    await openPdf(page, server)
    await page.getByRole('button', { name: 'Kopie bearbeiten' }).tap()
    await viewer(page).locator('#editorSignatureButton').tap()
    await viewer(page).locator('#editorSignatureAddSignature').tap()
    await viewer(page).getByRole('tab', { name: 'Zeichnen' }).tap()
    const area = (await viewer(page).locator('#addSignatureDrawContainer').boundingBox())!
    for (const x of [area.x + 60, area.x + 120])
      await stroke(page, { x, y: area.y + 30 }, { x: x + 60, y: area.y + 150 })
    const path = viewer(page).locator('#addSignatureDraw path')
    await expect(path).toHaveAttribute('d', /^M[^M]+M[^M]+$/)
    expect((await path.boundingBox())!.height, 'the browser does not scroll instead').toBeGreaterThan(100)
  })
  test('a finger marks a line of text, and the settings of the tool do not cover the page', async ({
    page,
    server,
  }) => {
    await signIn(page)
    await openPdf(page, server)
    await page.getByRole('button', { name: 'Kopie bearbeiten' }).tap()
    const tool = viewer(page).locator('#editorHighlightButton')
    const settings = viewer(page).locator('#editorHighlightParamsToolbar')
    await tool.tap()
    await expect(settings).toBeVisible()
    const text = viewer(page).locator('.textLayer span').first()
    await text.scrollIntoViewIfNeeded()
    const { x, y, height } = (await text.boundingBox())!
    const line = y + height / 2
    await stroke(page, { x: x + 5, y: line }, { x: x + 60, y: line })
    await expect(viewer(page).locator('.highlightEditor')).toHaveCount(1)
    await expect(settings).toBeHidden()
    // Right after a stroke, the browser may take a tap for its end.
    await expect(async () => {
      await tool.tap()
      await expect(settings).toBeVisible({ timeout: 500 })
    }).toPass()
  })
})
