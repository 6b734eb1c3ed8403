import type { Page } from '@playwright/test'
import { expect, listOf, signIn, test, userButton } from './support.ts'

const street = (page: Page) => page.getByRole('textbox', { name: 'Straße' })

async function typeIntoCustomer(page: Page) {
  await signIn(page)
  await page.getByRole('row', { name: /Andreas Busch/ }).dblclick()
  await street(page).fill('Neue Straße 1')
}

async function save(page: Page) {
  await page.getByRole('button', { name: /Speichern/ }).click()
  await expect(page.getByRole('dialog')).toHaveCount(0)
}

test.describe('a newer build takes the scripts away while somebody types', () => {
  test.use({ expectedErrors: [/404|dynamically imported module/] })

  test('a part that is missing says so in its place, and the form is saved', async ({ page, context }) => {
    // The editor may come ahead of its tab.
    await context.route(/\/assets\/RichText.*\.js$/, (route) => route.fulfill({ status: 404 }))
    await typeIntoCustomer(page)
    await page.getByRole('tab', { name: 'Texte' }).click()
    await page.evaluate(() => Object.assign(window, { isSamePage: true }))
    await page.getByRole('button', { name: 'Erneut versuchen' }).first().click()
    await expect(page.getByText('konnte nicht geladen werden').first()).toBeVisible()
    await page.getByRole('tab', { name: 'Allgemein' }).click()
    await expect(street(page)).toHaveValue('Neue Straße 1')
    expect(await page.evaluate(() => 'isSamePage' in window)).toBe(true)

    const saved = page.waitForResponse((response) => !!response.request().postData()?.includes('upsertKunde('))
    await page.getByRole('button', { name: /Speichern/ }).click()
    expect((await saved).ok()).toBe(true)
  })
})

test.describe('the server ends the session while somebody types', () => {
  test.use({ expectedErrors: [/401/] })
  const signInPage = (page: Page) => page.getByRole('dialog', { name: /Ihre Sitzung ist abgelaufen/ })

  async function signInAgain(page: Page, user?: string) {
    if (user)
      await signInPage(page)
        .getByLabel(/E-Mail/)
        .fill(user)
    await signInPage(page)
      .getByLabel(/Passwort/)
      .fill('demo')
    await page.keyboard.press('Enter')
    await expect(signInPage(page)).toHaveCount(0)
  }

  test('he signs in over his page and goes on; a tab without a word of his is signed out', async ({
    page,
    context,
    server,
  }) => {
    await typeIntoCustomer(page)
    const other = await context.newPage()
    await other.goto(listOf('supplier'))
    await expect(other.getByRole('row').nth(1)).toBeVisible()

    await server('endSessions')
    // Something else may have asked before, and noticed.
    await other
      .getByLabel('Schnellsuche')
      .fill('a', { timeout: 1000 })
      .catch(() => {})
    await expect(other.getByRole('button', { name: 'Login' })).toBeVisible()
    await expect(signInPage(page)).toBeVisible()
    await page.keyboard.press('Escape')
    await page.keyboard.press('Escape')
    await signInAgain(page)
    await expect(userButton(other)).toBeVisible()

    await expect(street(page)).toHaveValue('Neue Straße 1')
    await street(page).press('End')
    await page.keyboard.type('2')
    await save(page)
    await expect(page.getByRole('row', { name: /Andreas Busch/ })).toContainText('Neue Straße 12')
  })

  test('a save that met the end is repeated after he has signed in, and nothing calls it failed any more', async ({
    page,
    server,
  }) => {
    await typeIntoCustomer(page)
    await server('endSessions')
    await page.getByRole('button', { name: /Speichern/ }).click()
    await expect(signInPage(page)).toBeVisible({ timeout: 30_000 })
    await expect(page.getByText('schiefgelaufen')).toHaveCount(1)
    const reading = page.waitForRequest((request) => !!request.postData()?.includes('GetCurrentUser'))
    await signInAgain(page)
    await expect(page.getByText('schiefgelaufen')).toHaveCount(0, { timeout: 1000 })
    await reading
    await save(page)
  })

  test('somebody else finds nothing of him', async ({ page, server }) => {
    await typeIntoCustomer(page)
    await server('endSessions')
    await expect(signInPage(page)).toBeVisible({ timeout: 30_000 })
    await signInAgain(page, 'ein-mandant@musterwerk.example')
    await expect(userButton(page)).toBeVisible()
    await expect(page.getByText('Neue Straße 1')).toHaveCount(0)
  })
})
