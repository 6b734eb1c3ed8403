import type { Locator, Page } from '@playwright/test'
import { expect, findings, sentBy, shifts, signIn, storeSession, test } from './support.ts'

test.use({ timezoneId: 'Europe/Berlin', viewport: { width: 1440, height: 900 } })
// The sandbox uses the time zone of its process.
const { TZ } = process.env
test.beforeAll(() => void (process.env.TZ = 'Europe/Berlin'))
test.afterAll(() => void (process.env.TZ = TZ ?? 'UTC'))

const header = (page: Page) => page.getByRole('banner').first()
const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name })
const today = () => new Intl.DateTimeFormat('en-CA', { timeZone: 'Europe/Berlin' }).format(new Date())

/** An appointment of the demo user today, in local time. */
function appointment(titel: string, from: string, to: string) {
  const moment = (time: string) => {
    const utc = new Date(`${today()}T${time}Z`)
    const shown = new Intl.DateTimeFormat('en-GB', { timeZone: 'Europe/Berlin', hour: '2-digit', hourCycle: 'h23' })
    return new Date(utc.getTime() - (Number(shown.format(utc)) - utc.getUTCHours()) * 36e5).toISOString()
  }
  return {
    code: 90_001,
    titel,
    datumVon: moment(from),
    datumBis: moment(to),
    benutzerCode: 1,
    parentCode: 0,
    projektCode: 2,
  }
}

async function openProjectTimes(page: Page) {
  await page.goto('/t-1/more/timetracking')
  await page.getByRole('tab', { name: 'Projektzeit' }).click()
  await expect(page.getByText(/Min\. erfasst/)).toBeVisible()
}

/** The sum of the listed times in minutes. */
async function sumOfRows(page: Page) {
  const times = await page
    .locator('li:not([data-proposed])')
    .getByText(/^\d\d:\d\d/)
    .allInnerTexts()
  return times.reduce((sum, text) => {
    const [first, last] = text.match(/\d\d:\d\d/g)!.map((time) => Number(time.slice(0, 2)) * 60 + Number(time.slice(3)))
    return sum + (last === undefined ? first! : last - first!)
  }, 0)
}

test('a working day: the user checks in, takes a break, books the times suggested by the calendar, and checks out', async ({
  page,
  context,
  server,
}) => {
  // Removes the demo user's first stamp of today.
  await server('remove', 'userPresenceTimeInfoItem', 1)
  await server('put', 'appointment', appointment('Abnahme in Halle 4', '10:00', '11:30'))
  await storeSession(page)
  await page.goto('/t-1/more/timetracking')
  await expect(page.getByText('Noch nicht begonnen')).toHaveCount(2)
  const elsewhere = await context.newPage()
  await elsewhere.goto('/t-1/customers')

  // A double click asks only once and creates only one stamp.
  await button(page, 'Kommen').last().dblclick()
  await expect(page.getByRole('dialog')).toContainText('Wann haben Sie begonnen?')
  await button(page, 'Übernehmen').click()
  await expect(page.getByText(/^Anwesend seit \d\d:\d\d Uhr$/)).toHaveCount(2)
  await expect(header(elsewhere)).toContainText('Anwesend seit')

  await button(page, 'Pause').last().dblclick()
  await expect(page.getByText('In der Pause')).toHaveCount(2)
  await button(page, 'Pause beenden').last().click()
  await expect(header(page)).toContainText('Anwesend seit')

  await page.getByRole('tab', { name: 'Projektzeit' }).click()
  const appointments = page.getByLabel('Termine anzeigen')
  await appointments.check()
  const proposed = page.locator('li[data-proposed]').filter({ hasText: 'Abnahme in Halle 4' })
  await proposed.getByRole('button', { name: 'Vorschläge ausblenden' }).click()
  await expect(proposed).toHaveCount(0)
  await appointments.uncheck()
  await appointments.check()
  await button(page, 'Abnahme in Halle 4').click()
  const form = page.getByRole('dialog', { name: 'Projektzeit' })
  await expect(form.getByLabel('Nettozeit')).toHaveValue('01:30')
  await form.getByRole('button', { name: 'Speichern' }).click()
  await expect(form).toBeHidden()
  await expect(button(page, /10:00 . 11:30 Abnahme in Halle 4/)).toBeVisible()
  await expect(page.locator('li[data-proposed]').filter({ hasText: 'Abnahme in Halle 4' })).toHaveCount(0)
  await expect(page.getByText('4 Std. 0 Min. erfasst')).toBeVisible()

  // The time was booked by mistake. After it is deleted, the appointment is suggested again.
  await button(page, 'Abnahme in Halle 4').click()
  await form.getByRole('button', { name: 'Weitere Optionen' }).click()
  await page.getByRole('menuitem', { name: 'Löschen' }).click()
  await button(page, 'Löschen').click()
  await page.locator('li[data-proposed]').filter({ hasText: 'Abnahme in Halle 4' }).getByRole('button').first().click()
  await form.getByRole('button', { name: 'Speichern' }).click()
  await expect(page.getByText('4 Std. 0 Min. erfasst')).toBeVisible()
  await page.reload()
  await page.getByRole('tab', { name: 'Projektzeit' }).click()
  await expect(page.getByText('4 Std. 0 Min. erfasst')).toBeVisible()
  await expect(page.getByLabel('Termine anzeigen')).toBeChecked()
  await expect(page.locator('li[data-proposed]').filter({ hasText: 'Abnahme in Halle 4' })).toHaveCount(0)
  expect(await sumOfRows(page), 'the sum matches the listed times').toBe(240)

  await header(page).getByRole('button', { name: 'Gehen' }).click()
  const dialog = page.getByRole('dialog')
  // The time can be typed at once.
  await page.keyboard.type('0000')
  await expect(dialog.getByRole('alert')).toContainText('Das früheste Ende ist')
  await expect(button(page, 'Übernehmen')).toBeDisabled()
  await page.keyboard.press('Escape')
  await header(page).getByRole('button', { name: 'Gehen' }).click()
  await page.keyboard.press('Enter')
  await expect(header(page)).toContainText('Feierabend')
})

test.describe('refused by the server', () => {
  test.use({ expectedErrors: [/GraphQL error/] })
  test("the times of another user are not shown under a colleague's name", async ({ page, server }) => {
    await storeSession(page)
    await openProjectTimes(page)
    await expect(page.getByText('2 Std. 30 Min. erfasst')).toBeVisible()
    await server('fault', { on: 'getTimeTrackingOverview', code: 'USER_RIGHTS', times: 9 })
    await button(page, /^Mitarbeiter/).click()
    await page.getByRole('option', { selected: false }).first().click()
    await expect(page.getByRole('alert').filter({ hasText: 'konnte nicht geladen werden' })).toBeVisible()
    await expect(page.getByText(/Min\. erfasst/)).toHaveCount(0)
  })

  test('times for three users can be booked together, and the failed ones stay in the form', async ({
    page,
    server,
  }) => {
    await storeSession(page)
    await openProjectTimes(page)
    // The form waits for the name that was typed before it.
    await server('fault', { on: 'getBenutzer', delay: 700, times: 9 })
    await button(page, /^Mitarbeiter/).click()
    await page.keyboard.type('Richter Georg')
    await page.keyboard.press('Enter')
    await button(page, 'Projektzeit hinzufügen').last().click()
    await page.keyboard.type('0130')
    const form = page.getByRole('dialog', { name: 'Projektzeit' })
    await expect(form.getByText('Georg Richter')).toBeVisible()
    await expect(form.getByLabel('Nettozeit')).toHaveValue('01:30')

    await form.getByRole('button', { name: 'Speichern' }).click()
    await expect(form.getByText('Bitte wählen Sie ein Projekt.')).toBeVisible()
    await form.getByRole('button', { name: /^Projekt/ }).click()
    await page.getByRole('option').first().click()
    await form.getByRole('button', { name: /^Mitarbeiter/ }).click()
    for (const index of [0, 1]) await page.getByRole('option', { selected: false }).nth(index).click()
    await page.keyboard.press('Escape')
    await expect(form.getByRole('button', { name: /^Entfernen/ })).toHaveCount(3)

    await server('fault', { on: 'upsertZeiterfassung', code: 'TimeTracking_EditNotAllowed' })
    await form.getByRole('button', { name: 'Speichern' }).click()
    await expect(form.getByRole('button', { name: /^Entfernen/ })).toHaveCount(1)
    await form.getByRole('button', { name: 'Speichern' }).click()
    await expect(form).toBeHidden()
  })
})

for (const customer of ['hidden', 'shown'])
  test(`a wrong project can be replaced, and an internal one leaves no customer, whose field is ${customer}`, async ({
    page,
    server,
  }) => {
    const name = 'project time tracking show customer'
    await server('put', 'setting', { name, settingType: 'GLOBAL', value: String(customer === 'shown') })
    await server('put', 'project', { code: 5, name: 'Betriebsversammlung', kundenCode: 0 })
    await storeSession(page)
    await openProjectTimes(page)
    await button(page, 'Projektzeit hinzufügen').last().click()
    const form = page.getByRole('dialog', { name: 'Projektzeit' })
    await page.keyboard.type('0130')
    const project = form.getByRole('button', { name: /^Projekt/ })
    for (const wanted of [/P10101/, /P10066/, /Betriebsversammlung/]) {
      await project.click()
      await page.keyboard.type(wanted.source)
      await page.getByRole('option', { name: wanted }).click()
      await expect(project).toHaveAccessibleName(wanted)
    }
    const sent = sentBy(page, 'upsertZeiterfassung')
    await form.getByRole('button', { name: 'Speichern' }).click()
    expect((await sent).input).toMatchObject({ projectCode: 5, sDObjMemberCode: 0 })
  })

test('hours for a ticket without a project stay with its customer, whose projects are offered first', async ({
  page,
  server,
}) => {
  const owner = { sDObjType: 'KUNDE', sDObjMemberCode: 119 }
  await server('put', 'ticket', { iD: 9300, nummer: 9300, titel: 'Pumpe verliert Öl', ...owner })
  await storeSession(page)
  await page.goto('/t-1/more/entity/ticket/details/9300')
  await button(page, 'Projektzeit erfassen').click()
  const form = page.getByRole('dialog', { name: 'Projektzeit' })
  await form.getByRole('textbox', { name: 'Nettozeit' }).click()
  await page.keyboard.type('0130')
  await form.getByRole('button', { name: /^Projekt/ }).click()
  await page.keyboard.type('Umbau')
  await expect(page.getByRole('option').first()).toContainText('P10274')
  await page.keyboard.press('Enter')
  const sent = sentBy(page, 'upsertZeiterfassung')
  await form.getByRole('button', { name: 'Speichern' }).click()
  expect((await sent).input).toMatchObject({ projectCode: 274, sDObjMemberCode: 119, ticketNumber: 9300 })
})

test('the ticket of stored hours can be replaced by that of another project', async ({ page, server }) => {
  const name = 'project time tracking show ticket'
  await server('put', 'setting', { name, settingType: 'GLOBAL', value: 'true' })
  await storeSession(page)
  await openProjectTimes(page)
  await button(page, 'Projektzeit hinzufügen').last().click()
  const form = page.getByRole('dialog', { name: 'Projektzeit' })
  await page.keyboard.type('0130')
  const choose = async (number: string) => {
    await form.getByRole('button', { name: /^Ticket/ }).click()
    await page.keyboard.type(number)
    await page.getByRole('option', { name: number }).click()
    await expect(form.getByRole('button', { name: /^Ticket/ })).toHaveAccessibleName(new RegExp(number))
  }
  await choose('1488')
  await form.getByRole('textbox', { name: 'Kommentar' }).fill('Störung')
  await form.getByRole('button', { name: 'Speichern' }).click()
  await page.getByText('Störung').click()
  await choose('1500')
  const sent = sentBy(page, 'upsertZeiterfassung')
  await form.getByRole('button', { name: 'Speichern' }).click()
  expect((await sent).input).toMatchObject({ projectCode: 215, sDObjMemberCode: 299, ticketNumber: 1500 })
})

test('the activity of new hours stays when their project is chosen after it', async ({ page, server }) => {
  const name = 'project time tracking show service item'
  await server('put', 'setting', { name, settingType: 'GLOBAL', value: 'true' })
  await storeSession(page)
  await openProjectTimes(page)
  await button(page, 'Projektzeit hinzufügen').last().click()
  const form = page.getByRole('dialog', { name: 'Projektzeit' })
  await page.keyboard.type('0130')
  for (const field of [/^Tätigkeit/, /^Projekt/]) {
    await form.getByRole('button', { name: field }).click()
    await page.getByRole('option').first().click()
  }
  const sent = sentBy(page, 'upsertZeiterfassung')
  await form.getByRole('button', { name: 'Speichern' }).click()
  expect((await sent).input.taetigkeitCode).toBeGreaterThan(0)
})

test('hours can be typed while their ticket is being saved', async ({ page }) => {
  await signIn(page)
  await page.goto('/t-1/more/entity/ticket')
  await page.getByText('Öl unter dem Aggregat').first().dblclick()
  await page.getByRole('dialog').getByRole('textbox', { name: 'Titel' }).fill('Öl unter der Presse')
  await button(page, 'Projektzeit erfassen').click()
  await page.keyboard.type('1:45')
  await expect(page.getByLabel('Nettozeit')).toHaveValue('01:45')
})

test('typed hours replace the proposed times, also as a period', async ({ page }) => {
  await storeSession(page)
  await openProjectTimes(page)
  await button(page, 'Projektzeit hinzufügen').last().click()
  const form = page.getByRole('dialog', { name: 'Projektzeit' })
  await form.getByLabel('Beginn und Ende angeben').check()
  const start = form.getByRole('textbox', { name: 'Beginn' })
  await start.focus()
  for (const keys of ['8', 'Tab', '1', '2', 'Tab']) await page.keyboard.press(keys)
  await expect(form.getByLabel('Nettozeit')).toHaveValue('04:00')
  await start.focus()
  await page.keyboard.type('13-16')
  await page.keyboard.press('Tab')
  await expect(start).toHaveValue('13:00')
  await expect(form.getByLabel('Nettozeit')).toHaveValue('03:00')
})

test('a night keeps its start, and the form says how to book it', async ({ page }) => {
  await storeSession(page)
  await openProjectTimes(page)
  await button(page, 'Projektzeit hinzufügen').last().click()
  const form = page.getByRole('dialog', { name: 'Projektzeit' })
  await form.getByLabel('Beginn und Ende angeben').check()
  await form.getByRole('textbox', { name: 'Beginn' }).focus()
  await page.keyboard.type('2200')
  await form.getByRole('textbox', { name: 'Ende' }).focus()
  await page.keyboard.type('0600')
  await form.getByRole('button', { name: 'Speichern' }).click()
  await expect(form.getByText(/^Eine Nacht braucht zwei Einträge/)).toBeVisible()
  await expect(form.getByRole('textbox', { name: 'Beginn' })).toHaveValue('22:00')
})

test('the project step of an appointment is shown if it has no hours left', async ({ page, server }) => {
  await server('put', 'projectProcess', { code: 31, planungsAnzahl: 0, ueberbuchenMoeglich: false })
  const planned = { projektCode: 3, projektPlanungCode: 31 }
  await server('put', 'appointment', { ...appointment('Abnahme in Halle 4', '10:00', '11:30'), ...planned })
  await storeSession(page)
  await openProjectTimes(page)
  await page.getByLabel('Termine anzeigen').check()
  await button(page, 'Abnahme in Halle 4').click()
  const form = page.getByRole('dialog', { name: 'Projektzeit' })
  const step = form.getByRole('button', { name: /^Projektvorgang/ })
  await expect(form.getByRole('button', { name: /^Projekt/ })).toHaveCount(1)
  await expect(step).toHaveCount(0)
  await form.getByRole('button', { name: 'Speichern' }).click()
  await expect(form.getByText('Der Projektvorgang hat kein Budget mehr.')).toBeVisible()
  await step.click()
  await page.getByRole('option', { name: 'Freigabe' }).click()
  await form.getByRole('button', { name: 'Speichern' }).click()
  await expect(form).toBeHidden()
})

test('a template is booked on the shown day', async ({ page }) => {
  await storeSession(page)
  await openProjectTimes(page)
  await page.getByRole('textbox', { name: 'Tag' }).focus()
  await page.keyboard.type('05012026')
  await button(page, 'Vorlagen').click()
  await page.getByRole('region', { name: 'Aufgaben' }).getByRole('button').first().click()
  await expect(page.getByRole('dialog').getByRole('textbox', { name: 'Datum' })).toHaveValue('05.01.2026')
})

test('the header leads from the project times to the working time', async ({ page }) => {
  await storeSession(page)
  await openProjectTimes(page)
  await header(page).getByRole('link', { name: 'Anwesend seit' }).click()
  await expect(page.getByRole('tab', { name: 'Arbeitszeit' })).toHaveAttribute('aria-selected', 'true')
})

test('the times of a day and their settings are accessible', async ({ page }) => {
  await signIn(page, undefined, '/t-1/more/timetracking')
  await expect(page.getByText(/^Anwesend seit/)).toHaveCount(2)
  expect(await findings(page)).toEqual([])
  await openProjectTimes(page)
  expect(await findings(page)).toEqual([])
  await button(page, 'Vorlagen').click()
  await expect(page.getByRole('region', { name: 'Aufgaben' }).getByRole('button').first()).toBeVisible()
  expect(await findings(page)).toEqual([])
  await page.getByRole('tab', { name: 'Zeitleiste' }).click()
  await expect(button(page, /Montage|Programmierung|Abstimmung|Fehlersuche/).first()).toBeVisible()
  expect(await findings(page)).toEqual([])
  await button(page, 'Einstellungen').first().click()
  await page.getByLabel('Auftrag: Pflichtfeld').check()
  await expect(page.getByLabel('Auftrag: Anzeige')).toBeChecked()
  expect(await findings(page)).toEqual([])
  await page.keyboard.press('Escape')
  await button(page, 'Projektzeit hinzufügen').last().click()
  await expect(page.getByRole('dialog', { name: 'Projektzeit' }).getByText('Auftrag')).toBeVisible()
  expect(await findings(page)).toEqual([])
})

test('nothing moves while the times of a day, their templates and the calendar load', async ({ page, server }) => {
  await storeSession(page)
  await openProjectTimes(page)
  await button(page, 'Vorlagen').click()
  const tickets = page.getByRole('region', { name: 'Tickets' }).getByRole('button')
  await expect(tickets.first()).toBeAttached()
  for (const on of ['getTimeTrackingOverview', 'getAufgaben']) await server('fault', { on, delay: 1000 })
  await page.reload()
  await expect(page.getByText(/Min\. erfasst/)).toBeVisible()
  await expect(tickets.first()).toBeAttached()
  expect(await shifts(page)).toEqual([])

  await server('fault', { on: 'GetAppointmentStates', delay: 1000 })
  await page.goto('/t-1/more/calendar')
  await expect(page.getByLabel('Vorläufig')).toBeVisible()
  expect(await shifts(page)).toEqual([])
})

test.describe('on a phone', () => {
  test.use({ viewport: { width: 390, height: 844 }, hasTouch: true })
  test('the times of a day, the templates and the projects show their whole names', async ({ page }) => {
    await page.setViewportSize({ width: 360, height: 740 })
    await storeSession(page)
    await openProjectTimes(page)
    const cutTexts = (rows: Locator) =>
      rows.evaluateAll((all) =>
        all
          .flatMap((row) => [...row.querySelectorAll('*')])
          .filter((part) => part.clientWidth && part.scrollWidth > part.clientWidth)
          .map((part) => part.textContent),
      )
    const times = page.getByRole('listitem').filter({ hasText: 'Projekt: ' })
    await expect(times.first()).toBeVisible()
    expect(await cutTexts(times)).toEqual([])

    await button(page, 'Vorlagen').tap()
    const tasks = page.getByRole('region', { name: 'Aufgaben' }).getByRole('button')
    await expect(tasks.first()).toBeVisible()
    expect(await cutTexts(tasks)).toEqual([])

    await page.goBack()
    await button(page, 'Projektzeit hinzufügen').last().tap()
    await page
      .getByRole('dialog')
      .getByRole('button', { name: /^Projekt/ })
      .tap()
    const projects = page.getByRole('option', { name: /Einführung/ })
    await expect(projects.first()).toBeVisible()
    expect(await cutTexts(projects)).toEqual([])
  })
  test('scrolling past an hour in the time picker changes neither other times nor the break', async ({ page }) => {
    await storeSession(page)
    await openProjectTimes(page)
    await button(page, 'Projektzeit hinzufügen').last().tap()
    const form = page.getByRole('dialog', { name: 'Projektzeit' })
    await form.getByLabel('Beginn und Ende angeben').check()
    const choose = async (name: string, ...parts: RegExp[]) => {
      await form.getByRole('textbox', { name }).tap()
      for (const part of parts) await page.getByRole('option', { name: part }).tap()
      await form.getByRole('heading', { name: 'Projektzeit' }).tap()
      await expect(page.getByRole('option')).toHaveCount(0)
    }
    await choose('Beginn', /^0?8 St/, /^0?0 Mi/)
    await choose('Ende', /^12 St/, /^0?0 Mi/)
    await expect(form.getByLabel('Nettozeit')).toHaveValue('04:00')

    await choose('Beginn', /^0?8 St/, /^50 Mi/)
    await choose('Ende', /^0?9 St/, /^30 Mi/)
    await choose('Beginn', /^0?9 St/, /^10 Mi/)
    await expect(form.getByLabel('Nettozeit')).toHaveValue('00:20')

    await form.getByLabel('Pause').pressSequentially('0010')
    await choose('Ende', /^0?9 St/, /^10 Mi/)
    await form.getByLabel('Pause').tap()
    await choose('Ende', /^0?9 St/, /^30 Mi/)
    await expect(form.getByLabel('Nettozeit')).toHaveValue('00:10')
  })
})
