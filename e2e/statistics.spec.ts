import type { Page } from '@playwright/test'
import { Sandbox } from '../sandbox/sandbox.ts'
import { expect, findings, signIn, test } from './support.ts'

test.use({ viewport: { width: 1440, height: 900 } })

const now = new Date()
/** The business year of the sandbox starts in April. */
const thisYear = now.getFullYear() - Number(now.getMonth() < 3)

const euros = (amount: number) =>
  `${new Intl.NumberFormat('de-DE', { maximumFractionDigits: 0 }).format(amount)}\u00a0€`
const invoices = new Sandbox().store(1).all('invoice')
/** The sum of the invoices in a period; the end month is excluded. */
const billed = (
  from: string,
  before: string,
  isCounted: (invoice: Record<string, unknown>) => unknown = ({ ra }) => ra,
) =>
  euros(
    invoices
      .filter((invoice) => String(invoice.datum) >= from && String(invoice.datum) < before && isCounted(invoice))
      .reduce((sum, { wert, kurs }) => sum + Number(wert) * Number(kurs ?? 0), 0),
  )
const ofYear = (year: number, isCounted?: Parameters<typeof billed>[2]) =>
  billed(`${year}-04`, `${year + 1}-04`, isCounted)

const sum = (page: Page) => page.getByRole('grid').getByRole('rowgroup').last().getByRole('gridcell').nth(1)
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })

test("every statistic shows the sums of this and the last business year's invoices", async ({ page }) => {
  await signIn(page)
  await page.getByRole('link', { name: 'Control Center' }).click()
  await page.getByRole('link', { name: 'Umsatz nach Kunde' }).click()
  await expect(sum(page)).toHaveText(ofYear(thisYear))
  await button(page, 'Zurück').last().click()
  await expect(sum(page)).toHaveText(ofYear(thisYear - 1))

  // Selects a single cost centre.
  await page.getByRole('button', { name: 'Filtern nach Kostenstelle' }).click()
  await page.getByRole('option', { name: /Vertrieb/ }).click()
  await expect(sum(page)).toHaveText(ofYear(thisYear - 1, ({ ra, kostenstelleCode }) => ra && kostenstelleCode === 1))

  await button(page, 'Umsatz nach Kunde').click()
  await page.getByRole('treeitem', { name: 'Umsatz nach Kostenstelle' }).click()
  await expect(sum(page)).toHaveText(ofYear(thisYear))
  await expect(page.getByRole('row', { name: /^ohne Kostenstelle/ })).toBeVisible()

  await button(page, 'Umsatz nach Kostenstelle').click()
  await page.getByRole('treeitem', { name: 'Jahresumsatz' }).click()
  for (const year of [thisYear, thisYear - 1])
    await expect(
      page
        .getByRole('row', { name: RegExp(`^${year}`) })
        .getByRole('gridcell')
        .nth(1),
    ).toHaveText(ofYear(year).slice(0, -2))

  await button(page, 'ERP').click()
  await page.getByRole('treeitem', { name: 'Kennzahlen' }).click()
  const sales = page.getByRole('region', { name: /^Umsatz im Geschäftsjahr/ })
  await expect(sales).toContainText(ofYear(thisYear))
  expect(await findings(page)).toEqual([])
})

test('the filters and the layout apply to all statistics', async ({ page }) => {
  await signIn(page, undefined, '/t-1/more/statistic/salesvolumebycustomer')
  await expect(sum(page)).toHaveText(ofYear(thisYear))
  await button(page, 'Einstellungen').click()
  await page.getByRole('checkbox', { name: 'Rechnungsausgang' }).uncheck()
  await page.getByRole('checkbox', { name: 'Waagerechte Linien' }).uncheck()
  await page.keyboard.press('Escape')
  await expect(sum(page)).toHaveText(ofYear(thisYear, () => true))
  await page.reload()
  await expect(sum(page)).toHaveText(ofYear(thisYear, () => true))
  await expect(page.getByRole('grid')).not.toHaveAttribute('data-lines')
})

test('the company defines the start of the business year', async ({ page, server }) => {
  await server('put', 'generalSettings', { code: 2, wert: 10 })
  await signIn(page, undefined, '/t-1/more/statistic/companyreport')
  await expect(page.getByRole('columnheader').nth(1)).toHaveText(/^Okt/)
})

test('a user without the right to see time cards is not offered any', async ({ page }) => {
  await signIn(page, 'fast-nichts@musterwerk.example', '/t-1/more/statistic/dashboard')
  await button(page, 'Allgemein').click()
  await expect(page.getByRole('treeitem', { name: 'Kennzahlen' })).toBeVisible()
  await expect(page.getByRole('treeitem', { name: 'Zeitkarte' })).toBeHidden()
})

test.describe('if the server fails', () => {
  test.use({ expectedErrors: [/status of 500|Network error/] })

  test('failed requests are not shown as zero', async ({ page, server }) => {
    await server('fault', { on: 'statisticSalesAmountByItem', status: 500 })
    await signIn(page, undefined, '/t-1/more/statistic/salesvolumebyitem')
    await expect(page.getByRole('alert').filter({ hasText: 'nicht geladen' })).toBeVisible()
    await expect(page.getByRole('grid')).toBeHidden()
    await button(page, 'Erneut versuchen').click()
    await expect(sum(page)).toHaveText(/€/)
  })
})

test.describe('on a phone', () => {
  test.use({ viewport: { width: 390, height: 844 }, hasTouch: true, isMobile: true })

  test('the month can be changed, and its figures are in one column', async ({ page }) => {
    await signIn(page, undefined, '/t-1/more/statistic/dashboard')
    const month = new Date(now.getFullYear(), now.getMonth() - 1, 15)
    const [from, before] = [month, now].map((date) => date.toISOString().slice(0, 7)) as [string, string]
    await button(page, 'Zurück').tap()
    const name = month.toLocaleDateString('de-DE', { month: 'long', year: 'numeric' })
    await expect(page.getByRole('region', { name: `Umsatz ${name}` })).toContainText(billed(from, before))
    expect(await findings(page)).toEqual([])
  })
})
