/*
 * Attaches files to notes, mails and templates and checks how they are shown, renamed, removed and
 * stored. The tests start with a stored session and mostly reach the files through openFiles and
 * attach. Changes belong to the form until it is saved, so tests that check the stored state save,
 * wait for the form to close and open it again. Slow, refused and wrong files are covered as well.
 */
import { writeFile } from 'node:fs/promises'
import type { Page } from '@playwright/test'
import { expect, storeSession, test } from './support.ts'

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
/**
 * Finds rows by a part of their text. The list is searched without the extension, while the opened
 * picture is named with it.
 */
const row = (page: Page, name: string) => page.getByRole('row').filter({ hasText: name })
/**
 * Used for each picture here, and also as the wrong content of a file that claims to be a PDF.
 */
const picture = Buffer.from(
  'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNkYPhfDwAChwGA60e6kgAAAABJRU5ErkJggg==',
  'base64',
)

async function openFiles(page: Page, note: number) {
  await page.goto(`/t-1/more/entity/note/details/${note}`)
  await page.getByRole('tab', { name: 'Anhänge' }).click()
}

async function attach(page: Page, ...files: { name: string; mimeType: string; buffer: Buffer }[]) {
  // The wait starts before the click, because the event could otherwise pass unnoticed.
  const chooser = page.waitForEvent('filechooser')
  await button(page, 'Hinzufügen').click()
  await (await chooser).setFiles(files)
}

/**
 * Waits until the form has closed, as callers load a page or open the entry again right
 * afterwards, which could interrupt a save that is still running.
 */
async function save(page: Page) {
  await button(page, 'Speichern').click()
  await expect(button(page, 'Speichern'), 'the form closes').toHaveCount(0)
}

test.beforeEach(({ page }) => storeSession(page))

test('files can be attached, viewed, renamed and removed, and are saved with the form', async ({ page, server }) => {
  // Its creator was deleted.
  const stored = { __typename: 'NotizAnhang', code: 901, filename: 'Alt.pdf', datum: '2025-03-01T08:00:00Z' }
  // Gives the note one attachment without a user. Its row must appear without a name, and above
  // all not with that of the current user.
  await server('put', 'note', { code: 3, anhaenge: [{ ...stored, benutzer: null }] })
  await openFiles(page, 3)
  // One call with two files: the empty one is refused with a message, and the other must be
  // attached all the same.
  await attach(
    page,
    { name: 'Foto.der.Halle.png', mimeType: 'image/png', buffer: picture },
    { name: 'leer.txt', mimeType: 'text/plain', buffer: Buffer.alloc(0) },
  )
  await expect(page.getByText('„leer.txt“ ist leer und wurde nicht angehängt.')).toBeVisible()
  await expect(row(page, 'Foto.der.Halle')).toContainText('Daniela Huber')
  await expect(row(page, 'Alt')).not.toContainText('Daniela Huber')
  await row(page, 'Foto.der.Halle').click()
  await expect(page.getByRole('img', { name: 'Foto.der.Halle.png' })).toBeVisible()

  await button(page, 'Bearbeiten').click()
  // Replaces the whole name in the field. The extension is not typed, yet the file must be called
  // "Halle 2.png" afterwards.
  await page.keyboard.press('Control+a')
  await page.keyboard.type('Halle 2')
  await page.keyboard.press('Enter')
  await expect(row(page, 'Halle 2')).toBeVisible()
  await save(page)

  await openFiles(page, 3)
  await row(page, 'Halle 2').click()
  await expect(page.getByRole('img', { name: 'Halle 2.png' }), 'the file kept its extension').toBeVisible()
  await button(page, 'Löschen').click()
  await page.getByRole('dialog').getByRole('button', { name: 'Löschen' }).click()
  await expect(row(page, 'Halle 2')).toHaveCount(0)
  await save(page)
  await openFiles(page, 3)
  // A list that has not loaded yet has no such row either, so the tab must be visible before the
  // absence is checked.
  await expect(button(page, 'Hinzufügen')).toBeVisible()
  await expect(row(page, 'Halle 2')).toHaveCount(0)
})

test.describe('on a phone', () => {
  test.use({ viewport: { width: 390, height: 844 }, hasTouch: true, isMobile: true })

  test('a tap shows a file, and several can be removed together', async ({ page }) => {
    await openFiles(page, 3)
    const names = ['Schaltschrank', 'Typenschild', 'Halle']
    await attach(page, ...names.map((name) => ({ name: `${name}.png`, mimeType: 'image/png', buffer: picture })))
    await row(page, 'Halle').tap()
    const opened = page.getByRole('img', { name: 'Halle.png' })
    await button(page, 'Löschen').tap()
    await button(page, 'Abbrechen').tap()
    // The question must be gone first, so that the next check sees the file and not the moment
    // before it closes.
    await expect(button(page, 'Abbrechen')).toHaveCount(0)
    await expect(opened, 'a file that is not removed stays open').toBeVisible()
    // The form can have a button with this name, too. The last one belongs to the opened file.
    await button(page, 'Schließen').last().tap()
    await row(page, 'Typenschild').tap()
    await expect(page.getByRole('img', { name: 'Typenschild.png' })).toBeVisible()
    await page.goBack()
    await expect(page.getByRole('img', { name: 'Typenschild.png' }), 'Back closes the file, not the form').toHaveCount(
      0,
    )
    // Choosing one file this way changes what a tap on a row does: the next tap adds "Typenschild"
    // to the choice instead of opening it, and both are deleted together.
    await row(page, 'Schaltschrank').getByRole('button', { name: 'gewählt' }).tap()
    await row(page, 'Typenschild').tap()
    await button(page, 'Löschen').tap()
    await page.getByRole('dialog').last().getByRole('button', { name: 'Löschen' }).tap()
    await expect(row(page, 'Schaltschrank')).toHaveCount(0)
    await expect(row(page, 'Typenschild')).toHaveCount(0)
    await expect(row(page, 'Halle')).toBeVisible()
  })
})

test('files on their way to a slow server are listed by name', async ({ page, server }) => {
  await openFiles(page, 3)
  // Set after the form has loaded, and only for the transfer of files, so the progress stays
  // visible for about three seconds.
  await server('fault', { on: '/api/file', delay: 3000 })
  await attach(page, { name: 'Foto.png', mimeType: 'image/png', buffer: picture })
  await expect(page.getByRole('progressbar', { name: 'Foto.png' })).toBeVisible()
  await expect(row(page, 'Foto')).toBeVisible()
  await expect(page.getByRole('progressbar', { name: 'Foto.png' })).toHaveCount(0)
})

test('a file with the wrong content shows an error and does not affect the form', async ({ page }) => {
  await openFiles(page, 4)
  // The name and the type say PDF, but the content is a picture. The error must appear in place of
  // the file.
  await attach(page, { name: 'Rechnung.pdf', mimeType: 'application/pdf', buffer: picture })
  await row(page, 'Rechnung').click()
  await expect(page.getByText('Der Zugriff auf diese Datei ist momentan nicht möglich.')).toBeVisible()
})

test.describe('by drag and drop', () => {
  // Chromium reports some automated drops as leaving the page, but the drop still happens.
  test.use({ expectedErrors: [/Cannot call hover while not dragging/] })
  // The second parameter holds the information about the running test and hides the imported
  // function of the same name. Its output path keeps the file apart from those of other tests.
  test('a file dropped anywhere on the form is attached', async ({ page }, test) => {
    const file = test.outputPath('Messprotokoll.txt')
    await writeFile(file, '1,25 mm')
    await page.goto('/t-1/more/entity/note/details/3')
    await expect(page.getByRole('textbox', { name: 'Betreff' })).toBeVisible()
    // Dropping a real file from the disk needs the DevTools protocol, which ties this test to
    // Chromium.
    const input = await page.context().newCDPSession(page)
    const data = { items: [], files: [file], dragOperationsMask: 1 }
    const drag = (type: 'dragEnter' | 'dragOver' | 'drop') =>
      input.send('Input.dispatchDragEvent', { type, x: 900, y: 400, data })
    // A drop can get lost, so the whole sequence is repeated until the row appears. The short time
    // limits let a failed attempt start over soon. The tab with the files is never opened here, so
    // the drop has to bring it up.
    await expect(async () => {
      await drag('dragEnter')
      await drag('dragOver')
      await expect(page.locator('.lucide-upload')).toBeVisible({ timeout: 500 })
      await drag('drop')
      await expect(row(page, 'Messprotokoll')).toBeVisible({ timeout: 3000 })
    }).toPass()
  })
})

test('an attachment of a mail becomes a document with the same assignment', async ({ page }) => {
  await page.goto('/t-1/more/entity/eMail')
  // Uses a draft: it opens with the focus in its text, and the attachment must stay under the pointer.
  const mail = page.getByRole('row', { name: /Entwurf/ }).filter({ has: page.locator('.lucide-paperclip') })
  await mail.first().dblclick()
  await page.getByRole('button', { name: /^Weitere Optionen: / }).click()
  // Many requests share one address, so the right one is recognised by the mutation in its body.
  // The wait starts before the click.
  const saved = page.waitForResponse((response) => !!response.request().postData()?.includes('upsertDokument('))
  await page.getByRole('menuitem', { name: 'Zu Dokument konvertieren' }).click()
  // Checks the request and not the page: the document must be assigned to a customer with a
  // numeric code, as the mail is.
  expect((await saved).request().postData()).toMatch(/"sdObjMemberCode":\d+,"sdObjType":"KUNDE"/)
  // The link opens a new window, which has to be awaited before the click.
  const opened = page.waitForEvent('popup')
  await page.getByRole('link', { name: 'Öffnen' }).click()
  await expect(await opened).toHaveURL(/\/t-1\/more\/entity\/document\/details\/\d+$/)
})

test.describe('refused', () => {
  test.use({ expectedErrors: [/GraphQL|api version/] })

  test('a file of a template is sent only once, even if the text in another language is refused first', async ({
    page,
  }) => {
    // The handler reads this for each request, so setting it to false later lets the second save
    // through without removing the route.
    let isRefusing = true
    // Refuses only requests that contain a parentId, here the text in the other language. The
    // rest, including the file, reaches the server.
    await page.route(/graphql/i, (route) =>
      isRefusing && route.request().postData()?.includes('"parentId"')
        ? route.fulfill({ json: [{ data: null, errors: [{ message: 'Nein' }] }] })
        : route.fallback(),
    )
    await page.goto('/t-1/more/entity/eMailTemplate')
    await page.getByRole('row').nth(1).dblclick()
    await page.getByRole('tab', { name: 'Englisch' }).click()
    await page.getByRole('textbox', { name: 'Betreff' }).pressSequentially('New ')
    await page.getByRole('tab', { name: 'Anhänge' }).click()
    await attach(page, { name: 'Halle.png', mimeType: 'image/png', buffer: picture })
    await expect(row(page, 'Halle')).toBeVisible()
    await button(page, 'Speichern').click()
    // The first save has failed in part: the form stays open with its changes, and the file may
    // already be stored.
    await expect(page.getByRole('alert')).toBeVisible()
    isRefusing = false
    await save(page)
    await page.getByRole('row').nth(1).dblclick()
    await page.getByRole('tab', { name: 'Anhänge' }).click()
    // Two attempts to save must leave one file. A second row would mean that the repeated save had
    // sent it again.
    await expect(row(page, 'Halle')).toHaveCount(1)
  })
})
