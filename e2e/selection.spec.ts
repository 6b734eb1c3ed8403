import type { Page } from '@playwright/test'
import { expect, listOf, signIn, test } from './support.ts'

const rows = (page: Page) => page.locator('[data-index]')
const selected = (page: Page) => page.getByRole('row', { selected: true })
const grid = (page: Page) => page.getByRole('grid')
/** The bar with the number of selected records and what can be done with them. */
const bar = (page: Page, count: string) => page.getByRole('group', { name: `${count} gewählt`, exact: true })
const preview = (page: Page) => page.getByRole('region', { name: 'Vorschau' })

test.use({ viewport: { width: 1440, height: 900 } })

async function openList(page: Page, entity: string) {
  await signIn(page, undefined, listOf(entity))
  await expect(rows(page).first()).toBeVisible()
}

test('a search deselects the records that it does not show', async ({ page, server }) => {
  for (const [index, titel] of ['Bleibt stehen', 'Wird gelöscht'].entries())
    await server('put', 'note', { code: 900001 + index, titel, benutzerCode: 1, datum: '2099-01-01T00:00:00Z' })
  await openList(page, 'note')
  const search = page.getByLabel('Schnellsuche')
  await rows(page).filter({ hasText: 'Bleibt stehen' }).click()
  await search.fill('Wird gelöscht')
  await expect(rows(page)).toHaveCount(1)
  await expect(selected(page)).toHaveCount(0)
  await rows(page).click({ modifiers: ['Control'] })
  await page.getByRole('button', { name: 'Löschen', exact: true }).click()
  await page.getByRole('dialog').getByRole('button', { name: 'Löschen' }).click()
  await expect(rows(page)).toHaveCount(0)
  await search.fill('Bleibt stehen')
  await expect(rows(page)).toHaveCount(1)
  // A selected row stays selected while the search still finds it.
  await rows(page).click()
  await search.fill('Bleibt')
  await expect(rows(page)).toHaveCount(1)
  await expect(selected(page)).toHaveCount(1)

  // This also applies to a row that is not loaded yet.
  await server('put', 'customer', { code: 900003, nummer: 10999, name: 'Zzz Zuletzt', erloschen: 0 })
  await page.goto(listOf('customer'))
  await expect(rows(page).first()).toBeVisible()
  await grid(page).evaluate((grid) => grid.scrollTo({ top: grid.scrollHeight }))
  await rows(page).filter({ hasText: 'Zzz Zuletzt' }).click()
  const answer = page.waitForResponse((response) => !!response.request().postData()?.includes('%10%'))
  await search.fill('10')
  await answer
  await grid(page).evaluate((grid) => grid.scrollTo({ top: grid.scrollHeight }))
  await expect(selected(page)).toContainText('Zzz Zuletzt')
  await search.fill('Köln')
  await expect(preview(page)).toHaveCount(0)
})

test('selecting all says how many of the records that are, and a range loads the rows in between', async ({ page }) => {
  await openList(page, 'offer')
  await rows(page).first().click()
  await rows(page)
    .nth(1)
    .click({ modifiers: ['Control'] })
  const all = page.getByRole('checkbox', { name: /^Alle auswählen/ })
  await all.click()
  await expect(bar(page, '100 von 350')).toBeVisible()
  await expect(all).toHaveAccessibleName('Alle auswählen: 100 von 350')
  await expect(all).toHaveJSProperty('indeterminate', true)
  await all.click()
  await expect(selected(page)).toHaveCount(0)

  await rows(page).first().click()
  await grid(page).evaluate((grid) => grid.scrollTo({ top: grid.scrollHeight }))
  await expect(rows(page).last().getByRole('row')).toBeVisible()
  await page.locator('[data-index="349"]').click({ modifiers: ['Shift'] })
  await expect(bar(page, '350')).toBeVisible()
  await grid(page).evaluate((grid) => grid.scrollTo({ top: grid.scrollHeight / 2 }))
  await expect(page.getByRole('row', { selected: false }).filter({ has: page.locator('[aria-colindex]') })).toHaveCount(
    0,
  )

  await page.getByRole('button', { name: 'Optionen' }).click()
  await page.getByRole('menuitem', { name: 'Gruppierung' }).click()
  await page.getByText('Nummer', { exact: true }).last().click()
  await page.keyboard.press('Escape')
  for (const place of [0, 2])
    await rows(page)
      .nth(place)
      .getByRole('button', { name: /^Nummer/ })
      .click()
  await expect(rows(page).nth(3).getByRole('gridcell').first()).toBeVisible()
  await page.keyboard.press('Control+a')
  await expect(bar(page, '2 von 350')).toBeVisible()
})

test('with several selected records, only what can be done with all of them is offered', async ({ page }) => {
  await openList(page, 'customer')
  await rows(page).nth(3).click()
  await expect(
    preview(page)
      .getByRole('button', { name: /hinzufügen/ })
      .first(),
  ).toBeVisible()
  await rows(page)
    .nth(1)
    .click({ modifiers: ['Shift'] })
  const name = (await rows(page).nth(1).locator('[aria-colindex="2"]').innerText()).trim()
  // The panel shows the record that was clicked last, to read only.
  await expect(preview(page).getByRole('heading', { name, exact: true })).toBeVisible()
  await expect(preview(page).getByRole('button', { name: /hinzufügen|Bearbeiten/ })).toHaveCount(0)
  await expect(bar(page, '3').getByRole('button')).toHaveText(['', 'Auswahl aufheben'])

  for (const entity of ['offer', 'document', 'letter', 'mailboxContent']) {
    await page.goto(listOf(entity))
    await rows(page).first().click()
    await rows(page)
      .nth(2)
      .click({ modifiers: ['Shift'] })
    await expect(bar(page, '3')).toBeVisible()
    await expect(preview(page).getByRole('heading').first()).toBeVisible()
    await expect(preview(page).getByRole('textbox')).toHaveCount(0)
  }

  await page.goto(listOf('note'))
  await rows(page).first().click()
  const duplicate = page.getByRole('button', { name: 'Duplizieren' })
  await expect(duplicate).toBeVisible()
  await rows(page)
    .nth(2)
    .click({ modifiers: ['Control'] })
  await expect(duplicate).toHaveCount(0)
  await bar(page, '2').getByRole('button', { name: 'Auswahl aufheben' }).click()
  await expect(selected(page)).toHaveCount(0)
})

async function addCustomer(page: Page, name: string, oldNumber?: string) {
  await page.getByRole('link', { name: 'Neu', exact: true }).click()
  await page.getByRole('textbox', { name: 'Firma', exact: true }).fill(name)
  if (oldNumber) {
    await page.getByRole('tab', { name: 'Individuell' }).click()
    await page.getByRole('textbox', { name: 'Kundennummer alt' }).fill(oldNumber)
  }
  await page.getByRole('button', { name: 'Speichern' }).last().click()
}

test('a new record and a copy are selected and scrolled to', async ({ page }) => {
  await openList(page, 'customer')
  await addCustomer(page, 'Zzz Zuletzt')
  await expect(page).not.toHaveURL(/details/)
  await expect(preview(page).getByRole('heading', { name: 'Zzz Zuletzt' })).toBeVisible()
  await expect(selected(page).filter({ hasText: 'Zzz Zuletzt' })).toBeInViewport()

  const { listLink } = await import('../src/tables/listSettings.ts')
  await page.goto(`/t-1${listLink('customer', { sort: [{ id: 'Feld1', desc: false }] })}`)
  await expect(rows(page).first()).toBeVisible()
  await addCustomer(page, 'Mittendrin', 'A-205x')
  await expect(selected(page).filter({ hasText: 'Mittendrin' })).toBeInViewport()

  await page.getByLabel('Schnellsuche').fill('Mittendrin')
  await expect(rows(page)).toHaveCount(1)
  await addCustomer(page, 'Verborgen')
  await expect(page.getByText('Die Suche blendet den neuen Eintrag aus.')).toBeVisible()
  await page.getByRole('button', { name: 'Suche leeren' }).click()
  await expect(selected(page).filter({ hasText: 'Verborgen' })).toBeInViewport()

  await page.goto(listOf('note'))
  const header = page.getByRole('columnheader', { name: 'Betreff' })
  await header.getByRole('button', { name: 'Betreff', exact: true }).click()
  await expect(header).toHaveAttribute('aria-sort', 'ascending')
  await rows(page).nth(4).click()
  const title = await preview(page).getByRole('textbox').first().inputValue()
  await grid(page).evaluate((grid) => grid.scrollTo({ top: grid.scrollHeight }))
  await page.getByRole('button', { name: 'Duplizieren' }).click()
  await expect(selected(page).filter({ hasText: title })).toBeInViewport()
  await expect(preview(page).getByRole('textbox').first()).toHaveValue(new RegExp(`^${title} .+`))
})

test('the keyboard leads from the search into the rows and selects several of them', async ({ page }) => {
  await openList(page, 'customer')
  const numbers = () =>
    selected(page).evaluateAll((rows) => rows.map((row) => Number(row.parentElement?.dataset.index)))
  await page.getByLabel('Schnellsuche').press('ArrowDown')
  await expect.poll(numbers).toEqual([0])
  await page.keyboard.press('ArrowDown')
  await expect.poll(numbers).toEqual([1])
  await page.keyboard.press('Shift+ArrowDown')
  await page.keyboard.press('Shift+ArrowDown')
  await expect.poll(numbers).toEqual([1, 2, 3])
  await page.keyboard.press('Shift+ArrowUp')
  await expect.poll(numbers).toEqual([1, 2])
  // Moves on without selecting. The space bar ticks a row, and unticks it.
  await page.keyboard.press('ArrowDown')
  await page.keyboard.press('ArrowDown')
  await page.keyboard.press('Space')
  await expect.poll(numbers).toEqual([1, 2, 4])
  await page.keyboard.press('Space')
  await expect.poll(numbers).toEqual([1, 2])
  await page.keyboard.press('Control+a')
  await expect(bar(page, '100 von 281')).toBeVisible()

  await rows(page).nth(5).click()
  await page.keyboard.press('Space')
  await page.keyboard.press('ArrowDown')
  await page.keyboard.press('Space')
  await expect.poll(numbers).toEqual([5, 6])

  await page.getByRole('button', { name: 'Optionen' }).click()
  await page.getByRole('menuitem', { name: 'Gruppierung' }).click()
  await page.getByText('Ort', { exact: true }).last().click()
  await page.keyboard.press('Escape')
  const second = rows(page).nth(1).getByRole('button')
  await expect(second).toHaveAttribute('aria-expanded', 'false')
  await page.getByLabel('Schnellsuche').press('ArrowDown')
  for (const key of ['ArrowDown', 'Enter']) await page.keyboard.press(key)
  await expect(second).toHaveAttribute('aria-expanded', 'true')
  await page.keyboard.press('ArrowDown')
  await expect.poll(numbers).toEqual([2])
  await rows(page)
    .nth(1)
    .click({ position: { x: 700, y: 10 } })
  await expect(second).toHaveAttribute('aria-expanded', 'false')
  await second.click()
  for (const _ of [2, 3]) await page.keyboard.press('ArrowDown')
  await expect.poll(numbers).toEqual([3])
})

test('the keys after a search wait for its result and open the first row', async ({ page, server }) => {
  await server('put', 'customer', { code: 900001, name: 'Zielkunde', erloschen: 0 })
  await openList(page, 'customer')
  await server('fault', { on: 'getKunden', delay: 1500, times: 3 })
  await page.getByLabel('Schnellsuche').fill('Zielkunde')
  for (const key of ['ArrowDown', 'ArrowDown', 'Enter']) await page.keyboard.press(key)
  await expect(selected(page)).toHaveCount(0)
  await expect(page).toHaveURL(/details\/.*900001/)
})

test('Shift and an arrow key select rows that are still loading', async ({ page, server }) => {
  await openList(page, 'offer')
  await grid(page).evaluate((grid) => grid.scrollTo({ top: grid.scrollHeight }))
  await expect(page.locator('[data-index="349"]').getByRole('row')).toBeVisible()
  await server('fault', { on: 'getAngebot', delay: 1500, times: 9 })
  await grid(page).evaluate((grid) => grid.scrollTo({ top: 36 * 300 }))
  await page.locator('[data-index="301"]').click()
  for (const _ of [300, 299]) await page.keyboard.press('Shift+ArrowUp')
  await expect(bar(page, '2')).toBeVisible()
  await expect(page.locator('[data-index="299"]').getByRole('row', { selected: true })).toBeVisible()
  await expect(bar(page, '3')).toBeVisible()
})

test('selected records stay selected in a grouped list, whatever their group', async ({ page, server }) => {
  await server('put', 'customer', { code: 900001, name: 'Wandernd', ort: 'Aachen', erloschen: 0 })
  await openList(page, 'customer')
  await page.getByLabel('Schnellsuche').fill('Wandernd')
  await expect(rows(page)).toHaveCount(1)
  await page.getByRole('button', { name: 'Optionen' }).click()
  await page.getByRole('menuitem', { name: 'Gruppierung' }).click()
  await page.getByText('Ort', { exact: true }).last().click()
  await page.keyboard.press('Escape')
  await page.getByRole('button', { name: /^Ort: Aachen/ }).click()
  await rows(page).filter({ hasText: 'Wandernd' }).click()
  await server('put', 'customer', { code: 900001, ort: 'Trier' })
  await page.getByRole('button', { name: /^Ort: Trier/ }).click()
  await expect(selected(page)).toContainText('Wandernd')
  await expect(preview(page).getByRole('heading', { name: 'Wandernd' })).toBeVisible()

  await addCustomer(page, 'Wandernd und neu')
  await expect(preview(page).getByRole('heading', { name: 'Wandernd und neu' })).toBeVisible()
  await page.getByRole('button', { name: /^Ort: Ohne/ }).click()
  await expect(selected(page)).toContainText('Wandernd und neu')
})

test('a record that leaves the list stays open until something else is selected', async ({ page, server }) => {
  const record = { code: 900001, name: 'AAA Geht', erloschen: 0 }
  await server('put', 'customer', record)
  await openList(page, 'customer')
  const leaving = rows(page).filter({ hasText: 'AAA Geht' })
  await leaving.click()
  await expect(preview(page).getByRole('heading', { name: 'AAA Geht' })).toBeVisible()
  await server('put', 'customer', { ...record, erloschen: -1 })
  await expect(leaving).toHaveCount(0)
  await expect(preview(page).getByRole('heading', { name: 'AAA Geht' })).toBeVisible()
  await rows(page)
    .nth(3)
    .click({ modifiers: ['Control'] })
  await expect(selected(page)).toHaveCount(1)
})

test('a click overrules a range whose rows are still loading', async ({ page, server }) => {
  await openList(page, 'offer')
  await rows(page).first().click()
  await grid(page).evaluate((grid) => grid.scrollTo({ top: grid.scrollHeight }))
  const last = page.locator('[data-index="349"]')
  await expect(last.getByRole('row')).toBeVisible()
  await server('fault', { on: 'getAngebot', delay: 1000, times: 9 })
  const answer = page.waitForResponse((response) => !!response.request().postData()?.includes('getAngebot'))
  await last.click({ modifiers: ['Shift'] })
  await page.locator('[data-index="347"]').click()
  await expect(selected(page)).toHaveCount(1)
  await answer
  await page.waitForTimeout(500)
  await expect(selected(page)).toHaveCount(1)
})

test.describe('on a phone', () => {
  test.use({ viewport: { width: 390, height: 844 }, isMobile: true, hasTouch: true })

  test('a list says how many records are selected, and scrolls to a new one', async ({ page }) => {
    await openList(page, 'customer')
    for (const index of [1, 3]) await rows(page).nth(index).getByRole('button').tap()
    await expect(page.getByRole('status')).toHaveText('2 gewählt')
    await page.getByRole('button', { name: 'Auswahl aufheben' }).tap()
    await addCustomer(page, 'Zzz Zuletzt')
    await expect(rows(page).filter({ hasText: 'Zzz Zuletzt' })).toBeInViewport()
  })

  test('a ticket stays open although its new status removes it from the list', async ({ page, server }) => {
    const { listLink } = await import('../src/tables/listSettings.ts')
    const open = { id: 'status1', value: [{ id: 'OFFEN', name: 'Offen' }] }
    await server('put', 'ticket', {
      iD: 9001,
      nummer: 9001,
      titel: 'Presse steht',
      status1: 'OFFEN',
      creationDate: '2099-01-01T00:00:00Z',
    })
    await signIn(page, undefined, `/t-1${listLink('ticket', { filter: [open] })}`)
    const row = rows(page).filter({ hasText: 'Presse steht' })
    await row.tap()
    await preview(page).getByRole('button', { name: 'Status Offen' }).tap()
    await page.getByRole('option', { name: 'Erledigt' }).tap()
    await expect(row).toHaveCount(0)
    await expect(preview(page).getByRole('button', { name: 'Status Erledigt' })).toBeVisible()
  })
})
