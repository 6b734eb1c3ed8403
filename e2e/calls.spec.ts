/*
 * Opens the dialling dialog in a browser from a note, a company's contact list, a supplier, a
 * customer and a ticket, and looks at the number offered there as a link. Every test signs in
 * before it opens the dialog with a button whose name starts with Anrufen. The last test first
 * puts its own customer and ticket on the server.
 */
import { expect, signIn, test } from './support.ts'

test("a contact can be called from a form and from the list of a company's contacts", async ({ page }) => {
  await page.setViewportSize({ width: 1440, height: 900 })
  await signIn(page)
  const dialog = page.getByRole('dialog', { name: /anrufen/ })
  const number = dialog.getByRole('link').first()
  const questions: string[] = []
  // With a listener attached, Playwright no longer closes browser dialogs itself, so each one has
  // to be answered or the page would hang. The recorded types are compared with an empty list at
  // the end.
  page.on('dialog', (question) => {
    questions.push(question.type())
    void question.accept()
  })

  await page.goto('/t-1/more/entity/note/details/1')
  await page.getByRole('button', { name: /^Kontakt/ }).hover()
  await page.getByRole('button', { name: 'Anrufen' }).click()
  await expect(number).toHaveAttribute('href', /^tel:.*\d/)

  await page.goto('/t-1/more/entity/customer/details/12')
  // An unsaved change is needed here, because only then could following the number raise a
  // question about leaving the page.
  await page.getByRole('textbox', { name: 'Straße, Hausnummer' }).fill('Am Hafen 7')
  await page.getByRole('tab', { name: 'Ansprechpartner' }).click()
  await page.getByRole('dialog').getByRole('row').nth(1).click()
  await page.getByRole('button', { name: 'Anrufen' }).click()
  await expect(number).toHaveAttribute('href', /^tel:.*\d/)
  await number.click()
  await expect(dialog).toHaveCount(0)
  expect(questions, 'dialling does not leave the page').toEqual([])
})

test('the note on a call to a supplier names them as a supplier', async ({ page }) => {
  await page.setViewportSize({ width: 390, height: 844 })
  await signIn(page, undefined, '/t-1/suppliers/30')
  await page.getByRole('button', { name: /^Anrufen/ }).click()
  // The box has to be ticked before the number is followed, since that click is what leads on to
  // the note.
  await page.getByLabel('Gesprächsnotiz anlegen').check()
  await page.getByRole('dialog').getByRole('link').first().click()
  await expect(page.getByRole('button', { name: /^Lieferant Fördertechnik Petersen/ })).toBeVisible()
})

test('a private customer with only a mobile phone can be called from their file and from a ticket', async ({
  page,
  server,
}) => {
  await page.setViewportSize({ width: 390, height: 844 })
  await server('put', 'customer', { code: 90_001, name: 'Rita Sommer', mobilfunk: '0171 2345678' })
  // Type and code together point to the customer stored above.
  const partner = { sDObjType: 'KUNDE', sDObjMemberCode: 90_001 }
  await server('put', 'ticket', { iD: 9300, titel: 'Heizung kalt', ...partner })
  await signIn(page, undefined, '/t-1/customers/90001')
  await page.getByRole('button', { name: /^Anrufen 0171/ }).click()
  const number = page.getByRole('dialog').getByRole('link', { name: /0171 2345678/ })
  await expect(number).toBeVisible()
  await page.goto('/t-1/more/entity/ticket/details/9300')
  await page.getByRole('button', { name: 'Anrufen', exact: true }).click()
  await page.getByRole('button', { name: 'Rita Sommer' }).last().click()
  await expect(number).toBeVisible()
})
