import type { Page } from '@playwright/test'
import { expect, install, signIn, test } from './support.ts'

test.use({ viewport: { width: 1440, height: 900 } })

const section = (page: Page, name: string) => page.getByRole('navigation').getByRole('link', { name, exact: true })
const search = (page: Page, kind = 'Kunden') => page.getByRole('combobox', { name: `${kind} suchen` })
const title = (page: Page) => page.getByRole('heading', { level: 1 })
const hits = (page: Page) => page.getByRole('option')
const lastHits = (page: Page) => page.getByRole('main').getByRole('link')

test('three letters and Enter open a company, and the navigation returns to it', async ({ page }) => {
  await signIn(page, undefined, '/t-1/customers')
  await expect(search(page)).toBeFocused()
  await page.keyboard.type('öße')
  await page.keyboard.press('Enter')
  await expect(title(page)).toContainText('Antriebstechnik Böß')

  await section(page, 'Lieferanten').click()
  await expect(search(page, 'Lieferanten')).toBeFocused()
  await section(page, 'Kunden').click()
  await expect(page).toHaveURL(/\/customers\/1$/)

  await page.getByRole('button', { name: 'Schließen' }).click()
  await expect(lastHits(page)).toContainText([/Antriebstechnik Böß/])
  await lastHits(page).first().click()
  await expect(page).toHaveURL(/\/customers\/1$/)
  await page.goBack()
  await expect(search(page), 'the search does not redirect to the file after Back').toBeVisible()
  await expect(page).toHaveURL(/\/customers$/)
})

test('a contact opens in the file of their company', async ({ page }) => {
  await signIn(page, undefined, '/t-1/customers')
  await search(page).fill('Claudia Lo')
  await hits(page).filter({ hasText: 'Lorenz Claudia | Antriebstechnik' }).click()
  await expect(page).toHaveURL(/\/customers\/1\?contact=\d+$/)
  await expect(title(page)).toContainText('Antriebstechnik Böß')
  await section(page, 'Control Center').click()
  await section(page, 'Kunden').click()
  await expect(page).toHaveURL(/\/customers\/1\?contact=\d+$/)
})

test('the search excludes closed projects', async ({ page, server }) => {
  await server('put', 'project', { code: 900, name: 'Neubau West', projektStatusCode: 0 })
  await server('put', 'project', { code: 901, name: 'Neubau Alt', projektStatusCode: 3 })
  await signIn(page, undefined, '/t-1/projects')
  await search(page, 'Projekte').fill('Neubau')
  await expect(hits(page).filter({ hasText: 'Neubau West' })).toBeVisible()
  await expect(hits(page).filter({ hasText: 'Neubau Alt' })).toHaveCount(0)
  await search(page, 'Projekte').fill('gibt es nicht')
  await expect(page.getByRole('status')).toHaveText('Nichts gefunden')
})

test('the user can browse through several records selected in the list', async ({ page }) => {
  await signIn(page, undefined, '/t-1/suppliers')
  // A double click opens only one list, even if its code is still loading.
  await page.getByRole('button', { name: 'Aus der Lieferantenliste wählen' }).dblclick()
  const rows = page.getByRole('dialog').locator('[data-index]')
  for (const row of [0, 2, 3]) await rows.nth(row).click({ modifiers: ['Control'] })
  await page.getByRole('button', { name: 'Auswahl übernehmen' }).click()
  await expect(page).toHaveURL(/\/suppliers\/(\d+)\?ids=\1&ids=\d+&ids=\d+$/)
})

test.describe('a new customer can be created from the clipboard', () => {
  const imprint =
    'Impressum\nGrünwald Pumpen GmbH\nAm Hafen 7\n54290 Trier\nTel. 0651 4711\ninfo@gruenwald-pumpen.example'
  const copy = (page: Page, text: string) => page.evaluate((text) => navigator.clipboard.writeText(text), text)

  test('with the address, or with the whole text if the server finds none', async ({ page, context }) => {
    await context.grantPermissions(['clipboard-read', 'clipboard-write'])
    await signIn(page, undefined, '/t-1/customers')
    const take = page.getByRole('button', { name: 'Neuer Kunde aus der Zwischenablage' })
    const field = (name: string) => page.getByRole('textbox', { name, exact: true })

    await copy(page, 'Ein Satz ohne Adresse.')
    // A double click opens only one form.
    await take.dblclick()
    await expect(field('Firma')).toHaveValue('Ein Satz ohne Adresse.')
    await page.keyboard.press('Escape')
    await expect(page.getByRole('dialog')).toHaveCount(0)

    await copy(page, imprint)
    await take.click()
    await expect(field('Firma')).toHaveValue('Grünwald Pumpen GmbH')
    await expect(field('Straße, Hausnummer')).toHaveValue('Am Hafen 7')
    await page.getByRole('button', { name: 'Speichern' }).click()
    await expect(page).toHaveURL(/\/customers\/\d+$/)
    await expect(title(page)).toContainText('Grünwald Pumpen')
  })

  test('and an empty or blocked clipboard shows a message', async ({ page, context }) => {
    await context.grantPermissions(['clipboard-read', 'clipboard-write'])
    await signIn(page, undefined, '/t-1/customers')
    await copy(page, ' ')
    await page.getByRole('button', { name: 'Neuer Kunde aus der Zwischenablage' }).click()
    await expect(page.getByText('Die Zwischenablage ist leer.')).toBeVisible()
  })
})

test('an unknown company is found by the map service', async ({ page, context, baseURL }) => {
  await install(context, { mapOrigin: baseURL!, mapKey: 'schluessel' })
  const places = Array.from({ length: 7 }, (_, index) => ({
    place_id: `p${index}`,
    name: `Zwirnerei ${index}`,
    formatted_address: 'Am Wehr 3, 02763 Zittau',
  }))
  const asked: string[] = []
  await context.route('**/places*', (route) => {
    asked.push(new URL(route.request().url()).searchParams.get('query')!)
    const html_attributions = ['<a href="https://karten.example">Karten</a>']
    return route.fulfill({ json: { status: 'OK', results: places, html_attributions } })
  })
  const address_components = Object.entries({
    route: 'Am Wehr',
    street_number: '3',
    postal_code: '02763',
    locality: 'Zittau',
  }).map(([type, short_name]) => ({ types: [type], short_name }))
  await context.route('**/places/details*', (route) =>
    route.fulfill({ json: { status: 'OK', result: { name: 'Zwirnerei 1', address_components } } }),
  )
  await signIn(page, undefined, '/t-1/customers')
  await search(page).pressSequentially('Zwirnerei')
  const found = page.getByRole('button', { name: /^Zwirnerei/ })
  await expect(found).toHaveCount(5)
  expect(asked, 'only the final text is requested').toEqual(['Zwirnerei'])
  await expect(page.getByRole('link', { name: 'Karten' })).toBeVisible()
  await found.nth(1).click()
  await page.getByRole('dialog').getByRole('button', { name: 'Ja' }).click()
  const field = (name: string) => page.getByRole('textbox', { name, exact: true })
  await expect(field('Firma')).toHaveValue('Zwirnerei 1')
  await expect(field('Kurzname')).toHaveValue('Zwirnerei 1, Zittau')
  await expect(field('Straße, Hausnummer')).toHaveValue('Am Wehr 3')
})

test.describe('on a phone', () => {
  test.use({ viewport: { width: 390, height: 844 }, hasTouch: true, isMobile: true })

  test('the search fills the screen until the user goes back', async ({ page }) => {
    await signIn(page, undefined, '/t-1/customers')
    await page.getByRole('link', { name: 'Projekte' }).tap()
    await expect(search(page, 'Projekte')).toBeVisible()
    await page.getByRole('link', { name: 'Kunden' }).tap()
    await search(page).fill('Tippfehler')
    await page.getByRole('button', { name: 'Leeren' }).tap()
    await expect(search(page)).toHaveValue('')
    await expect(search(page)).toBeFocused()
    await search(page).fill('öße')
    await expect(page.getByRole('navigation')).toHaveCount(0)
    await page.evaluate(() => history.back())
    await expect(page.getByRole('link', { name: 'Projekte' })).toBeVisible()
    await expect(page).toHaveURL(/\/customers$/)
    await search(page).tap()
    await hits(page).first().tap()
    await expect(page).toHaveURL(/\/customers\/\d+/)
  })
})
