import type { Page } from '@playwright/test'
import { expect, findings, sentBy, signIn, test } from './support.ts'

test.use({ viewport: { width: 1440, height: 900 } })

const list = '/t-1/more/entity/inboundInvoice'
const bookings = (page: Page) => page.getByRole('region', { name: 'Buchungen' })
const cell = (page: Page, row: number, column: string) =>
  bookings(page).getByRole('row').nth(row).locator(`[data-column=${column}]`)
const receipt = (page: Page) => page.getByRole('region', { name: 'Beleg', exact: true })
const save = (page: Page) => page.getByRole('button', { name: 'Speichern' })
const total = (page: Page) => bookings(page).getByRole('row').last()

test('an invoice is booked on three accounts with the keyboard only', async ({ page, server }) => {
  await signIn(page, undefined, `${list}/details/new`)
  await expect(page.getByPlaceholder('Lieferanten suchen')).toBeFocused()
  await page.keyboard.type('Wißmann')
  await expect(page.getByRole('option').first()).toContainText('Wißmann')
  await page.keyboard.press('Enter')
  await page.getByRole('textbox', { name: 'Rechnungsnummer' }).fill('RE-4417')

  // Typing continues in the new row, whose other amounts are calculated.
  await cell(page, 1, 'valueNet').click()
  await page.keyboard.type('3432')
  await page.keyboard.press('Tab')
  await expect(page.getByRole('textbox', { name: 'Brutto' })).toHaveValue('4084,08')
  // The accounts and cost centres arrive while the user types into later cells.
  await server('fault', { on: 'getSachkonten', delay: 300, times: 30 })
  await server('fault', { on: 'getKostenstellen', delay: 300, times: 30 })
  const accounts = ['Fremdleistungen', 'Porto und Fracht']
  for (const account of accounts) {
    await page.keyboard.press('Tab')
    await page.keyboard.type(account.slice(0, 5))
    await page.keyboard.press('Enter')
    await page.keyboard.press('Tab')
    await page.keyboard.type('Monta')
    await page.keyboard.press('Enter')
    for (const _ of ['Projekt', 'Kostengruppe', 'Notiz']) await page.keyboard.press('Tab')
    await page.keyboard.type(`Notiz zu ${account}`, { delay: 40 })
    for (const _ of ['Steuerschlüssel', '%', 'Netto', 'Brutto']) await page.keyboard.press('Tab')
    await page.keyboard.type('119')
  }
  await page.keyboard.press('Escape')
  await expect(total(page)).toHaveText(/3\.632,00.*690,08.*4\.322,08/)
  for (const account of accounts) {
    const row = bookings(page).getByRole('row').filter({ hasText: account })
    await expect(row).toContainText(`${account}300 | Montage und ServiceNotiz zu ${account}`)
  }
  // A typed gross amount stays when its tax is corrected.
  await cell(page, 3, 'vat').click()
  await page.keyboard.type('7')
  await page.keyboard.press('Enter')
  await expect(total(page)).toHaveText(/3\.643,21.*678,87.*4\.322,08/)
  await save(page).click()
  // The preview of the new invoice covers the last columns.
  await page.getByRole('region', { name: 'Vorschau' }).getByRole('button', { name: 'Schließen' }).click()
  await expect(page.getByRole('row', { name: /Wißmann.*3\.643,21.*4\.322,08.*Kontiert/ })).toBeVisible()
})

test.describe(() => {
  // The browser logs the lost answer.
  test.use({ expectedErrors: [/Failed to load resource|Network error/] })

  test('a partial payment is stored, and bookings of another user do not overwrite anything', async ({
    page,
    server,
  }) => {
    await signIn(page, undefined, list)
    await page.getByRole('row', { name: /90332.*Offen/ }).click()
    await page.getByRole('button', { name: 'Zahlung', exact: true }).first().click()
    const form = page.getByRole('dialog')
    const payments = form.getByRole('region', { name: 'Zahlungen' })
    await form.getByRole('button', { name: 'Hinzufügen' }).click()
    await page.keyboard.type('50,25')
    await page.keyboard.press('Escape')
    // The picker of a closed row opens the row, too, so that typing continues in the next cell.
    await payments.getByRole('button', { name: 'Sachkontonummer' }).click()
    await page.keyboard.type('1200')
    await page.keyboard.press('Enter')
    await page.keyboard.press('Tab')
    await page.keyboard.type('Anzahlung')
    await page.keyboard.press('Escape')
    // Keys that belong to no cell do not add a payment.
    await page.keyboard.type('x1')
    await expect(payments.getByRole('row', { name: /50,25.*1200.*Anzahlung/ })).toBeVisible()

    // Payments and discounts are stored immediately, changes in the table with the form.
    await form.getByRole('textbox', { name: 'Zahlung', exact: true }).fill('50000')
    await expect(form.getByText('50.000,00 ist mehr als der Rest')).toBeVisible()
    const register = form.getByRole('button', { name: 'Erfassen' })
    await register.click()
    await page.getByRole('dialog', { name: 'Buchungshilfe' }).getByRole('button', { name: 'Abbrechen' }).click()
    await expect(form).toHaveCount(1)
    // The amount depends on the date.
    const [, gross] = /Brutto\s*([\d.,]+)/.exec(await form.innerText())!
    const open = Number(gross!.replace('.', '').replace(',', '.')) - 150.25
    const rest = open.toLocaleString('de-DE', { minimumFractionDigits: 2, maximumFractionDigits: 2 })
    const payment = form.getByRole('textbox', { name: 'Zahlung', exact: true })
    await payment.fill('100')
    // The server stores the payment, but its answer is lost.
    await server('fault', { on: 'upsertIncomingInvoiceLedger', lost: true })
    await payment.press('Enter')
    await expect(payment, 'free for the next payment').toHaveValue('')
    await expect(page.getByText('schiefgelaufen')).toHaveCount(0)
    await expect(payments.getByRole('row')).toHaveCount(4)
    await expect(payments.getByRole('row').last()).toHaveText('150,25')
    await expect(form.locator('[data-open]'), 'less the payment that is not saved yet').toHaveText(rest)
    await server('put', 'inboundInvoice', { code: 332, notiz: 'Geprüft' })
    await expect(form.getByText(/^90332 \| RE-\d+ \| Geprüft$/).first()).toBeVisible()
    await expect(payments.getByRole('row').last()).toHaveText('150,25')

    await form.getByRole('button', { name: 'Hinzufügen' }).click()
    const sent = sentBy(page, 'upsertIncomingInvoiceLedger')
    await save(page).click()
    const { add } = (await sent).relations.payments
    expect(add, 'without the empty payment').toMatchObject([{ summe: 50.25, notiz: 'Anzahlung' }])
    await expect(form).toHaveCount(0)
    await page.getByRole('row', { name: new RegExp(`90332.*${gross}.*${rest}`) }).dblclick()
    await expect(page.getByText('Zur Eingangsrechnung 90332 gibt es schon Zahlungen')).toBeVisible()
    await expect(page.getByRole('textbox', { name: 'Notiz' })).toBeDisabled()
  })
})

test('bookings are created from delivery notes after a question, with the scan beside them', async ({ page }) => {
  await signIn(page, undefined, `${list}/details/new`)
  await expect(page.getByPlaceholder('Lieferanten suchen')).toBeFocused()
  await page.keyboard.type('70003')
  await expect(page.getByRole('option').first()).toContainText('70003')
  await page.keyboard.press('Enter')
  await page.getByRole('button', { name: 'Bestellungen hinzufügen' }).click()
  await page.getByRole('option').nth(0).click()
  await page.getByRole('option').nth(1).click()
  await page.keyboard.press('Escape')
  const question = page.getByRole('dialog', { name: 'Buchungen überschreiben' })
  await question.getByRole('button', { name: 'Ja' }).click()
  await expect(cell(page, 1, 'konto')).toContainText('3400')
  await expect(cell(page, 1, 'konto').locator('svg'), 'the arrow is only visible in the edited cell').toBeHidden()

  const [chooser] = await Promise.all([
    page.waitForEvent('filechooser'),
    receipt(page).getByRole('button', { name: 'Datei wählen' }).click(),
  ])
  await chooser.setFiles({ name: 'Scan.png', mimeType: 'image/png', buffer: Buffer.from('kein Bild') })
  await expect(receipt(page)).toContainText('Scan.png')
  await save(page).click()
  await page.getByRole('row', { name: /Klinikbedarf Schmidt/, selected: true }).dblclick()
  await expect(receipt(page)).toContainText('Scan.png')
})

test('while another user has locked an invoice, its bookings and receipt are read-only', async ({ page, server }) => {
  await server('lock', 'RECHNUNGSEINGAENGE', '320')
  await signIn(page, undefined, `${list}/details/320`)
  await expect(page.getByText('Bearbeitung nicht möglich')).toBeVisible()
  await expect(total(page), 'net, tax and gross').toHaveText(/^([\d.]+,\d\d){3}$/)
  await expect(bookings(page).getByRole('row').nth(-2), 'no empty row to type into').toHaveText(/^\d{4} \| /)
  await expect(receipt(page)).toContainText('Rechnung 320.pdf')
  expect(await findings(page)).toEqual([])
})
