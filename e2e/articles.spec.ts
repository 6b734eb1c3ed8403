/*
 * Builds up an offer from the article list and checks the positions, their sum and their place on
 * the screen. The tests open the same offer and go to its positions. The first one adds articles
 * by double click, from the tree and by dragging, then follows the sum from the form to the list
 * and into the order made from the offer. The others check scrolling and the height of rows.
 */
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

  // Typed without choosing a field, so the article list must open with the focus in its search.
  await page.keyboard.type('aderend')
  await row(/^Aderendhülse/).dblclick()
  await page.keyboard.type('1000')
  await page.keyboard.press('Enter')

  await page.getByRole('tree').getByText('Dienstleistung').dblclick()
  await expect(openText).toHaveValue('Dienstleistung')
  // Leaves the group "Dienstleistung", so that the next search covers the other articles as well.
  await page.getByRole('tree').getByText('Alle').click()

  // The page has more than one quick search, and the last one belongs to the article list.
  await page.getByLabel('Schnellsuche').last().fill('komplett')
  await row(/^Förderstation/).dragTo(row(/DIN 46228/))
  // The question about the parts waits until the user has left the row.
  await page.keyboard.press('Escape')
  await button('Stückliste Variante 1').click()
  await page.getByText('Variante 6').click()
  await button('Einfügen').click()
  await expect(openText).toHaveValue(/^Förderstation komplett, anschlussfertig/)

  const footer = page.getByRole('dialog').getByRole('row', { name: /€$/ })
  // Keeps digits, dots and commas only, so that "1.234,50 €" becomes "1.234,50" and can be found
  // in other rows.
  const total = (await footer.innerText()).replace(/[^\d.,]/g, '')
  // A sum of zero would make the comparisons below meaningless.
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
  // A dot in a pattern matches any character, so the one between the thousands is escaped. Other
  // orders can have the same sum, hence the first match.
  await expect(row(new RegExp(total.replace('.', '\\.'))).first()).toBeVisible()
})

test('a title from the article groups is visible below positions that were not', async ({ page }) => {
  await signIn(page, undefined, '/t-1/more/entity/offer/details/349')
  await page.getByRole('tab', { name: 'Positionen' }).click()
  await page.getByRole('button', { name: 'Artikelliste' }).click()
  await page.getByRole('tree').getByText('Dienstleistung').dblclick()
  const title = page.getByRole('textbox', { name: 'Langtext' }).first()
  await expect(title).toHaveValue('Dienstleistung')
  // An element that is scrolled out of view still counts as visible for toBeVisible, so its
  // position is checked in the browser, and repeatedly, because scrolling can take a moment.
  await expect.poll(() => title.evaluate(isInSight)).toBe(true)
})

test('dragging the lower edge of a position leaves the rows above it in place', async ({ page }) => {
  // The low window leaves room for few rows, so the list can be scrolled.
  await page.setViewportSize({ width: 1440, height: 560 })
  await signIn(page, undefined, '/t-1/more/entity/offer/details/349')
  await page.getByRole('tab', { name: 'Positionen' }).click()
  const row = (index: number) => page.getByRole('dialog').getByRole('grid').locator(`[data-index="${index}"]`)
  // The wheel acts on what is under the pointer, so it must be above the list first.
  await row(5).hover()
  await page.mouse.wheel(0, 60)
  await row(5).locator('[data-column]').first().click()
  await expect(page.getByRole('textbox', { name: 'Langtext' }), 'the form beside the list').toBeVisible()
  // Measured only after the form beside the list is open, since that can change the layout.
  const { x, y, height } = (await row(3).boundingBox())!
  // Waits until the row has grown by exactly the distance of the pointer and then returns its
  // upper edge.
  const drag = async (by: number) => {
    await page.mouse.move(x + 300, y + height - 1 + by)
    await expect.poll(async () => (await row(3).boundingBox())!.height).toBe(height + by)
    return (await row(3).boundingBox())!.y
  }
  await page.mouse.move(x + 300, y + height - 1)
  await page.mouse.down()
  // The mouse button stays pressed, so the row first grows by 60 pixels and then shrinks to 20.
  // Its upper edge must be at the same height both times, or the rows above have moved.
  expect(await drag(60)).toBe(await drag(20))
})
