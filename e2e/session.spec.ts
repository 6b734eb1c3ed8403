import type { Page } from '@playwright/test'
import { expect, headerIsWhole, install, listOf, signIn, signInByHand, signOut, test, userButton } from './support.ts'

const signInButton = (page: Page) => page.getByRole('button', { name: 'Login' })

async function fillIn(page: Page, user = 'demo@musterwerk.example', password = 'demo') {
  await page.getByLabel(/E-Mail/).fill(user)
  await page.getByLabel(/Passwort/).fill(password)
  await signInButton(page).click()
}

test.describe('signing in', () => {
  test('opens the requested address', async ({ page }) => {
    await page.goto('/t-2/customers')
    await fillIn(page)
    await expect(userButton(page)).toBeVisible()
    await expect(page).toHaveURL(/\/t-2\/customers/)
  })

  test('leads home after another user has signed out, but still opens links', async ({ page }) => {
    await signIn(page)
    await page.getByRole('link', { name: 'Lieferanten' }).click()
    await expect(page).toHaveURL(/suppliers/)
    await signOut(page)
    await expect(signInButton(page)).toBeVisible()
    await page.reload()
    await page.goBack()
    await fillIn(page)
    await expect(page).toHaveURL(/\/t-1\/home/)

    await signOut(page)
    await expect(signInButton(page)).toBeVisible()
    await page.goto('/t-2/customers')
    await fillIn(page)
    await expect(page).toHaveURL(/\/t-2\/customers/)
  })

  test('shows the next user nothing that was searched', async ({ page }) => {
    await signIn(page, undefined, listOf('ticket'))
    const searched = page.waitForResponse((response) => !!response.request().postData()?.includes('Kündigung'))
    await page.getByRole('textbox', { name: 'Schnellsuche' }).fill('Kündigung')
    await searched
    await page.getByRole('link', { name: 'Home' }).click()
    const stored = () =>
      page.evaluate(() => [sessionStorage, localStorage].flatMap((storage) => Object.values(storage)).join())
    expect(await stored()).toContain('Kündigung')
    await signOut(page)
    await expect(signInButton(page)).toBeVisible()
    expect(await stored()).not.toContain('Kündigung')
  })

  test('asks the discovery service for the server of the e-mail domain', async ({ page, context, baseURL }) => {
    await install(context, { discoveryOrigin: baseURL! })
    const discovery = page.waitForRequest(/autodiscoverserver/)
    await page.goto('/')
    await fillIn(page)
    expect(new URL((await discovery).url()).search).toBe('?domain=musterwerk.example&environment=Dev')
    await expect(userButton(page)).toBeVisible()
  })

  test('sends the configuration name from the script to the discovery service', async ({ page, context, baseURL }) => {
    await install(context, { discoveryOrigin: baseURL!, configuration: '' })
    await context.route(/assets\/index-.*\.js$/, async (route) => {
      const response = await route.fetch()
      const script = (await response.text()).replace('__INJECTED__TNW_CONFIGURATION__DO_NOT_CHANGE', 'staging')
      await route.fulfill({ response, body: script })
    })
    const discovery = page.waitForRequest(/autodiscoverserver/)
    await page.goto('/')
    await fillIn(page)
    expect((await discovery).url()).toContain('environment=Staging')
  })

  test('works with a typed server address', async ({ page, baseURL }) => {
    await page.goto('/')
    await page.getByLabel('API automatisch ermitteln').uncheck()
    await page.getByLabel(/Api-url/i).fill(`${baseURL}/api/`)
    await fillIn(page)
    await expect(userButton(page)).toBeVisible()
  })

  test.describe('that fails', () => {
    // Chromium logs every 401.
    test.use({ expectedErrors: [/401|500|Login Error/] })

    test('shows the reason and keeps the typed values', async ({ page, server }) => {
      await page.goto('/')
      for (const [user, password, reason] of [
        ['demo@musterwerk.example', 'falsch', 'Die eingegebenen Login-Daten sind nicht richtig'],
        ['niemand@musterwerk.example', 'demo', 'Benutzer existiert nicht'],
        ['ausgeschieden@musterwerk.example', 'demo', 'Benutzer ist ausgeschieden'],
        ['ohne-mandant@musterwerk.example', 'demo', 'keine Mandantenrechte'],
      ] as const) {
        await fillIn(page, user, password)
        await expect(page.getByRole('alert')).toContainText(reason)
        await expect(page.getByLabel(/E-Mail/)).toHaveValue(user)
      }
      await server('fault', { on: '/api/Auth/login', status: 500 })
      await fillIn(page)
      await expect(page.getByRole('alert')).toContainText('unbekannter Fehler')
    })

    test('asks for the code of the second factor, which can be cancelled, wrong or correct', async ({
      page,
      context,
    }) => {
      const mails: string[] = []
      context.on('request', (request) => request.url().includes('mfacode') && mails.push(request.url()))
      await page.goto('/')
      const code = page.getByRole('textbox', { name: 'Zwei-Faktor-Authentifizierung' })

      await fillIn(page, 'app-code@musterwerk.example')
      await expect(code).toBeFocused()
      await page.getByRole('button', { name: 'Zurück' }).click()
      await expect(page.getByLabel(/E-Mail/)).toHaveValue('')

      await fillIn(page, 'app-code@musterwerk.example')
      await code.pressSequentially('654321')
      await expect(page.getByRole('alert')).toContainText('Zwei-Faktor-Authentifizierung fehlgeschlagen')
      expect(mails).toEqual([])

      await fillIn(page, 'mail-code@musterwerk.example')
      await expect(code).toBeFocused()
      await page.route('**/Auth/login', (route) =>
        route.request().postDataJSON().mfaCode === '111111'
          ? route.fulfill({ status: 401, json: { type: 15, mfaMode: 2 } })
          : route.fallback(),
      )
      await code.pressSequentially('111111')
      await expect(page.getByRole('alert')).toContainText('Der Code wurde nicht angenommen')
      await expect(code).toBeFocused()
      await code.pressSequentially('123456')
      await expect(userButton(page)).toBeVisible()
      await expect.poll(() => mails.length).toBe(2)
    })
  })
})

test('the address determines the tenant: with links, with Back and for a foreign company', async ({ page }) => {
  await signIn(page, 'ein-mandant@musterwerk.example')
  await page.goto('/t-2/customers')
  await expect(page.getByText('Sie haben keine Berechtigung für diesen Mandanten.')).toBeVisible()
  await expect(page).toHaveURL(/\/t-2\/error$/)
  await page.getByRole('button', { name: 'Home' }).click()
  await expect(page).toHaveURL(/\/t-1\//)
  await page.goBack()
  await expect(page.getByText('Sie haben keine Berechtigung für diesen Mandanten.')).toBeVisible()
  await page.goForward()

  await signOut(page)
  await fillIn(page)
  await expect(userButton(page)).toBeVisible()
  await page.goto('/t-2/suppliers')
  await page.goto('/t-1/suppliers')
  await page.goBack()
  await expect(page).toHaveURL(/\/t-2\//)
  const tenant = page.waitForRequest((request) => request.headers()['x-tarnwell-mandant'] === '2')
  await page.getByRole('combobox', { name: 'Lieferanten suchen' }).fill('a')
  await tenant
})

test.describe('a server', () => {
  test('that is too old is not used, and a newer client is offered', async ({ page, server }) => {
    await signIn(page)
    await server('apiVersion', '5.1.298.9')
    await page.reload()
    await expect(page.getByRole('heading', { name: 'API-Update notwendig' })).toBeVisible()

    await server('apiVersion', '5.2.0.0')
    await server('softwareStatus', 2)
    await page.reload()
    const prompt = page.getByRole('alertdialog', { name: 'Neues Update verfügbar' })
    await expect(prompt).toBeVisible()

    // The new client is not installed on this server yet, so the page is the same after the reload.
    await expect(page.getByRole('button', { name: 'Jetzt updaten' })).toBeFocused()
    await page.keyboard.press('Enter')
    await expect(page.getByRole('status').getByText('noch nicht installiert')).toBeVisible()
    await expect(prompt).toBeHidden()
    await page.getByRole('row').nth(3).click()

    await server('apiVersion', '5.3.0.0')
    await page.getByRole('link', { name: 'Lieferanten' }).click()
    await expect(prompt).toBeVisible()
  })

  test.describe('behind a proxy without WebSockets', () => {
    test.use({ expectedErrors: [/WebSocket/] })

    test('shows a note once that changes of colleagues are missing', async ({ page }) => {
      await page.addInitScript(() => {
        const closedPort = 'ws://localhost:1'
        window.WebSocket = class extends WebSocket {
          constructor(_: string | URL, protocol?: string | string[]) {
            super(closedPort, protocol)
          }
        }
      })
      await signIn(page)
      const note = page.getByRole('status').getByText('Änderungen Ihrer Kollegen')
      await expect(note).toBeVisible({ timeout: 30_000 })

      let failures = 0
      page.on('console', (message) => {
        if (message.text().includes('WebSocket')) failures++
      })
      await page.reload()
      await expect.poll(() => failures, { timeout: 30_000 }).toBe(3)
      await page.waitForTimeout(1000)
      expect(await note.isVisible()).toBe(false)
    })
  })

  test.describe('that is down', () => {
    test.use({
      expectedErrors: [/ERR_INTERNET_DISCONNECTED|Network error|Replication error|WebSocket|Failed to fetch/],
    })

    test('does not sign out the user and works again later', async ({ page, context }) => {
      await signIn(page)
      await expect(page.getByRole('row').nth(3)).toBeVisible()
      await context.setOffline(true)
      await expect(page.getByText('Sind Sie mit dem Internet verbunden?')).toBeVisible()
      await page.getByRole('link', { name: 'Lieferanten' }).click()
      await page.waitForTimeout(3000)
      await context.setOffline(false)
      await expect(page.getByText('Sind Sie mit dem Internet verbunden?')).toBeHidden()
      await page.goBack()
      await expect(page.getByRole('row').nth(3)).toBeVisible()
    })

    test.describe('on a phone', () => {
      test.use({ viewport: { width: 390, height: 844 }, hasTouch: true, isMobile: true })

      test('is reported above the buttons of a customer', async ({ page, context }) => {
        await signIn(page, undefined, '/t-1/customers/1')
        const menu = page.getByRole('main').getByRole('button', { name: 'Optionen' })
        const mail = page.getByRole('main').getByRole('link', { name: 'E-Mail', exact: true })
        await expect(mail).toBeVisible()
        await context.setOffline(true)
        await expect(page.getByText('Sind Sie mit dem Internet verbunden?')).toBeVisible()
        await mail.tap({ trial: true })
        await menu.tap()
        await expect(page.getByRole('menu')).toBeVisible()
      })
    })
  })
})

test.describe('a browser that cannot store data', () => {
  test.use({ expectedErrors: [/cannot start/] })

  for (const storage of ['indexedDB', 'localStorage'])
    test(`shows a message without ${storage}`, async ({ page }) => {
      await page.addInitScript((name) => {
        const refuse = () => {
          throw new DOMException('The operation is insecure.', 'SecurityError')
        }
        Object.defineProperty(window, name, { get: refuse })
      }, storage)
      await page.goto('/')
      await expect(page.getByRole('alert')).toContainText('Dieser Browser lässt keinen lokalen Speicher zu')
    })
})

test('a page served over plain http works without the features for secure pages', async ({ page }) => {
  await page.addInitScript(() => {
    Reflect.deleteProperty(Crypto.prototype, 'randomUUID')
    for (const name of ['locks', 'clipboard']) Reflect.deleteProperty(Navigator.prototype, name)
  })
  await signIn(page)
  await userButton(page).click()
  await page.getByRole('button', { name: 'Technische Informationen' }).click()
  const information = page.getByRole('dialog', { name: 'Technische Informationen' })
  await information.getByText('Kopieren').click()
  await expect(information.getByText('Kopiert')).toBeVisible()
})

test('a page whose code is slow to load does not hold up the others', async ({ page, context }) => {
  await signIn(page)
  let arrive = () => {}
  const arrival = new Promise<void>((resolve) => {
    arrive = resolve
  })
  await context.route(/assets\/customers-.*\.js$/, (route) => arrival.then(() => route.continue()))
  await page.goto(listOf('customer'))
  await page.getByRole('link', { name: 'Home' }).click()
  await expect(page.getByRole('heading', { name: 'Wichtig heute' })).toBeVisible()
  await page.goBack()
  arrive()
  await expect(page.getByRole('row').nth(3)).toBeVisible()
})

test.describe('a screen that fails', () => {
  test.use({ expectedErrors: [/404|503|cannot start|REFUSED|Network error|Absturz|dynamically imported module/] })
  const listScript = /assets\/customers-.*\.js$/

  for (const [missing, [script, word]] of Object.entries({
    'its script': [listScript, ''],
    'the texts of later screens': [/assets\/de-.*\.js$/, 'LISTS_PAGES.COLUMN_NAME'],
  } as const))
    test(`because of ${missing} reloads each tab once, then shows a message in its place`, async ({
      page,
      context,
    }) => {
      let isMissing = false
      await context.route(script, async (route) => {
        const response = await route.fetch()
        const isMeant = isMissing && (await response.text()).includes(word)
        await route.fulfill(isMeant ? { status: 404 } : { response })
      })
      await signIn(page)
      await expect(page.getByRole('row').nth(3)).toBeVisible()
      for (const tab of [await context.newPage(), page]) {
        let visits = 0
        const reload = tab.waitForRequest((request) => request.isNavigationRequest() && ++visits === 2)
        isMissing = true
        await tab.goto(listOf('customer'), { waitUntil: 'commit' })
        await reload
        isMissing = false
        await expect(tab.getByRole('row').nth(3)).toBeVisible()
      }

      isMissing = true
      await page.reload()
      await expect(page.getByRole('alert')).toContainText('konnte nicht geladen werden')
      await expect(userButton(page)).toBeVisible()
      isMissing = false
      await page.getByRole('button', { name: 'Erneut versuchen' }).click()
      await expect(page.getByRole('row').nth(3)).toBeVisible()
    })

  for (const [missing, script] of Object.entries({
    'the first script': /assets\/index-.*\.js$/,
    'the first style sheet': /assets\/index-.*\.css$/,
    'the first style sheets': /assets\/(index|frame)-.*\.css$/,
    'all texts': /assets\/(de|en)-.*\.js$/,
  }))
    test(`at the start because of ${missing} can be reloaded`, async ({ page, context }) => {
      const address = `${listOf('customer')}?quickSearch=GmbH`
      await signIn(page, undefined, address)
      await context.route(script, (route) => route.fulfill({ status: 503 }))
      await page.reload()
      const reload = page.getByRole('button', { name: /Neu laden|Erneut versuchen/ })
      await expect(reload).toBeVisible({ timeout: 30_000 })
      await context.unroute(script)
      await reload.click()
      await expect(page.getByRole('row').nth(3)).toBeVisible()
      await expect(page.locator('body')).toHaveCSS('font-family', /Roboto/)
      await expect(page).toHaveURL(address)
    })

  test('because the server is restarting shows a message in its place, not the error page of the browser', async ({
    page,
    context,
  }) => {
    await signIn(page, undefined, '/t-1/customers/1')
    await page.getByRole('link', { name: 'Control Center' }).click()
    const list = page.getByRole('main').getByRole('link', { name: 'Kunden' })
    await expect(list).toBeVisible()
    // Otherwise the tools of the header could be missing, too.
    await headerIsWhole(page)
    await context.route('**', (route) => route.abort('connectionrefused'))
    await list.click()
    await expect(page.getByRole('alert').getByText('konnte nicht geladen werden')).toBeVisible()
    await expect(userButton(page)).toBeVisible()
    await context.unroute('**')
    await page.getByRole('button', { name: 'Erneut versuchen' }).click()
    await expect(page.getByRole('row').nth(3)).toBeVisible()
  })

  test('because the texts of a language are missing reloads the page once in that language', async ({
    page,
    context,
  }) => {
    const missing = { en: 1, de: 0 }
    await context.route(/assets\/(en|de)-.*\.js$/, (route) => {
      const language = /assets\/(en|de)/.exec(route.request().url())![1] as 'en' | 'de'
      return missing[language]-- > 0 ? route.fulfill({ status: 404 }) : route.fallback()
    })
    await signIn(page)
    await userButton(page).click()
    await page.getByRole('radio', { name: 'Englisch' }).click()
    const title = page.getByRole('link', { name: 'Suppliers' })
    await expect(title).toBeVisible()

    missing.de = 9
    await page.getByRole('button', { name: /^Profile/ }).click()
    await page.getByRole('radio', { name: 'German' }).click()
    await expect(page.getByRole('alert')).toContainText('could not be loaded')
    missing.de = 0
    await page.getByRole('button', { name: 'Try again' }).click()
    await expect(page.getByRole('button', { name: 'Abmelden' })).toBeVisible()
  })

  test('is reported without secrets', async ({ page, context, baseURL }) => {
    const reports: string[] = []
    await install(context, { errorReportAddress: baseURL!.replace('://', `://${'0'.repeat(32)}@`).concat('/1') })
    await context.route(/\/api\/1\/envelope/, (route) => {
      reports.push(route.request().postDataBuffer()?.toString() ?? '')
      return route.fulfill({ json: {} })
    })
    const script = 'throw new Error("Absturz")'
    await context.route(listScript, (route) => route.fulfill({ contentType: 'text/javascript', body: script }))
    const login = page.waitForResponse(/Auth\/login/)
    await signInByHand(page, undefined, '/t-1/customers/1')
    const { token, refreshToken } = await (await login).json()
    const mailLink = page.locator('a[href^="mailto:"]').first()
    const address = (await mailLink.getAttribute('href'))!.replace('mailto:', '')
    await expect(page.locator('a[href*="settings="]').first()).toBeVisible()
    await page.getByRole('link', { name: 'Control Center' }).click()
    await page.getByRole('main').getByRole('link', { name: 'Kunden' }).click()

    await expect(page.getByRole('button', { name: /Fehler ID/ })).toBeVisible()
    await expect(() => expect(reports.join()).toContain('Absturz')).toPass()
    await expect(() => expect(reports.join()).toContain('mailto:***')).toPass()
    const password = 'fe01ce2a7fbac8fafaed7c982a04e229'
    for (const secret of [token, refreshToken, password, 'demo@musterwerk.example', address, 'settings='])
      expect(reports.join() + page.url()).not.toContain(secret)
  })
})

test('usage is only tracked if the installation has a key, and users are identified by number', async ({
  page,
  context,
  baseURL,
}) => {
  await install(context, { analyticsKey: 'a'.repeat(32), analyticsAddress: `${baseURL}/usage` })
  const events: { event_type: string; event_properties: object }[] = []
  await context.route('**/usage', async (route) => {
    events.push(...route.request().postDataJSON().events)
    await route.fulfill({ json: { code: 200 } })
  })
  await signIn(page)
  const opened = () => events.find((event) => event.event_type === 'OpenList')?.event_properties
  await expect(() => expect(opened()).toEqual({ userId: 1, customerId: 10001, name: 'customer' })).toPass()
})
