import type { Page } from '@playwright/test'
import { expect, findings, signIn, storeSession, test } from './support.ts'

test.use({ timezoneId: 'Europe/Berlin', viewport: { width: 1440, height: 900 } })

// A week in September has no holidays, and no user is absent that far in the future.
const today = new Date()
const year = today.getFullYear() + (today.getMonth() < 3 ? 0 : 1)
const monday = Array.from({ length: 7 }, (_, index) => index + 8).find((day) => new Date(year, 8, day).getDay() === 1)!
const date = (offset: number) => `${String(monday + offset).padStart(2, '0')}.09.${year}`

async function type(page: Page, label: string, text: string) {
  const field = page.getByRole('dialog').getByRole('textbox', { name: label })
  await field.click()
  await field.press('Home')
  await field.pressSequentially(text.replaceAll('.', ''))
}

test.describe('refused once, or without an answer', () => {
  test.use({ expectedErrors: [/GraphQL|USER_RIGHTS|400|504|upsertVacationRequest/] })
  test('a request can be sent again, but no day twice, and others then see that it waits for approval', async ({
    page,
    server,
  }) => {
    await signIn(page, undefined, '/t-1/more/vacation')
    await page.getByRole('button', { name: 'Urlaub beantragen', exact: true }).click()
    const dialog = page.getByRole('dialog')
    // The user types at once.
    await page.keyboard.type(date(0))
    await page.keyboard.press('Tab')
    await page.keyboard.type(date(6))
    await dialog.getByLabel('Letzter Tag halb').check()
    await expect(dialog.getByText('4,5 Tage')).toBeVisible()
    expect(await findings(page)).toEqual([])

    await server('fault', { on: 'upsertVacationRequest', code: 'USER_RIGHTS' })
    await dialog.getByRole('button', { name: 'Beantragen' }).click()
    await expect(page.getByRole('alert').first()).toBeVisible()
    await expect(dialog.getByText('4,5 Tage')).toBeVisible()
    await dialog.getByRole('button', { name: 'Beantragen' }).click()
    await expect(dialog).toHaveCount(0)

    const next = page.getByRole('button', { name: 'Weiter' })
    while (!(await page.getByText(`September ${year}`).isVisible())) await next.click()
    const friday = page.getByRole('button', { name: `Urlaub: ${date(4)}` })
    await expect(friday).toHaveCSS('background-image', /linear-gradient\(135deg, rgb\(217, 169, 49\)/)
    await friday.click()
    await expect(dialog.getByLabel('Erste Hälfte')).toBeChecked()
    await expect(dialog.getByRole('button', { name: 'Beantragen' })).toHaveCount(0)
    await page.keyboard.press('Escape')
    await page.getByRole('button', { name: `Urlaub beantragen: ${date(7)}` }).click()
    await expect(dialog.getByRole('textbox', { name: 'Beginn' })).toHaveValue(date(7))

    // The server stores the request, but its answer is lost.
    await server('fault', { on: 'upsertVacationRequest', lost: true })
    await expect(dialog.getByText('1 Tag', { exact: true })).toBeVisible()
    await dialog.getByRole('button', { name: 'Beantragen' }).click()
    await expect(dialog.getByText('0 Tage', { exact: true })).toBeVisible()
    await expect(dialog.getByRole('button', { name: 'Beantragen' })).toBeDisabled()
  })
})

test('a user without enough days left can only request special leave', async ({ page, server }) => {
  await server('put', 'vacationEntitlement', { code: 900, benutzerCode: 1, jahr: year, anspruch: 30, vorjahr: 1 })
  await signIn(page, undefined, '/t-1/more/vacation')
  await page.getByRole('button', { name: 'Urlaub beantragen', exact: true }).click()
  const dialog = page.getByRole('dialog')
  const send = dialog.getByRole('button', { name: 'Beantragen' })
  await type(page, 'Beginn', date(0))
  await expect(send).toBeEnabled()
  await dialog.getByRole('button', { name: new RegExp(`^${monday}\\. September`) }).click()
  for (const _ of [1, 2]) await dialog.getByRole('button', { name: 'Weiter' }).click()
  await dialog.getByRole('button', { name: '26. November' }).click()
  await expect(dialog.getByText(/^-\d+ Tage/)).toBeVisible()
  await expect(page.getByText('Ihr Resturlaub reicht dafür nicht.').first()).toBeVisible()
  await expect(send).toBeDisabled()
  await dialog.getByRole('button', { name: /^Urlaubsart/ }).click()
  await page.getByRole('option', { name: 'Bildungsurlaub' }).click()
  await expect(send).toBeEnabled()
  await expect(dialog.getByText(/^Gewählt/).locator('..')).toContainText(/\d+ Tage/)
})

test('colleagues can be selected for both views, but only with the right to see them', async ({ page }) => {
  await storeSession(page)
  await page.goto('/t-1/more/vacation')
  await page.getByRole('button', { name: 'Benutzer hinzufügen' }).click()
  for (const index of [1, 2]) await page.getByRole('treeitem').nth(index).click()
  await page.keyboard.press('Escape')
  const removals = page.getByRole('button', { name: 'Entfernen' })
  await expect(removals).toHaveCount(3)
  expect(await findings(page)).toEqual([])
  await page.getByRole('tab', { name: 'Jahr' }).click()
  await expect(page.getByRole('heading', { name: 'Dezember' })).toBeVisible()
  await expect(removals).toHaveCount(3)
  expect(await findings(page)).toEqual([])

  const other = await (
    await page
      .context()
      .browser()!
      .newContext({ baseURL: new URL(page.url()).origin })
  ).newPage()
  await signIn(other, 'fast-nichts@musterwerk.example', '/t-1/more/vacation')
  await expect(other.getByRole('button', { name: 'Urlaub beantragen', exact: true })).toBeVisible()
  await expect(other.getByRole('button', { name: 'Benutzer hinzufügen' })).toHaveCount(0)
})

test('vacation for tomorrow can be requested from any page, and a missing approver is reported', async ({
  page,
  server,
}) => {
  await server('put', 'holiday', {
    code: 900,
    name: 'Brückentag',
    datum: `${date(1).split('.').reverse().join('-')}T00:00:00.000Z`,
  })
  await storeSession(page)
  await page.goto('/t-1/empty/details/vacationRequest/new')
  const dialog = page.getByRole('dialog')
  const send = dialog.getByRole('button', { name: 'Beantragen' })
  await type(page, 'Beginn', date(1))
  await send.hover({ force: true })
  await expect(page.getByRole('tooltip')).toHaveText('In diesem Zeitraum ist kein Urlaubstag nötig.')
  await type(page, 'Ende', date(2))
  await expect(send).toBeEnabled()

  await server('put', 'user', { code: 2, urlaubsgenehmigerCode: 0 })
  const other = await (
    await page
      .context()
      .browser()!
      .newContext({ baseURL: new URL(page.url()).origin })
  ).newPage()
  await signIn(other, 'kollegin@musterwerk.example', '/')
  await other.goto('/t-1/empty/details/vacationRequest/new')
  await type(other, 'Beginn', date(0))
  await other.getByRole('button', { name: 'Beantragen' }).hover({ force: true })
  await expect(other.getByRole('tooltip')).toHaveText('Für Sie ist niemand hinterlegt, der Urlaub genehmigt.')
})
