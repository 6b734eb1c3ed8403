/*
 * Checks that the app stays usable when stored settings have an unexpected shape or when the code
 * of a screen throws. The first test plants malformed values on the server and in the browser's
 * storage, then visits several pages. The other tests replace one script of the built app before
 * signing in and check what remains usable around the failed screen.
 */
import type { BrowserContext } from '@playwright/test'
import { expect, headerIsWhole, signIn, test } from './support.ts'

test('unreadable settings of another program or version do not lock the user out', async ({ page, server }) => {
  // Stores a personal setting of user 1 as JSON text, so a value of any shape reaches the app
  // through the normal way of loading settings.
  const own = (name: string, value: unknown) =>
    server('put', 'setting', {
      name: `tnw2.${name}`,
      value: JSON.stringify(value),
      settingType: 'PERSONAL',
      userCode: 1,
    })
  const known = { id: 1, number: null, name: 'Früher gesucht', lastUsed: 1 }
  // Objects stand where lists are expected and the reverse. The null beside a valid entry shows
  // whether one bad element costs the good ones.
  await own('t-1.searchHistory', { customer: {}, supplier: [null, known] })
  await own('t-1.calendar.views', [{ id: 'a', name: 'Ohne Inhalt' }, 7])
  await own('t-1.calendar.lastViewParams', { userIds: 'alle' })
  await own('home.widgetLayouts', {
    widgets: [{ id: 'x', type: 'entityWidget', definition: { entity: 'task', filters: 5 } }],
    layouts: { lg: [{ i: 'x' }] },
  })
  await signIn(page, undefined, '/t-1/home')
  // Browser storage belongs to an origin, so it can be filled only after the app has been opened.
  // The page loads below then read it.
  await page.evaluate(() => {
    localStorage.setItem('recentLists', '{}')
    sessionStorage.setItem('places', '{}')
  })
  for (const path of ['home', 'more/entity/customer', 'customers', 'suppliers', 'more/calendar']) {
    await page.goto(`/t-1/${path}`)
    await headerIsWhole(page)
    await expect(page.getByRole('main')).not.toBeEmpty()
    await expect(page.getByRole('alert')).toHaveCount(0)
  }
  await page.goto('/t-1/suppliers')
  await expect(
    page
      .getByText('Früher gesucht')
      .or(page.getByText(/^Zuletzt/))
      .first(),
  ).toBeVisible()
})

test.describe('if a screen crashes', () => {
  test.use({ expectedErrors: [/broken screen/] })
  // Answers the request for the built script, such as FilePage-abc.js, with a module whose export
  // of the same name throws when called. It must be set up before the script is first requested.
  const breakScreen = (context: BrowserContext, name: string) =>
    context.route(new RegExp(`/assets/${name}-.*\\.js$`), (route) =>
      route.fulfill({
        contentType: 'text/javascript',
        body: `export const ${name} = () => { throw new Error('broken screen') }`,
      }),
    )

  test('a page leaves the form over it, the header and the other pages', async ({ page, context }) => {
    await breakScreen(context, 'FilePage')
    await signIn(page, undefined, '/t-1/customers/1/details/customer/1')
    const street = page.getByRole('textbox', { name: 'Straße' })
    await street.fill('Neue Straße 1')
    // The open form hides the page behind it from assistive technology, and role queries skip
    // hidden elements unless told otherwise.
    await expect(page.getByRole('main', { includeHidden: true })).toContainText('schiefgelaufen')
    await page.getByRole('button', { name: 'Speichern' }).click()
    await expect(page.getByRole('alert')).toContainText('schiefgelaufen')
    await page.getByRole('link', { name: 'Home' }).click()
    await expect(page.getByRole('alert')).toHaveCount(0)
  })

  test('a form can be closed, and the page below it stays', async ({ page, context }) => {
    await breakScreen(context, 'ActivityMask')
    await signIn(page, undefined, '/t-1/customers/1')
    await page
      .getByRole('region', { name: 'Notizen' })
      .getByRole('link', { name: 'Notiz hinzufügen', exact: true })
      .click()
    await expect(page.getByRole('alert')).toContainText('schiefgelaufen')
    await page.getByRole('button', { name: 'Schließen' }).click()
    await expect(page.getByRole('region', { name: 'Notizen' }).getByRole('link').first()).toBeVisible()
  })
})
