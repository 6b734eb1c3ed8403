/*
 * Tests the lists of records in the browser: sorting, filters, groups, printing, saved filters,
 * columns, selection, and what survives a reload or Back. Before each test the server is reset,
 * the user signs in and the rows of the customer list appear; tests of other lists go on from
 * there with listOf. The server fixture changes or locks records behind the page's back, as
 * another user would, and the open list has to follow. Rows arrive with a delay, so many
 * comparisons are repeated with toPass or poll until they hold.
 */
import type { Page } from '@playwright/test'
import { expect, findings, listOf, signIn, test } from './support.ts'

/**
 * Finds the rows that are in the document at the moment. In a long list these are only the ones
 * near the visible part, so their number is not the number of records.
 */
const rows = (page: Page) => page.locator('[data-index]')
const header = (page: Page, title: string) => page.locator('[role=columnheader]', { hasText: title })
/**
 * Returns a position that counts from 1, as nth-child does: the header with index 3 gives 4. It is
 * read from the page each time, because columns can be moved.
 */
const column = (page: Page, title: string) =>
  header(page, title).evaluate((cell) => [...cell.parentElement!.children].indexOf(cell) + 1)
/**
 * Relies on cells standing in the same order as their headers. Empty texts are dropped, so the
 * result can be shorter than the number of rows and its indexes do not stand for rows.
 */
const valuesOf = async (page: Page, title: string) => {
  const place = await column(page, title)
  return (await page.locator(`[data-index] [role=row] > :nth-child(${place})`).allInnerTexts()).filter(Boolean)
}
/**
 * Sorts a copy, because sort changes its array in place and the caller compares the result with
 * the original. The German collator puts umlauts beside their base letters, and numeric puts 2
 * before 10.
 */
const inOrder = (texts: string[]) => [...texts].sort(new Intl.Collator('de', { numeric: true }).compare)

test.use({ viewport: { width: 1440, height: 900 } })
test.beforeEach(async ({ page, server }) => {
  // The reset comes before signing in, so the list never loads records that the previous test has
  // stored.
  await server('reset')
  await signIn(page)
  await expect(rows(page).first()).toBeVisible()
})

test('a list can be sorted and filtered, and a link to it shows the same', async ({ page, context }) => {
  // The exact name is needed because the header also has the button "Filter: Ort", which a partial
  // match would find too.
  await header(page, 'Ort').getByRole('button', { name: 'Ort', exact: true }).click()
  // Reads the cells again on every attempt. The rows of the old order stay readable until the new
  // ones arrive.
  await expect(async () => {
    const cities = await valuesOf(page, 'Ort')
    expect(cities).toEqual(inOrder(cities))
  }).toPass()

  await header(page, 'Ort').hover()
  await page.getByRole('button', { name: 'Filter: Ort' }).click()
  await page.getByLabel('Suchbegriff').fill('Köln')
  // The set removes repeated cities, so this says that every city in the drawn rows is Köln,
  // however many rows there are.
  await expect(async () => expect(new Set(await valuesOf(page, 'Ort'))).toEqual(new Set(['Köln']))).toPass()
  await page.keyboard.press('Escape')
  await expect(page.getByRole('button', { name: 'Ort: Köln', exact: true })).toBeVisible()

  const other = await context.newPage()
  // The second page shares the sign-in of the context, but it is given nothing of the list except
  // its address. Filter and order therefore have to be part of that address.
  await other.goto(page.url())
  await expect(other.getByRole('button', { name: 'Ort: Köln', exact: true })).toBeVisible()
  await expect(async () => expect(await valuesOf(other, 'Kurzname')).toEqual(await valuesOf(page, 'Kurzname'))).toPass()
  await page.reload()
  await expect(page.getByRole('button', { name: 'Ort: Köln', exact: true })).toBeVisible()

  await page.getByRole('button', { name: 'Ort: Köln', exact: true }).click()
  await page.getByLabel('Suchbegriff').fill('Aalen')
  await page.keyboard.press('Escape')
  await expect(page.getByRole('button', { name: 'Ort: Aalen', exact: true })).toBeVisible()

  // The pattern wants text and a colon before "Ort: Aalen". This finds the button that removes the
  // filter and not the one that opens it, whose name begins with "Ort".
  await page.getByRole('button', { name: /.+: Ort: Aalen/ }).click()
  await expect(async () => expect((await valuesOf(page, 'Ort')).length).toBeGreaterThan(10)).toPass()
})

test('the server groups a list, and the groups load when they open', async ({ page, server }) => {
  await page.getByRole('button', { name: 'Optionen' }).click()
  await page.getByRole('menuitem', { name: 'Gruppierung' }).click()
  // The menu comes after the table in the document, so last picks the option in the menu rather
  // than the column header with the same text.
  await page.getByText('Ort', { exact: true }).last().click()
  // The menu does not move, so the next option can be selected in the same place.
  await page.getByText('PLZ', { exact: true }).last().click()
  await page.getByText('PLZ', { exact: true }).last().click()
  await page.keyboard.press('Escape')
  const group = page.getByRole('button', { name: /^Ort: Aalen/ })
  const members = rows(page).filter({ hasText: '73430' })
  await group.click()
  await expect(members.first()).toBeVisible()
  // Counted only now, after the group has opened, so that the new record must raise the number by
  // exactly one without a reload.
  const before = await members.count()

  await server('put', 'customer', { code: 900001, name: 'Neu am Kocher', ort: 'Aalen', plz: '73430', erloschen: 0 })
  await expect(members).toHaveCount(before + 1)
})

test('whether closed customers are hidden is saved for the next visit', async ({ page, server }) => {
  // The value -1 marks a customer as closed, and 0 marks one as open. The name starts with "AAA"
  // so that the record stands near the top, where rows are drawn without scrolling.
  await server('put', 'customer', { code: 900003, name: 'AAA Geschlossen', erloschen: -1 })
  const closed = rows(page).filter({ hasText: 'AAA Geschlossen' })
  const hides = page.getByRole('checkbox', { name: 'Geschlossene ausblenden' })
  await expect(hides).toBeChecked()
  await expect(closed).toHaveCount(0)
  await hides.uncheck()
  await expect(closed).toBeVisible()
  // The choice belongs to one list. The suppliers must still hide closed records, and the
  // customers must still show them after the visit there.
  await page.goto(listOf('supplier'))
  await expect(hides).toBeChecked()
  await page.goto(listOf('customer'))
  await expect(closed).toBeVisible()
  await expect(hides).not.toBeChecked()
})

test('printing a list includes all records and nothing else of the page', async ({ page }) => {
  // The real print function would open a dialog of the browser, so a flag replaces it. The script
  // has to be added before the next navigation, because it runs only in pages loaded afterwards.
  await page.addInitScript(() => {
    window.print = () => void Object.assign(window, { isPrinted: true })
  })
  await page.goto(listOf('offer'))
  // Hides the helper of the same name within this test. Rows that are only placeholders do not
  // count here, so the number below proves that the records themselves have loaded.
  const rows = page.locator('[data-index]:not(:has(> [class*=skeleton]))')
  await expect(rows.first()).toBeVisible()
  expect(await rows.count()).toBeLessThan(100)
  await page.getByLabel('Schnellsuche').fill('a')
  // The grid reports all 307 matches to assistive technology, although fewer than 100 rows are in
  // the document. The printed list must later contain the same number as real rows.
  await expect(page.getByRole('grid')).toHaveAttribute('aria-rowcount', '307')
  // Uses the browser's own command, which does not wait for the rows. The menu of the list has the same effect.
  await page.keyboard.press('Control+p')
  await page.waitForFunction(() => 'isPrinted' in window)
  // The replaced print function does not switch the page to print styles, so the test does it
  // here.
  await page.emulateMedia({ media: 'print' })
  await expect(rows).toHaveCount(307)
  await expect(rows.last()).toBeVisible()
  await expect(page.getByRole('grid'), 'a wide list is printed in landscape format').toHaveCSS('page', 'wide')
  // The title, the date and the search stand in separate elements, and their texts join without
  // spaces, as in "Angebote05.03.2026Schnellsuche: a".
  await expect(page.getByText(/^Angebote\d\d\.\d\d\.\d{4}Schnellsuche: a$/)).toBeVisible()
  const company = page.getByRole('gridcell', { name: /^Donaudampf/ }).first()
  expect(await company.evaluate(isCut), 'long texts break').toBe(false)
  await expect(page.getByRole('navigation').first()).toBeHidden()
  await expect(page.getByRole('searchbox')).toBeHidden()

  // The browser would send this event after printing. With the replaced function the test has to
  // send it, so that the list goes back to drawing only some of its rows.
  await page.evaluate(() => window.dispatchEvent(new Event('afterprint')))
  await page.emulateMedia({ media: 'screen' })
  await expect(page.getByRole('navigation').first()).toBeVisible()
  await expect.poll(() => rows.count()).toBeLessThan(100)

  // A group loads page by page, and is longer than one page.
  await page.getByLabel('Schnellsuche').clear()
  await page.getByRole('button', { name: 'Optionen' }).click()
  await page.getByRole('menuitem', { name: 'Gruppierung' }).click()
  for (const name of ['Status', 'Geschlossen']) await page.getByText(name, { exact: true }).last().click()
  await page.keyboard.press('Escape')
  const group = page.getByRole('button', { name: /^Geschlossen: Nein/ })
  // Takes the number in parentheses from the label of the group: "(250)" gives 250. If there is
  // none, the result is NaN, and the next check fails.
  const members = Number(/\((\d+)\)/.exec(await group.innerText())?.[1])
  expect(members).toBeGreaterThan(200)
  await group.click()
  await page.keyboard.press('Control+p')
  // The two additional rows are not members of the opened group. All members must be there,
  // although the group loads only a page at a time when scrolling.
  await expect(rows).toHaveCount(members + 2)
  await expect(page.getByText(/^Gedruckt sind/)).toHaveCount(0)
})

/**
 * Content that is wider than its box has a scrollWidth above its clientWidth. The elements inside
 * the cell are tested as well, because one of them may do the cutting. The function is sent to the
 * browser as text, so it must not use anything else from this file.
 */
const isCut = (cell: Element) =>
  [cell, ...cell.querySelectorAll('*')].some(({ scrollWidth, clientWidth }) => scrollWidth > clientWidth)

test('the state of a list can be saved as a view', async ({ page }) => {
  await header(page, 'PLZ').hover()
  await page.getByRole('button', { name: 'Filter: PLZ' }).click()
  await page.getByLabel('Suchbegriff').fill('60311')
  await page.keyboard.press('Escape')
  await page.getByRole('button', { name: 'Persönlichen Filter hinzufügen' }).first().click()
  await page.getByRole('textbox', { name: 'Name' }).fill('Frankfurter Innenstadt')
  await page.getByRole('button', { name: 'Speichern' }).click()
  const saved = page.getByRole('button', { name: 'Frankfurter Innenstadt' })
  await expect(saved).toBeVisible()

  await page.getByRole('button', { name: /.+: PLZ: 60311/ }).click()
  // Makes sure that the filter is really gone. Without this, the last check would also pass if a
  // click on the saved view did nothing.
  await expect(async () => expect(new Set(await valuesOf(page, 'PLZ')).size).toBeGreaterThan(1)).toPass()
  await saved.click()
  await expect(async () => expect(new Set(await valuesOf(page, 'PLZ'))).toEqual(new Set(['60311']))).toPass()
})

test('renaming a saved filter keeps its content when another filter is shown', async ({ page }) => {
  await page.goto(listOf('ticket'))
  await page.getByRole('button', { name: 'Filterbereich' }).click()
  // The filter is saved while none is set, so "Meine" stands for a list without the restriction to
  // "Störung".
  await page.getByRole('button', { name: 'Persönlichen Filter hinzufügen' }).first().click()
  await page.getByRole('textbox', { name: 'Name' }).fill('Meine')
  await page.getByRole('button', { name: 'Speichern' }).click()
  const saved = page.getByRole('button', { name: /^Meine/ })
  await expect(saved).toBeVisible()
  const kind = page.getByRole('button', { name: /: Störung$/ }).first()
  // Another filter is now shown while "Meine" gets its new name. If renaming stored the present
  // state of the list, "Störung" would become part of it and the chip would still be there at the
  // end.
  await page.getByRole('button', { name: /^Störung/ }).click()
  await expect(kind).toBeVisible()

  await saved.hover()
  // Several saved filters can have a button "Bearbeiten", so it is looked up within the line that
  // contains this filter.
  await page.getByRole('listitem').filter({ has: saved }).getByRole('button', { name: 'Bearbeiten' }).click()
  await page.getByRole('textbox', { name: 'Name' }).fill('Meine Tickets')
  await page.getByRole('button', { name: 'Speichern' }).click()
  await page.getByRole('button', { name: /^Meine Tickets/ }).click()
  await expect(kind).toHaveCount(0)
})

test('columns keep their position and width', async ({ page }) => {
  const width = (title: string) => header(page, title).evaluate((cell) => cell.getBoundingClientRect().width)
  // Both widths are needed: "Ort" is going to be dragged, and "Kurzname" shows whether another
  // column changes along with it.
  const [before, ofNames] = [await width('Ort'), await width('Kurzname')]
  const edge = (await header(page, 'Ort').getByRole('separator').boundingBox())!
  await page.mouse.move(edge.x + edge.width / 2, edge.y + 10)
  await page.mouse.down()
  await page.mouse.move(edge.x + edge.width / 2 + 60, edge.y + 10, { steps: 5 })
  await page.mouse.up()
  // A precision of -1 allows a difference of less than 5 pixels, while the 0 in the next check
  // allows less than half a pixel.
  await expect.poll(() => width('Ort')).toBeCloseTo(before + 60, -1)
  expect(await width('Kurzname'), 'it no longer takes the spare width').toBeCloseTo(ofNames, 0)
  // Drops the header 30 pixels from the left edge of "Ort", which has to put "Telefon" in front of
  // it.
  await header(page, 'Telefon').dragTo(header(page, 'Ort'), { targetPosition: { x: 30, y: 10 } })
  const order = async () => (await page.locator('[role=columnheader]').allInnerTexts()).filter(Boolean)
  await expect(async () =>
    expect((await order()).indexOf('Telefon')).toBeLessThan((await order()).indexOf('Ort')),
  ).toPass()
  const arranged = await order()

  // Reloads twice: the list must not overwrite the settings with its initial state.
  for (const _ of ['first', 'second']) {
    await page.reload()
    await expect(rows(page).first()).toBeVisible()
    expect(await order()).toEqual(arranged)
    expect(await width('Ort')).toBeCloseTo(before + 60, -1)
    // Gives the list time to save settings with a delay after it has loaded. If it wrote its
    // initial state then, the order would be wrong after the second reload.
    await page.waitForTimeout(1200)
    expect(await order()).toEqual(arranged)
  }
})

test('a filter saved in the card layout does not change the columns of the table', async ({ page }) => {
  const order = async () => (await page.locator('[role=columnheader]').allInnerTexts()).filter(Boolean)
  // The order is read while the table is still shown, because the card layout has no column
  // headers to compare with later.
  const before = await order()
  await page.getByRole('button', { name: 'Karten' }).click()
  await page.getByLabel('Schnellsuche').waitFor()
  await page.getByRole('button', { name: 'Persönlichen Filter hinzufügen' }).first().click()
  await page.getByRole('textbox', { name: 'Name' }).fill('Aus den Karten')
  await page.getByRole('button', { name: 'Speichern' }).click()
  const saved = page.getByRole('button', { name: 'Aus den Karten' })
  // The saved filter is applied twice, first among the cards before switching to the table, and
  // then in the table itself. Neither may rearrange the columns.
  await saved.click()
  await page.getByRole('button', { name: 'Liste' }).click()
  await expect.poll(order).toEqual(before)
  await saved.click()
  await expect.poll(order).toEqual(before)
})

test('each list keeps its state, and Back does not undo a filter', async ({ page }) => {
  const chip = page.getByRole('button', { name: 'Ort: Köln', exact: true })
  await header(page, 'Ort').hover()
  await page.getByRole('button', { name: 'Filter: Ort' }).click()
  await page.getByLabel('Suchbegriff').fill('Köln')
  await page.keyboard.press('Escape')
  await expect(chip).toBeVisible()
  await page.getByRole('link', { name: 'Lieferanten' }).click()
  await expect(page.getByRole('heading', { name: 'Lieferanten' })).toBeVisible()
  // The other list must not take over the filter for the city, although it is opened by a link in
  // the same page.
  await expect(chip).toHaveCount(0)
  // One step back has to reach the filtered list. If setting the filter had added an entry of its
  // own to the history, later steps could lead to the list without it.
  await page.goBack()
  await expect(chip).toBeVisible()
  await rows(page).first().dblclick()
  await expect(page).toHaveURL(/details/)
  await page.goBack()
  await expect(chip).toBeVisible()
  // Forward opens the form again, and the second return must restore the filter just as the first
  // one did.
  await page.goForward()
  await page.goBack()
  await expect(chip).toBeVisible()
})

test('a later visit requests the rows before the code of the page has loaded, and only once', async ({ page }) => {
  // The quotation marks are part of the search, so only a request with exactly this operation name
  // counts.
  const rowsAsked = () => page.waitForRequest((request) => !!request.postData()?.includes('"getKunden"'))
  // The request of the first visit becomes known on the second one.
  await page.reload()
  await expect(rows(page).first()).toBeVisible()
  let sent = 0
  // Adds 1 for a request of the rows and 0 for others. The listener is set before the reload, so
  // early requests are counted too.
  page.on('request', (request) => (sent += Number(!!request.postData()?.includes('"getKunden"'))))
  const asked = rowsAsked()
  // Holds back the code of the page until the rows have been requested. If only that code could
  // ask for them, both would wait for each other and the test would run into its time limit.
  await page.route(/assets\/AuthenticatedShell.*js/, async (route) => {
    await asked
    await route.continue()
  })
  await page.reload()
  await expect(rows(page).first()).toBeVisible()
  await expect(page.getByRole('columnheader', { name: 'Ort' })).toBeVisible()
  // The code of the page has to use the answer to the early request. A second request would make
  // this 2.
  expect(sent).toBe(1)
})

test('a double click requests the record of its form once, when its second press begins', async ({ page }) => {
  const street = page.getByRole('textbox', { name: 'Straße' })
  // Loads the code of the form.
  await rows(page).first().dblclick()
  await expect(street).toBeVisible()
  // Leaving the form gives back the lock on its record. The test waits for that answer, so that
  // nothing of the first visit is still under way when counting starts. Listening begins before
  // goBack, which triggers the request.
  const released = page.waitForResponse((response) => !!response.request().postData()?.includes('RemoveObjectLock'))
  await page.goBack()
  await released
  let sent = 0
  // The filter is itself JSON text within the JSON of the request, so its quotation marks arrive
  // with backslashes, and the search has to contain them.
  page.on('request', (request) => (sent += Number(!!request.postData()?.includes('{\\"code\\":{\\"$eq\\"'))))
  // Takes a different row than before, so that its record has not been loaded yet. This click is
  // the first half of the double click.
  await rows(page).nth(2).getByRole('gridcell').nth(1).click()
  // The second press is held down without letting go. The request has to be sent now, before the
  // double click is complete and the form opens.
  await page.mouse.down({ clickCount: 2 })
  await expect.poll(() => sent, { intervals: [20] }).toBe(1)
  await page.mouse.up({ clickCount: 2 })
  await expect(street).toBeVisible()
  // Checked again once the form is visible, because the form must use the record that is already
  // on its way and not ask for it again.
  expect(sent).toBe(1)
})

test('opening a form keeps all filters, even those that an address cannot restore', async ({ page }) => {
  await page.goto(listOf('salesOpportunities'))
  await page.getByRole('button', { name: 'Filterbereich' }).click()
  await page.getByText('Neugeschäft', { exact: true }).click()
  const chip = page.getByRole('button', { name: 'Gruppe: Neugeschäft', exact: true })
  await expect(chip).toBeVisible()
  await rows(page).first().dblclick()
  await expect(page).toHaveURL(/details/)
  await page.goBack()
  // The address of the list need not contain this filter, so only the chip below proves that it
  // was kept.
  await expect(page).not.toHaveURL(/details/)
  await expect(rows(page).first()).toBeVisible()
  await expect(chip).toBeVisible()
})

test('several records can be deleted together, and refused ones are named', async ({ page, server }) => {
  // Creates 900001 to 900003 with the names "AAA 1" to "AAA 3". They stand next to each other, so
  // a click with Shift on the last one selects all three.
  for (const code of [1, 2, 3])
    await server('put', 'customer', { code: 900000 + code, name: `AAA ${code}`, erloschen: 0 })
  const added = rows(page).filter({ hasText: 'AAA' })
  await expect(added).toHaveCount(3)
  await added.first().click()
  await added.last().click({ modifiers: ['Shift'] })
  await page.getByRole('button', { name: 'Löschen', exact: true }).click()
  await expect(page.getByRole('dialog')).toContainText('3')
  // Another user opens one of them at the last moment.
  await server('lock', 'KUNDE', '900002')
  // The lock was set while the dialog was already open, so the page could not leave the record out
  // beforehand. The refusal comes only when the deletion is carried out.
  await page.getByRole('dialog').getByRole('button', { name: 'Löschen' }).click()
  await expect(page.getByRole('dialog')).toContainText('Gesperrt')
  // An array with one pattern also demands that there is exactly one such row: 1 and 3 are
  // deleted, and the locked 2 remains.
  await expect(added).toHaveText([/AAA 2/])
  // Deleted records are no longer selected.
  await expect(page.getByRole('button', { name: 'Auswahl aufheben' })).toBeHidden()
})

test('records that no longer match the list are deselected, the others stay selected', async ({ page, server }) => {
  for (const code of [1, 2, 3])
    await server('put', 'customer', { code: 900000 + code, name: `Prüfling ${code}`, erloschen: 0 })
  await page.getByLabel('Schnellsuche').fill('Prüfling')
  await expect(rows(page)).toHaveCount(3)
  await rows(page).first().click()
  const last = rows(page).last()
  // Shift extends the selection from the first row to this one, so all three are selected.
  await last.click({ modifiers: ['Shift'] })
  const selected = page.getByRole('row', { selected: true })
  await expect(selected).toHaveCount(3)
  // The new name no longer matches the search, so the record leaves the list and takes its place
  // in the selection with it: 3 becomes 2.
  await server('put', 'customer', { code: 900002, name: 'Umbenannt' })
  await expect(rows(page)).toHaveCount(2)
  await expect(selected).toHaveCount(2)
  // The record matches again and comes back, but it must not be selected again. The list has three
  // rows, and the selection stays at two.
  await server('put', 'customer', { code: 900002, name: 'Prüfling 2' })
  await expect(rows(page)).toHaveCount(3)
  await expect(selected).toHaveCount(2)
})

test('a renamed record stays selected, even if the rows at its new position are outdated', async ({ page, server }) => {
  await server('put', 'customer', { code: 900001, name: 'AAA Anfang', erloschen: 0 })
  const grid = page.getByRole('grid')
  // Loads every page of the list.
  for (const part of [0.5, 1, 0]) {
    // Scrolls to the middle, to the end and back to the top. The pages at the end are then already
    // loaded when the record moves there, and they are outdated because they do not contain it
    // yet.
    await grid.evaluate((grid, part) => grid.scrollTo({ top: grid.scrollHeight * part }), part)
    await expect(page.locator('[data-index] [role=row]').first()).toBeVisible()
  }
  await rows(page).filter({ hasText: 'AAA Anfang' }).click()
  await expect(page.getByRole('heading', { name: 'AAA Anfang' })).toBeVisible()
  // The new name moves the record from the start of the list to its end. The heading beside the
  // list must change with it, which shows that the record is still the selected one.
  await server('put', 'customer', { code: 900001, name: 'Zzz Ende' })
  await expect(rows(page).filter({ hasText: 'AAA Anfang' })).toHaveCount(0)
  await expect(page.getByRole('heading', { name: 'Zzz Ende' })).toBeVisible()
})

test('a filter for today and its widget change to the next day at midnight', async ({ page }) => {
  const { listLink } = await import('../src/tables/listSettings.ts')
  // The clock is installed before the page loads, so that its scripts read this time from the
  // beginning and set their timers by it.
  await page.clock.install({ time: new Date('2026-03-05T23:58:00') })
  await page.goto(`/t-1${listLink('task', { filter: [{ id: 'date', value: { startDate: 'today', endDate: null } }] })}`)
  await expect(page.getByRole('button', { name: 'Beginn: Heute', exact: true })).toBeVisible()
  // Waits for a request of the given operation whose filter starts at midnight of the given day. A
  // request may hold one operation or a list of them. Putting it into an array and flattening that
  // gives a list in both cases, and an empty one if there is no body.
  const askedFor = (day: string, operation: string) =>
    page.waitForRequest((request) =>
      [request.postDataJSON() ?? []]
        .flat()
        .some(({ query, variables }) => query?.includes(operation) && variables.filter?.includes(`${day}T00:00`)),
    )
  const list = askedFor('2026-03-06', 'getAufgaben')
  // Five minutes after 23:58 it is 00:03 on the next day. runFor fires all timers on the way, and
  // one of them has to make the list ask again.
  await page.clock.runFor('05:00')
  await list

  await page.getByRole('button', { name: 'Optionen' }).click()
  const widget = askedFor('2026-03-06', 'GetWidget')
  await page.getByRole('menuitem', { name: 'Widget' }).click()
  await widget
  // Listening starts before the clock jumps, because the request may be sent during the jump.
  const widgetOfNextDay = askedFor('2026-03-07', 'GetWidget')
  // Jumps a whole day to the 7th. Unlike runFor, fastForward fires each due timer at most once, as
  // if a computer had been asleep.
  await page.clock.fastForward('24:00:00')
  await widgetOfNextDay
})

test('changes by other users appear without a reload', async ({ page, server }) => {
  await server('put', 'customer', { code: 900002, name: 'AAA Anfang', ort: 'Trier', erloschen: 0 })
  await expect(rows(page).filter({ hasText: 'AAA Anfang' })).toBeVisible()
  // Sends only the code and the new city. The record keeps its name and its place near the top,
  // where the change can be seen.
  await server('put', 'customer', { code: 900002, ort: 'Speyer' })
  await expect(rows(page).filter({ hasText: 'Speyer' })).toBeVisible()
})

test.describe('on a phone', () => {
  // Also applies to the steps before each test, so the first visit already takes place on the
  // narrow screen.
  test.use({ viewport: { width: 390, height: 800 } })

  test('a list shows cards, searches while typing and opens a record', async ({ page }) => {
    // Five digits, a space and a dot in the middle are the text of a card, in which the postal
    // code is followed by another value. This shows that the list is not drawn as a table.
    await expect(rows(page).first()).toContainText(/\d{5} · /)
    await page.getByLabel('Schnellsuche').fill('köln')
    // Every drawn card has to contain the search text. Upper and lower case do not matter, because
    // the search was typed in lower case.
    await expect(async () => {
      for (const text of await rows(page).allInnerTexts()) expect(text).toMatch(/köln/i)
    }).toPass()

    await rows(page).first().click()
    await page.getByRole('toolbar').getByRole('link', { name: 'Bearbeiten' }).click()
    await expect(page).toHaveURL(/details/)
    await page.goBack()
    await expect(page.getByLabel('Schnellsuche')).toHaveValue('köln')
  })

  test('an added line shows its amount', async ({ page }) => {
    await page.goto(listOf('article'))
    await page.getByRole('button', { name: 'Optionen' }).click()
    await page.getByText('Zeilen', { exact: true }).click()
    await page.getByText('Verkauf', { exact: true }).click()
    await page.getByLabel('Listenpreis').click()
    await page.keyboard.press('Escape')
    // The amount must lie within the screen and not just in the document. A column at the far
    // right of a row would not be visible on a phone.
    await expect(
      rows(page)
        .first()
        .getByText(/^\d+,\d\d$/),
    ).toBeInViewport()
  })
})

test.describe('an old link', () => {
  test.use({ expectedErrors: [/cannot be (sent|read)/] })

  test('shows no records until the user removes filters that the list does not know', async ({ page }) => {
    const { listLink } = await import('../src/tables/listSettings.ts')
    // Mixes a filter and a sort order that the list does not know with a filter that it does know.
    // Leaving out only the unknown filter would show more records than the link meant.
    const settings = {
      filter: [
        { id: 'gone', value: 'x' },
        { id: 'postalCode', value: '60311' },
      ],
      sort: [{ id: 'gone', desc: true }],
    }
    // The second address has settings that cannot be read at all. Both cases have to end at the
    // same button, and only that button brings the rows back.
    for (const path of [listLink('customer', settings), '/more/entity/customer?settings=broken%20text']) {
      await page.goto(`/t-1${path}`)
      const removal = page.getByRole('button', { name: 'Alle Filter entfernen' })
      await removal.waitFor()
      expect(await findings(page)).toEqual([])
      await removal.click()
      await expect(rows(page).first()).toBeVisible()
    }
  })
})

test('the list behind a form that was opened by its address hides closed customers', async ({ page }) => {
  // Opens the form without having visited its list, so the list behind it has no earlier state to
  // take the setting from and must use its default.
  await page.goto(`${listOf('customer')}/details/1`)
  await expect(page.getByRole('tab', { name: 'Ansprechpartner' })).toBeVisible()
  await expect(page.getByLabel('Geschlossene ausblenden', { exact: true })).toBeChecked()
})

test('the arrow keys keep the active row visible', async ({ page }) => {
  await page.goto(listOf('offer'))
  await rows(page).nth(1).click()
  // Thirty rows do not fit below the start, so the grid has to scroll along with the active row.
  for (const _ of Array(30)) await page.keyboard.press('ArrowDown')
  // Measures how far the active row reaches below the upper edge of the last row, which shows the
  // sums and would cover it. A value of 0 or less means no overlap, and up to 2 pixels are
  // allowed.
  const edges = () =>
    page.getByRole('grid').evaluate((grid) => {
      const bottomOf = (row: Element) => row.getBoundingClientRect().bottom
      const [sums] = [...grid.querySelectorAll('[role=row]')].slice(-1)
      return bottomOf(grid.querySelector('[aria-selected=true]')!) - sums!.getBoundingClientRect().top
    })
  await expect.poll(edges).toBeLessThanOrEqual(2)
})

test.describe('if custom fields cannot be loaded', () => {
  test.use({ expectedErrors: [/Network error|Failed to load resource/] })

  // Answers only the request for the custom fields with an error. The fallback passes all others
  // on, so the rest of the page works as usual.
  const withhold = (page: Page) =>
    page.route('**/graphql', (route) =>
      route.request().postData()?.includes('GetCustomFields') ? route.fulfill({ status: 500 }) : route.fallback(),
    )
  // Builds a link that filters and sorts by a custom field. The list cannot understand such a link
  // before it knows the custom fields.
  const addressOf = async () => {
    const { listLink } = await import('../src/tables/listSettings.ts')
    return `/t-1${listLink('customer', {
      filter: [{ id: 'Feld5', value: { from: 1000 } }],
      sort: [{ id: 'Feld5', desc: true }],
    })}`
  }
  const chip = (page: Page) => page.getByRole('button', { name: /^Maschinen im Feld: ab 1.000$/ })

  test('a list filtered by one of them shows no records instead of all', async ({ page }) => {
    await withhold(page)
    await page.goto(await addressOf())
    const alert = page.getByRole('alert').filter({ hasText: 'Dieser Teil der Seite' })
    await expect(alert).toBeVisible()
    // Without the definition of the field the filter cannot be applied. Showing all customers
    // would look like a result of the filter, so there must be no row at all.
    await expect(rows(page)).toHaveCount(0)
    // Lets the requests through again. The button in the message then has to load the fields
    // without a reload of the page.
    await page.unroute('**/graphql')
    await alert.getByRole('button').click()
    await expect(chip(page)).toBeVisible()
  })

  test('a saved filter by one of them waits until they have loaded', async ({ page, server }) => {
    // The value 1200 is above the 1000 from which the filter starts, so this customer is the one
    // row expected at the end.
    await server('put', 'customer', {
      code: 12,
      customFields: [{ __typename: 'CustomField', key: 505, value: '1200' }],
    })
    await page.goto(await addressOf())
    await expect(chip(page)).toBeVisible()
    await page.getByRole('button', { name: 'Persönlichen Filter hinzufügen' }).first().click()
    await page.getByRole('textbox', { name: 'Name' }).fill('Viele Maschinen')
    await page.getByRole('button', { name: 'Speichern' }).click()
    const saved = page.getByRole('button', { name: 'Viele Maschinen' })
    await expect(saved).toBeVisible()

    // The fields fail only from now on, after the filter has been saved. The navigation below
    // loads the page anew, so it has to request them again.
    await withhold(page)
    await page.goto(listOf('customer'))
    await expect(rows(page).first()).toBeVisible()
    await saved.click()
    await expect(page.getByText('Ups, etwas ist schiefgelaufen')).toBeVisible()
    // As long as the filter has not been applied, it must not be marked as the current one,
    // because the list still shows something else.
    await expect(page.getByRole('listitem').filter({ has: saved })).not.toHaveAttribute('aria-current')

    await page.unroute('**/graphql')
    await saved.click()
    await expect(chip(page)).toBeVisible()
    await expect(rows(page)).toHaveCount(1)
    // The whole saved view applies, including its sort order.
    const line = page.getByRole('listitem').filter({ has: saved })
    // Only a view that applies completely counts as the current one, so this fails if part of it
    // was lost while waiting.
    await expect(line).toHaveAttribute('aria-current')
  })
})

/** Opens the editor of a column's filter. */
async function openFilter(page: Page, title: string) {
  await header(page, title).hover()
  await page.getByRole('button', { name: `Filter: ${title}` }).click()
}

test('editing a saved filter keeps its content unless the user takes over the view of the list', async ({ page }) => {
  const saved = (name: string) => page.getByRole('listitem').filter({ hasText: name })
  // Opens the editor of a saved filter and changes its name. Only with takesView does it also tick
  // the box that replaces the stored content with what the list shows now.
  const rename = async (from: string, to: string, takesView: boolean) => {
    await saved(from).hover()
    await saved(from).getByRole('button', { name: 'Bearbeiten' }).click()
    await page.getByRole('textbox', { name: 'Name' }).fill(to)
    if (takesView) await page.getByLabel('Jetzige Ansicht der Liste übernehmen').check()
    await page.getByRole('button', { name: 'Speichern' }).click()
    await expect(saved(to)).toBeVisible()
  }
  const filterByCity = async (city: string) => {
    await openFilter(page, 'Ort')
    await page.getByLabel('Suchbegriff').fill(city)
    await page.keyboard.press('Escape')
    await expect(page.getByRole('button', { name: `Ort: ${city}`, exact: true })).toBeVisible()
  }
  await filterByCity('Köln')
  await page.getByRole('button', { name: 'Persönlichen Filter hinzufügen' }).first().click()
  await page.getByRole('textbox', { name: 'Name' }).fill('Am Rhein')
  await page.getByRole('button', { name: 'Speichern' }).click()
  await expect(saved('Am Rhein')).toHaveText(/^Am Rhein\d+$/)
  // The number of records follows the name without a space, so cutting off the name leaves the
  // number. It serves as a fingerprint of the content: if a new name goes with another number, the
  // content has changed.
  const count = (await saved('Am Rhein').textContent())!.slice('Am Rhein'.length)

  // The list is opened without a filter here. If renaming stored that state, the number would rise
  // to that of all customers.
  await page.goto(listOf('customer'))
  await rename('Am Rhein', 'Rheinland', false)
  await expect(saved('Rheinland')).toHaveText(`Rheinland${count}`)
  await saved('Rheinland').getByRole('button', { name: 'Rheinland' }).click()
  // Now the saved filter is in use, but the list differs from it. Renaming must still keep the
  // stored city, which the unchanged number shows.
  await filterByCity('Aalen')
  await rename('Rheinland', 'Rhein', false)
  await expect(saved('Rhein')).toHaveText(`Rhein${count}`)
  await rename('Rhein', 'Ostalb', true)
  // Visits the list anew before using the filter, so that "Aalen" can only come from the saved
  // content and not from the state left on the page.
  await page.goto(listOf('customer'))
  await saved('Ostalb').getByRole('button', { name: 'Ostalb' }).click()
  await expect(page.getByRole('button', { name: 'Ort: Aalen', exact: true })).toBeVisible()
})

test('filters open ready to type, include both ends and offer what is stored', async ({ page }) => {
  await page.goto(listOf('invoice'))
  // Takes a number that is in the list, so the test does not depend on particular invoices.
  const number = (await valuesOf(page, 'Nummer'))[2]!
  await openFilter(page, 'Nummer')
  await expect(page.getByRole('textbox', { name: 'Von' })).toBeFocused()
  // Types without a click into the field, which works only because the editor has already put the
  // focus there. With the same number at both ends, just this invoice remains, and only if both
  // ends belong to the range.
  await page.keyboard.type(number)
  await page.keyboard.press('Tab')
  await page.getByRole('textbox', { name: 'Bis' }).fill(number)
  await expect(page.getByRole('textbox', { name: 'Von' })).toHaveValue(number)
  await page.keyboard.press('Escape')
  await expect(page.getByRole('button', { name: `Nummer: ${number} - ${number}`, exact: true })).toBeVisible()
  await expect(async () => expect(await valuesOf(page, 'Nummer')).toEqual([number])).toPass()
  await openFilter(page, 'Datum')
  await expect(page.getByRole('textbox', { name: 'Von' })).toBeFocused()

  await page.goto(listOf('ticket'))
  await openFilter(page, 'Priorität')
  await page.getByRole('option', { name: 'Hoch' }).click()
  await page.keyboard.press('Escape')
  await expect(page.getByRole('button', { name: 'Priorität: Hoch', exact: true })).toBeVisible()
  const urgent = rows(page).filter({ has: page.getByRole('img', { name: 'Hoch' }) })
  await expect(urgent.first()).toBeVisible()
  // Both numbers are read in the same attempt and their difference must be 0, so every drawn row
  // has this priority. The check before it rules out that both are 0 because the list is empty.
  await expect.poll(async () => (await urgent.count()) - (await rows(page).count())).toBe(0)
})

test('the categories beside a list are those that its forms assign', async ({ page }) => {
  const offered = async () => (await page.getByRole('treeitem').allInnerTexts()).map((text) => text.trim())
  const beside = await offered()
  await page.goto('/t-1/customers/1')
  await page.getByRole('button', { name: 'Kategorie hinzufügen' }).click()
  await expect(page.getByRole('treeitem').first()).toBeVisible()
  const assigned = await offered()
  // With an empty or nearly empty selection, the comparison below would prove little.
  expect(assigned.length).toBeGreaterThan(1)
  // The list may offer more categories than the form, but none of those in the form may be
  // missing. The order does not matter.
  expect(beside).toEqual(expect.arrayContaining(assigned))
})

test('Back returns to the search, the groups, the selection and the place', async ({ page, context }) => {
  const goAndReturn = async () => {
    await page.getByRole('link', { name: 'Lieferanten' }).click()
    await expect(page.getByRole('heading', { name: 'Lieferanten' })).toBeVisible()
    await page.goBack()
    await expect(page.getByRole('heading', { name: 'Kunden', exact: true })).toBeVisible()
  }
  const selected = page.getByRole('row', { selected: true })
  await page.getByRole('grid').evaluate((grid) => grid.scrollTo({ top: 5000 }))
  // Row 160 is in the document only because of the scrolling before. After a return it can be in
  // view only if the list has scrolled there again.
  await page.locator('[data-index="160"]').click()
  const name = await selected.innerText()
  // Leaves the list in two ways, by Back from another list and by a reload, and the same row has
  // to be selected and visible after both.
  for (const leave of [goAndReturn, () => page.reload()]) {
    await leave()
    await expect(selected).toBeInViewport()
    await expect(selected).toHaveText(name, { useInnerText: true })
  }

  await page.getByLabel('Schnellsuche').fill('Köln')
  await expect(async () => expect(new Set(await valuesOf(page, 'Ort'))).toEqual(new Set(['Köln']))).toPass()
  await page.getByRole('button', { name: 'Optionen' }).click()
  await page.getByRole('menuitem', { name: 'Gruppierung' }).click()
  await page.getByText('Ort', { exact: true }).last().click()
  await page.keyboard.press('Escape')
  const group = page.getByRole('button', { name: /^Ort: Köln/ })
  await group.click()
  await goAndReturn()
  await expect(page.getByLabel('Schnellsuche')).toHaveValue('Köln')
  await expect(group).toHaveAttribute('aria-expanded', 'true')

  // The second page of a group is loaded again before the list scrolls there.
  await page.goto(listOf('offer'))
  await page.getByRole('button', { name: 'Optionen' }).click()
  await page.getByRole('menuitem', { name: 'Gruppierung' }).click()
  for (const name of ['Status', 'Geschlossen']) await page.getByText(name, { exact: true }).last().click()
  await page.keyboard.press('Escape')
  await page.getByRole('button', { name: /^Geschlossen: Nein/ }).click()
  const grid = page.getByRole('grid')
  // The group loads in pages, so the first attempts may find the list too short or the row still
  // empty. The short time limit of the click lets the next attempt scroll again soon, instead of
  // waiting for a row that is not drawn.
  await expect(async () => {
    await grid.evaluate((grid) => grid.scrollTo({ top: 36 * 150 }))
    await page.locator('[data-index="160"] [role=gridcell]').nth(2).click({ timeout: 500 })
  }).toPass()
  await page.reload()
  await expect(selected).toBeInViewport()

  // The same applies if the list is the first page of a tab.
  const tab = await context.newPage()
  await tab.goto(listOf('customer'))
  await tab.getByLabel('Schnellsuche').fill('Köln')
  await expect(rows(tab).first()).toContainText('Köln')
  await rows(tab).nth(1).click()
  await tab.getByRole('link', { name: 'Lieferanten' }).click()
  await expect(tab.getByRole('heading', { name: 'Lieferanten' })).toBeVisible()
  await tab.goBack()
  await expect(tab.getByLabel('Schnellsuche')).toHaveValue('Köln')
  // Shift extends the selection from the row chosen before leaving: from 1 to 3 makes three rows.
  // The starting point of the selection must therefore have survived as well.
  await rows(tab)
    .nth(3)
    .click({ modifiers: ['Shift'] })
  await expect(tab.getByRole('group', { name: '3 gewählt' })).toBeVisible()
})

test('a sum is shown only for amounts of one currency, and never cut', async ({ page }) => {
  await page.goto(listOf('offer'))
  const sums = page.getByRole('grid').getByRole('row').last().getByRole('gridcell')
  await expect(header(page, 'Netto, €')).toBeVisible()
  // The titles are in the same order as the cells with the sums, so the index of a title finds its
  // sum.
  const places = (await page.getByRole('row').first().locator('> *').allInnerTexts()).map((title) => title.trim())
  const sum = sums.nth(places.indexOf('Netto, €'))
  await expect(sum).toHaveText(/^[\d.]+,\d\d\s€Teilsumme$/)
  // The column without a currency in its title can hold amounts of several currencies, which must
  // not be added up, so its cell stays empty.
  await expect(sums.nth(places.indexOf('Netto'))).toHaveText('')

  await header(page, 'Netto, €').getByRole('separator').hover()
  await page.mouse.down()
  // Drags the edge to the far left, which makes the column as narrow as the list permits.
  await page.mouse.move(0, 0)
  await page.mouse.up()
  // The sum is wider than its cell now and has to reach beyond the left edge. The element at the
  // first pixel of the text must belong to the text itself, which shows that it is neither cut off
  // nor covered by the neighbouring cell.
  const startOfSum = await sum.locator('> *').evaluate((text) => {
    const { x, y, height } = text.getBoundingClientRect()
    return {
      isOutside: x < text.parentElement!.getBoundingClientRect().x,
      isVisible: text.contains(document.elementFromPoint(x + 1, y + height / 2)),
    }
  })
  expect(startOfSum, 'in a narrow column').toEqual({ isOutside: true, isVisible: true })
})

test('the Control Center calls each list by its title', async ({ page }) => {
  // A partial match ignores case, so "Rechnungen" would also find the two longer names. Link and
  // heading are therefore compared exactly.
  for (const name of ['Rechnungen', 'Ausgangsrechnungen', 'Eingangsrechnungen']) {
    await page.goto('/t-1/more')
    await page.getByRole('main').getByRole('link', { name, exact: true }).first().click()
    await expect(page.getByRole('heading', { name, exact: true })).toBeVisible()
  }
})
