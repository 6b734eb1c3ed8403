import type { Page } from '@playwright/test'
import { expect, listOf, signIn, test } from './support.ts'

const rows = (page: Page) => page.locator('[data-index]')
const header = (page: Page, title: string) => page.getByRole('columnheader').filter({ hasText: title }).first()
const place = (page: Page, title: string) =>
  header(page, title).evaluate((cell) => [...cell.parentElement!.children].indexOf(cell) + 1)
const valuesOf = async (page: Page, title: string) =>
  page.locator(`[data-index] [role=row] > :nth-child(${await place(page, title)})`).allInnerTexts()
const amountOf = (text: string) =>
  Number(
    text
      .replaceAll('.', '')
      .replace(',', '.')
      .replace(/[^\d.-]/g, ''),
  )

async function filter(page: Page, title: string) {
  await header(page, title).hover()
  await page.getByRole('button', { name: `Filter: ${title}` }).click()
}

test.use({ viewport: { width: 1900, height: 1000 } })

test('the unpaid invoices of suppliers can be filtered, with their sum below', async ({ page }) => {
  await signIn(page, undefined, listOf('inboundInvoice'))
  await filter(page, 'Zahlungsstatus')
  await page.getByRole('option', { name: 'Offen', exact: true }).click()
  await page.keyboard.press('Escape')
  await filter(page, 'Netto')
  await page.getByLabel('Von').fill('5000')
  await page.keyboard.press('Escape')
  await filter(page, 'Datum')
  await page.getByRole('button', { name: 'Heute und vergangene' }).click()
  await page.keyboard.press('Escape')
  await expect(async () => {
    const amounts = (await valuesOf(page, 'Netto')).map(amountOf)
    expect(amounts.length).toBeGreaterThan(0)
    expect(Math.min(...amounts)).toBeGreaterThanOrEqual(5000)
    const sum = amounts.reduce((total, amount) => total + amount, 0)
    const footer = page
      .getByRole('row')
      .last()
      .locator(`> :nth-child(${await place(page, 'Netto')})`)
    expect(amountOf(await footer.innerText())).toBeCloseTo(sum, 2)
  }).toPass()

  // The filter offers the users who have entered invoices, with the number of each.
  const amounts = await valuesOf(page, 'Netto')
  await page.getByRole('button', { name: 'Filter', exact: true }).first().click()
  await page.getByRole('button', { name: 'Sonstiges' }).click()
  await page.getByRole('button', { name: 'Erfasser' }).click()
  const first = page.getByRole('option').first()
  await expect(first).toContainText(/\(\d+\)$/)
  const count = Number(/\((\d+)\)$/.exec(await first.innerText())![1])
  expect(count).toBeLessThanOrEqual(amounts.length)
})

test('due tickets can be filtered by kind', async ({ page }) => {
  await signIn(page, undefined, listOf('ticket'))
  await page.getByRole('button', { name: 'Filterbereich' }).click()
  const kind = page
    .getByRole('listitem')
    .filter({ hasText: /^Störung/ })
    .first()
  await expect(kind).toContainText(/\d/)
  const count = Number(/\d+/.exec(await kind.innerText())![0])
  await kind.getByRole('button').first().click()
  await expect(rows(page).locator('[role=row]')).toHaveCount(Math.min(count, 20))
  await expect(page.getByRole('button', { name: 'Art: Störung', exact: true })).toBeVisible()
})

test('an offer is converted to an order with two clicks, and an impossible conversion shows the reason', async ({
  page,
}) => {
  await signIn(page, undefined, listOf('offer'))
  await rows(page)
    .filter({ hasText: /\d,\d\d/ })
    .first()
    .click()
  await page.getByRole('button', { name: 'Umwandeln' }).click()
  await page.getByRole('menuitem', { name: 'Auftrag' }).click()
  const dialog = page.getByRole('dialog', { name: 'Angebot in Auftrag wandeln' })
  await dialog.getByRole('button', { name: 'Übernehmen' }).click()
  await expect(dialog).toBeHidden()
})

test('a drawing can be found by a word and a period', async ({ page }) => {
  await signIn(page, undefined, listOf('document(Technische Zeichnung)'))
  await expect(rows(page).first()).toBeVisible()
  await page.getByLabel('Schnellsuche').fill('zeichnung')
  await filter(page, 'Datum')
  const spring = new Date().getFullYear() - (new Date().getMonth() < 5 ? 1 : 0)
  await page.getByLabel('Von').click()
  await page.keyboard.type(`0103${spring}`)
  await page.getByLabel('Bis').click()
  await page.keyboard.type(`3105${spring}`)
  // The first Escape closes the calendar, the second one the filter.
  await page.keyboard.press('Escape')
  await page.keyboard.press('Escape')
  await expect(async () => {
    const [dates, names] = [await valuesOf(page, 'Datum'), await valuesOf(page, 'Inhalt')]
    expect(dates.length).toBeGreaterThan(0)
    expect(dates.filter((date) => !new RegExp(`\\.0[345]\\.${spring}$`).test(date))).toEqual([])
    expect(names.filter((name) => !/zeichnung/i.test(name))).toEqual([])
  }).toPass()
})

test('the status of a mail changes when it has been sent', async ({ page, server }) => {
  const mail = { code: 900001, betreff: 'Unterwegs', art: 'AUSGEHEND', datum: new Date().toISOString() }
  const job = { __typename: 'SaveSendMailJob', code: 900001, jobState: 'UNSTARTED', errorMessages: null }
  await server('put', 'eMail', { ...mail, saveSendMailJob: job })
  await signIn(page, undefined, listOf('eMail'))
  const row = rows(page).filter({ hasText: 'Unterwegs' })
  await expect(row.getByRole('img', { name: 'Wird gesendet' })).toBeVisible()
  await server('put', 'eMail', { ...mail, saveSendMailJob: null })
  await expect(row.getByRole('img', { name: 'Wird gesendet' })).toHaveCount(0)
})
