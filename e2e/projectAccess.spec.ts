import { expect, listOf, signIn, test } from './support.ts'

test.use({ viewport: { width: 1440, height: 900 } })

test('a master user defines which groups can see which projects', async ({ page, server }) => {
  await server('reset')
  await signIn(page, undefined, listOf('project'))
  await page.getByRole('tab', { name: 'Rechte' }).click()

  // Creates a group, and removes a user from another one.
  await page.getByRole('button', { name: 'Neues Gruppenrecht' }).click()
  await page.getByRole('textbox', { name: 'Name' }).fill('Aushilfen')
  await page.getByRole('button', { name: 'Benutzer suchen' }).click()
  await page.getByRole('option').nth(1).click()
  await page.getByRole('button', { name: 'Ja' }).click()
  await expect(page.getByRole('button', { name: /^Löschen: / })).toHaveCount(1)
  await page.keyboard.press('Escape')

  // Adding a group of rows includes the sub-projects.
  await page.getByRole('button', { name: 'Optionen' }).click()
  await page.getByRole('menuitem', { name: 'Gruppierung' }).click()
  await page.getByRole('button', { name: 'Organisation' }).click()
  await page.getByText('Hauptprojekt', { exact: true }).last().click()
  await page.keyboard.press('Escape')
  const head = page.locator('[data-index="3"]')
  const ofHead = head.getByRole('checkbox', { name: /: Aushilfen/ })
  await expect(ofHead).not.toBeChecked()
  await ofHead.click()
  await expect(ofHead).toBeChecked()
  await head.getByRole('button', { name: /^Hauptprojekt/ }).click()
  const ofPart = page.locator('[data-index="4"]').getByRole('checkbox', { name: /: Aushilfen/ })
  await expect(ofPart).toBeChecked()
  await expect(ofPart).toBeDisabled()
  await expect(ofPart).toHaveAttribute('title', /^Übernommen vom Hauptprojekt .+/)

  await page.getByRole('button', { name: 'Aushilfen', exact: true }).click()
  await page.keyboard.press('Escape')
  await page.getByRole('button', { name: 'Alles verbieten' }).click()
  await page.getByRole('button', { name: 'OK' }).click()
  await expect(ofHead).not.toBeChecked()
})

test('a filter saved while the rights are visible does not change the columns of the list', async ({
  page,
  server,
}) => {
  await server('reset')
  await signIn(page, undefined, listOf('project'))
  const columns = async () => (await page.getByRole('columnheader').allInnerTexts()).filter(Boolean)
  await expect.poll(columns).toContain('Kunde')
  const before = await columns()
  await page.getByRole('tab', { name: 'Rechte' }).click()
  await expect.poll(columns).not.toContain('Kunde')
  await page.getByRole('button', { name: 'Persönlichen Filter hinzufügen' }).first().click()
  await page.getByRole('textbox', { name: 'Name' }).fill('Aus den Rechten')
  await page.getByRole('button', { name: 'Speichern' }).click()
  const saved = page.getByRole('button', { name: 'Aus den Rechten' })
  await saved.click()
  await page.getByRole('tab', { name: 'Liste' }).click()
  await saved.click()
  await expect.poll(columns).toEqual(before)
})

test.describe('a new user group whose save got no answer', () => {
  test.use({ expectedErrors: [/504|Network error/] })
  test('is stored once, and its name follows a colleague', async ({ page, server }) => {
    await signIn(page, undefined, '/t-1/more/entity/project')
    await page.getByRole('tab', { name: 'Rechte' }).click()
    await server('fault', { on: 'upsertProjectAccessGroup', lost: true })
    await page.getByRole('button', { name: 'Neues Gruppenrecht' }).click()
    const name = page.getByRole('textbox', { name: 'Name' })
    await name.fill('Aushilfen')
    await name.press('Tab')
    await page.getByRole('button', { name: 'Benutzer suchen' }).click()
    await page.getByRole('option').nth(1).click()
    await page.getByRole('button', { name: 'Ja' }).click()
    await expect(page.getByRole('button', { name: /^Löschen: / })).toHaveCount(1)
    const groups = page.getByRole('button', { name: 'Aushilfen', exact: true, includeHidden: true })
    await expect(groups).toHaveCount(1)
    await server('put', 'projectAccessGroup', { code: 5, name: 'Ferienkräfte' })
    await expect(name).toHaveValue('Ferienkräfte')
  })
})
