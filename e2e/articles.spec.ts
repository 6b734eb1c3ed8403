import { expect, isInSight, signIn, test } from './support.ts'

test.use({ viewport: { width: 1440, height: 900 } })

test('articles can be added and removed below an offer, and its order has the same sum', async ({ page }) => {
  const button = (name: string) => page.getByRole('button', { name, exact: true })
  const row = (name: RegExp) => page.getByRole('row', { name })
  /** The text of the position that is being edited. */
  const openText = page.getByRole('textbox', { name: 'Langtext' }).first()
  await signIn(page, undefined, '/t-1/more/entity/offer/details/349')
  await page.getByRole('tab', { name: 'Positionen' }).click()
  await button('Artikelliste').click()

  await page.keyboard.type('aderend')
  await row(/^Aderendhülse/).dblclick()
  await page.keyboard.type('1000')
  await page.keyboard.press('Enter')

  await page.getByRole('tree').getByText('Dienstleistung').dblclick()
  await expect(openText).toHaveValue('Dienstleistung')
  await page.getByRole('tree').getByText('Alle').click()

  await page.getByLabel('Schnellsuche').last().fill('komplett')
  await row(/^Förderstation/).dragTo(row(/DIN 46228/))
  // The question about the parts waits until the user has left the row.
  await page.keyboard.press('Escape')
  await button('Stückliste Variante 1').click()
  await page.getByText('Variante 6').click()
  await button('Einfügen').click()
  await expect(openText).toHaveValue(/^Förderstation komplett, anschlussfertig/)

  const footer = page.getByRole('dialog').getByRole('row', { name: /€$/ })
  const total = (await footer.innerText()).replace(/[^\d.,]/g, '')
  expect(total).not.toBe('0,00')
  await button('Speichern').click()
  await expect(row(/20349/)).toContainText(total)

  await row(/20349/).click()
  await button('Umwandeln').first().click()
  await page.getByRole('menuitem', { name: 'Auftrag' }).click()
  await button('Übernehmen').click()
  // The order opens as soon as it is stored.
  await expect(page.getByRole('dialog').getByRole('tab', { name: 'Positionen' })).toBeVisible()
  await page.goto('/t-1/more/entity/contract')
  await expect(row(new RegExp(total.replace('.', '\\.'))).first()).toBeVisible()
})

test('a title from the article groups is visible below positions that were not', async ({ page }) => {
  await signIn(page, undefined, '/t-1/more/entity/offer/details/349')
  await page.getByRole('tab', { name: 'Positionen' }).click()
  await page.getByRole('button', { name: 'Artikelliste' }).click()
  await page.getByRole('tree').getByText('Dienstleistung').dblclick()
  const title = page.getByRole('textbox', { name: 'Langtext' }).first()
  await expect(title).toHaveValue('Dienstleistung')
  await expect.poll(() => title.evaluate(isInSight)).toBe(true)
})
