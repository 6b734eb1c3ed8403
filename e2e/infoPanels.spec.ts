import type { Page } from '@playwright/test'
import { expect, isHeld, signIn, test } from './support.ts'

test.use({ viewport: { width: 1440, height: 900 } })

const panel = (page: Page) => page.getByRole('region', { name: 'Vorschau' })
const section = (page: Page, name: string) => panel(page).getByRole('region', { name })

test('the details of a customer are shown beside the list and can be edited there', async ({ page, server }) => {
  await signIn(page)
  await page.getByRole('checkbox', { name: 'Geschlossene ausblenden' }).uncheck()
  await page.getByRole('row', { name: /Antriebstechnik Bößenecker/ }).click()
  await expect(panel(page).getByRole('button', { name: 'Telefon 09122 6410' })).toBeVisible()
  await expect(panel(page).getByText('Nördlinger Str. 7–11, 91126 Schwabach')).toBeVisible()
  await expect(panel(page).locator('dl')).toContainText(['Kundennr.10001', 'Zahlung30 T.2 % in 14 T.'])
  await expect(panel(page).getByRole('link', { name: 'boessenecker-antriebe.example' })).toHaveAttribute(
    'href',
    'https://boessenecker-antriebe.example',
  )

  // Closing the picker saves the category.
  await section(page, 'Kategorien').getByRole('button', { name: 'Kategorie hinzufügen' }).click()
  await page.getByPlaceholder('Suchen').last().fill('Gold')
  await page.getByRole('treeitem', { name: /Gold/ }).click()
  expect(await isHeld(page)).toBe(true)
  await page.keyboard.press('Escape')
  await expect(section(page, 'Kategorien').locator('dl', { hasText: 'Wartungsvertrag' })).toContainText('Gold')

  // The note of a contact is beside their name.
  const contact = section(page, 'Ansprechpartner').getByText('Lorenz Claudia')
  await contact.hover()
  await section(page, 'Ansprechpartner').getByRole('button', { name: 'Notiz' }).first().click()
  await page.getByRole('dialog').getByRole('textbox').fill('Vormittags anrufen')
  await page.getByRole('dialog').getByRole('button', { name: 'Speichern' }).click()
  await contact.hover()
  await section(page, 'Ansprechpartner').getByRole('button', { name: 'Notiz' }).first().click()
  const note = page.getByRole('dialog', { name: 'Notiz' })
  await expect(note.getByRole('textbox')).toHaveValue('Vormittags anrufen')

  // A colleague saves another note meanwhile, and the user decides which one stays.
  await note.getByRole('textbox').fill('Nachmittags anrufen')
  await server('put', 'contact', { code: 1, notiz: 'Im Urlaub' })
  const question = page.getByRole('dialog', { name: /von jemand anderem geändert/ })
  await note.getByRole('button', { name: 'Speichern' }).click()
  await question.getByRole('button', { name: 'Abbrechen' }).click()
  await expect(note.getByRole('textbox')).toHaveValue('Nachmittags anrufen')
  await note.getByRole('button', { name: 'Speichern' }).click()
  await question.getByRole('button', { name: 'Speichern' }).click()
  await expect(note).toBeHidden()

  // Shows further details.
  await panel(page).getByRole('button', { name: 'Einstellungen' }).click()
  await page.getByRole('checkbox', { name: 'Umsatz / Offene Posten' }).check()
  await page.getByRole('checkbox', { name: 'Verkaufschancen' }).check()
  await page.getByRole('checkbox', { name: 'Adresse' }).uncheck()
  await page.keyboard.press('Escape')
  await expect(panel(page).locator('dl', { hasText: 'Umsatz' })).toContainText(/[\d.]+,\d\d € \| [\d.]+,\d\d €/)
  await expect(panel(page).locator('dl', { hasText: 'Verkaufschancen' })).toBeVisible()
  await expect(panel(page).getByText('Nördlinger Str.')).toBeHidden()

  // Another user closes the customer.
  await server('put', 'customer', { code: 1, erloschen: -1 })
  await expect(panel(page).getByText('Der Kunde ist geschlossen.')).toBeVisible()
})

test('the note of a contact stays while it is being written, even if its row disappears', async ({ page, server }) => {
  await signIn(page, undefined, '/t-1/customers/1')
  await page
    .getByRole('region', { name: 'Ansprechpartner' })
    .getByRole('button', { name: 'Notiz' })
    .first()
    .press('Enter')
  const note = page.getByRole('dialog', { name: 'Notiz' })
  await note.getByRole('textbox').fill('Vormittags anrufen')
  await page.setViewportSize({ width: 700, height: 900 })
  await expect(page.getByRole('region', { name: 'Ansprechpartner' })).toHaveCount(0)
  await expect(note.getByRole('textbox')).toHaveValue('Vormittags anrufen')

  await server('remove', 'contact', 1)
  await note.getByRole('button', { name: 'Speichern' }).click()
  const refusal = page.getByRole('dialog', { name: 'Dieser Datensatz wurde gelöscht' })
  await refusal.getByRole('button', { name: 'OK' }).click()
  await expect(note.getByRole('textbox')).toHaveValue('Vormittags anrufen')
})

test('two users add a category to a customer at the same time, and both are stored', async ({
  page,
  browser,
  baseURL,
}) => {
  const other = await (await browser.newContext({ baseURL, viewport: { width: 1440, height: 900 } })).newPage()
  // An open picker hides the panel from the accessibility tree, so roles do not work.
  const classes = (page: Page) => page.locator('dl', { hasText: 'Wartungsvertrag' })
  const pick = async (page: Page, name: string) => {
    await page.getByRole('row', { name: /Antriebstechnik Bößenecker/ }).click()
    await section(page, 'Kategorien').getByRole('button', { name: 'Kategorie hinzufügen' }).click()
    await page.getByPlaceholder('Suchen').last().fill(name)
    await page.getByRole('treeitem', { name }).click()
  }
  for (const one of [page, other]) {
    await signIn(one, one === other ? 'kollegin@musterwerk.example' : undefined)
    await one.getByRole('checkbox', { name: 'Geschlossene ausblenden' }).uncheck()
  }
  await pick(page, 'Gold')
  await pick(other, 'Bronze')
  await other.keyboard.press('Escape')
  await expect(classes(other)).toContainText('Bronze')
  await expect(classes(page), 'the change appears immediately').toContainText('Bronze')
  await page.keyboard.press('Escape')
  await expect(classes(page)).toContainText('Gold')
  await expect(classes(page)).toContainText('Bronze')
})

test.describe('if a category cannot be saved', () => {
  test.use({ expectedErrors: [/status.* 502/] })

  test('it is saved when the user returns to the customer', async ({ page, server }) => {
    await signIn(page)
    const customer = page.getByRole('row', { name: /Andreas Busch/ })
    await customer.click()
    await section(page, 'Kategorien').getByRole('button', { name: 'Kategorie hinzufügen' }).click()
    await page.getByPlaceholder('Suchen').last().fill('Hannover')
    await page.getByRole('treeitem', { name: /Hannover/ }).click()
    await server('fault', { on: 'upsertKunde', status: 502 })
    await page.keyboard.press('Escape')
    await expect(page.getByRole('alert').first()).toBeVisible()
    await page.getByRole('row', { name: /Anna Großmann/ }).click()
    await expect(panel(page).getByText('Hannover')).toHaveCount(0)
    await customer.click()
    await expect(section(page, 'Kategorien')).toContainText('Hannover')
    await expect.poll(() => isHeld(page)).toBe(false)
  })
})
