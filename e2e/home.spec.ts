import type { Page } from '@playwright/test'
import { expect, findings, isHeld, signIn, smallTargets, storeSession, test, userButton } from './support.ts'

test.use({ viewport: { width: 1440, height: 900 } })

const widget = (page: Page, name: string) => page.getByRole('region', { name, exact: true })
const choose = async (page: Page, name: string, entry: string) => {
  await widget(page, name).getByRole('button', { name: 'Optionen' }).click()
  await page.getByRole('menuitem', { name: entry }).click()
}

/** Adds a list with its current filters to the home page. */
async function createWidget(page: Page, list: string) {
  await page.goto(`/t-1/more/entity/${list}`)
  await expect(page.getByRole('row').nth(3)).toBeVisible()
  await page.getByRole('button', { name: 'Optionen' }).first().click()
  await page.getByRole('menuitem', { name: 'Widget erstellen' }).click()
  await expect(page).toHaveURL(/\/home$/)
}

/** Drags a widget by its header onto the content of another one, which accepts it. */
async function dropInto(page: Page, name: string, target: string) {
  const headOf = async (name: string) => {
    const { x, y } = (await widget(page, name).boundingBox())!
    return [x + 250, y + 20] as const
  }
  await widget(page, target).scrollIntoViewIfNeeded()
  await page.mouse.move(...(await headOf(name)))
  await page.mouse.down()
  const [x, y] = await headOf(target)
  await page.mouse.move(x, y + 70, { steps: 10 })
  await page.mouse.up()
}

const listOf = (id: string, entity: string, title: string) => ({
  id,
  type: 'entityWidget',
  title,
  definition: { entity, filters: [], presetFields: null, customizedTitle: null },
})

/** The stored home page of the user. */
const homeOf = (widgets: unknown[], layouts: object) => ({
  name: 'tnw2.home.widgetLayouts',
  value: JSON.stringify({ widgets, layouts }),
  settingType: 'PERSONAL',
  userCode: 1,
})

test('a list is added to the home page with its filters and can be renamed there', async ({ page }) => {
  await signIn(page)
  await createWidget(page, 'document(Verträge)')
  await expect(
    widget(page, 'Verträge')
      .getByRole('link', { name: /vertrag/i })
      .first(),
  ).toBeVisible()
  await expect(widget(page, 'Verträge')).toBeInViewport()
  await choose(page, 'Verträge', 'Einstellungen')
  const title = page.getByRole('textbox', { name: 'Titel' })
  await title.clear()
  const typing = title.pressSequentially('Unsere Verträge', { delay: 100 })
  await expect.poll(() => isHeld(page), 'the title is saved after a pause in typing').toBe(true)
  await typing
  await expect.poll(() => isHeld(page)).toBe(false)
  await page.keyboard.press('Escape')
  await widget(page, 'Unsere Verträge').getByRole('link', { name: 'Unsere Verträge' }).click()
  await expect(page.getByRole('heading', { level: 1, name: 'Verträge' })).toBeVisible()
  await page.getByRole('link', { name: 'Home' }).click()
  await widget(page, 'Unsere Verträge')
    .getByRole('link', { name: /hinzufügen/ })
    .click()
  await expect(page.getByRole('dialog').getByRole('heading', { name: 'Verträge' })).toBeVisible()
})

test('the home page can be arranged, is the same on every device, and can be reset', async ({
  page,
  browser,
  baseURL,
  server,
}) => {
  const lg = ['tasks', 'tickets'].map((i, place) => ({ i, x: 0, y: 3 * place, w: 5, h: 3 }))
  const lists = [listOf('tasks', 'task', 'Was ansteht'), listOf('tickets', 'ticket', 'Tickets')]
  await server('put', 'setting', homeOf(lists, { lg }))
  await server('fault', { on: 'GetWidget', delay: 3000, times: 2 })
  await signIn(page, undefined, '/')
  await expect(widget(page, 'Was ansteht')).toHaveAttribute('aria-busy', 'true')
  await expect(page.getByText('Keine Einträge'), 'the server is slow').toHaveCount(0)
  await expect(widget(page, 'Was ansteht').getByRole('link').nth(2)).toBeVisible()
  await dropInto(page, 'Was ansteht', 'Tickets')
  const members = (page: Page) => widget(page, 'Gruppe').getByRole('link')
  await expect(members(page)).toHaveText([/^Was ansteht\d+$/, /^Tickets\d+$/])
  expect(await findings(page)).toEqual([])

  const elsewhere = await (await browser.newContext({ baseURL, locale: 'de-DE' })).newPage()
  await signIn(elsewhere, undefined, '/')
  await expect(elsewhere).toHaveURL(/\/t-1\/home$/)
  await expect(members(elsewhere)).toHaveText([/^Was ansteht\d+$/, /^Tickets\d+$/])
  await elsewhere.close()

  await choose(page, 'Gruppe', 'Gruppe auflösen')
  await choose(page, 'Tickets', 'Entfernen')
  await expect(page.getByRole('region')).toHaveCount(1)
  await userButton(page).click()
  await page.getByRole('button', { name: 'Startseite' }).click()
  await page.getByRole('button', { name: 'Auf Standard zurücksetzen' }).click()
  await page.keyboard.press('Escape')
  await expect(page.getByRole('region')).toHaveCount(3)
})

test('each number of the daily summary links to its records, and birthdays link to the person', async ({ page }) => {
  await signIn(page, undefined, '/')
  const day = widget(page, 'Wichtig heute')
  await expect(day).toContainText('2 offen')
  expect(await findings(page)).toEqual([])
  for (const label of ['Aufgaben', 'Tickets', 'Verkaufschancen', 'Belege']) {
    const link = day.locator(`dt:has-text("${label}") + dd a`).first()
    const count = Number.parseInt(await link.innerText(), 10)
    await link.click()
    await expect(page.getByRole('grid')).toHaveAttribute('aria-rowcount', String(count))
    await page.goBack()
  }
  // The time tracking page opens on the tab with the counted hours, not on the last one.
  await day.getByRole('link', { name: /erfasst/ }).click()
  await expect(page.getByRole('tab', { name: 'Projektzeit' })).toHaveAttribute('aria-selected', 'true')
  await page.goBack()
  await day.getByRole('button', { name: /Geburtstag/ }).click()
  const colleague = page.getByRole('listitem').filter({ hasText: 'Georg' })
  await colleague.getByRole('button', { name: 'Anrufen' }).click()
  const call = page.getByRole('dialog', { name: /Georg/ })
  await expect(call.getByRole('link', { name: /\+49/ }).first()).toBeVisible()
  await expect(call.getByLabel('Gesprächsnotiz')).toBeVisible()
})

test('the overview counts a selected week, which resets on the next day or after a reload', async ({ page }) => {
  await signIn(page, undefined, '/')
  const overview = widget(page, 'Übersicht')
  await overview.getByRole('button', { name: 'Einstellungen' }).click()
  await page.getByRole('radio', { name: 'Woche' }).check()
  await page.getByRole('radio', { name: 'Meine', exact: true }).check()
  await page.getByRole('button', { name: 'Felder auswählen' }).click()
  await overview.getByRole('checkbox', { name: 'Checklisten' }).uncheck()
  await overview.getByRole('button', { name: 'Anwenden' }).click()
  await expect(overview.getByRole('link', { name: 'Checklisten' })).toHaveCount(0)
  const title = overview.getByRole('button', { name: /^KW/ })
  const thisWeek = await title.innerText()
  await overview.getByRole('button', { name: 'Zurück' }).click()
  await expect(title).not.toHaveText(thisWeek)
  const lastWeek = await title.innerText()
  await page.getByRole('link', { name: 'Kunden', exact: true }).click()
  await page.getByRole('link', { name: 'Home', exact: true }).click()
  await expect(title).toHaveText(lastWeek)
  await page.reload()
  await expect(title).toHaveText(thisWeek)
  await expect(overview.getByRole('link', { name: 'Checklisten' })).toHaveCount(0)
})

test('unknown widgets of an older home page keep their position, and all others are shown', async ({
  page,
  server,
}) => {
  const widgets = [
    { id: 'weather', type: 'weather' },
    { id: 'relevantWidget', type: 'relevantWidget' },
    { id: 'old', type: 'entityWidget', definition: { entity: 'note', filters: [] } },
    { id: 'group', type: 'widgetGroup', subWidgetIds: ['gone'] },
    null,
  ]
  const lg = [
    { i: 'weather' },
    { i: 'relevantWidget', x: 3, y: 0, w: 4, h: 1 },
    { i: 'old', x: 0, y: null, w: 4, h: 3 },
  ]
  await server('put', 'setting', homeOf(widgets, { lg, md: 'nonsense' }))
  await signIn(page, undefined, '/')
  await expect(widget(page, 'Wichtig heute')).toContainText('offen')
  await expect(widget(page, 'Notizen').getByRole('link').nth(2)).toBeVisible()
  await expect(page.getByRole('region')).toHaveCount(2)
  // This width has no readable positions.
  await page.setViewportSize({ width: 1100, height: 900 })
  await expect(widget(page, 'Notizen').getByRole('link').nth(2)).toBeVisible()
  await expect(page.getByRole('region')).toHaveCount(2)
})

test.describe('on a phone', () => {
  test.use({ viewport: { width: 390, height: 844 } })

  test('the widgets are in one column, and appointments only show their number', async ({ page, server }) => {
    await signIn(page, undefined, '/')
    await expect(page.getByRole('region')).toHaveCount(3)
    const appointments = widget(page, 'Meine Termine')
    await expect(appointments).toContainText(/^Meine Termine\d+$/)
    await expect.poll(() => smallTargets(page)).toEqual([])
    await appointments.getByRole('button', { name: 'Meine Termine' }).click()
    const shown = appointments.getByRole('listitem').or(appointments.getByRole('paragraph')).first()
    await expect(shown).toBeVisible()

    // The card keeps the height of its content while it loads again.
    const height = async () => Math.round((await appointments.boundingBox())!.height)
    const fitting = await height()
    await server('fault', { on: 'GetAppointmentsForCalendar', delay: 2000 })
    await page.reload()
    await expect(appointments.getByText('Mo', { exact: true })).toBeVisible()
    await expect(shown).toBeHidden()
    expect(await height()).toBe(fitting)
  })

  test('a tap on a label of the daily summary opens its records', async ({ page }) => {
    await signIn(page, undefined, '/')
    const summary = widget(page, 'Wichtig heute')
    await expect(summary.getByRole('link', { name: /offen/ }).first()).toBeVisible()
    await summary.getByText('Tickets', { exact: true }).click({ force: true })
    await expect(page).toHaveURL(/entity\/ticket/)
  })

  test.describe('with a keyboard', () => {
    test.use({ hasTouch: true, isMobile: true })

    for (const place of ['below', 'over'] as const)
      test(`the page stays in its place when a form closes while the keyboard is ${place} it`, async ({ page }) => {
        // In Safari only the visible part of the page becomes smaller.
        const showOnly = (height: number) =>
          place === 'below'
            ? page.setViewportSize({ width: 390, height })
            : page.evaluate((value) => {
                Object.defineProperty(window.visualViewport, 'height', { value, configurable: true })
                window.visualViewport!.dispatchEvent(new Event('resize'))
              }, height)
        await signIn(page, undefined, '/')
        const appointments = widget(page, 'Meine Termine')
        await expect(appointments).toContainText(/^Meine Termine\d+$/)
        const before = await appointments.boundingBox()
        await appointments.getByRole('button', { name: 'Termin anlegen' }).tap()
        await page.getByRole('textbox', { name: 'Betreff' }).fill('Rundgang')
        await showOnly(506)
        await page.getByRole('button', { name: 'Speichern' }).tap()
        await expect(page.getByRole('dialog')).toHaveCount(0)
        await showOnly(844)
        expect((await appointments.boundingBox())!.y).toBe(before!.y)
      })
  })

  test.describe('if the time tracker could not be loaded', () => {
    test.use({ expectedErrors: [/503/] })

    test('it appears as soon as the server is back', async ({ page, server }) => {
      await storeSession(page)
      await page.clock.install()
      await server('fault', { on: 'getUserPresence', status: 503, times: 99 })
      await page.goto('/t-1/home')
      const missing = page.getByText('Einige Daten konnten nicht geladen werden.')
      await expect(missing).toBeVisible()
      await server('clearFaults')
      await page.clock.runFor('00:12')
      await expect(missing).toBeHidden()
      await expect(page.getByText(/^Anwesend/)).toBeVisible()
    })
  })
})
