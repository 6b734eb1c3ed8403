/*
 * Creates documents and letters through the form for new records, from uploaded files, from a
 * template or from a link to a web page. begin signs in directly at the address of that form and
 * clicks the button for the wanted way. Where a test checks what is saved, it starts listening
 * with sentBy before it clicks save, and then compares the input and relations of the request with
 * what was entered. The server fixture stores the records and settings that a test needs
 * beforehand.
 */
import type { Page } from '@playwright/test'
import { expect, sentBy, signIn, test } from './support.ts'

test.use({ viewport: { width: 1440, height: 900 } })

const field = (page: Page, name: string) => page.getByRole('textbox', { name, exact: true })
const save = (page: Page) => page.getByRole('button', { name: 'Speichern' })
/**
 * The query string names the record that the new document belongs to. The default applies only if
 * the argument is left out, so an empty string opens the form without such a record.
 */
const begin = async (page: Page, entity: 'document' | 'letter', how: string, template = '?template=customer:1') => {
  await signIn(page, undefined, `/t-1/more/entity/${entity}/details/new${template}`)
  await page.getByRole('button', { name: how }).click()
}

test('a document is created from several files, each with its own name and note', async ({ page, server }) => {
  await server('put', 'project', { code: 900, name: 'Halle 3', kundenCode: 2 })
  // Listening starts before begin clicks the button, because that click already opens the file
  // chooser.
  const chosen = page.waitForEvent('filechooser')
  await begin(page, 'document', 'Datei(en) wählen', '')
  await (await chosen).setFiles(['README.md', 'docs/customers.png'])
  await field(page, 'Betreff/Inhalt').fill('Unterlagen Halle 3')
  await page.getByRole('button', { name: 'Projekt' }).click()
  await page.keyboard.type('Halle 3')
  await page.getByRole('option', { name: 'Halle 3' }).click()
  await page.getByRole('button', { name: /customers/ }).click()
  await field(page, 'Dateiname').fill('Kunden')
  await page.getByRole('textbox', { name: 'Notiz' }).click()
  await page.keyboard.type('Stand Montag')
  const sent = sentBy(page, 'upsertDokument')
  await save(page).click()
  const { input, relations } = await sent
  // No customer was chosen in the form: the 2 is the kundenCode of the project stored above, so
  // choosing the project must also set its customer.
  expect(input).toMatchObject({ notiz: 'Unterlagen Halle 3', sdObjMemberCode: 2 })
  // The list must have exactly these two entries. The first file keeps its name, while the second
  // was renamed to "Kunden" without an ending and has to get its .png back.
  expect(relations.fileContents).toMatchObject([
    { targetfileName: 'README.md', bodyHtml: ' ' },
    { targetfileName: 'Kunden.png', bodyHtml: expect.stringContaining('Stand Montag') },
  ])
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await page
    .getByRole('row', { name: /Unterlagen Halle 3/ })
    .first()
    .click()
  await page.getByRole('button', { name: 'Bearbeiten' }).first().click()
  await expect(field(page, 'Betreff/Inhalt')).toHaveValue('Unterlagen Halle 3')
})

for (const { entity, template, typed, operation } of [
  { entity: 'letter', template: 'Briefvorlage', typed: 'fenster', operation: 'upsertBrief' },
  { entity: 'document', template: 'Dokumentvorlage', typed: 'montage', operation: 'upsertDokument' },
] as const)
  test(`a ${entity} is created from a template`, async ({ page }) => {
    await begin(page, entity, 'Dokument aus Vorlage erstellen', '?template=project:5')
    // Saving without a template must only show the message. The form stays open, and the test goes
    // on filling it in.
    await save(page).click()
    await expect(page.getByText('Wählen Sie eine Vorlage')).toBeVisible()
    await page.getByRole('button', { name: template }).click()
    await page.keyboard.type(typed)
    await page.getByRole('treeitem').first().click()
    await field(page, 'Betreff/Inhalt').fill('Einladung: 12/26')
    await page.getByRole('button', { name: 'Projektordner' }).click()
    await page.getByRole('option', { name: 'Zeichnungen' }).click()
    const sent = sentBy(page, operation)
    await save(page).click()
    const { input, relations } = await sent
    // The address names only project 5, so customer 29 has to come from that project.
    expect(input).toMatchObject({ projektCode: 5, sdObjType: 'KUNDE', sdObjMemberCode: 29 })
    // A file name cannot contain every character of the subject: the colon and the slash in
    // "Einladung: 12/26" each become an underscore, which gives "Einladung_ 12_26". The pattern
    // leaves open what follows.
    expect(relations.fileContent).toMatchObject({
      templateCode: expect.any(Number),
      targetfileName: expect.stringMatching(/^Einladung_ 12_26/),
      subDirectory: 'Zeichnungen',
    })
  })

test('the last used template is suggested, even if another program has stored it', async ({ page, server }) => {
  await server('put', 'setting', {
    name: 'tnw2.t-1.letter.genericdoc.lastUsedDocTemplateId',
    value: JSON.stringify({ id: 2, body: 'Auftragsbestätigung', fileInfos: null }),
    settingType: 'PERSONAL',
    userCode: 1,
  })
  await begin(page, 'letter', 'Dokument aus Vorlage erstellen')
  await expect(page.getByRole('button', { name: 'Briefvorlage Auftragsbestätigung' })).toBeVisible()
})

test('a web page can be a document', async ({ page }) => {
  await begin(page, 'document', 'Externe Quelle verlinken')
  await expect(page.getByRole('progressbar')).toHaveCount(0)
  await field(page, 'Link').fill('handbuch.example/kf9')
  await page.getByRole('button', { name: 'Zurück' }).click()
  // Closing asks first, because a link has already been entered. "Fortfahren" stays in the form,
  // and the link must still be there when the same way is chosen again.
  await page.getByRole('button', { name: 'Schließen' }).click()
  await page.getByRole('button', { name: 'Fortfahren' }).click()
  await page.getByRole('button', { name: 'Externe Quelle verlinken' }).click()
  await expect(field(page, 'Link')).toHaveValue('handbuch.example/kf9')
  await page.keyboard.press('Enter')
  await expect(field(page, 'Link')).toHaveValue('https://handbuch.example/kf9')
  const sent = sentBy(page, 'upsertDokument')
  await save(page).click()
  expect((await sent).input.dateiPfad).toBe('https://handbuch.example/kf9')
})

test.describe('if a file cannot be uploaded', () => {
  test.use({ expectedErrors: [/could not be uploaded|Failed to load/] })

  test('the letter does not keep the previous file under the new name', async ({ page }) => {
    // The file exists only in memory, with its own name as content, so none is needed on disk.
    const choose = async (name: string) => {
      const asked = page.waitForEvent('filechooser')
      await page.getByRole('button', { name: 'Datei wählen' }).click()
      await (await asked).setFiles({ name, mimeType: 'image/png', buffer: Buffer.from(name) })
    }
    // The right to edit documents includes letters.
    await signIn(page, 'eigene@musterwerk.example', '/t-1/more/entity/letter/details/new')
    await choose('Erste.png')
    await expect(page.getByText('Erste.png')).toBeVisible()
    // Uploads fail only from here on. The first file has arrived, so there is a previous file that
    // the form could wrongly keep.
    await page.route('**/api/file**', (route) => route.abort())
    await choose('Zweite.png')
    await expect(page.getByText('„Zweite.png“ konnte nicht hochgeladen werden')).toBeVisible()
    // If the form still held the first file, this would save it under the name of the second.
    // Instead it must ask for a file.
    await save(page).click()
    await expect(page.getByText('Wählen Sie zuerst eine Datei.')).toBeVisible()
  })
})
