import type { Locator, Page } from '@playwright/test'
import lzString from 'lz-string'
import { expect, install, isInSight, listOf, shifts, signIn, storeSession, test } from './support.ts'

test.use({ viewport: { width: 1440, height: 900 } })

const widget = (page: Page, name: string) => page.getByRole('region', { name, exact: true })
const records = (page: Page, name: string) => widget(page, name).locator('[data-record]')
const arrangedAs = async (page: Page, name: string) => {
  await page.getByRole('button', { name: 'Darstellung' }).click()
  await page.getByRole('menuitemradio', { name }).or(page.getByRole('menuitem', { name })).click()
}

test('during a call, the user finds the customer, sees their records and takes a note', async ({ page }) => {
  await signIn(page, undefined, '/t-1/customers')
  await page.getByRole('combobox', { name: 'Kunden suchen' }).fill('öße')
  await page.keyboard.press('Enter')
  await expect(page.getByRole('heading', { level: 1 })).toContainText('Antriebstechnik Bößenecker')
  await expect(page).toHaveTitle(/Kunde - Antriebstechnik Bößenecker/)

  // The arrow key opens the next one.
  const notes = records(page, 'Notizen')
  await notes.nth(1).click()
  await expect(notes.nth(1)).toHaveAttribute('aria-current', 'true')
  await page.keyboard.press('ArrowDown')
  await expect(notes.nth(2)).toHaveAttribute('aria-current', 'true')
  await notes.nth(2).dblclick()
  await expect(page).toHaveURL(/customers\/1\/details\/note\/\d+$/)
  await page.goBack()

  await widget(page, 'Notizen')
    .getByRole('link', { name: /hinzufügen/ })
    .click()
  await page.getByRole('textbox', { name: 'Betreff', exact: true }).fill('Will ein Angebot')
  await page.getByRole('button', { name: 'Speichern' }).click()
  await expect(records(page, 'Notizen').filter({ hasText: 'Will ein Angebot' })).toBeVisible()
  await expect(page).toHaveURL(/customers\/1$/)
})

test('selecting a contact shows only their records', async ({ page, server }) => {
  await storeSession(page)
  await page.goto('/t-1/customers/1')
  await page.getByText('Schäfer Uwe').click()
  await expect(page).toHaveURL(/contact=\d+/)
  const code = Number(new URL(page.url()).searchParams.get('contact'))
  await expect(page.getByRole('button', { name: /^Telefon/ })).toBeVisible()
  await server('put', 'contact', { code, telefon: '0911 4711' })
  await expect(page.getByRole('button', { name: '0911 4711' })).toBeVisible()
  await widget(page, 'Notizen')
    .getByRole('link', { name: /hinzufügen/ })
    .click()
  await expect(page.getByRole('textbox', { name: 'Betreff', exact: true })).toBeVisible()
  await expect(page.getByLabel('Entfernen: Uwe Schäfer')).toBeAttached()
  await page.goBack()
  await arrangedAs(page, 'Chronologisch')
  const lines = page.locator('[data-index] [role=row]')
  await expect(lines.first()).toContainText('Uwe Schäfer')
  await expect(lines.filter({ hasText: 'Claudia Lorenz' })).toHaveCount(0)
  // Clears the selection of the contact.
  await page.getByRole('button', { name: 'Entfernen: Uwe Schäfer' }).click()
  await expect(lines.filter({ hasText: 'Claudia Lorenz' })).not.toHaveCount(0)
  // The filter offers the contacts of this company only.
  await page.getByRole('columnheader', { name: 'Ansprechpartner' }).hover()
  await page.getByRole('button', { name: 'Filter: Ansprechpartner' }).click()
  const choices = page.getByRole('listbox').getByRole('option')
  await expect(choices.filter({ hasText: 'Claudia Lorenz' })).toHaveCount(1)
  expect(await choices.count()).toBeLessThan(10)
})

test('the list behind a widget shows its records, but not those of the supplier with the same number', async ({
  page,
  server,
}) => {
  const note = { code: 900_000, titel: 'Vom Lieferanten', datum: '2099-01-01T00:00:00Z', sDObjMemberCode: 1 }
  await server('put', 'note', { ...note, sDObjType: 'LIEFERANT' })
  await signIn(page, undefined, '/t-1/customers/1')
  const latest = await records(page, 'Notizen').first().locator('[data-primary]').innerText()
  await widget(page, 'Notizen').getByRole('link', { name: 'Notizen' }).click()
  await expect(page.locator('[data-index] [role=row]').first()).toContainText(latest)

  for (const [file, name] of [
    ['suppliers/3', 'Eingangsrechnungen'],
    ['projects/4', 'Termine'],
  ] as const) {
    await page.goto(`/t-1/${file}`)
    const count = await widget(page, name).locator('header').getByText(/^\d+$/).innerText()
    await widget(page, name).getByRole('link', { name, exact: true }).click()
    await expect(page.getByRole('grid')).toHaveAttribute('aria-rowcount', count)
  }
})

test("the list behind a widget keeps the conditions of the company's layout until the user removes them", async ({
  page,
  server,
}) => {
  const draft = { code: 900_000, betreff: 'Nur ein Entwurf', art: 'ENTWURF_HTML', datum: '2099-01-01T00:00:00Z' }
  await server('put', 'eMail', { ...draft, sdObjMemberCode: 1, sdObjType: 'KUNDE' })
  await signIn(page, undefined, '/t-1/customers/1')
  const count = await widget(page, 'E-Mails').locator('header').getByText(/^\d+$/).innerText()
  await widget(page, 'E-Mails').getByRole('link', { name: 'E-Mails', exact: true }).click()
  const list = page.getByRole('grid')
  await expect(list).toHaveAttribute('aria-rowcount', count)
  await page.reload()
  await expect(list).toHaveAttribute('aria-rowcount', count)
  await page.getByRole('button', { name: 'Entfernen: Wie im Widget: E-Mails' }).click()
  await expect(list).toHaveAttribute('aria-rowcount', String(Number(count) + 1))
})

test('a record without a text has a name in its widget', async ({ page, server }) => {
  const note = { code: 900_000, titel: '', datum: '2099-01-01T00:00:00Z' }
  await server('put', 'note', { ...note, sDObjMemberCode: 1, sDObjType: 'KUNDE' })
  await signIn(page, undefined, '/t-1/customers/1')
  await expect(records(page, 'Notizen').first()).toContainText('Ohne Bezeichnung')
})

test('the list behind a widget keeps the contact', async ({ page }) => {
  await signIn(page, undefined, '/t-1/customers/1')
  await page.getByText('Schäfer Uwe').click()
  await expect(page).toHaveURL(/contact=\d+/)
  await expect(records(page, 'Angebote')).toHaveCount(1)
  await expect(records(page, 'Angebote')).toContainText(/\d,\d\d\s€/)
  await widget(page, 'Angebote').getByRole('link', { name: 'Angebote', exact: true }).click()
  await expect(page.getByRole('grid')).toHaveAttribute('aria-rowcount', '1')
})

test.describe('a link with an unknown condition', () => {
  test.use({ expectedErrors: [/The filter on "gone" cannot be sent/] })

  test('says so instead of showing all records', async ({ page }) => {
    const settings = lzString.compressToEncodedURIComponent(JSON.stringify({ filter: [{ id: 'gone', value: 'x' }] }))
    await signIn(page, undefined, `${listOf('offer')}?settings=${settings}`)
    await expect(page.getByText('Nach „gone“ lässt sich diese Liste nicht filtern.')).toBeVisible()
    await page.getByRole('button', { name: 'Alle Filter entfernen' }).click()
    await expect(page.locator('[data-index] [role=row]').first()).toBeVisible()
  })
})

test('the address of a form over the list of a customer is enough to limit the list', async ({ page }) => {
  await signIn(page, undefined, '/t-1/customers/1/entity/appointment/details/new')
  await expect(page.getByRole('tabpanel').getByRole('textbox').first()).toBeVisible()
  await page.getByRole('button', { name: 'Schließen' }).last().click()
  await expect(page).toHaveURL(/entity\/appointment$/)
  const remove = page.getByRole('button', { name: /^Entfernen: Firma: Antriebstechnik Böß/ })
  await expect(remove).toBeVisible()
  const rows = page.locator('[data-index] [role=row]')
  await expect(rows.first()).toBeVisible()
  const limited = await rows.count()
  await remove.click()
  await expect.poll(() => rows.count()).toBeGreaterThan(limited)
  await page.reload()
  await expect(rows.first()).toBeVisible()
  await expect(remove, 'the user has removed the filter').toBeHidden()
})

test('on a phone all records are also available in one list', async ({ page, server }) => {
  const photos = { notiz: 'Fotos der Anlage', datum: '2099-01-01T00:00:00Z', sdObjMemberCode: 1, sdObjType: 'KUNDE' }
  await server('put', 'document', { ...photos, code: 900_000, documentParentCode: 0 })
  await server('put', 'document', { ...photos, code: 900_001, documentParentCode: 900_000 })
  await server('put', 'visitationReport', { ...photos, code: 900_000, notiz: 'Besuch zur Abnahme' })
  await page.setViewportSize({ width: 390, height: 844 })
  await storeSession(page)
  await page.goto('/t-1/customers/1')
  await page.getByRole('button', { name: 'Optionen' }).click()
  await page.getByRole('menuitem', { name: 'Chronologisch' }).click()
  const lineOf = (text: string) => page.locator('[data-index] [role=row]', { hasText: text })
  await expect(lineOf('Montage Technikum'), 'an appointment with several participants').toHaveCount(1)
  await expect(lineOf('Fotos der Anlage'), 'a document with several files').toHaveCount(1)
  await lineOf('Besuch zur Abnahme').click()
  await expect(page, 'a record without a preview opens its form').toHaveURL(/details\/visitationReport\/\d/)
  await page.goBack()
  const line = lineOf('Energieverbrauch gemessen')
  for (const _ of ['once', 'again']) {
    await line.click()
    await expect(page.getByRole('dialog').getByText('Förderantrag ist damit möglich')).toBeVisible()
    await page.goBack()
    await expect(line).toBeInViewport()
  }

  const postIt = { __typename: 'PostIt', code: 900_000, body: 'Tor 3 ist zu\n'.repeat(9), userCode: 2 }
  await server('put', 'customer', { code: 1, name: 'Hausverwaltung und Partner '.repeat(9), postIt })
  await page.setViewportSize({ width: 667, height: 375 })
  await expect(page.getByRole('region', { name: 'Gelber Zettel' })).toBeVisible()
  const add = page.getByRole('button', { name: 'Neu', exact: true })
  await expect.poll(() => add.evaluate(isInSight), 'neither a long name nor the note hides the buttons').toBe(true)
})

test('the list of all records keeps its filters', async ({ page }) => {
  await signIn(page, undefined, '/t-1/customers/1')
  await arrangedAs(page, 'Chronologisch')
  const today = page.getByRole('button', { name: 'Heute', exact: true })
  const openFilter = async () => {
    await page.getByRole('columnheader', { name: 'Datum' }).hover()
    await page.getByRole('button', { name: 'Filter: Datum' }).click()
  }
  await openFilter()
  await today.click()
  await page.reload()
  await openFilter()
  await expect(today).toHaveAttribute('aria-pressed', 'true')
})

test('Escape closes the preview first, then the customer', async ({ page }) => {
  await signIn(page, undefined, '/t-1/customers/1')
  const [note] = [records(page, 'Notizen').first()]
  await note.click()
  await expect(note).toHaveAttribute('aria-current', 'true')
  await page.keyboard.press('Escape')
  await expect(note).not.toHaveAttribute('aria-current')
  await expect(page).toHaveURL(/customers\/1$/)
  await page.keyboard.press('Escape')
  await expect(page).toHaveURL(/customers$/)
})

test('on a phone a list leads to the customer, and a form back to the preview', async ({ page }) => {
  await page.setViewportSize({ width: 390, height: 844 })
  await signIn(page)
  const preview = page.getByRole('dialog', { name: 'Vorschau' })
  await page.getByRole('row', { name: /Andreas Busch/ }).click()
  for (const way of ['Back', 'Close', 'Back after turning']) {
    await preview.getByRole('link', { name: 'Bearbeiten' }).click()
    await expect(page).toHaveURL(/details\/customer\/\d+|details\/\d+/)
    await expect(page.getByRole('textbox', { name: 'Straße' })).toBeVisible()
    if (way === 'Back after turning') {
      await page.setViewportSize({ width: 844, height: 390 })
      await page.setViewportSize({ width: 390, height: 844 })
    }
    if (way === 'Close') await page.getByRole('button', { name: 'Schließen' }).click()
    else await page.goBack()
    await expect(page).not.toHaveURL(/details/)
    await expect(preview.getByRole('heading', { name: /Andreas Busch/ })).toBeVisible()
  }
  await preview.getByRole('link', { name: 'Öffnen' }).click()
  await expect(page).toHaveURL(/customers\/\d+$/)
  await page.goBack()
  await expect(preview).toBeVisible()

  await page.goto(listOf('project'))
  await page.locator('[data-index="0"] [role=row]').click()
  await preview.getByRole('link', { name: 'Öffnen' }).click()
  await expect(page).toHaveURL(/projects\/\d+$/)
})

test('turning a phone keeps the tabs of a form, the rows of a list and the number of a customer', async ({ page }) => {
  await page.setViewportSize({ width: 390, height: 844 })
  await signIn(page, undefined, '/t-1/more/entity/offer/details/1')
  const tab = page.getByRole('tab')
  const history = page.getByRole('tab', { name: 'Historie' })
  await expect(history).toBeAttached()
  const count = await tab.count()
  await page.setViewportSize({ width: 844, height: 390 })
  await expect(tab).toHaveCount(count)
  await expect(history).toBeAttached()
  // The tabs scroll away with the fields, the button that saves stays.
  await page.mouse.move(400, 200)
  await expect(async () => {
    await page.mouse.wheel(0, 400)
    await expect(history).not.toBeInViewport({ timeout: 500 })
  }).toPass()
  await expect(page.getByRole('button', { name: 'Speichern' })).toBeInViewport({ ratio: 1 })

  await page.goto(listOf('customer'))
  await expect(page.locator('[data-index="6"]')).toBeInViewport({ ratio: 1 })

  await page.goto('/t-1/customers/1')
  await expect(page.getByRole('button', { name: /09122 6410/ })).toBeVisible()
})

test("on a phone the browser's Back leads from the details and from a contact to the page of the customer", async ({
  page,
  server,
}) => {
  await page.setViewportSize({ width: 390, height: 844 })
  await signIn(page)
  await page.goto('/t-1/customers/1')
  const heading = (name: string) => page.getByRole('heading', { level: 1, name })
  for (const way of ['Back', 'arrow']) {
    await page.getByRole('button', { name: 'Stammdaten' }).click()
    await expect(heading('Stammdaten')).toBeVisible()
    // Back first closes a form that is open over this view.
    await page.getByRole('button', { name: 'Optionen' }).click()
    await page.getByRole('menuitem', { name: 'Bearbeiten' }).click()
    await expect(page).toHaveURL(/details\/customer\/1/)
    await page.goBack()
    await expect(heading('Stammdaten')).toBeVisible()
    if (way === 'Back') await page.goBack()
    else await page.getByRole('button', { name: 'Zurück' }).click()
    await expect(heading('Kunden')).toBeVisible()
    await expect(page).toHaveURL(/customers\/1$/)
  }
  // The clicked number can be dialled before the others are loaded.
  await server('fault', { on: 'GetTelephoneNumbers', delay: 15_000 })
  await page.getByRole('button', { name: /09122 6410/ }).click()
  await expect(page.getByRole('dialog').getByRole('link', { name: /09122 6410/ })).toBeVisible()
  await page.keyboard.press('Escape')
  const people = page.getByRole('button', { name: /^Ansprechpartner \d/ })
  await people.hover()
  await page.mouse.wheel(0, 50)
  await expect(page.getByRole('button', { name: 'Stammdaten' })).not.toBeInViewport()
  await people.click()
  await page
    .getByRole('dialog', { name: /^Ansprechpartner/ })
    .getByRole('option')
    .first()
    .click()
  await expect(page).toHaveURL(/contact=/)
  await expect(page.getByRole('link', { name: /@/ }).first(), 'a contact opens at its top').toBeInViewport({ ratio: 1 })
  await page.goBack()
  await expect(people).toBeVisible()
  await page.goBack()
  await expect(page).toHaveURL(/entity\/customer$/)
})

test('a record opens for users who may own it, and a user without rights sees a message', async ({
  browser,
  baseURL,
}) => {
  const openNote = async (user: string) => {
    const page = await browser.newPage({ baseURL })
    await signIn(page, `${user}@musterwerk.example`, '/t-1/customers/1')
    await records(page, 'Notizen').first().dblclick()
    return page
  }
  await expect(await openNote('eigene')).toHaveURL(/details\/note/)
  const refused = await openNote('nur-lesen')
  await expect(refused.getByText(/^Ihnen fehlt das Recht zum Bearbeiten: Notiz/)).toBeVisible()
  await expect(refused.getByText('Sie haben nicht das Recht, hier zu kommentieren.')).toBeVisible()
  await expect(refused).not.toHaveURL(/details/)
  await refused.keyboard.press('Escape')
  await expect(refused.getByRole('button', { name: 'Beziehung hinzufügen' })).toBeDisabled()
  await expect(refused.getByRole('button', { name: 'Gelber Zettel' })).toBeDisabled()
})

test('all users see the yellow note until one of them deletes it', async ({ page, server }) => {
  await storeSession(page)
  await page.goto('/t-1/customers/1')
  await page.getByRole('button', { name: 'Gelber Zettel' }).click()
  const note = page.getByRole('region', { name: 'Gelber Zettel' })
  await note.getByRole('textbox').fill('Tor 3 ist ab 14 Uhr zu')
  await note.getByRole('button', { name: 'Schließen' }).click()
  const unsaved = page.getByRole('dialog', { name: 'Nicht gespeicherte Änderungen' })
  await unsaved.getByRole('button', { name: 'Fortfahren' }).click()
  await page.getByRole('link', { name: 'Home' }).click()
  await unsaved.getByRole('button', { name: 'Fortfahren' }).click()
  await expect(page).toHaveURL(/customers\/1$/)
  await page.getByRole('button', { name: 'Notiz', exact: true }).first().press('Enter')
  await expect(page.getByRole('dialog', { name: 'Notiz' }), 'a form over the page does not ask').toBeVisible()
  await page.keyboard.press('Escape')
  await note.getByRole('button', { name: 'Speichern' }).click()
  await expect(note.getByText('Tor 3 ist ab 14 Uhr zu')).toBeVisible()
  await expect(note).toContainText('Daniela Huber')

  const size = page.viewportSize()!
  await page.setViewportSize({ width: 390, height: 844 })
  await page.getByRole('link', { name: /^Rechnungen/ }).click()
  await expect(page, 'the page scrolls until its last link is above the note').toHaveURL(/invoice/)
  await page.goBack()
  await note.getByRole('button', { name: 'Schließen' }).click()
  await page.getByRole('link', { name: /^Rechnungen/ }).click()
  await page.goBack()
  await expect(page.getByRole('link', { name: /^Rechnungen/ })).toBeVisible()
  await expect(note, 'a closed note stays closed').toHaveCount(0)
  await page.setViewportSize(size)
  await page.getByRole('button', { name: 'Gelber Zettel' }).click()

  // A colleague saves another text while the user is editing.
  await note.getByRole('button', { name: 'Bearbeiten' }).click()
  await note.getByRole('textbox').fill('Tor 3 ist wieder offen')
  const theirs = { __typename: 'PostIt', code: 900_000, body: 'Tor 4 ist zu', userCode: 2 }
  await server('put', 'customer', { code: 1, postIt: { ...theirs, datum: '2026-01-15T09:00:00Z' } })
  const question = page.getByRole('dialog', { name: /von jemand anderem geändert/ })
  await note.getByRole('textbox').press('Control+Enter')
  await question.getByRole('button', { name: 'Abbrechen' }).click()
  await expect(note.getByRole('textbox')).toHaveValue('Tor 3 ist wieder offen')
  await note.getByRole('button', { name: 'Speichern' }).click()
  await question.getByRole('button', { name: 'Speichern' }).click()
  await expect(note.getByText('Tor 3 ist wieder offen')).toBeVisible()
  // The name appears when the text is stored.
  await expect(note).toContainText('Daniela Huber')

  await page.reload()
  await expect(note).toContainText('Tor 3')
  const { x: left, y: top } = (await note.boundingBox())!
  await page.mouse.move(left + 50, top + 20)
  await page.mouse.down()
  await page.mouse.move(left - 3000, top + 60, { steps: 3 })
  await page.mouse.up()
  await expect.poll(async () => (await note.boundingBox())!.x).toBe(0)

  await note.getByRole('button', { name: 'Löschen' }).click()
  await page.getByRole('dialog').getByRole('button', { name: 'Löschen' }).click()
  await expect(note).toBeHidden()
  await page.reload()
  await expect(widget(page, 'Notizen')).toBeVisible()
  await expect(note).toBeHidden()
})

test('a closed or open yellow note has no effect on the next customer', async ({ page, server }) => {
  await storeSession(page)
  for (const code of [1, 2])
    await server('put', 'customer', {
      code,
      postIt: { __typename: 'PostIt', code, userCode: 2, body: `Zettel ${code}` },
    })
  await page.goto('/t-1/customers/1?ids=1&ids=2&ids=3')
  const note = page.getByRole('region', { name: 'Gelber Zettel' })
  const next = page.getByRole('button', { name: 'Weiter', exact: true })
  await note.getByRole('button', { name: 'Schließen' }).click()
  await next.click()
  await expect(note).toContainText('Zettel 2')
  await note.getByRole('button', { name: 'Schließen' }).click()
  await page.getByRole('button', { name: 'Gelber Zettel' }).click()
  await expect(note).toContainText('Zettel 2')
  await next.click()
  await expect(widget(page, 'Notizen')).toBeVisible()
  await expect(note).toHaveCount(0)
})

test('files dropped on a customer become a document or a mail to them', async ({ page }) => {
  await signIn(page, undefined, '/t-1/customers/1')
  const drag = (target: Locator, type: string) =>
    target.evaluate((element, type) => {
      const dataTransfer = new DataTransfer()
      for (const name of ['skizze', 'maße'])
        dataTransfer.items.add(new File([name], `${name}.txt`, { type: 'text/plain' }))
      element.dispatchEvent(new DragEvent(type, { bubbles: true, cancelable: true, dataTransfer }))
    }, type)
  const dropOn = async (name: string) => {
    await drag(widget(page, 'Notizen'), 'dragenter')
    const zone = page.getByRole('heading', { name })
    await drag(zone, 'dragover')
    await drag(zone, 'drop')
  }
  await dropOn('Dokument zuordnen')
  for (const file of ['skizze.txt', 'maße.txt']) await expect(page.getByRole('dialog').getByText(file)).toBeVisible()
  await page.getByRole('button', { name: 'Speichern' }).click()
  await expect(page.getByRole('dialog')).toHaveCount(0)

  await dropOn('Per E-Mail versenden')
  await expect(page).toHaveURL(/customers\/1\/details\/eMail\/new\?/)
  await expect(page.getByRole('list', { name: 'Anhänge' }).getByText('skizze')).toBeVisible()
})

test('an offer dropped on the orders is converted', async ({ page }) => {
  await signIn(page, undefined, '/t-1/customers/1')
  const offer = await records(page, 'Angebote').first().locator('[data-primary]').innerText()
  await records(page, 'Angebote').first().dragTo(widget(page, 'Aufträge'))
  await page.getByRole('dialog').getByRole('button', { name: 'Umwandeln' }).click()
  await expect(records(page, 'Aufträge').first()).toContainText(offer)
})

test('an offer dropped again while the server is converting it becomes one order', async ({ page, server }) => {
  await signIn(page, undefined, '/t-1/customers/1')
  const drop = () => records(page, 'Angebote').first().dragTo(widget(page, 'Aufträge'))
  const answered = page.waitForResponse((response) => !!response.request().postData()?.includes('convertBzObject('))
  await server('fault', { on: 'convertBzObject', delay: 4000 })
  await drop()
  await page.getByRole('dialog').getByRole('button', { name: 'Umwandeln' }).click()
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await drop()
  await answered
  // A question could now be confirmed and would create a second order.
  await expect(page.getByRole('dialog')).toHaveCount(0)
})

test('an offer that a colleague converts during the question does not become a second order unseen', async ({
  page,
  server,
}) => {
  await signIn(page, undefined, '/t-1/customers/1')
  const offer = records(page, 'Angebote').first()
  const id = Number(await offer.getAttribute('data-record'))
  await server('put', 'offer', { code: id, abgeschlossen: false })
  let sent = 0
  page.on('request', (request) => void (sent += Number(!!request.postData()?.includes('convertBzObject('))))
  await offer.dragTo(widget(page, 'Aufträge'))
  const question = page.getByRole('dialog', { name: 'Beleg umwandeln' })
  await expect(question).toContainText('wirklich umwandeln')
  await server('put', 'offer', { code: id, abgeschlossen: true })
  await question.getByRole('button', { name: 'Umwandeln' }).click()
  await expect(question).toContainText('vielleicht schon umgewandelt')
  await question.getByRole('button', { name: 'Abbrechen' }).click()
  await expect(question).toHaveCount(0)
  expect(sent).toBe(0)
})

test('the page of a deleted customer closes', async ({ page, server }) => {
  await server('put', 'customer', { code: 900_000, name: 'Versehen GmbH' })
  await signIn(page, undefined, '/t-1/customers/900000')
  await page.getByRole('heading', { level: 1 }).getByRole('link').click()
  await page.getByRole('button', { name: 'Weitere Optionen' }).click()
  await page.getByRole('menuitem', { name: 'Löschen' }).click()
  await page.getByRole('dialog').getByRole('button', { name: 'Löschen' }).click()
  await expect(page).toHaveURL(/t-1\/customers$/)

  await server('put', 'customer', { code: 900_001, name: 'Doppelt GmbH' })
  await page.goto('/t-1/customers/900001')
  await expect(page.getByRole('heading', { level: 1 })).toContainText('Doppelt')
  // Another user deletes the customer.
  await server('remove', 'customer', 900_001)
  await expect(page.getByText('Dieser Datensatz wurde gelöscht')).toBeVisible()
  await expect(page).toHaveURL(/t-1\/customers$/)
})

test('records that get another customer and deleted ones are no longer selected', async ({ page }) => {
  await storeSession(page)
  await page.goto('/t-1/customers/1')
  const dialog = page.getByRole('dialog')
  const people = widget(page, 'Ansprechpartner')
  await records(page, 'Notizen').first().click()
  await page.getByRole('button', { name: /^Kunde Antriebstechnik/ }).click()
  await page.keyboard.type('Bäckerei')
  await page.keyboard.press('Enter')
  // The preview gives way to the details of the customer.
  await expect(people).toBeVisible()

  await records(page, 'Notizen').first().dblclick()
  await page.getByRole('button', { name: 'Weitere Optionen' }).click()
  await page.getByRole('menuitem', { name: 'Löschen' }).click()
  await dialog.getByRole('button', { name: 'Löschen' }).click()
  await people.getByText('Schäfer Uwe').click()
  const chosen = page.getByRole('button', { name: /^Entfernen:/ })
  await expect(chosen).toHaveAccessibleName(/Uwe Schäfer/)

  await page.getByRole('heading', { level: 1 }).getByRole('link').click()
  await page.getByRole('tab', { name: 'Ansprechpartner' }).click()
  await dialog.getByRole('row', { name: /Schäfer/ }).click()
  await dialog.getByRole('button', { name: 'Löschen' }).click()
  await page.getByRole('dialog', { name: 'Hinweis' }).getByRole('button', { name: 'Löschen' }).click()
  await expect(dialog.getByRole('row', { name: /Schäfer/ })).toHaveCount(0)
  await page.goBack()
  // The address can still contain the contact.
  await expect(people).toBeVisible()
  await expect(chosen).toHaveCount(0)
})

test('a slow server does not look like a customer without records', async ({ page, server }) => {
  await signIn(page, undefined, '/t-1/customers')
  await server('fault', { on: 'GetWidget', delay: 4000, times: 100 })
  await server('fault', { on: 'getKunden', delay: 2000, times: 2 })
  await page.getByRole('combobox', { name: 'Kunden suchen' }).fill('gibt es nicht')
  const nothing = page.getByText('Nichts gefunden')
  await expect(page.locator('i:visible').first()).toBeVisible()
  await expect(nothing).toHaveCount(0)
  await expect(nothing).toBeVisible()

  await server('put', 'customer', { code: 900_000, name: 'Ganz neu GmbH' })
  await page.goto('/t-1/customers/900000')
  const notes = widget(page, 'Notizen')
  await expect(notes).toHaveAttribute('aria-busy', 'true')
  await expect(notes.locator('i').first()).toBeVisible()
  const none = notes.getByText('Keine Einträge vorhanden.')
  await expect(none).toHaveCount(0)
  await expect(none).toBeVisible()
  expect(Math.max(0, ...(await shifts(page))), 'the cards have their place before they are loaded').toBeLessThan(100)
})

test('while the server is slow, bars stand for everything that is not known yet', async ({ page, server }) => {
  await signIn(page, undefined, '/t-1/customers')
  await page.getByRole('combobox', { name: 'Kunden suchen' }).fill('öße')
  await expect(page.getByRole('option', { name: /^Antriebstechnik Böß/ })).toBeVisible()
  await server('fault', { delay: 2000, times: 1e6 })
  await page.keyboard.press('Enter')
  await expect(page.getByRole('heading', { level: 1 })).toContainText('Bößenecker')
  const panel = page.getByRole('region', { name: 'Vorschau' })
  await expect(panel.getByRole('progressbar')).toBeVisible()
  const colours = await page
    .locator('main i')
    .evaluateAll((bars) => [...new Set(bars.map((bar) => getComputedStyle(bar).backgroundColor))])
  expect(colours, 'all parts load in the same look').toHaveLength(1)
  await server('clearFaults')
  await expect(records(page, 'Notizen')).toHaveCount(4)
  await expect(panel.getByRole('progressbar')).toHaveCount(0)
})

test.describe('if the company cannot be loaded', () => {
  test.use({ expectedErrors: [/503|Network error/] })

  test('a new mail to it waits instead of opening without recipients', async ({ page, server }) => {
    await server('fault', { on: 'getKunden', status: 503, times: 100 })
    await signIn(page, undefined, '/t-1/customers/1/details/eMail/new?template=customer:1')
    const form = page.getByRole('dialog')
    const tryAgain = form.getByRole('button', { name: 'Erneut versuchen' })
    await expect(tryAgain).toBeVisible()
    await server('clearFaults')
    await tryAgain.click()
    await expect(form.getByRole('button', { name: /^Kunde.*Antriebstechnik Böß/ })).toBeVisible()
  })
})

test.describe('if the server does not answer', () => {
  test.use({ expectedErrors: [/Network error|GraphQL error|Failed to load resource/] })

  const messages = (page: Page) => page.getByRole('main').getByText(/konnten? nicht geladen werden/)
  const tryAgain = (page: Page) => page.getByRole('button', { name: 'Erneut versuchen' })

  test('the page of a customer says so once, keeps the name, and one button loads everything', async ({
    page,
    server,
  }) => {
    await signIn(page, undefined, '/t-1/customers')
    await page.getByRole('combobox', { name: 'Kunden suchen' }).fill('öße')
    await expect(page.getByRole('option', { name: /^Antriebstechnik Böß/ })).toBeVisible()
    await server('fault', { status: 500, times: 1e6 })
    await page.keyboard.press('Enter')
    await expect(messages(page)).toContainText('Einige Daten konnten nicht geladen werden.')
    await expect(page.getByRole('heading', { level: 1 })).toContainText('Bößenecker')
    await expect(widget(page, 'Notizen').getByRole('img', { name: 'Nicht geladen' })).toBeVisible()
    await expect(tryAgain(page)).toHaveCount(1)
    await server('clearFaults')
    await tryAgain(page).click()
    await expect(records(page, 'Notizen')).toHaveCount(4)
    await expect(widget(page, 'Ansprechpartner')).toContainText('Schäfer')
    await expect(messages(page)).toHaveCount(0)
  })

  test('a card that fails alone says so itself', async ({ page, server }) => {
    await server('fault', { on: 'getNotizen', code: 'UNKNOWN' })
    await signIn(page, undefined, '/t-1/customers/1')
    await expect(widget(page, 'Notizen').getByRole('alert')).toContainText('Die Liste konnte nicht geladen werden.')
    await expect(messages(page)).toHaveCount(1)
    await tryAgain(page).click()
    await expect(records(page, 'Notizen')).toHaveCount(4)
  })

  test('the data of another record is never shown', async ({ page, server }) => {
    await signIn(page, undefined, '/t-1/customers/1')
    await page.getByText('Schäfer Uwe').click()
    const chosen = page.getByRole('button', { name: 'Uwe Schäfer', exact: true })
    await expect(chosen).toBeVisible()
    await server('fault', { on: 'GetContactOfPanel', status: 500 })
    await chosen.click()
    await page.getByRole('option', { name: /Lorenz/ }).click()
    await expect(page.getByText('Der Datensatz konnte nicht geladen werden')).toBeVisible()
    await expect(chosen).toHaveCount(0)
  })
})

test('the address of a company opens the map of the installation, if it has one', async ({ page, context }) => {
  await signIn(page, undefined, '/t-1/customers/1')
  const address = page.getByRole('link', { name: /Nördlinger Str/ })
  await expect(page.getByText(/Nördlinger Str/).first()).toBeVisible()
  await expect(address, 'without a map').toHaveCount(0)
  await install(context, { mapAddress: 'https://karten.example/suche' })
  await page.reload()
  await expect(address).toHaveAttribute('href', /^https:\/\/karten\.example\/suche\?q=N.*Schwabach$/)
})

test('a company that does not exist shows a message, and the search does not redirect to it', async ({ page }) => {
  await signIn(page, undefined, '/t-1/customers/987654')
  await expect(page.getByText('Diesen Datensatz gibt es nicht mehr.')).toBeVisible()
  await expect(widget(page, 'Notizen')).toHaveCount(0)
  await page.getByRole('link', { name: 'Control Center' }).click()
  await page.getByRole('link', { name: 'Kunden', exact: true }).first().click()
  await expect(page.getByRole('combobox', { name: 'Kunden suchen' })).toBeVisible()
})

test('a narrow desktop shows the actions of the customer, and its name while a record is open', async ({ page }) => {
  await page.setViewportSize({ width: 1100, height: 800 })
  await signIn(page, undefined, '/t-1/customers/1')
  for (const action of ['Darstellung', 'Gelber Zettel', 'Bearbeiten'])
    await expect(page.getByRole('main').getByRole('button', { name: action }).first()).toBeVisible()
  await records(page, 'Notizen').first().click()
  await expect(page.getByRole('heading', { level: 1 })).toContainText('Antriebstechnik Bößenecker')
})

test('the last opened companies include those opened from elsewhere', async ({ page }) => {
  await signIn(page, undefined, '/t-1/customers/1')
  await expect(page.getByRole('heading', { level: 1 })).toContainText('Antriebstechnik Bößenecker')
  await page.keyboard.press('Escape')
  await expect(page).toHaveURL(/customers$/)
  await expect(page.getByText('Zuletzt geöffnet')).toBeVisible()
  await expect(page.getByRole('link', { name: /10001$/ })).toBeVisible()
})
