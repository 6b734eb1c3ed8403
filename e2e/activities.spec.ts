import type { Locator, Page } from '@playwright/test'
import { expect, listOf, sentBy, signIn, storeSession, test } from './support.ts'
import { saveForm } from './wholeForm.ts'

test.use({ viewport: { width: 1440, height: 900 } })

const field = (page: Page | Locator, name: string | RegExp) => page.getByRole('textbox', { name, exact: true })
const save = (page: Page) => page.getByRole('button', { name: 'Speichern' })

test('the user calls a contact and takes a note during the call', async ({ page }) => {
  await signIn(page, undefined, '/t-1/more/entity/note/details/1')
  await page.getByRole('button', { name: /^Kontakt/ }).hover()
  await page.getByRole('button', { name: 'Anrufen' }).click()
  const dialog = page.getByRole('dialog', { name: /anrufen/ })
  await dialog.getByRole('checkbox').check()
  // Prevents the browser from opening the phone link.
  await page.evaluate(() => document.addEventListener('click', (event) => event.preventDefault(), { once: true }))
  await dialog.getByRole('link').first().click()

  await field(page, 'Betreff').last().fill('Maschine steht')
  const sent = sentBy(page, 'upsertTelefonat')
  await save(page).last().click()
  const { input } = await sent
  expect(input).toMatchObject({ titel: 'Maschine steht', sDObjMemberCode: expect.any(Number) })
  expect(input.ansprechpartnerCode).toBeGreaterThan(0)

  const section = input.sDObjType === 'KUNDE' ? 'customers' : 'suppliers'
  await page.goto(`/t-1/${section}`)
  const last = page.getByRole('main').getByRole('link').first()
  await expect(last, 'the company of a new record is in the search history').toHaveAttribute(
    'href',
    `/t-1/${section}/${input.sDObjMemberCode}`,
  )
})

test('a task keeps its dates consistent and adds its topic to the title', async ({ page }) => {
  await signIn(page, undefined, '/t-1/more/entity/task/details/new')
  await field(page, 'Betreff').fill('Rückruf')
  await field(page, 'Betreff').press('Enter')
  const [start, due] = [field(page, 'Beginn'), field(page, 'Fällig')]
  await start.focus()
  await page.keyboard.type('24122040\t')
  await expect(due).toHaveValue('24.12.2040')
  await due.focus()
  await page.keyboard.type('01122040\t')
  await expect(start).toHaveValue('01.12.2040')

  await page.getByRole('button', { name: 'Kategorie' }).click()
  await page.getByRole('option').first().click()
  await expect(field(page, 'Betreff')).toHaveValue(/^Rückruf \| \S/)
  await page.getByRole('button', { name: /^Priorität/ }).click()
  await page.getByRole('option', { name: 'Hoch' }).click()
  await field(page, 'Zeitschätzung').fill('4')

  const sent = sentBy(page, 'upsertAufgabe')
  await save(page).click()
  const { input, relations } = await sent
  expect(input).toMatchObject({ status: 'OFFEN', prioritaet: 12, zeitbedarf: 0.5 })
  expect(relations.topic.set).toBeGreaterThan(0)
})

test('a ticket is linked to one order or service contract, keeps its checklist, and calls its contact', async ({
  page,
}) => {
  await signIn(page, undefined, '/t-1/more/entity/ticket/details/new?template=customer:1')
  await field(page, 'Titel').fill('Maschine steht')
  await expect(page.getByText('Checkliste', { exact: true })).toHaveCount(1)
  // Letters that are typed on the tab of a text or on a button of its toolbar are added to the text.
  await expect(field(page, 'Problembeschreibung')).toBeVisible()
  await page.getByRole('button', { name: /^Bearbeiter 2/ }).focus()
  await page.keyboard.press('Tab')
  await page.keyboard.type('Druck < 5 bar & kein Strom')
  for (const key of ['Shift+Tab', 'Shift+Tab', 'ArrowRight']) await page.keyboard.press(key)
  await page.keyboard.type('Dichtung > 3')
  await page.keyboard.press('Shift+Tab')
  await expect(page.getByRole('button', { name: 'Rückgängig' })).toBeFocused()
  await page.keyboard.type('0 mm')
  await page.keyboard.press('Tab')
  await expect(page.getByRole('button', { name: /^Kunde/ })).toBeFocused()
  for (const key of ['Shift+Tab', 'Shift+Tab', 'Shift+Tab', 'Tab']) await page.keyboard.press(key)
  await expect(field(page, 'Lösung'), 'Tab passes the toolbar').toBeFocused()
  await page.getByRole('button', { name: /^Priorität/ }).click()
  await page.getByRole('option', { name: 'Hoch' }).click()
  await page.getByRole('button', { name: 'Auftrag/Abo-Vertrag' }).click()
  await page.getByRole('option').first().click()
  await page.getByRole('button', { name: 'Position' }).click()
  await expect(page.getByText('Einheit')).toBeVisible()
  // Titles and sums are disabled, because a ticket can only refer to an article.
  await page.getByRole('option', { disabled: false }).first().click()
  await page.getByRole('checkbox').first().check()
  const sent = sentBy(page, 'upsertTicket')
  await save(page).click()
  const { input, relations } = await sent
  expect(input).toMatchObject({ titel: 'Maschine steht', prioritaet: 1, bZObjType: 'AUFTRAG', sDObjMemberCode: 1 })
  expect(input.positionCode).toBeGreaterThan(0)
  expect(relations.checklistMarks.check).toHaveLength(1)
  await expect(page.getByRole('dialog')).toHaveCount(0)

  await page
    .getByRole('row', { name: /Maschine steht/ })
    .first()
    .dblclick()
  await expect(page.getByRole('complementary', { name: 'Historie' })).toBeVisible()
  await expect(field(page, 'Problembeschreibung')).toHaveText('Druck < 5 bar & kein Strom')
  await page.getByRole('tab', { name: 'Lösung' }).click()
  await expect(field(page, 'Lösung')).toHaveText('Dichtung > 30 mm')
  await expect(page.getByRole('checkbox', { checked: true })).toHaveCount(1)
  await expect(page.getByRole('button', { name: /^Position ./ })).toBeVisible()
  await page.getByRole('button', { name: /^Auftrag/ }).click()
  await page.getByRole('tab', { name: 'Abo-Vertrag' }).click()
  await page.getByRole('option').filter({ hasText: 'WV-' }).first().click()
  const changed = sentBy(page, 'upsertTicket')
  await save(page).click()
  expect((await changed).input).toMatchObject({
    bZObjMemberCode: 0,
    positionCode: 0,
    wartungsobjektCode: expect.any(Number),
  })
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await page
    .getByRole('row', { name: /Maschine steht/ })
    .first()
    .dblclick()
  await expect(page.getByRole('button', { name: /^Abo-Vertrag.WV-/ })).toBeVisible()
  await page.getByRole('button', { name: 'Anrufen' }).last().click()
  await page.getByRole('button', { name: 'Daniela Huber' }).click()
  await expect(
    page
      .getByRole('dialog', { name: /Daniela Huber/ })
      .getByRole('link')
      .first(),
  ).toHaveAttribute('href', /^tel:/)
})

test('the ticket of a supplier offers no orders of the customer with the same number', async ({ page }) => {
  await storeSession(page)
  const offered = async (partner: string) => {
    await page.goto(`/t-1/more/entity/ticket/details/new?template=${partner}`)
    await page.getByRole('button', { name: 'Auftrag/Abo-Vertrag' }).click()
    return { papers: page.getByRole('option'), none: page.getByText('Nichts gefunden') }
  }
  for (const [partner, hasSome] of [
    ['customer:1', true],
    ['supplier:1', false],
  ] as const) {
    const { papers, none } = await offered(partner)
    await expect(hasSome ? papers.first() : none).toBeVisible()
    await page.getByRole('tab', { name: 'Abo-Vertrag' }).click()
    await expect(hasSome ? papers.filter({ hasText: 'WV-' }).first() : none).toBeVisible()
  }
})

test('the probability, the rating and the status of a sales opportunity stay consistent', async ({ page }) => {
  await signIn(page, undefined, '/t-1/more/entity/salesOpportunities/details/new?template=customer:1')
  await field(page, 'Bezeichnung').fill('Förderband Halle 3')
  const status = page.getByRole('button', { name: /^Status/ })
  const chances = field(page, 'Bewertung')
  await field(page, /^Erwarteter Umsatz/).fill('500')
  await chances.fill('37')
  await chances.press('Tab')
  await expect(chances).toHaveValue('40')
  await chances.press('ArrowUp')
  await expect(chances).toHaveValue('50')
  await chances.press('ArrowDown')
  await expect(field(page, 'Bewertet')).toHaveValue('200,-')
  const rate = async (name: string) => {
    await page.getByRole('button', { name: /^Bewertungsstatus/ }).click()
    await page.keyboard.type('75')
    await page.getByRole('option', { name }).click()
  }
  // Selecting a rating replaces a typed probability.
  await rate('75 % - Verhandlung')
  await chances.fill('60')
  await rate('75 % - Verhandlung')
  await chances.press('Tab')
  await expect(chances).toHaveValue('75')
  // A corrected typing error does not remove the rating.
  await chances.fill('7')
  await expect(page.getByRole('button', { name: /^Bewertungsstatus.*Verhandlung/ })).toHaveCount(0)
  await chances.fill('75')
  await chances.press('Tab')
  await expect(page.getByRole('button', { name: /^Bewertungsstatus.*Verhandlung/ })).toBeVisible()
  await chances.fill('')
  await chances.press('Tab')
  await expect(page.getByRole('button', { name: /^Status\s*Verloren/ })).toBeVisible()
  await status.click()
  await page.getByRole('option', { name: /Auftrag/ }).click()
  await expect(chances).toHaveValue('100')
  const sent = sentBy(page, 'upsertVerkaufschance')
  await save(page).click()
  expect((await sent).input).toMatchObject({
    name: 'Förderband Halle 3',
    sDObjMemberCode: 1,
    wahrscheinlichkeitProzent: 100,
    status: 'CONVERTED_TO_ORDER',
    waehrungCode: 1,
  })
})

test('Enter does not save a new record, but Ctrl+Enter does, from any field', async ({ page }) => {
  const sent: string[] = []
  page.on('request', (request) => sent.push(...(request.postData()?.match(/upsertTicket(?=\()/g) ?? [])))
  await signIn(page, undefined, listOf('ticket'))
  let load = () => {}
  const typed = new Promise<void>((resolve) => (load = resolve))
  await page.route(/\/TicketMask-.*\.js$/, (route) => typed.then(() => route.continue()))
  await page.getByRole('link', { name: 'Neu', exact: true }).click()
  await expect(page.getByRole('dialog')).toBeVisible()
  // The form is still loading.
  await page.keyboard.type('Pumpe steht')
  load()
  await expect(field(page, 'Titel')).toHaveValue('Pumpe steht')
  await field(page, 'Titel').press('Enter')
  await field(page, 'Wiedervorlage').press('Enter')
  await field(page, 'Gewinn').fill('1200')
  await field(page, 'Gewinn').press('Enter')
  await field(page, 'Problembeschreibung').click()
  await page.keyboard.type('Seit heute')
  expect(sent).toEqual([])
  const ticket = sentBy(page, 'upsertTicket')
  await page.keyboard.press('Control+Enter')
  expect((await ticket).input).toMatchObject({
    titel: 'Pumpe steht',
    ertrag: 1200,
    problembeschreibung: expect.stringMatching(/Seit heute(<\/\w+>)*$/),
  })
  await expect(page.getByRole('dialog')).toHaveCount(0)
})

test("a colleague's travel receipt stays in their report", async ({ page, server }) => {
  await server('put', 'travelReceipts', { code: 5, reisekostenabrechnungcode: 900 })
  await server('put', 'travelExpenses', { code: 900, sDObjType: 'LIEFERANT', sDObjmemberCode: 3 })
  await signIn(page, undefined, '/t-1/more/entity/travelReceipts/details/5')
  await field(page, 'Bezeichnung').fill('Taxi zur Messe')
  const sent = sentBy(page, 'upsertSimpleReceipt')
  await save(page).click()
  expect((await sent).relations).toMatchObject({ supplierCode: 3 })
  await expect(page.getByRole('dialog')).toHaveCount(0)
})

test('Enter saves the value that a field normally formats on blur', async ({ page }) => {
  await signIn(page, undefined, '/t-1/more/entity/salesOpportunities/details/1')
  // Another probability removes the named rating.
  await page.getByRole('button', { name: /^Bewertungsstatus/ }).click()
  await page.getByRole('option', { name: /75 %/ }).click()
  await expect(field(page, 'Bewertung')).toHaveValue('75')
  await field(page, 'Bewertung').fill('37')
  const sent = sentBy(page, 'upsertVerkaufschance')
  await page.keyboard.press('Enter')
  expect((await sent).input).toMatchObject({
    wahrscheinlichkeitProzent: 40,
    ratingStatusId: expect.stringMatching(/^[0-]+$/),
  })
})

test('the master user edits the ratings of sales opportunities', async ({ page }) => {
  await storeSession(page)
  await page.goto('/t-1/more/entity/salesOpportunities/details/1')
  const ratings = page.getByRole('button', { name: /^Bewertungsstatus/ })
  await ratings.click()
  await page.getByRole('button', { name: 'Einstellungen' }).last().click()
  const rows = page.getByRole('listitem').filter({ has: field(page, 'Wert') })
  await expect(rows).toHaveCount(5)
  await page.getByRole('button', { name: 'Hinzufügen' }).click()
  await expect(field(rows.first(), 'Wert')).toBeFocused()
  await page.keyboard.type('64')
  await field(rows.first(), 'Bezeichnung').fill('Vor Ort gewesen')
  await field(rows.last(), 'Bezeichnung').fill('Handschlag')
  // Leaving the dialog with the browser's Back keeps all changes.
  await page.goBack()
  await ratings.click()
  await expect(page.getByRole('option')).toHaveText([
    /10 %/,
    /30 %/,
    /50 %/,
    '60 % - Vor Ort gewesen',
    /75 %/,
    /Handschlag/,
  ])
})

test('a sales opportunity does not mix up suppliers and customers with the same number, and its owner can edit it', async ({
  page,
  server,
}) => {
  await server('put', 'project', { code: 900, name: 'Einkauf Stahl', lieferantenCode: 3, kundenCode: 0 })
  await signIn(page, 'eigene@musterwerk.example', '/t-1/more/entity/salesOpportunities/details/new?template=supplier:1')
  await field(page, 'Bezeichnung').fill('Stahlbau')
  await page.getByRole('button', { name: 'Projekt' }).click()
  await page.keyboard.type('Einkauf Stahl')
  await page.getByRole('option', { name: 'Einkauf Stahl' }).click()
  const sent = sentBy(page, 'upsertVerkaufschance')
  const id = await saveForm(page)
  expect((await sent).input).toMatchObject({ projektCode: 900, sDObjMemberCode: 0 })
  await page.goto(`/t-1/more/entity/salesOpportunities/details/${id}`)
  await expect(field(page, 'Bezeichnung')).toBeEnabled()
})

test("all groups can see a customer's project, unless it becomes a sub-project", async ({ page }) => {
  await signIn(page, undefined, '/t-1/more/entity/project/details/new?template=customer:1')
  await expect(page.getByRole('button', { name: /^Kunde\s\d+ Antriebstechnik/ })).toBeVisible()
  await field(page, 'Bezeichnung').fill('Halle 3')
  const groups = page.getByRole('region', { name: 'Gruppenrechte' }).getByRole('checkbox')
  await expect(groups.first()).toBeChecked()
  const others = (await groups.count()) - 1
  await groups.first().uncheck()
  await page.getByRole('button', { name: 'Kategorien' }).click()
  await page.keyboard.type('neubau')
  await page.keyboard.press('Enter')
  await page.keyboard.press('Escape')
  const sent = sentBy(page, 'upsertProjekt')
  await save(page).click()
  const { input, relations } = await sent
  expect(input).toMatchObject({ name: 'Halle 3', kundenCode: 1, kundenApCode: expect.any(Number) })
  expect(relations.projectAccessGroups.add).toHaveLength(others)
})

test('saving a ticket waits for the upload of a picture in its text', async ({ page, server }) => {
  await signIn(page, undefined, '/t-1/more/entity/ticket/details/new?template=customer:1')
  await field(page, 'Titel').fill('Typenschild')
  await field(page, 'Problembeschreibung').click()
  await page.keyboard.type('Siehe Bild')
  await server('fault', { on: '/api/file/inlinemailimage', delay: 1500 })
  const chosen = page.waitForEvent('filechooser')
  await page.getByRole('button', { name: 'Bild einfügen' }).click()
  await (await chosen).setFiles('docs/customers.png')
  const sent = sentBy(page, 'upsertTicket')
  await save(page).click()
  expect(JSON.stringify((await sent).input)).toMatch(/Siehe Bild.*<img/)
})

test.describe('without a network', () => {
  test.use({ expectedErrors: [/ERR_INTERNET_DISCONNECTED/] })

  test('an attached photo waits until the network is back', async ({ page, context }) => {
    await signIn(page, undefined, '/t-1/more/entity/ticket/details/new?template=customer:1')
    await field(page, 'Titel').fill('Schaden am Lager')
    await page.getByRole('tab', { name: 'Anhänge' }).click()
    await context.setOffline(true)
    const chosen = page.waitForEvent('filechooser')
    await page.getByRole('button', { name: 'Hinzufügen', exact: true }).click()
    await (await chosen).setFiles('docs/customers.png')
    await page.waitForTimeout(6000)
    await expect(page.getByRole('progressbar', { name: 'customers.png' })).toBeVisible()
    await context.setOffline(false)
    await expect(page.getByRole('row', { name: /customers/ })).toBeVisible()
  })
})

test('a ticket waits for large attachments and removes a customer who is deleted meanwhile', async ({
  page,
  server,
}) => {
  await server('put', 'customer', { code: 900_002, name: 'Bald fort GmbH' })
  await signIn(page, undefined, '/t-1/more/entity/ticket/details/new?template=customer:900002')
  await field(page, 'Titel').fill('Drei Filme')
  await expect(page.getByRole('button', { name: /^Kunde.*Bald fort/ })).toBeVisible()
  await server('fault', { on: '/api/file', delay: 1500 })
  await page.getByRole('tabpanel').evaluate((element) => {
    const dataTransfer = new DataTransfer()
    for (const name of ['Anlauf', 'Stillstand', 'Anzeige'])
      dataTransfer.items.add(new File([new Uint8Array(50 * 1024 ** 2)], `${name}.mp4`))
    for (const type of ['dragenter', 'dragover', 'drop'])
      element.dispatchEvent(new DragEvent(type, { dataTransfer, bubbles: true, cancelable: true }))
  })
  await expect(save(page)).toBeDisabled()
  await server('remove', 'customer', 900_002)
  await expect(page.getByText('Bald fort GmbH: Diesen Datensatz gibt es nicht mehr.')).toBeVisible()
  const sent = sentBy(page, 'upsertTicket')
  await save(page).click()
  const { input, relations } = await sent
  expect(input).toMatchObject({ titel: 'Drei Filme', sDObjMemberCode: 0 })
  expect(relations.attachements.add).toHaveLength(3)
})

test('an item of a checklist is ticked before the server has answered', async ({ page, server }) => {
  await page.setViewportSize({ width: 390, height: 844 })
  await signIn(page, undefined, listOf('checkList'))
  await page
    .getByRole('row', { name: /Abnahme/ })
    .first()
    .click()
  const item = page.getByRole('listitem').filter({ hasText: 'Einweisung erfolgt' })
  const done = item.getByRole('button', { name: 'Erledigt' })
  await expect(done).toHaveAttribute('aria-pressed', 'false')
  await server('fault', { on: 'upsertChecklistePosition', delay: 3000 })
  await item.click()
  await expect(done).toHaveAttribute('aria-pressed', 'true', { timeout: 1000 })
  await expect(item).toContainText(/\d\d\.\d\d\./)
  await expect(done).toHaveAttribute('aria-pressed', 'true')
})

test('an item ticked while the previous checklist is still shown is ticked in the selected one', async ({
  page,
  server,
}) => {
  await page.setViewportSize({ width: 1440, height: 900 })
  await signIn(page, undefined, listOf('checkList'))
  const preview = page.getByRole('region', { name: 'Vorschau' })
  const done = preview.getByRole('button', { name: 'Erledigt: Einweisung erfolgt' })
  await page.getByRole('row').nth(1).click()
  const { x, y } = (await done.boundingBox())!
  await server('fault', { on: 'getCheckliste', delay: 2000 })
  await page.getByRole('row').nth(3).click()
  await expect(preview).toHaveAttribute('aria-busy', 'true')
  await page.mouse.click(x + 10, y + 10)
  await expect(preview).toHaveAttribute('aria-busy', 'false')
  await expect(done).toHaveAttribute('aria-pressed', 'true')
})

test('an item ticked while the previous checklist is still shown is named if the selected one does not have it', async ({
  page,
  server,
}) => {
  await page.setViewportSize({ width: 1440, height: 900 })
  await server('put', 'checkList', { code: 9401, titel: 'Probelauf', datum: '2099-01-01T00:00:00Z', positionen: [] })
  await signIn(page, undefined, listOf('checkList'))
  const preview = page.getByRole('region', { name: 'Vorschau' })
  // The neighbours of a selected row are loaded with it.
  await page.getByRole('row').nth(4).click()
  const { x, y } = (await preview.getByRole('button', { name: 'Erledigt: Einweisung erfolgt' }).boundingBox())!
  await server('fault', { on: 'getCheckliste', delay: 2000 })
  await page.getByRole('row', { name: '2099 Probelauf' }).click()
  await expect(preview).toHaveAttribute('aria-busy', 'true')
  await page.mouse.click(x + 10, y + 10)
  await expect(page.getByText('„Erledigt: Einweisung erfolgt“ gibt es in diesem Datensatz nicht.')).toBeVisible()
})

test('a hasty click does not close a ticket that has just moved under the mouse', async ({ page, server }) => {
  // Each year has a heading, which moves to another row, too.
  for (const [number, day] of ['2001-02-02', '2001-01-01', '2000-02-02', '2000-01-01'].entries())
    await server('put', 'ticket', {
      titel: `Presse ${number}`,
      status1: 'OFFEN',
      creationDate: `${day}T00:00:00Z`,
      loesungsText: 'Läuft',
    })
  await signIn(page, undefined, listOf('ticket'))
  await page.getByRole('textbox', { name: 'Schnellsuche' }).fill('Presse')
  await page.getByRole('button', { name: 'Status 1', exact: true }).first().click()
  await page.getByText('Offen', { exact: true }).last().click()
  await page.keyboard.press('Escape')
  const row = (number: number) => page.getByRole('row', { name: `Presse ${number}` })
  const done = (number: number) => row(number).getByRole('button', { name: 'Erledigt' })
  const { x, y } = (await done(2).boundingBox())!
  const click = () => page.mouse.click(x + 5, y + 5)
  // The filter has moved the rows, too.
  await page.waitForTimeout(600)
  await done(0).click()
  await row(0).waitFor({ state: 'detached' })
  await click()
  await page.waitForTimeout(600)
  await expect(row(3)).toBeVisible()
  await click()
  await expect(row(3)).toHaveCount(0)
})
