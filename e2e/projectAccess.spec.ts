import { expect, signIn, test } from './support.ts'

test.use({ viewport: { width: 1440, height: 900 } })

test('a master user says which group sees which projects', async ({ page, server }) => {
  await server('reset')
  await signIn(page)
  await page.goto(page.url().replace(/(t-\d+).*/, '$1/more/entity/project'))
  await page.getByRole('tab', { name: 'Rechte' }).click()

  // a new group, and a member who leaves another one
  await page.getByRole('button', { name: 'Neues Gruppenrecht' }).click()
  await page.getByRole('textbox', { name: 'Name' }).fill('Aushilfen')
  await page.getByRole('button', { name: 'Benutzer suchen' }).click()
  await page.getByRole('option').nth(1).click()
  await page.getByRole('button', { name: 'Ja' }).click()
  await expect(page.getByRole('button', { name: /^Löschen: / })).toHaveCount(1)
  await page.keyboard.press('Escape')

  // a sub-project follows its head project, which a group of rows stands for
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
