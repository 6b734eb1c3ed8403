import type { BrowserContext, Page } from '@playwright/test'
import { expect, listOf, signIn, signOut, test, userButton } from './support.ts'

/** Counts the requests of all tabs whose address or body contains a text. */
function countRequests(context: BrowserContext, part: string) {
  const requests: string[] = []
  context.on('request', (request) => {
    const text = `${request.method()} ${request.url()} ${request.postData() ?? ''}`
    if (text.includes(part)) requests.push(text)
  })
  return requests
}

const openTab = async (context: BrowserContext, path: string) => {
  const page = await context.newPage()
  await page.goto(path)
  return page
}
const signInButton = (page: Page) => page.getByRole('button', { name: 'Login' })

test('signing in and out applies to all tabs', async ({ page, context }) => {
  await signIn(page)
  const tabs = [page, await openTab(context, '/'), await openTab(context, '/t-2/customers')]
  for (const tab of tabs) await expect(userButton(tab)).toBeVisible()
  await page.reload()
  await expect(userButton(page)).toBeVisible()

  await signOut(tabs[1]!)
  for (const tab of tabs) await expect(signInButton(tab)).toBeVisible()
})

async function typeNote(page: Page) {
  await page.getByRole('button', { name: 'Gelber Zettel' }).click()
  const note = page.getByRole('region', { name: 'Gelber Zettel' }).getByRole('textbox')
  await note.click()
  await page.keyboard.type('Tor 3 ist zu')
  return note
}

test('signing out asks if another tab has unsaved text, and the next user starts at home', async ({
  page,
  context,
}) => {
  await signIn(page)
  const other = await openTab(context, '/t-1/customers/1')
  const note = await typeNote(other)

  const question = page.getByRole('dialog', { name: 'Nicht gespeicherte Änderungen' })
  await signOut(page)
  await question.getByRole('button', { name: 'Angemeldet bleiben' }).click()
  await expect(question).toBeHidden()
  await expect(note).toContainText('Tor 3 ist zu')

  await page.getByRole('button', { name: 'Abmelden' }).click()
  await question.getByRole('button', { name: 'Abmelden' }).click()
  await expect(signInButton(page)).toBeVisible()
  await expect(signInButton(other)).toBeVisible()
  await other.getByLabel(/E-Mail/).fill('kollegin@musterwerk.example')
  await other.getByLabel(/Passwort/).fill('demo')
  await signInButton(other).click()
  for (const tab of [page, other]) await expect(tab).toHaveURL(/\/t-1\/home$/)

  const crashing = await openTab(context, '/t-1/customers/1')
  await typeNote(crashing)
  const crash = crashing.waitForEvent('crash')
  void crashing.goto('chrome://crash').catch(() => {})
  await crash
  await signOut(page)
  await expect(signInButton(page)).toBeVisible()
})

/** Leaves all pages first, because one of them could begin to renew the token and then be interrupted. */
async function returnWithOldToken(server: (name: 'expireTokens') => Promise<void>, tabs: readonly Page[]) {
  for (const tab of tabs) await tab.goto('about:blank')
  await server('expireTokens')
  await Promise.all(tabs.map((tab) => tab.goto(listOf('supplier'))))
}

test.describe('an expired token', () => {
  // Chromium logs every 401.
  test.use({ expectedErrors: [/401/] })

  test('is renewed once for all tabs without affecting the user', async ({ page, context, server }) => {
    await signIn(page)
    const other = await openTab(context, '/t-1/customers')
    await expect(userButton(other)).toBeVisible()
    const refreshes = countRequests(context, 'RefreshToken')
    await returnWithOldToken(server, [page, other])
    for (const tab of [page, other]) await expect(userButton(tab)).toBeVisible()
    await expect(() => expect(refreshes).toHaveLength(1)).toPass()
    await page.waitForTimeout(1000)
    expect(refreshes).toHaveLength(1)
  })

  test('is renewed only once over plain http, even if the server is slow', async ({ page, context, server }) => {
    await context.addInitScript(() => Reflect.deleteProperty(Navigator.prototype, 'locks'))
    await signIn(page)
    const other = await openTab(context, '/t-1/customers')
    await expect(userButton(other)).toBeVisible()
    const refreshes = countRequests(context, 'RefreshToken')
    await server('fault', { on: '/api/Auth/RefreshToken', delay: 3000 })
    await returnWithOldToken(server, [page, other])
    for (const tab of [page, other]) await expect(tab.getByRole('row').nth(3)).toBeVisible({ timeout: 20_000 })
    expect(refreshes).toHaveLength(1)
  })

  test('that cannot be renewed leads every tab to the sign-in page', async ({ page, context, server }) => {
    await signIn(page)
    const other = await openTab(context, '/t-1/customers')
    await expect(userButton(other)).toBeVisible()
    await server('endSessions')
    await page.reload()
    for (const tab of [page, other]) await expect(signInButton(tab)).toBeVisible()
  })

  test.describe('whose renewal was lost on the way back', () => {
    test.use({ expectedErrors: [/401|504/] })

    test('keeps every page below the sign-in', async ({ page, context, server }) => {
      await signIn(page)
      const other = await openTab(context, listOf('supplier'))
      const tabs = [page, other]
      const row = (tab: Page) => tab.getByRole('row', { includeHidden: true }).nth(1)
      for (const tab of tabs) await expect(row(tab)).toBeVisible()
      await server('fault', { on: '/api/Auth/RefreshToken', lost: true })
      await server('expireTokens')
      await page.getByLabel('Schnellsuche').fill('Busch')
      for (const tab of tabs)
        await expect(tab.getByRole('dialog', { name: /Ihre Sitzung ist abgelaufen/ })).toBeVisible()
      await expect(row(other)).toBeAttached()
      await page.getByLabel(/Passwort/).fill('demo')
      await page.keyboard.press('Enter')
      for (const tab of tabs) await expect(userButton(tab)).toBeVisible()
      // The interrupted search is repeated.
      await expect(page.getByLabel('Schnellsuche')).toHaveValue('Busch')
      await expect(row(page)).toContainText('Busch')
    })
  })
})

test('a setting changes in every tab immediately and on other devices', async ({ page, context, browser }) => {
  const cards = (tab: Page) => tab.getByRole('button', { name: 'Karten', pressed: true })
  await signIn(page)
  const other = await openTab(context, page.url())
  await expect(userButton(other)).toBeVisible()
  const sent = page.waitForResponse((response) => !!response.request().postData()?.includes('SetSetting'))
  await page.getByRole('button', { name: 'Karten' }).click()
  for (const tab of [page, other]) await expect(cards(tab)).toBeVisible()
  await sent

  const elsewhere = await browser.newPage()
  await signIn(elsewhere, undefined, page.url())
  await expect(cards(elsewhere)).toBeVisible()
  await elsewhere.close()
})

test.describe('a server that is down', () => {
  test.use({ expectedErrors: [/Failed to (load|fetch)|ERR_INTERNET_DISCONNECTED|Network error|401/] })

  test('does not sign out the user, even if the token has expired meanwhile', async ({ page, context, server }) => {
    await signIn(page)
    await expect(page.getByRole('row').nth(5)).toBeVisible()
    await server('expireTokens')
    await context.setOffline(true)
    await page.getByLabel('Schnellsuche').fill('Bäckerei')
    await page.waitForTimeout(2000)
    await expect(userButton(page)).toBeVisible()
    await context.setOffline(false)
    await expect(page.getByRole('row', { name: /Bäckerei/ }).first()).toBeVisible()
    await page.reload()
    await expect(page.getByRole('row').nth(5)).toBeVisible()
  })
})

test('when the tab that replicates the settings closes, another one takes over', async ({ page, context, server }) => {
  await server('fault', { on: 'ReplicateSettings', delay: 60_000 })
  const pulls = countRequests(context, 'ReplicateSettings')
  await signIn(page)
  const other = await openTab(context, '/t-1/customers')
  await expect(userButton(other)).toBeVisible()
  expect(pulls).toHaveLength(1)
  const answer = other.waitForResponse((response) => !!response.request().postData()?.includes('ReplicateSettings'))
  await page.close()
  expect((await answer).ok()).toBe(true)
})

test('a discarded customer is not created in any tenant after switching to another', async ({ page, server }) => {
  await signIn(page, undefined, '/t-1/more/entity/customer/details/new')
  for (const [name, text] of Object.entries({ Firma: 'Zu spät GmbH', PLZ: '54290', 'Straße, Hausnummer': 'Am Dom 1' }))
    await page.getByRole('textbox', { name }).fill(text)
  // The list may still be loading, too.
  await server('fault', { on: 'getKunden', delay: 4000, times: 9 })
  const sent: string[] = []
  page.on('request', (request) => void sent.push(request.postData() ?? ''))
  await page.getByRole('button', { name: 'Speichern' }).click()
  await expect.poll(() => sent.some((body) => body.includes('Am Dom 1'))).toBe(true)

  await page.getByRole('button', { name: 'Schließen' }).click()
  await page.getByRole('button', { name: 'Verwerfen' }).click()
  await userButton(page).click()
  await page.getByRole('button', { name: 'Aktueller Mandant' }).click()
  await page.getByRole('button', { name: 'Musterwerk Service GmbH' }).click()
  await expect(page).toHaveURL(/\/t-2\//)
  await page.waitForTimeout(4500)
  expect(sent.filter((body) => body.includes('upsertKunde'))).toEqual([])
})

test("two tabs of one user lock records for each other and show each other's changes", async ({ page }) => {
  const name = (tab: Page) => tab.getByRole('textbox', { name: 'Kurzname' })
  await signIn(page)
  const address = new URL('/t-1/more/entity/customer/details/12', page.url()).href
  await page.goto(address)
  await expect(name(page)).toBeEditable()
  // A duplicated tab starts with a copy of the session storage.
  const [other] = await Promise.all([page.waitForEvent('popup'), page.evaluate((url) => void open(url), address)])
  await expect(other.getByText('Bearbeitung nicht möglich')).toBeVisible()
  await other.getByRole('button', { name: 'Schließen' }).click()
  await other.getByLabel('Schnellsuche').fill('Doppelt')

  await name(page).fill('Doppelt GmbH')
  await page.getByRole('button', { name: 'Speichern' }).click()
  await expect(other.getByRole('row', { name: /Doppelt GmbH/ })).toBeVisible()
})
