import type { Page } from '@playwright/test'
import { expect, signIn, test } from './support.ts'

test.use({ viewport: { width: 1440, height: 900 } })

const list = '/t-1/more/entity/inboundInvoice'
const bookings = (page: Page) => page.getByRole('region', { name: 'Buchungen' })
const cell = (page: Page, row: number, column: string) =>
  bookings(page).getByRole('row').nth(row).locator(`[data-column=${column}]`)
const save = (page: Page) => page.getByRole('button', { name: 'Speichern' })
const total = (page: Page) => bookings(page).getByRole('row').last()

test('an invoice is booked on three accounts without the mouse', async ({ page }) => {
  await signIn(page, undefined, `${list}/details/new`)
  await expect(page.getByPlaceholder('Lieferanten suchen')).toBeFocused()
  await page.keyboard.type('Wißmann')
  await expect(page.getByRole('option').first()).toContainText('Wißmann')
  await page.keyboard.press('Enter')
  await page.getByRole('textbox', { name: 'Rechnungsnummer' }).fill('RE-4417')

  // What was typed goes on in the new line; the rest of it is worked out.
  await cell(page, 1, 'valueNet').click()
  await page.keyboard.type('3432')
  await page.keyboard.press('Tab')
  await expect(page.getByRole('textbox', { name: 'Brutto' })).toHaveValue('4.084,08')
  for (const account of ['Fremdl', 'Porto']) {
    await page.keyboard.press('Tab')
    await page.keyboard.press('Enter')
    await page.keyboard.type(account)
    await expect(page.getByRole('option')).toHaveCount(1)
    await page.keyboard.press('Enter')
    for (const _ of ['Kostenstelle', 'Projekt', 'Kostengruppe', 'Notiz', 'Steuerschlüssel', '%', 'Netto', 'Brutto'])
      await page.keyboard.press('Tab')
    await page.keyboard.type('119')
  }
  await page.keyboard.press('Escape')
  await expect(total(page)).toHaveText(/3\.632,00.*690,08.*4\.322,08/)
  await save(page).click()
  await expect(page.getByRole('row', { name: /Kontiert.*Wißmann.*3\.632,00.*4\.322,08/ })).toBeVisible()
})
