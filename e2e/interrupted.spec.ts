import type { Locator, Page } from '@playwright/test'
import { expect, listOf, signIn, test, userButton } from './support.ts'
import { fillForm, saveForm } from './wholeForm.ts'

const street = (page: Page) => page.getByRole('textbox', { name: 'Straße' })

async function typeIntoCustomer(page: Page) {
  await signIn(page)
  await page.getByRole('row', { name: /Andreas Busch/ }).dblclick()
  await street(page).fill('Neue Straße 1')
}

const textIn = (field: Locator) =>
  field.evaluate((element) => ('value' in element ? String(element.value) : (element.textContent ?? '')))

async function save(page: Page) {
  await page.getByRole('button', { name: /Speichern/ }).click()
  await expect(page.getByRole('dialog')).toHaveCount(0)
}

test.describe('if a newer build removes the scripts while the user is typing', () => {
  test.use({ expectedErrors: [/404|dynamically imported module/] })

  test('a missing part shows a message in its place, and the form can be saved', async ({ page, context }) => {
    // The editor may be preloaded.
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

/** Waits until the form has preloaded all its scripts. */
async function scriptsHaveArrived(page: Page) {
  let known = 0
  const isQuiet = async () => {
    const before = known
    known = await page.evaluate(() => performance.getEntriesByType('resource').length)
    return known === before
  }
  await expect.poll(isQuiet, { intervals: [3000], timeout: 30_000 }).toBe(true)
}

test.describe('if a newer build removes all scripts that have not loaded yet', () => {
  test.use({ expectedErrors: [/404|dynamically imported module/], viewport: { width: 1440, height: 900 } })

  test('an open form can be completed with all fields and files, and saved', async ({ page, context }) => {
    test.slow()
    await signIn(page, undefined, `${listOf('ticket')}/details/new?template=customer:1`)
    const form = page.getByRole('dialog').first()
    await expect(form.getByRole('tabpanel').getByRole('textbox').first()).toBeVisible()
    await scriptsHaveArrived(page)
    await context.route(/\/assets\/.*\.(js|css)$/, (route) => route.fulfill({ status: 404 }))

    await fillForm(form, { 'Kunde\u00a010001': null })
    await form.getByRole('tab', { name: 'Anhänge' }).click()
    const chooser = page.waitForEvent('filechooser')
    await form.getByRole('button', { name: 'Hinzufügen', exact: true }).click()
    await (await chooser).setFiles({ name: 'Plan.txt', mimeType: 'text/plain', buffer: Buffer.from('Halle 2') })
    await expect(form.getByRole('row', { name: /Plan/ })).toBeVisible()
    expect(await saveForm(page)).toBeTruthy()
  })
})

test.describe('a newer build is offered', () => {
  for (const [way, end] of Object.entries({
    'is saved': save,
    'is closed': async (page: Page) => {
      await page.keyboard.press('Escape')
      await page.getByRole('button', { name: 'Verwerfen' }).click()
    },
  }))
    test(`only after the changed form ${way}`, async ({ page, server }) => {
      await typeIntoCustomer(page)
      await server('apiVersion', '5.2.0.0')
      await server('softwareStatus', 2)
      const offered = page.waitForResponse(/status\/software/)
      // The next response contains the new version.
      await page.getByRole('tab', { name: 'Historie' }).click()
      await (await offered).finished()
      const prompt = page.getByRole('alertdialog', { name: 'Neues Update verfügbar' })
      await expect(prompt).toBeHidden()
      await page.getByRole('tab', { name: 'Allgemein' }).click()
      await expect(street(page)).toHaveValue('Neue Straße 1')
      await expect(prompt).toBeHidden()
      await end(page)
      await expect(prompt).toBeVisible()
    })
})

test.describe('if the server ends the session while the user is typing', () => {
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

  test('they sign in over the page and continue, and a tab without unsaved text is signed out', async ({
    page,
    context,
    server,
  }) => {
    await typeIntoCustomer(page)
    const other = await context.newPage()
    await other.goto(listOf('supplier'))
    await expect(other.getByRole('row').nth(1)).toBeVisible()

    await server('endSessions')
    // Another request may already have noticed the end of the session.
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
    await expect(other).toHaveURL(/entity\/supplier$/)

    await expect(street(page)).toHaveValue('Neue Straße 1')
    // The focus is where it was.
    await page.keyboard.press('End')
    await page.keyboard.type('2')
    await save(page)
    await expect(page.getByRole('region', { name: 'Vorschau' })).toContainText('Neue Straße 12')
  })

  const writings: Record<string, (page: Page) => Promise<Locator>> = {
    'a preview': async (page) => {
      await page.goto(listOf('note'))
      await page.getByRole('row').nth(2).click()
      return page.getByRole('region', { name: 'Vorschau' }).getByRole('textbox').first()
    },
    'a comment beside a list': async (page) => {
      await page.goto(listOf('note'))
      await page.getByRole('row').nth(2).click()
      return page.getByRole('textbox', { name: 'Kommentar hinzufügen' })
    },
    'a yellow note': async (page) => {
      await page.goto('/t-1/customers/1')
      await page.getByRole('button', { name: 'Gelber Zettel' }).click()
      return page.getByRole('region', { name: 'Gelber Zettel' }).getByRole('textbox')
    },
    'a dialog': async (page) => {
      await page.goto('/t-1/customers/1')
      await page.getByRole('button', { name: 'Notiz', exact: true }).first().press('Enter')
      return page.getByRole('dialog', { name: 'Notiz' }).getByRole('textbox')
    },
  }
  for (const [place, open] of Object.entries(writings))
    test(`text typed in ${place} is kept`, async ({ page, server }) => {
      await page.setViewportSize({ width: 1440, height: 900 })
      await signIn(page)
      const field = await open(page)
      await field.click()
      await page.keyboard.press('Control+End')
      await page.keyboard.type(' Tor 3 ist zu')
      await server('endSessions')
      await server('dropSockets')
      await expect(signInPage(page)).toBeVisible({ timeout: 30_000 })
      await signInAgain(page)
      await expect.poll(() => textIn(field)).toContain('Tor 3 ist zu')
      if (place !== 'a preview') return
      // The focus is in the title again, so Enter saves it.
      await page.keyboard.press('Enter')
      await expect(page.getByRole('row', { name: /Tor 3 ist zu/ })).toBeVisible()
    })

  test('a save that failed at the end of the session is repeated after signing in, and its error disappears', async ({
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

  test('a colleague is asked before their sign-in discards the text, also in another tab', async ({
    page,
    context,
    server,
  }) => {
    await typeIntoCustomer(page)
    const other = await context.newPage()
    await other.goto('/t-1/suppliers/1')
    await expect(userButton(other)).toBeVisible()
    await server('endSessions')
    await server('dropSockets')
    await expect(signInPage(page)).toBeVisible({ timeout: 30_000 })
    const loginPage = other.getByRole('main')
    for (const [place, answer] of [
      [loginPage, 'Abbrechen'],
      [signInPage(page), 'Abbrechen'],
      [loginPage, 'Login'],
    ] as const) {
      await place.getByLabel(/E-Mail/).fill('kollegin@musterwerk.example')
      await place.getByLabel(/Passwort/).fill('demo')
      await place.getByRole('button', { name: 'Login' }).click()
      await expect(place.getByRole('heading', { name: 'Nicht gespeicherte Änderungen' })).toBeVisible()
      await expect(street(page)).toHaveValue('Neue Straße 1')
      await place.getByRole('button', { name: answer }).click()
    }
    for (const tab of [page, other]) await expect(tab).toHaveURL(/\/t-1\/home$/)
    await expect(page.getByText('Neue Straße 1')).toHaveCount(0)
  })
})
