import type { Page, Request } from '@playwright/test'
import { expect, findings, isHeld, signIn, storeSession, test } from './support.ts'

test.use({ timezoneId: 'Europe/Berlin', viewport: { width: 1440, height: 900 } })
// The sandbox uses the time zone of its process.
const { TZ } = process.env
test.beforeAll(() => void (process.env.TZ = 'Europe/Berlin'))
test.afterAll(() => void (process.env.TZ = TZ ?? 'UTC'))

type Server = Parameters<Parameters<typeof test>[2]>[0]['server']

/** A time on the second Saturday of the previous month, which is no holiday and has no stamps in any year. */
const at = (hour: number, minute = 17) => {
  const now = new Date()
  const first = new Date(now.getFullYear(), now.getMonth() - 1, 1)
  return new Date(first.getFullYear(), first.getMonth(), 14 - first.getDay(), hour, minute).toISOString()
}
const saturday = (page: Page) => page.getByRole('row', { name: /^Sa/ }).nth(1)

/** Stores a start, a break and an end on that Saturday. */
async function work(server: Server, hours = [7, 11, 12, 15], benutzerCode = 1) {
  for (const [index, art] of ['MANUELL', 'PAUSENBEGINN', 'PAUSENENDE', 'TAG_BEENDET'].entries())
    await server('put', 'userPresenceTimeInfoItem', {
      code: 90_001 + index,
      benutzerCode,
      art,
      zeitstempel: at(hours[index]!),
    })
}

async function typeTime(page: Page, label: string, time: string) {
  const field = page.getByRole('textbox', { name: label }).last()
  await field.click()
  await field.press('Home')
  await field.pressSequentially(time.replace(':', ''))
  await page.keyboard.press('Tab')
}

test('the times of a colleague can be edited, deleted and added, and the time card is updated', async ({
  page,
  server,
}) => {
  await work(server, undefined, 2)
  await signIn(page, undefined, '/t-1/more/statistic/timecard')
  await page.getByRole('button', { name: 'Zurück' }).last().click()
  await page.getByRole('button', { name: /^Mitarbeiter/ }).click()
  await page.getByRole('option', { name: 'Georg Richter' }).click()
  const row = saturday(page)
  await row.click()
  expect(await findings(page)).toEqual([])
  await expect(page.locator('[data-error]'), 'nothing is marked as wrong').toHaveCount(0)

  await typeTime(page, 'Ende', '17:45')
  await expect(row).toContainText('17:45')
  await typeTime(page, 'Beginn', '17:50')
  await expect(page.getByText('Nur vor 11:17.')).toBeVisible()
  await typeTime(page, 'Beginn', '06:00')
  await expect(row).toContainText('06:00')

  // Typing only the hour changes the time, too.
  await typeTime(page, 'Beginn', '07')
  await expect(row).toContainText('07:00')

  // The server answers the first change late.
  const calls: string[] = []
  const isChange = (request: Request) => !!request.postData()?.includes('upsertKommtGehtZeitstempel(')
  page.on('request', (request) => isChange(request) && calls.push('sent'))
  page.on('requestfinished', (request) => isChange(request) && calls.push('answered'))
  await server('fault', { on: 'upsertKommtGehtZeitstempel', delay: 1500 })
  await typeTime(page, 'Ende', '17:10')
  await typeTime(page, 'Ende', '17:40')
  await expect(row).toContainText('17:40')
  expect(calls).toEqual(['sent', 'answered', 'sent', 'answered'])

  // Escape restores a typed time, also a half-typed one. An emptied field does not delete the stamp.
  const end = page.getByRole('textbox', { name: 'Ende' }).last()
  for (const keys of ['0300', '03']) {
    await end.click()
    await end.press('Home')
    await end.pressSequentially(keys)
    await end.press('Escape')
    await expect(end).toHaveValue('17:40')
    await expect(end).toBeFocused()
  }
  await end.press('Control+a')
  await end.press('Backspace')
  await end.press('Tab')
  await expect(end).toHaveValue('17:40')

  // A time selected in the picker is sent when the user clicks elsewhere.
  await page.getByRole('textbox', { name: 'Beginn' }).last().click()
  await page.getByRole('option', { name: /^0?5 / }).first().click()
  await page.getByRole('heading', { name: 'Arbeitsstunden' }).click()
  await expect(page.getByRole('option')).toHaveCount(0)
  await expect(row).toContainText('05:00')

  expect(calls).toHaveLength(6)

  await page.getByRole('button', { name: 'Löschen' }).last().click()
  await expect(row).not.toContainText('17:40')
  // A new break begins a minute after the last stamp, but "15" means the full hour.
  const breaks = page.getByRole('textbox', { name: 'Pause' })
  const before = await breaks.count()
  await page.getByRole('button', { name: 'Pause hinzufügen' }).click()
  // The user types at once, before the server has answered.
  await page.keyboard.type('15')
  await expect(breaks).toHaveCount(before + 1)
  await expect(breaks.last()).toBeFocused()
  await expect(breaks.last()).toHaveValue('15:00')
  await page.keyboard.press('Tab')
  await page.getByRole('button', { name: 'Löschen' }).last().click()
  await expect(breaks).toHaveCount(before)
  await page.getByRole('button', { name: 'Ende', exact: true }).click()
  await expect(row).toContainText('13:00')
  await page.getByRole('button', { name: 'Schließen' }).last().click()
  await row.click()
  await expect(page.getByRole('heading', { name: 'Arbeitsstunden' })).toBeVisible()
})

test('a break is moved past its end, which the user types next', async ({ page, server }) => {
  await work(server, [1, 2, 3, 4])
  await signIn(page)
  await page.goto('/t-1/more/statistic/timecard')
  await page.getByRole('button', { name: 'Zurück' }).last().click()
  const row = page.getByRole('row', { name: /01:17 - 04:17/ })
  await row.click()
  const start = page.getByRole('textbox', { name: 'Pause' }).first()
  await start.click()
  await start.press('Home')
  await start.pressSequentially('0325')
  await page.keyboard.press('Tab')
  await expect(page.getByText('Nur vor 03:17.')).toBeVisible()
  await page.keyboard.type('0405')
  await page.keyboard.press('Tab')
  await expect(row, 'both times are stored').toContainText('00:40')
  await expect(start).toHaveValue('03:25')
  await expect.poll(() => isHeld(page)).toBe(false)
})

test.describe('if the server refuses a typed time', () => {
  test.use({ expectedErrors: [/503/] })

  test('the time stays with its day, and a reload asks before it is lost', async ({ page, server }) => {
    await work(server)
    await signIn(page, undefined, '/t-1/more/statistic/timecard')
    await page.getByRole('button', { name: 'Zurück' }).last().click()
    const row = saturday(page)
    await row.click()
    const end = page.getByRole('textbox', { name: 'Ende' }).last()
    await end.click()
    await end.press('Home')
    await end.pressSequentially('1745')
    expect(await isHeld(page)).toBe(true)

    await server('fault', { on: 'upsertKommtGehtZeitstempel', status: 503, times: 9 })
    await page.getByRole('row', { name: /^So/ }).first().click()
    await expect(page.getByRole('alert').first()).toBeVisible({ timeout: 30_000 })
    expect(await isHeld(page)).toBe(true)
    const waiting = page.getByText(/^Noch nicht gespeichert: „.* Ende: 17:45“ \| Wartet auf den Server$/)
    await expect(waiting, 'its field is not shown').toBeVisible()
    await row.click()
    await expect(end).toHaveValue('17:45')
    await expect(waiting).toBeHidden()
    await end.click()
    await end.press('Home')
    await end.pressSequentially('1900')
    await end.press('Escape')
    await expect(end, 'Escape only restores the time before').toHaveValue('17:45')

    await server('clearFaults')
    await end.click()
    await page.keyboard.press('Tab')
    await expect(row).toContainText('17:45')
    expect(await isHeld(page)).toBe(false)

    await server('fault', { on: 'GetTimeCard', delay: 3000 })
    await typeTime(page, 'Ende', '17:50')
    await expect.poll(() => isHeld(page)).toBe(false)
    await end.click()
    for (const time of ['1855', '1750']) {
      await end.press('Home')
      await end.pressSequentially(time)
    }
    await page.keyboard.press('Tab')
    await expect(row).toContainText('17:50')
    expect(await isHeld(page), 'another time and back is no change').toBe(false)
  })
})

test.describe('if the stamp of a typed time changes unseen', () => {
  test.use({ expectedErrors: [/504|GraphQL error/] })

  test('a stored time whose answer was lost is not asked about, also in another month', async ({ page, server }) => {
    await work(server)
    await signIn(page, undefined, '/t-1/more/statistic/timecard')
    const previous = page.getByRole('button', { name: 'Zurück' }).last()
    await previous.click()
    await saturday(page).click()
    await server('fault', { on: 'upsertKommtGehtZeitstempel', lost: true })
    await typeTime(page, 'Ende', '17:45')
    await previous.click()
    await expect(page.getByRole('alert').first()).toBeVisible()
    await expect.poll(() => isHeld(page)).toBe(false)
  })

  test('a stamp that was added without an answer appears, so that it is not added again', async ({ page, server }) => {
    let isAway = false
    await page.routeWebSocket(/graphql/, (socket) => void (isAway ? socket.close() : socket.connectToServer()))
    await work(server)
    await signIn(page, undefined, '/t-1/more/statistic/timecard')
    await page.getByRole('button', { name: 'Zurück' }).last().click()
    await saturday(page).click()
    await page.getByRole('button', { name: 'Löschen' }).last().click()
    const end = page.getByRole('button', { name: 'Ende', exact: true })
    await expect(end).toBeEnabled()
    isAway = true
    await server('dropSockets')
    await server('fault', { on: 'setUserPresenceTimestamp', lost: true })
    await end.click()
    await expect(page.getByRole('button', { name: 'Zeit hinzufügen' })).toBeVisible()
  })

  test('the time of a deleted stamp is shown to be copied, and creates no stamp', async ({ page, server }) => {
    let isAway = false
    await page.routeWebSocket(/graphql/, (socket) => void (isAway ? socket.close() : socket.connectToServer()))
    await server('put', 'userPresenceTimeInfoItem', {
      code: 90_001,
      benutzerCode: 1,
      art: 'MANUELL',
      zeitstempel: at(3),
    })
    await signIn(page, undefined, '/t-1/more/statistic/timecard')
    await page.getByRole('button', { name: 'Zurück' }).last().click()
    const row = page.getByRole('row', { name: /03:17 -/ })
    await row.click()
    isAway = true
    await server('dropSockets')
    await server('remove', 'userPresenceTimeInfoItem', 90_001)
    await typeTime(page, 'Beginn', '03:30')
    await expect(page.getByRole('alert').filter({ hasText: 'gibt es nicht mehr' })).toContainText('Beginn: 03:30')
    await expect(row).toHaveCount(0)
    expect(await isHeld(page)).toBe(false)
  })
})

test('without live changes, a click shows the stamps of another device', async ({ page, server }) => {
  await page.routeWebSocket(/graphql/, (socket) => void socket.close())
  const stamp = { code: 90_001, benutzerCode: 1, art: 'MANUELL', zeitstempel: at(7) }
  await server('put', 'userPresenceTimeInfoItem', stamp)
  await signIn(page, undefined, '/t-1/more/statistic/timecard')
  await page.getByRole('button', { name: 'Zurück' }).last().click()
  await saturday(page).click()
  await server('put', 'userPresenceTimeInfoItem', { ...stamp, code: 90_002, art: 'PAUSENBEGINN', zeitstempel: at(9) })
  await page.getByRole('button', { name: 'Pause hinzufügen' }).click()
  await expect(page.getByRole('button', { name: 'Pause beenden' })).toBeVisible()
  await expect(page.getByRole('textbox', { name: 'Pause' })).toHaveValue('09:17')
})

test("a typed time does not replace somebody else's correction unseen", async ({ page, server }) => {
  const stamp = { code: 90_001, benutzerCode: 1, art: 'MANUELL' }
  await server('put', 'userPresenceTimeInfoItem', { ...stamp, zeitstempel: at(3) })
  await signIn(page, undefined, '/t-1/more/statistic/timecard')
  await page.getByRole('button', { name: 'Zurück' }).last().click()
  await page.getByRole('row', { name: /03:17 -/ }).click()
  const start = page.getByRole('textbox', { name: 'Beginn' })
  await start.click()
  await start.press('Home')
  await start.pressSequentially('0330')
  await server('put', 'userPresenceTimeInfoItem', { ...stamp, zeitstempel: at(2) })
  await expect(page.getByRole('row', { name: /02:17 -/ })).toBeVisible()
  await page.keyboard.press('Tab')
  await expect(page.getByText('02:17 | Dieser Datensatz wurde gerade')).toBeVisible()
  await expect(start).toHaveValue('03:30')
  await start.click()
  await page.keyboard.press('Tab')
  await expect(page.getByRole('row', { name: /03:30 -/ })).toBeVisible()
  await expect.poll(() => isHeld(page)).toBe(false)
})

test.describe('if a typed time must wait', () => {
  test.use({ expectedErrors: [/ERR_INTERNET_DISCONNECTED|Failed to fetch/] })

  test("it does not replace a colleague's correction unseen, and is sent when the connection is back", async ({
    page,
    server,
  }) => {
    const end = { code: 90_002, benutzerCode: 1, art: 'TAG_BEENDET' }
    await server('put', 'userPresenceTimeInfoItem', { ...end, code: 90_001, art: 'MANUELL', zeitstempel: at(1) })
    await server('put', 'userPresenceTimeInfoItem', { ...end, zeitstempel: at(3) })
    await signIn(page, undefined, '/t-1/more/statistic/timecard')
    await page.getByRole('button', { name: 'Zurück' }).last().click()
    const row = (times: string) => page.getByRole('row', { name: new RegExp(times) })
    await row('01:17 - 03:17').click()

    // The end is sent after the server has answered the start.
    await server('fault', { on: 'upsertKommtGehtZeitstempel', delay: 2500 })
    await typeTime(page, 'Beginn', '01:30')
    await typeTime(page, 'Ende', '03:30')
    await server('put', 'userPresenceTimeInfoItem', { ...end, zeitstempel: at(2) })
    await expect(page.getByText('02:17 | Dieser Datensatz wurde gerade')).toBeVisible()
    await expect(row('01:30 - 02:17')).toBeVisible()
    const field = page.getByRole('textbox', { name: 'Ende' })
    await expect(field).toHaveValue('03:30')
    await field.click()
    await page.keyboard.press('Tab')
    await expect(row('01:30 - 03:30')).toBeVisible()

    await page.context().setOffline(true)
    await typeTime(page, 'Ende', '03:40')
    await expect(page.getByText('Wartet auf den Server')).toBeVisible()
    await page.context().setOffline(false)
    await expect(row('01:30 - 03:40')).toBeVisible()
    await expect.poll(() => isHeld(page)).toBe(false)
  })
})

test('the details of a day are beside its row, and half a day of vacation shows the work of the other half', async ({
  page,
  server,
}) => {
  await work(server)
  await signIn(page, undefined, '/t-1/more/timetracking')
  await page.getByRole('tab', { name: 'Arbeitszeit' }).click()
  // The page has room for all columns.
  await expect(page.getByRole('columnheader', { name: 'Abweichung' })).toBeInViewport({ ratio: 1 })
  await page.getByRole('button', { name: 'Zurück' }).last().click()
  const row = page.getByRole('row', { name: /^\S+ 28\./ })
  await row.click()
  const heading = page.getByRole('heading', { name: 'Arbeitsstunden' })
  await expect(heading).toBeInViewport()
  const distance = async () => Math.abs((await heading.boundingBox())!.y - (await row.boundingBox())!.y)
  expect(await distance()).toBeLessThan(400)

  await server('put', 'vacation', {
    code: 90_001,
    benutzerCode: 1,
    datum: `${at(12).slice(0, 10)}T00:00:00.000Z`,
    menge: 0.5,
    vacationDayPosition: 'HALBTAGS_NACHMITTAG',
  })
  await page.reload()
  await page.getByRole('button', { name: 'Zurück' }).last().click()
  await expect(saturday(page)).toContainText(/Urlaubstag.*07:17 - 15:17/)
})

test('the forgotten end of a night shift is entered on the day on which it began', async ({ page, server }) => {
  const stamp = { code: 90_001, benutzerCode: 1, art: 'MANUELL', zeitstempel: at(22, 0) }
  await server('put', 'userPresenceTimeInfoItem', stamp)
  await signIn(page, undefined, '/t-1/more/statistic/timecard')
  await page.getByRole('button', { name: 'Zurück' }).last().click()
  const row = page.getByRole('row', { name: /22:00 -/ })
  await row.click()
  await page.getByRole('button', { name: 'Ende', exact: true }).click()
  await expect(row).toContainText('23:59')
  await typeTime(page, 'Ende', '06:00')
  await expect(row).toContainText('22:00 - 06:00')

  // With a break after midnight, the end is proposed on the next day.
  await page.getByRole('button', { name: 'Löschen' }).click()
  await page.getByRole('button', { name: 'Pause hinzufügen' }).click()
  const reloaded = page.waitForResponse((response) => !!response.request().postData()?.includes('GetTimeCard'))
  await typeTime(page, 'Pause', '02:00')
  await reloaded
  await page.getByRole('button', { name: 'Pause beenden' }).click()
  await expect(page.getByRole('textbox', { name: 'Ende (So)' })).toHaveValue('02:01')
  await page.getByRole('button', { name: 'Ende', exact: true }).click()
  await expect(row).toContainText('22:00 - 06:00')
})

test('a closed month is read-only, and a user without rights sees the reason', async ({ page }) => {
  await signIn(page, undefined, '/t-1/more/statistic/timecard')
  for (const _ of [1, 2]) await page.getByRole('button', { name: 'Zurück' }).last().click()
  await page.getByRole('row').nth(10).click()
  await expect(page.getByText('Dieser Monat ist abgeschlossen.')).toBeVisible()
  await expect(page.getByRole('button', { name: 'Zeit hinzufügen' })).toBeDisabled()
})

test.describe('on a phone', () => {
  test.use({ viewport: { width: 390, height: 844 }, hasTouch: true })
  test('a selected time is sent when the user taps elsewhere or goes back', async ({ page, server }) => {
    await work(server)
    await storeSession(page)
    await page.goto('/t-1/more/statistic/timecard')
    await page.getByRole('button', { name: 'Zurück' }).last().tap()
    const row = saturday(page)
    await row.tap()
    const choose = async (hour: string) => {
      await page.getByRole('textbox', { name: 'Beginn' }).last().tap()
      await page
        .getByRole('option', { name: new RegExp(`^0?${hour} `) })
        .first()
        .tap()
    }
    await choose('5')
    await page.getByRole('heading', { name: 'Arbeitsstunden' }).tap()
    await expect(page.getByRole('option')).toHaveCount(0)
    await choose('4')
    await page.goBack()
    await expect(page.getByRole('option')).toHaveCount(0)
    await page.goBack()
    await expect(row).toContainText('04:17 -')
  })
})
