import type { Browser, Locator, Page } from '@playwright/test'
import { expect, findings, sentBy, signIn, smallTargets, storeSession, test } from './support.ts'

// The browser and the server must use the time zone of the office, because whole days start at midnight there.
test.use({ timezoneId: 'Europe/Berlin', viewport: { width: 1440, height: 900 } })
const { TZ } = process.env
test.beforeAll(() => void (process.env.TZ = 'Europe/Berlin'))
test.afterAll(() => void (process.env.TZ = TZ ?? 'UTC'))

const card = (page: Page, title: string) => page.getByRole('button', { name: title })
const today = () => new Date().toLocaleDateString('sv')
const day = (page: Page, date: string) => page.locator(`[data-day="${date}"]`)

/** By default in 2020, a year without appointments of the sandbox: they would be in the way on some dates. */
async function openCalendar(
  page: Page,
  { users = '1,2', view = 'week-5', date = '2020-03-27', mode = 'grouped' } = {},
) {
  await page.goto(`/t-1/more/calendar?users=${users}&view=${view}&date=${date}&display-mode=${mode}`)
  await expect(page.getByRole('heading', { name: 'Kalender' })).toBeVisible()
}

/** Opens the application as another user in another browser. */
async function colleague(browser: Browser, baseURL: string) {
  const viewport = { width: 1440, height: 900 }
  const page = await (await browser.newContext({ baseURL, viewport, timezoneId: 'Europe/Berlin' })).newPage()
  await storeSession(page, 'kollegin@musterwerk.example')
  return page
}

/** An appointment of the demo user, in Berlin time. */
const appointment = (code: number, titel: string, from: string, to: string, more = {}) => ({
  code,
  titel,
  datumVon: new Date(from).toISOString(),
  datumBis: new Date(to).toISOString(),
  benutzerCode: 1,
  parentCode: 0,
  teilnehmer: [],
  ...more,
})

const sentIn = (body: {
  query: string
  variables: { input: { datumVon: string; datumBis: string; erinnerung: string } }
}) => [body].flat().find(({ query }) => query.includes('upsertTermin('))!.variables.input

async function drag(page: Page, what: Locator, to: Locator) {
  await what.hover()
  await page.mouse.down()
  await to.hover({ position: { x: 20, y: 60 }, force: true })
  await to.hover({ position: { x: 30, y: 60 }, force: true })
  await page.mouse.up()
}

test('one user draws an appointment, and another sees it within a second and moves it', async ({
  page,
  browser,
  baseURL,
}) => {
  await storeSession(page)
  await openCalendar(page, { date: '2020-03-25' })
  const other = await colleague(browser, baseURL!)
  await openCalendar(other, { date: '2020-03-25' })

  await day(page, '2020-03-26').click({ position: { x: 100, y: 500 } })
  const dialog = page.getByRole('dialog')
  await dialog.getByRole('textbox', { name: 'Betreff' }).fill('Gemeinsam planen')
  await expect(dialog.getByRole('textbox', { name: 'Beginn', exact: true })).toHaveValue('26.03.2020')
  await dialog.getByRole('button', { name: 'Speichern' }).click()
  await expect(card(page, 'Gemeinsam planen')).toHaveCount(2)
  await expect(card(other, 'Gemeinsam planen')).toHaveCount(2, { timeout: 3000 })

  // An open preview follows the move.
  await card(page, 'Gemeinsam planen').first().click()
  await drag(other, card(other, 'Gemeinsam planen').first(), day(other, '2020-03-24'))
  await expect(dialog).toContainText('24.03.20')
  await page.keyboard.press('Escape')
  await expect(day(other, '2020-03-24').getByRole('button', { name: 'Gemeinsam planen' })).toHaveCount(2)
  await expect(day(page, '2020-03-24').getByRole('button', { name: 'Gemeinsam planen' })).toHaveCount(2)
  await expect(other.getByRole('dialog'), 'dragging does not count as a click').toHaveCount(0)
})

for (const { name, from, to, target, expected } of [
  {
    name: 'in spring',
    from: '2020-03-27T10:00+01:00',
    to: '2020-03-27T11:30+01:00',
    target: '2020-03-30',
    expected: '30.03.20 10:00 - 11:30',
  },
  {
    name: 'in autumn, over midnight',
    from: '2020-10-23T22:00+02:00',
    to: '2020-10-24T01:00+02:00',
    target: '2020-10-26',
    expected: '26.10.20 22:00 - 27.10.20 01:00',
  },
])
  test(`a moved appointment keeps its local time across the clock change ${name}`, async ({ page, server }) => {
    await server('put', 'appointment', appointment(90_001, 'Zeitumstellung', from, to))
    await storeSession(page)
    await openCalendar(page, { users: '1', view: 'month', date: from.slice(0, 10) })
    await drag(page, card(page, 'Zeitumstellung').first(), day(page, target))
    await expect(card(page, expected).first()).toBeVisible()
  })

test('a user with rights for their own appointments cannot move others', async ({ page, server }) => {
  const [from, to] = ['2020-03-25T10:00+01:00', '2020-03-25T11:00+01:00'] as const
  await server('put', 'appointment', appointment(90_001, 'Von jemand anderem', from, to))
  await server('put', 'appointment', appointment(90_002, 'Mein eigener', from, to, { benutzerCode: 9 }))
  await storeSession(page, 'eigene@musterwerk.example')
  await openCalendar(page, { users: '1,9', date: '2020-03-25' })
  for (const title of ['Von jemand anderem', 'Mein eigener'])
    await drag(page, card(page, title), day(page, '2020-03-27'))
  await expect(day(page, '2020-03-27').getByRole('button', { name: 'Mein eigener' })).toBeVisible()
  await expect(day(page, '2020-03-25').getByRole('button', { name: 'Von jemand anderem' })).toBeVisible()
})

test('dragging changes the day of an appointment but never its owner, and no private appointment of a colleague', async ({
  page,
  server,
}) => {
  const [from, to] = ['2020-03-25T10:00+01:00', '2020-03-25T11:00+01:00'] as const
  await server('put', 'appointment', appointment(90_001, 'Mein eigener', from, to))
  const privateOne = { benutzerCode: 2, privat: true, teilnehmer: [{ code: 900_011, benutzerCode: 2 }] }
  await server('put', 'appointment', appointment(90_002, 'Privat', from, to, privateOne))
  await storeSession(page)
  await openCalendar(page, { users: '1,2', date: '2020-03-25', mode: 'horizontal' })
  let moves = 0
  page.on('request', (request) => (moves += Number(!!request.postData()?.includes('upsertTermin('))))
  const place = (date: string, person: number) => day(page, date).and(page.locator(`[data-person="${person}"]`))
  await drag(page, card(page, 'Mein eigener'), place('2020-03-24', 2))
  await drag(page, card(page, 'Privat'), place('2020-03-24', 2))
  expect(moves).toBe(0)
  await drag(page, card(page, 'Mein eigener'), place('2020-03-26', 1))
  await expect(place('2020-03-26', 1).getByRole('button', { name: 'Mein eigener' })).toBeVisible()
  // The card is in its new place before the request is sent.
  await expect.poll(() => moves).toBe(1)
})

for (const view of ['week-5', 'day'])
  test(`an appointment can be dragged twice while the server is slow, and its reminder follows: ${view}`, async ({
    page,
    server,
  }) => {
    const [from, to] = ['2020-03-25T10:00+01:00', '2020-03-25T11:00+01:00'] as const
    const reminder = { erinnern: true, erinnerung: new Date('2020-03-24T16:00+01:00').toISOString() }
    await server('put', 'appointment', appointment(90_001, 'Wandert', from, to, reminder))
    await storeSession(page)
    await openCalendar(page, { users: '1', view, date: '2020-03-25' })
    const moving = card(page, 'Wandert')
    await expect(moving).toBeVisible()
    for (const on of ['upsertTermin', 'GetAppointmentsForCalendar']) await server('fault', { on, delay: 900, times: 9 })
    const start = (await moving.boundingBox())!
    const step = view === 'day' ? { x: 0, y: start.height } : { x: start.width + 8, y: 0 }
    const places: number[] = []
    const along = async () => {
      const { x, y } = (await moving.first().boundingBox())!
      places.push(Math.round((x - start.x) / (step.x || 1) + (y - start.y) / (step.y || 1)))
    }
    const sent: { datumVon: string; erinnerung: string }[] = []
    page.on('request', (request) => {
      if (request.postData()?.includes('upsertTermin(')) sent.push(sentIn(request.postDataJSON()))
    })
    for (const time of [0, 1]) {
      const at = { x: start.x + 30 + time * step.x, y: start.y + 8 + time * step.y }
      await page.mouse.move(at.x, at.y)
      await page.mouse.down()
      await page.mouse.move(at.x + step.x / 2, at.y + step.y / 2, { steps: 3 })
      await page.mouse.move(at.x + step.x, at.y + step.y, { steps: 3 })
      await page.mouse.up()
      await page.waitForTimeout(300)
    }
    for (let count = 0; count < 45; count++) {
      await along()
      await page.waitForTimeout(100)
    }
    expect(new Set(places), 'it never jumps back').toEqual(new Set([2]))
    await expect(page.getByRole('tooltip'), 'the pointer has not moved since').toHaveCount(0)
    const last = sent.at(-1)!
    expect(sent).toHaveLength(2)
    expect(last.datumVon).toBe(view === 'day' ? '2020-03-25T12:00:00.000+01:00' : '2020-03-27T10:00:00.000+01:00')
    expect(last.erinnerung).toBe(view === 'day' ? '2020-03-24T16:00:00.000+01:00' : '2020-03-26T16:00:00.000+01:00')
  })

for (const view of ['week-5', 'day'])
  test(`an appointment that a colleague moves during a drag stays where they have put it: ${view}`, async ({
    page,
    server,
  }) => {
    const put = (from: string, to: string) => server('put', 'appointment', appointment(90_001, 'Gemeinsam', from, to))
    await put('2020-03-25T10:00+01:00', '2020-03-25T11:00+01:00')
    await storeSession(page)
    await openCalendar(page, { users: '1', view, date: '2020-03-25' })
    const { x, y } = (await card(page, 'Gemeinsam').boundingBox())!
    let sent = 0
    page.on('request', (request) => (sent += Number(!!request.postData()?.includes('upsertTermin('))))
    await page.mouse.move(x + 30, y + 8)
    await page.mouse.down()
    await page.mouse.move(x + 40, y + 18, { steps: 3 })
    const loaded = page.waitForResponse(
      (answer) => !!answer.request().postData()?.includes('GetAppointmentsForCalendar'),
    )
    await put('2020-03-25T13:00+01:00', '2020-03-25T14:00+01:00')
    await loaded
    await page.mouse.move(x + (view === 'day' ? 30 : 400), y + 90, { steps: 5 })
    await page.mouse.up()
    await expect(page.getByText(/^Dieser Eintrag wurde inzwischen geändert/)).toBeVisible()
    await expect(card(page, 'Gemeinsam')).toContainText('13:00')
    expect(sent).toBe(0)
  })

test('a new appointment keeps the drawn period if the calendar turns to another day meanwhile', async ({ page }) => {
  await storeSession(page)
  await openCalendar(page, { users: '1', view: 'day', date: '2020-03-26' })
  const { x, y } = (await page.getByText('12:00', { exact: true }).boundingBox())!
  await page.mouse.move(x + 200, y + 12)
  await page.mouse.down()
  await page.mouse.move(x + 200, y + 20, { steps: 3 })
  await page.getByRole('button', { name: 'Zurück' }).press('Enter')
  await expect(page.getByText('25. März 2020')).toBeVisible()
  await page.mouse.move(x + 200, y + 50, { steps: 5 })
  await page.mouse.up()
  const dialog = page.getByRole('dialog')
  for (const [name, value] of [
    ['Beginn', '26.03.2020'],
    ['Uhrzeit: Beginn', '12:00'],
    ['Ende', '26.03.2020'],
    ['Uhrzeit: Ende', '13:00'],
  ] as const)
    await expect(dialog.getByRole('textbox', { name, exact: true })).toHaveValue(value)
})

test('an appointment that its owner hands over with the keyboard is in the other calendar at once', async ({
  page,
  server,
}) => {
  const [from, to] = ['2020-03-25T10:00+01:00', '2020-03-25T11:00+01:00'] as const
  const teilnehmer = [{ code: 1, benutzerCode: 1 }]
  await server('put', 'appointment', appointment(90_001, 'Vertretung', from, to, { teilnehmer }))
  await storeSession(page)
  await openCalendar(page, { users: '1,2', view: 'day', date: '2020-03-25', mode: 'horizontal' })
  const { x } = (await card(page, 'Vertretung').boundingBox())!
  await card(page, 'Vertretung').click()
  await page.getByRole('button', { name: 'Bearbeiten' }).click()
  await page.getByRole('button', { name: /^Entfernen: Huber Daniela/ }).click()
  // The save waits for the typed name, although the form has no user until then.
  await server('fault', { on: 'searchContacts', delay: 700, times: 9 })
  await page.getByRole('button', { name: 'Teilnehmer', exact: true }).click()
  await page.keyboard.type('Richter')
  for (const key of ['Enter', 'Escape', 'Control+Enter']) await page.keyboard.press(key)
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await expect(card(page, 'Vertretung')).toHaveCount(1)
  await expect.poll(async () => (await card(page, 'Vertretung').boundingBox())?.x ?? 0).toBeGreaterThan(x + 100)
})

test('a quarter of an hour is moved by its middle, and stretched by its lower edge', async ({ page, server }) => {
  const [from, to] = ['2020-03-25T13:00+01:00', '2020-03-25T13:15+01:00'] as const
  await server('put', 'appointment', appointment(90_001, 'Kurz', from, to))
  await storeSession(page)
  await openCalendar(page, { users: '1', view: 'day', date: '2020-03-25' })
  const hour = (await page.getByText('12:00', { exact: true }).boundingBox())!.y
  const step = (await page.getByText('13:00', { exact: true }).boundingBox())!.y - hour
  const dragFrom = async (part: number) => {
    const { x, y, height } = (await card(page, 'Kurz').locator('[data-dense]').boundingBox())!
    const sent = page.waitForRequest((request) => !!request.postData()?.includes('upsertTermin('))
    await page.mouse.move(x + 30, y + height * part)
    await page.mouse.down()
    await page.mouse.move(x + 30, y + height * part + step, { steps: 5 })
    await page.mouse.up()
    return sentIn((await sent).postDataJSON())
  }
  expect(await dragFrom(0.5)).toMatchObject({
    datumVon: '2020-03-25T14:00:00.000+01:00',
    datumBis: '2020-03-25T14:15:00.000+01:00',
  })
  expect(await dragFrom(0.9)).toMatchObject({
    datumVon: '2020-03-25T14:00:00.000+01:00',
    datumBis: '2020-03-25T15:15:00.000+01:00',
  })
  await expect(page.getByRole('dialog')).toHaveCount(0)
  const { x, y, height } = (await card(page, 'Kurz').boundingBox())!
  await page.mouse.click(x + 30, y + height - 3)
  await expect(page.getByRole('dialog'), 'a click on the edge opens the appointment').toContainText('Kurz')
})

test('calls of five minutes are beside each other, keep their length when moved, and can be stretched', async ({
  page,
  server,
}) => {
  for (const [code, title, from, to] of [
    [90_001, 'Anruf A', '10:00', '10:05'],
    [90_002, 'Anruf B', '10:05', '10:10'],
  ] as const)
    await server('put', 'appointment', appointment(code, title, `2020-03-25T${from}+01:00`, `2020-03-25T${to}+01:00`))
  await storeSession(page)
  await openCalendar(page, { users: '1', view: 'day', date: '2020-03-25' })
  const { x, y, width } = (await card(page, 'Anruf A').boundingBox())!
  expect((await card(page, 'Anruf B').boundingBox())!.x).toBeGreaterThanOrEqual(x + width)
  const dragFrom = async (left: number, top: number) => {
    const sent = page.waitForRequest((request) => !!request.postData()?.includes('upsertTermin('))
    await page.mouse.move(left, top)
    await page.mouse.down()
    await page.mouse.move(left, y + 120, { steps: 5 })
    await page.mouse.up()
    return sentIn((await sent).postDataJSON())
  }
  const { datumVon, datumBis } = await dragFrom(x + 30, y + 3)
  expect(Date.parse(datumBis) - Date.parse(datumVon)).toBe(5 * 60_000)
  const other = (await card(page, 'Anruf B').boundingBox())!
  const stretched = await dragFrom(other.x + 30, other.y + other.height - 2)
  expect(stretched.datumBis, 'it ends where the user has released it').toMatch(/T\d\d:(00|15|30|45):00/)
})

test('an appointment that is dropped in the column of a colleague stays, and the calendar says why', async ({
  page,
  server,
}) => {
  const [from, to] = ['2020-03-25T10:00+01:00', '2020-03-25T11:00+01:00'] as const
  await server('put', 'appointment', appointment(90_001, 'Bleibt bei mir', from, to))
  await storeSession(page)
  await openCalendar(page, { users: '1,2', view: 'day', date: '2020-03-25', mode: 'horizontal' })
  const before = (await card(page, 'Bleibt bei mir').boundingBox())!
  await page.mouse.move(before.x + 30, before.y + 15)
  await page.mouse.down()
  await page.mouse.move(before.x + 30, before.y + 50, { steps: 3 })
  await page.mouse.move(before.x + before.width + 90, before.y + 50, { steps: 5 })
  await page.mouse.up()
  await expect(page.getByText(/bleibt bei seinem Besitzer/)).toBeVisible()
  expect(await card(page, 'Bleibt bei mir').boundingBox()).toEqual(before)
})

test('hours cannot be dropped on the row of whole days, nor whole days on the hours, and the calendar says so', async ({
  page,
  server,
}) => {
  const [from, to] = ['2020-03-25T00:00+01:00', '2020-03-26T00:00+01:00'] as const
  const wholeDay = {
    ganztags: true,
    fromAbsolute: new Date(from).toISOString(),
    toAbsolute: new Date(to).toISOString(),
  }
  await server('put', 'appointment', appointment(90_001, 'Inventur', from, to, wholeDay))
  await server('put', 'appointment', appointment(90_002, 'Abnahme', '2020-03-25T10:00+01:00', '2020-03-25T11:00+01:00'))
  await storeSession(page)
  await openCalendar(page, { users: '1', view: 'day', date: '2020-03-25' })
  await expect(card(page, 'Abnahme')).toBeVisible()
  let saves = 0
  page.on('request', (request) => (saves += Number(!!request.postData()?.includes('upsertTermin('))))
  for (const titles of [
    ['Abnahme', 'Inventur'],
    ['Inventur', 'Abnahme'],
  ]) {
    const [one, other] = await Promise.all(titles.map((title) => card(page, title).boundingBox()))
    await page.mouse.move(one!.x + 30, one!.y + 8)
    await page.mouse.down()
    await page.mouse.move(other!.x + 30, other!.y + 8, { steps: 9 })
    await page.mouse.up()
  }
  await expect(page.getByText(/^Ob ein Termin ganztägig ist/)).toHaveCount(2)
  expect(saves).toBe(0)
})

test.describe('refused by the server', () => {
  test.use({ expectedErrors: [/GraphQL error/] })
  for (const view of ['week-5', 'day'])
    test(`a moved appointment returns to its old position: ${view}`, async ({ page, server }) => {
      const [from, to] = ['2020-03-25T10:00+01:00', '2020-03-25T11:00+01:00'] as const
      await server('put', 'appointment', appointment(90_001, 'Bleibt hier', from, to))
      await storeSession(page)
      await openCalendar(page, { users: '1', view, date: '2020-03-25' })
      const moving = card(page, 'Bleibt hier')
      await expect(moving).toBeVisible()
      const before = await moving.boundingBox()
      await server('fault', { on: 'upsertTermin', code: 'USER_RIGHTS' })
      const { x, y } = before!
      await page.mouse.move(x + 20, y + 10)
      await page.mouse.down()
      await page.mouse.move(x + 60, y + 60, { steps: 3 })
      await page.mouse.move(x + (view === 'day' ? 20 : 400), y + 118, { steps: 3 })
      await page.mouse.up()
      await expect(page.getByRole('alert')).toBeVisible()
      await expect.poll(() => moving.boundingBox()).toEqual(before)
    })
})

test('the address determines the view, and an empty one shows the last view', async ({ page }) => {
  await storeSession(page)
  await openCalendar(page, { users: '1,2,777', view: 'month', date: '2020-03-25', mode: 'vertical' })
  await expect(page, 'unknown users are removed from the address').toHaveURL(
    /users=1%2C2&.*view=month&display-mode=vertical/,
  )
  await page.getByRole('button', { name: 'Ansicht' }).click()
  await page.getByRole('menuitem', { name: 'Gruppiert' }).click()
  await page.getByRole('tab', { name: 'Tag' }).click()
  await expect(page).toHaveURL(/view=day&display-mode=grouped/)
  await expect(page.getByRole('heading', { name: 'Mittwoch' })).toBeVisible()

  await page.goto('/t-1/more/calendar')
  await expect(page).toHaveURL(/users=1%2C2&.*view=day&display-mode=grouped/)
  await expect(page.getByRole('button', { name: 'Heute' })).toBeDisabled()
})

test('a title typed right after a click into the calendar is kept, and "9-11" sets the start and the end', async ({
  page,
}) => {
  await storeSession(page)
  await openCalendar(page, { users: '1' })
  const free = day(page, '2020-03-25')
  const { height } = (await free.boundingBox())!
  await free.click({ position: { x: 20, y: height - 10 } })
  await page.keyboard.type('Rohbau ansehen')
  await expect(page.getByRole('textbox', { name: 'Betreff' })).toHaveValue('Rohbau ansehen')
  await page.getByRole('textbox', { name: 'Uhrzeit: Beginn' }).focus()
  await page.keyboard.type('9-11')
  const sent = sentBy(page, 'upsertTermin')
  await page.keyboard.press('Control+Enter')
  const { datumVon, datumBis } = (await sent).input as Record<string, string>
  expect([datumVon, datumBis].map((moment) => new Date(moment!).toISOString())).toEqual([
    '2020-03-25T08:00:00.000Z',
    '2020-03-25T10:00:00.000Z',
  ])
})

test('a calendar that is left open on today follows at midnight, one on another day stays', async ({ page }) => {
  await page.clock.install({ time: new Date('2020-03-25T23:59:00+01:00') })
  await storeSession(page)
  for (const [date, next] of [
    ['2020-03-24', '2020-03-24'],
    ['2020-03-25', '2020-03-26'],
  ]) {
    await page.clock.setSystemTime(new Date('2020-03-25T23:59:00+01:00'))
    await openCalendar(page, { users: '1', view: 'agenda', date })
    await page.clock.runFor(90_000)
    await expect(page).toHaveURL(new RegExp(`date=${next}`))
    await expect(page.getByRole('button', { name: 'Donnerstag, 26. März' })).toHaveAttribute('aria-current', 'date')
  }
})

test('users are added by department, saved as a view and shown again', async ({ page }) => {
  await storeSession(page)
  await openCalendar(page, { users: '1' })
  const people = page.getByRole('complementary', { name: 'Anzeigen für' })
  await page.getByRole('button', { name: 'Benutzer hinzufügen' }).click()
  await page.getByRole('tab', { name: 'Abteilungen' }).click()
  await page.getByRole('treeitem', { name: 'Technik' }).click()
  await page.keyboard.press('Escape')
  const shown = people.getByRole('button', { name: 'Entfernen' })
  await expect(shown.nth(2)).toBeVisible()
  const count = await shown.count()

  await people.getByRole('button', { name: 'Auswahl speichern' }).click()
  await page.getByRole('dialog').getByRole('combobox').fill(' Technik ')
  await page.keyboard.press('Enter')
  await people.getByRole('button', { name: 'Auswahl aufheben' }).first().click()
  await expect(shown).toHaveCount(1)
  await people.getByRole('button', { name: 'Technik', exact: true }).click()
  await expect(shown).toHaveCount(count)
})

test('a month with a column for each person opens today, and work hours are right on the day of the clock change', async ({
  page,
}) => {
  await page.clock.setFixedTime(new Date('2020-03-29T12:00:00+02:00'))
  await storeSession(page)
  await openCalendar(page, { view: 'month', mode: 'horizontal', date: '2020-03-29' })
  const shown = day(page, '2020-03-29').first()
  await expect(shown).toBeInViewport()
  await page.locator('[data-arrangement]').evaluate((lists) => lists.scrollTo({ left: 0 }))
  await expect(shown).not.toBeInViewport()
  await page.getByRole('button', { name: 'Heute' }).click()
  await expect(shown).toBeInViewport()
  await openCalendar(page, { view: 'day', date: '2020-03-30' })
  await expect(page.locator('[style*="--work-start: 8; --work-end: 17"]')).toBeVisible()
})

for (const timezoneId of ['America/New_York', 'Asia/Tokyo'])
  test.describe(`with the office in Berlin and the user in ${timezoneId}`, () => {
    test.use({ timezoneId })
    test('whole days stay on their day', async ({ page, server }) => {
      const [from, to] = ['2020-12-01T00:00+01:00', '2020-12-02T00:00+01:00'] as const
      await server(
        'put',
        'appointment',
        appointment(90_001, 'Inventur', from, to, {
          ganztags: true,
          fromAbsolute: new Date(from).toISOString(),
          toAbsolute: new Date(to).toISOString(),
        }),
      )
      await storeSession(page)
      await openCalendar(page, { users: '1', date: '2020-12-01' })
      const inventory = page.getByRole('button', { name: 'Inventur' })
      await expect(inventory).toHaveCount(1)
      await expect(day(page, '2020-12-01').and(page.locator(':has(li)'))).toContainText('Inventur')
      await inventory.click()
      await expect(page.getByRole('dialog').getByText('01.12.20', { exact: true })).toBeVisible()
      await page.keyboard.press('Escape')
      await expect(page.getByRole('dialog')).toHaveCount(0)

      // After it was moved, it is still on the same day for all users.
      const saved = page.waitForResponse((response) => !!response.request().postData()?.includes('upsertTermin('))
      await drag(page, inventory, day(page, '2020-12-03'))
      await expect(day(page, '2020-12-03')).toContainText('Inventur')
      await saved
      await page.reload()
      await expect(inventory).toHaveCount(1)
      await expect(day(page, '2020-12-03')).toContainText('Inventur')
    })
  })

test('every layout is accessible, and the keyboard opens an appointment', async ({ page }) => {
  test.slow()
  await storeSession(page)
  for (const [view, mode, date = today()] of [
    ['day', 'horizontal', '2040-01-01'],
    ['agenda', 'grouped'],
    ['day', 'grouped'],
    ['day', 'horizontal'],
    ['week-5', 'grouped'],
    ['week-7', 'horizontal'],
    ['week-7', 'vertical'],
    ['month', 'grouped'],
    ['month', 'horizontal'],
    ['month', 'vertical'],
  ] as [string, string, string?][]) {
    await openCalendar(page, { users: '1,2,3,901', view, mode, date })
    await expect(page.locator('main [aria-busy=true], main [role=progressbar]')).toHaveCount(0)
    expect(await findings(page), `${view} ${mode} ${date}`).toEqual([])
  }
  const first = page.locator('[data-event] button').first()
  await first.focus()
  await page.keyboard.press('Enter')
  await expect(page.getByRole('dialog').getByRole('button', { name: 'Bearbeiten' })).toBeVisible()
})

test.describe('on a phone', () => {
  test.use({ viewport: { width: 390, height: 844 }, hasTouch: true, isMobile: true })
  test('the calendar opens with the agenda, and keeps its view apart from that of the desk', async ({
    page,
    server,
  }) => {
    const [from, to] = ['2020-03-25T10:00+01:00', '2020-03-25T11:00+01:00'] as const
    await server('put', 'appointment', appointment(90_001, 'Kesselprüfung', from, to))
    await storeSession(page)
    await page.setViewportSize({ width: 1440, height: 900 })
    await openCalendar(page, { users: '1,2', view: 'month' })
    await page.setViewportSize({ width: 390, height: 844 })
    await page.goto('/t-1/more/calendar')
    await expect(page).toHaveURL(/users=1&.*view=agenda/)
    await openCalendar(page, { users: '1,2,3', view: 'week-5' })
    await expect(page.locator('[data-event]', { hasText: 'Kesselprüfung' }), 'with the owner').toContainText('DH')
    await page.setViewportSize({ width: 844, height: 390 })
    await openCalendar(page, { users: '2', view: 'agenda' })
    await page.setViewportSize({ width: 1440, height: 900 })
    await page.goto('/t-1/more/calendar')
    await expect(page).toHaveURL(/users=1%2C2&.*view=month/)
  })

  test('the arrow leads home, even after a step back has closed a menu', async ({ page }) => {
    await signIn(page, undefined, '/t-1/home')
    await page.getByRole('link', { name: 'Kalender', exact: true }).tap()
    await page.getByRole('button', { name: 'Optionen' }).tap()
    const month = page.getByRole('button', { name: 'Monat', exact: true })
    await expect(month).toBeVisible()
    await page.goBack()
    await expect(month).toBeHidden()
    await page.getByRole('button', { name: 'Zurück' }).first().tap()
    await expect(page).toHaveURL(/home/)
  })

  test('the user sees their day and selects users and options', async ({ page }) => {
    await storeSession(page)
    await openCalendar(page, { users: '1,2,3', view: 'agenda' })
    await expect.poll(() => smallTargets(page)).toEqual([])
    expect(await findings(page)).toEqual([])
    await page.getByRole('button', { name: 'Donnerstag, 26. März' }).tap()
    await expect(page).toHaveURL(/date=2020-03-26/)
    await page.getByRole('button', { name: 'Termin anlegen' }).tap()
    await expect(page.getByRole('textbox', { name: /^Beginn/ }).first()).toHaveValue('26.03.2020')
    await page.goBack()
    await page.getByRole('button', { name: 'Heute' }).tap()
    await expect(page, 'not the Monday of this week').toHaveURL(new RegExp(`date=${today()}`))
    await page.getByRole('button', { name: '+2' }).tap()
    await page.getByRole('button', { name: 'Entfernen' }).first().tap()
    await page.getByRole('button', { name: 'Auswahl speichern' }).tap()
    await page.getByLabel('Name').fill('Werkstatt')
    await page.getByRole('button', { name: 'Speichern', exact: true }).tap()
    // The menus do not cover the chosen view.
    await page.getByRole('button', { name: 'Werkstatt' }).tap()
    await expect(page.getByRole('dialog')).toHaveCount(0)
    await page.getByRole('button', { name: 'Optionen' }).tap()
    await page.getByRole('button', { name: 'Monat', exact: true }).tap()
    await expect(page).toHaveURL(/view=month/)
    await expect(page.getByRole('dialog')).toHaveCount(0)
    const busyDay = page.locator('[data-day]:has(li)').first()
    await busyDay.tap()
    await expect(page.getByRole('heading', { name: /^(\w+tag|Mittwoch), / }), 'lists the day').toBeVisible()
    await page.goBack()
    await page.setViewportSize({ width: 844, height: 390 })
    await busyDay.scrollIntoViewIfNeeded()
    const isCutOff = () => busyDay.evaluate((day) => day.scrollHeight > day.clientHeight)
    await expect.poll(isCutOff, 'the month scrolls in landscape').toBe(false)
  })

  test('the title of an appointment covers the text that scrolls behind it', async ({ page, server }) => {
    const [from, to] = ['2026-03-25T08:00+01:00', '2026-03-25T12:00+01:00'] as const
    await server('put', 'appointment', appointment(90_001, 'Abnahme', from, to, { privat: true }))
    await storeSession(page)
    await openCalendar(page, { users: '1,2', view: 'day', date: '2026-03-25' })
    const uncovered = await card(page, 'Abnahme')
      .locator('strong')
      .evaluate((title: HTMLElement) => {
        const card = title.parentElement!
        const { paddingLeft, paddingRight } = getComputedStyle(card)
        return card.clientWidth - Number.parseFloat(paddingLeft) - Number.parseFloat(paddingRight) - title.offsetWidth
      })
    expect(Math.round(uncovered)).toBe(0)
  })

  test('a tap on a free hour opens the small form and does not reach the fields that appear below the finger', async ({
    page,
  }) => {
    await storeSession(page)
    await openCalendar(page, { users: '1', view: 'day' })
    const field = (name: string) => page.getByRole('textbox', { name, exact: true })
    await page.getByText('14:00', { exact: true }).waitFor()
    await page.touchscreen.tap(200, 300)
    const { x, y } = (await field('Ende').boundingBox())!
    await page.getByRole('button', { name: 'Abbrechen' }).tap()
    await expect(page.locator('[role=dialog]')).toHaveCount(0)
    await page.touchscreen.tap(x + 100, y + 10)
    await expect(field('Betreff')).toBeFocused()
  })
})
