/*
 * Drives the appointment list, the calendar and the appointment forms in a browser and checks what
 * users see, plus what some requests contain. Each test signs in or stores a session, opens a page
 * directly or through openList or openDay, and works with it through small helpers for fields,
 * rows and saving. Most of the waiting is done by retrying assertions, so their order matters:
 * they show that a form has closed or a row has arrived before the next step relies on it.
 * Listeners for requests are set up before the click that sends them. Some tests change data on
 * the server behind the open page, or delay or lose its answer.
 */
import type { Browser, Page } from '@playwright/test'
import { expect, findings, noticeChange, sentBy, signIn, storeSession, test } from './support.ts'

// The browser and the server must use the time zone of the office, because whole days start at midnight there.
test.use({ timezoneId: 'Europe/Berlin' })
/**
 * Read while the file loads, before beforeAll replaces the value, so that afterAll can put it
 * back.
 */
const { TZ } = process.env
test.beforeAll(() => void (process.env.TZ = 'Europe/Berlin'))
// Assigning undefined to an environment variable would store the text "undefined", so a zone that
// was not set becomes UTC.
test.afterAll(() => void (process.env.TZ = TZ ?? 'UTC'))

const LIST = '/t-1/more/entity/appointment'
/**
 * The exact match is needed because "Beginn" is also part of "Uhrzeit: Beginn", and a locator that
 * finds two fields fails when it is used.
 */
const field = (page: Page, name: string) => page.getByRole('textbox', { name, exact: true })
const save = (page: Page) => page.getByRole('button', { name: 'Speichern' }).click()
/**
 * Matches a part of the row's name, so the title of an appointment also finds its copy with
 * "(Kopie)" at the end. The counts below build on this.
 */
const row = (page: Page, title: string) => page.getByRole('row', { name: title })

/** Types a date and a time digit by digit. */
async function type(page: Page, box: 'Beginn' | 'Ende', date: string, time?: string) {
  // The keyboard types into whatever has the focus, so each field is focused first. Unlike fill,
  // this sends the single key presses that the date field has to interpret.
  await field(page, box).focus()
  await page.keyboard.type(date)
  if (!time) return
  await field(page, `Uhrzeit: ${box}`).focus()
  await page.keyboard.type(time)
}

/**
 * Adds people to those already chosen in the form. A name can match several options, and the first
 * one is taken, so callers should pass a name that is specific enough.
 */
async function invite(page: Page, ...names: string[]) {
  // The lookahead skips a button whose name goes on with "und" after "Teilnehmer". The rest of the
  // name lists the chosen people and therefore varies.
  await page.getByRole('button', { name: /^Teilnehmer (?!und)/ }).click()
  for (const name of names) {
    await page.getByRole('combobox').fill(name)
    await page.getByRole('option', { name }).first().click()
  }
  await page.keyboard.press('Escape')
}

/** Opens the application as another user in another browser. */
async function colleague(browser: Browser, baseURL: string) {
  // A context has its own cookies and storage, so both users can be signed in side by side in the
  // same browser.
  const context = await browser.newContext({
    baseURL,
    timezoneId: 'Europe/Berlin',
    viewport: { width: 1440, height: 900 },
  })
  const page = await context.newPage()
  await storeSession(page, 'kollegin@musterwerk.example')
  return page
}

/**
 * Leaves the list filtered by the title. The title must not match "Projektbesprechung", because
 * the last step waits until that row is absent.
 */
async function openList(page: Page, title: string) {
  await page.goto(LIST)
  await page.getByRole('textbox', { name: 'Schnellsuche' }).fill(title)
  await expect(page.getByRole('row', { name: 'Projektbesprechung' })).toHaveCount(0)
}

// Creates one test for each clock change. On 29.03. the time from 01:30 to 03:30 lasts only one
// hour, and on 25.10. the time from 00:30 to 04:00 lasts four and a half, so calculating with the
// clock times alone would give a wrong length.
for (const [day, from, to] of [
  // The clock change skips the hour after 2:00.
  ['29.03.2026', '01:30', '03:30'],
  // The clock change repeats the hour after 2:00.
  ['25.10.2026', '00:30', '04:00'],
] as const)
  test(`two users plan, move, duplicate and cancel an appointment on ${day}`, async ({ page, browser, baseURL }) => {
    // Triples the time limit, as two users take turns in one test.
    test.slow()
    const title = `Zeitumstellung ${day}`
    await storeSession(page)
    const other = await colleague(browser, baseURL!)
    // Both lists are open before the appointment exists. The colleague's page is not loaded again,
    // so the new row has to reach it by itself.
    for (const one of [page, other]) await openList(one, title)

    await page.getByRole('link', { name: 'Neu', exact: true }).click()
    await field(page, 'Betreff').fill(title)
    await type(page, 'Beginn', day, from)
    await type(page, 'Ende', day, to)
    await invite(page, 'Richter Georg')
    await save(page)

    // The other user changes it to a whole day.
    await row(other, title).dblclick()
    // The colleague must read the same clock times that were typed, which fails if storing or
    // loading shifts them by the skipped or repeated hour.
    await expect(field(other, 'Beginn')).toHaveValue(day)
    await expect(field(other, 'Uhrzeit: Beginn')).toHaveValue(from)
    await expect(field(other, 'Uhrzeit: Ende')).toHaveValue(to)
    // Only Richter Georg was invited above. Huber Daniela has to be an attendee without being
    // chosen.
    await expect(other.getByRole('button', { name: /^Teilnehmer Huber Daniela.*Richter Georg/ })).toBeVisible()
    await other.getByLabel('Ganztägiger Termin').check()
    await save(other)
    // The first user may open the appointment only after this form has closed, or the old times
    // could still be there.
    await expect(other.getByRole('dialog')).toHaveCount(0)

    await row(page, title).dblclick()
    await expect(page.getByLabel('Ganztägiger Termin')).toBeChecked()
    // A whole day starts and ends on the same date in the form. An end shown as the following
    // midnight would give the next day here.
    for (const box of ['Beginn', 'Ende']) await expect(field(page, box)).toHaveValue(day)
    await page.keyboard.press('Escape')
    await expect(page.getByRole('dialog')).toHaveCount(0)

    // Duplicates the appointment, then deletes the original.
    await row(page, title).click()
    await page.getByRole('button', { name: 'Duplizieren' }).click()
    const copy = `${title} (Kopie)`
    await expect(row(other, copy)).toBeVisible()
    // The title is a part of the copy's title, so the count of two covers the original and the
    // copy.
    await expect(row(other, title)).toHaveCount(2)
    // Without the filter, this locator would match both rows and the double click would fail.
    await row(page, title).filter({ hasNotText: '(Kopie)' }).dblclick()
    await page.getByRole('button', { name: 'Weitere Optionen' }).click()
    await page.getByRole('menuitem', { name: 'Löschen' }).click()
    await page.getByRole('dialog', { name: 'Hinweis' }).getByRole('button', { name: 'Löschen' }).click()
    for (const one of [page, other]) {
      // One row is left, and the next line shows that it is the copy. The colleague's list must
      // follow the deletion, too.
      await expect(row(one, title)).toHaveCount(1)
      await expect(row(one, copy)).toBeVisible()
    }
  })

test('an appointment with a customer invites their contact and needs an attendee of the company', async ({ page }) => {
  await signIn(page, undefined, `${LIST}/details/new?template=customer:7`)
  const people = page.getByRole('button', { name: /^Teilnehmer (?!und)/ })
  // The bar after Huber Daniela separates her from a further entry, which is the contact that came
  // with the customer in the address.
  await expect(people).toHaveAccessibleName(/Huber Daniela .+ \| /)
  await field(page, 'Betreff').fill('Besuch')
  // Leaves only the customer's contact, so the first attempt to save has to be refused.
  await page.getByRole('button', { name: 'Entfernen: Huber Daniela', exact: true }).click()
  await expect(people, 'the focus stays in the field').toBeFocused()
  await save(page)
  await expect(page.getByText('Ein Termin braucht mindestens einen Benutzer.').first()).toBeVisible()
  // A resource is enough in place of a user: after it is chosen, the same button saves and the
  // dialog closes.
  await page.getByRole('button', { name: /^Ressourcen/ }).click()
  await page.getByRole('option', { name: 'Hebebühne' }).click()
  await page.keyboard.press('Escape')
  await save(page)
  await expect(page.getByRole('dialog')).toHaveCount(0)
})

test('a deleted user stays an attendee, and an invalid meeting address is not a link', async ({ page }) => {
  await signIn(page, undefined, `${LIST}/details/13`)
  await expect(page.getByRole('button', { name: /^Teilnehmer .*Unbekannt/ })).toBeVisible()
  // Starts listening before the save, because a request that has already left would be missed. The
  // result is awaited after the click.
  const sent = sentBy(page, 'upsertTermin')
  await field(page, 'Betreff').fill('Umbenannt')
  await save(page)
  const { input, relations } = await sent
  // Only the code and the changed title may be sent. Since the attendees are left out, saving
  // cannot drop the one who is shown as "Unbekannt".
  expect(input).toEqual({ code: 13, titel: 'Umbenannt' })
  expect(relations?.teilnehmer).toBeUndefined()

  await page.goto(`${LIST}/details/12`)
  // The form still offers to create a meeting, so it does not treat the stored address as an
  // existing one.
  await expect(page.getByLabel('Teams-Besprechung erstellen')).toBeVisible()
})

test('informing the attendees saves the appointment and keeps the form open', async ({ page }) => {
  await storeSession(page)
  await openList(page, 'Rundgang')
  await page.getByRole('link', { name: 'Neu', exact: true }).click()
  await field(page, 'Betreff').fill('Rundgang')
  // Customers' contacts have this name, too.
  await page.getByRole('button', { name: /^Teilnehmer (?!und)/ }).focus()
  // Typing on the focused button starts the search, and Tab accepts the suggestion. It has to be
  // the user Richter Georg, not a contact with the same first name.
  await page.keyboard.type('Georg')
  await page.keyboard.press('Tab')
  await expect(page.getByRole('button', { name: /^Teilnehmer (?!und).*Richter Georg/ })).toBeVisible()
  await page.getByRole('button', { name: 'E-Mail' }).click()
  await page.getByText('Termin bestätigen').click()
  const mail = page.getByRole('dialog').filter({ hasText: 'Senden' })
  await expect(mail.getByText('kollegin@musterwerk.example')).toBeVisible()
  // The appointment form stays open below the mail, so there are two fields with this name, and
  // the last one belongs to the mail.
  await expect(field(page, 'Betreff').last()).toHaveValue(/^Termin am .* Uhr$/)
  await page.keyboard.press('Escape')

  // The appointment was already stored for the mail. Saving again must update it, so the list may
  // show one row only, and "Rundgang" would also find a second one.
  await field(page, 'Betreff').fill('Rundgang durch die Halle')
  await save(page)
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await expect(row(page, 'Rundgang')).toHaveCount(1)
})

test('an appointment stays as long when its start moves, also if a colleague has moved it meanwhile', async ({
  page,
  server,
}) => {
  // Stores the appointment under a fixed code, so a second call moves it instead of adding
  // another. The day must have one digit because the text already contains the zero before it.
  const moved = (day: number) =>
    server('put', 'appointment', {
      code: 90_001,
      titel: 'Zu zweit',
      datumVon: `2026-05-0${day}T10:00:00.000Z`,
      datumBis: `2026-05-0${day}T11:00:00.000Z`,
      benutzerCode: 1,
      parentCode: 0,
      teilnehmer: [{ code: 900_011, benutzerCode: 1 }],
    })
  await moved(5)
  await signIn(page, undefined, '/t-1/more/calendar?users=1&view=week-5&date=2026-05-05')
  await page.getByRole('button', { name: 'Zu zweit' }).click()
  await page.getByRole('button', { name: 'Bearbeiten' }).click()
  // Reads the three values once and does not wait for them. The end date is therefore awaited
  // before the first call.
  const times = async () =>
    Promise.all(['Uhrzeit: Beginn', 'Ende', 'Uhrzeit: Ende'].map((name) => field(page, name).inputValue()))
  await expect(field(page, 'Ende')).toHaveValue('05.05.2026')
  const [, , end] = await times()
  // The appointment lasts from 10:00 to 11:00 UTC, which is 12:00 to 13:00 in Berlin in May, so
  // hour is 13. Moving the start to 16:00 must give an end of 17:00, and moving it to 09:00 an end
  // of 10:00.
  const hour = Number(end!.slice(0, 2))
  const at = (hours: number) => `${String(hours).padStart(2, '0')}:00`
  await type(page, 'Beginn', '05.05.2026', at(hour + 3))
  // Leaving the field completes the input, and the end is read after that.
  await page.keyboard.press('Tab')
  expect(await times()).toEqual([at(hour + 3), '05.05.2026', at(hour + 4)])
  await type(page, 'Beginn', '05.05.2026', at(hour - 4))
  await page.keyboard.press('Tab')
  expect(await times()).toEqual([at(hour - 4), '05.05.2026', at(hour - 3)])

  // Makes the appointment longer by hand, so the form holds unsaved times when the colleague's
  // move to 6 May arrives.
  await type(page, 'Ende', '05.05.2026', at(hour))
  await moved(6)
  await noticeChange(page)
  await expect(field(page, 'Beginn')).toHaveValue('05.05.2026')
  await save(page)
  // The user's own input wins: the appointment is back on 5 May, although the server had it on 6
  // May before the save.
  await expect(page.locator('[data-day="2026-05-05"]').getByRole('button', { name: 'Zu zweit' })).toBeVisible()
})

test('the reminder can be removed and added again', async ({ page }) => {
  await storeSession(page)
  await openList(page, 'Ohne Wecker')
  await page.getByRole('link', { name: 'Neu', exact: true }).click()
  await field(page, 'Betreff').fill('Ohne Wecker')
  const reminder = field(page, 'Erinnerung')
  await reminder.focus()
  // Emptying the field and leaving it removes the reminder together with its field, which the next
  // line checks.
  for (const key of ['Control+a', 'Backspace', 'Tab']) await page.keyboard.press(key)
  await expect(reminder).toHaveCount(0)
  await save(page)
  await row(page, 'Ohne Wecker').dblclick()
  await page.getByRole('button', { name: 'Erinnerung hinzufügen' }).click()
  // The date depends on the defaults of the new appointment, so only its format is checked.
  await expect(reminder).toHaveValue(/^\d\d\.\d\d\.\d{4}$/)
})

test('the place of an appointment is shown without opening its form', async ({ page, server }) => {
  const [datumVon, datumBis] = ['2026-08-09T08:00:00.000Z', '2026-08-09T09:00:00.000Z']
  const place = { titel: 'Wartung im Keller', ort: 'Heizraum UG' }
  await server('put', 'appointment', { code: 90_001, ...place, datumVon, datumBis, benutzerCode: 1, parentCode: 0 })
  await openDay(page)
  await page.getByText('Wartung im Keller').click()
  await expect(page.getByRole('dialog')).toContainText('Heizraum UG')
  await openList(page, 'Wartung im Keller')
  await row(page, 'Wartung im Keller').click()
  // A single click selects the row without opening the form, and the place has to appear beside
  // the list.
  await expect(page.getByText('Heizraum UG')).toBeVisible()
})

/**
 * Waits for a user's name, so that draw does not measure the position of the hours before the
 * calendar is there.
 */
async function openDay(page: Page) {
  await signIn(page, undefined, '/t-1/more/calendar?users=1,2&date=2026-08-09&view=day&display-mode=horizontal')
  await expect(page.getByText('Georg Richter').last()).toBeVisible()
}
/** Draws an appointment into the calendar, which opens the small form. */
async function draw(page: Page, hour: string) {
  // Uses the label of the hour as the reference: the drag starts 300 pixels to its right and 12
  // below its top edge, and ends 38 pixels further down.
  const line = await page.getByText(hour, { exact: true }).boundingBox()
  await page.mouse.move(line!.x + 300, line!.y + 12)
  await page.mouse.down()
  // The steps produce several mouse moves, as a real drag does, instead of one jump.
  await page.mouse.move(line!.x + 300, line!.y + 50, { steps: 5 })
  await page.mouse.up()
  // The previous form can still be saving below.
  await expect(field(page, 'Betreff').last()).toBeFocused()
}

test('a new appointment in the calendar opens a small form, which can continue in the full form', async ({ page }) => {
  await openDay(page)
  await draw(page, '10:00')
  // No field is chosen here, because draw ends with the focus in "Betreff".
  await page.keyboard.type('Aufmaß')
  // Escape asks before it discards the typed text.
  await page.keyboard.press('Escape')
  // "Fortfahren" returns to the form and keeps the text, which is saved below.
  await page.getByRole('button', { name: 'Fortfahren' }).click()
  await expect(field(page, 'Betreff')).toBeFocused()
  // The keys also save after a click beside the fields.
  await page.getByText('Termin anlegen').click()
  await page.keyboard.press('Control+Enter')
  await page.getByText('Aufmaß').click()
  const preview = page.getByRole('dialog', { name: 'Aufmaß' })
  // The day comes from the address in openDay and the time from the label given to draw, so a
  // press 12 pixels below "10:00" must still count as 10:00.
  await expect(preview).toContainText('09.08.26 10:00')
  await expect(preview).toContainText('Daniela Huber')
  expect(await findings(page)).toEqual([])
  await preview.getByRole('button', { name: 'Duplizieren' }).click()
  await expect(page.getByText('Aufmaß (Kopie)')).toBeVisible()

  await draw(page, '13:00')
  await page.keyboard.type('Abnahme')
  expect(await findings(page)).toEqual([])
  await page.getByRole('button', { name: 'Details bearbeiten' }).click()
  await expect(page.getByRole('heading', { name: /^Termin.*Abnahme/ })).toBeVisible()
  await expect(field(page, 'Beginn')).toHaveValue('09.08.2026')
  // The text from the small form is still unsaved.
  await page.keyboard.press('Escape')
  await page.getByRole('button', { name: 'Fortfahren' }).click()
  await save(page)
  await expect(page.getByText('Abnahme', { exact: true })).toBeVisible()
})

test('the next appointment can be drawn while the last one is being saved', async ({ page, server }) => {
  await openDay(page)
  await draw(page, '10:00')
  await page.keyboard.type('Aufbau')
  // The delay is set after the form has opened and keeps the save pending for two seconds, long
  // enough to draw the next appointment.
  await server('fault', { on: 'upsertTermin', delay: 2000 })
  await page.keyboard.press('Control+Enter')
  await expect(page.getByRole('button', { name: 'Wird gespeichert …' })).toBeVisible()
  await draw(page, '13:00')
  await page.keyboard.type('Abbau der')
  // The first appointment arrives in the middle of typing. The rest of the title is typed without
  // another click, so the second form must keep its text and its focus.
  await expect(page.getByText('Aufbau', { exact: true })).toBeVisible()
  await expect(field(page, 'Betreff')).toHaveCount(1)
  await page.keyboard.type(' Bühne')
  await save(page)
  await expect(page.getByText('Abbau der Bühne', { exact: true })).toBeVisible()
})

test.describe('if the answer to a drawn appointment is lost', () => {
  test.use({ expectedErrors: [/504|Network error/] })

  test('it is stored once, and the full form cannot create a second one', async ({ page, server }) => {
    await openDay(page)
    await draw(page, '10:00')
    await page.keyboard.type('Rundgang')
    await server('fault', { on: 'upsertTermin', lost: true })
    await save(page)
    const details = page.getByRole('button', { name: 'Details bearbeiten' })
    // Saving can be repeated, but the full form is locked, because the server may have stored the
    // appointment although no answer came.
    await expect(page.getByRole('button', { name: 'Speichern' })).toBeEnabled()
    await expect(details).toBeDisabled()
    const repeated = sentBy(page, 'upsertTermin')
    await save(page)
    // The repeated request must name the appointment by its code, so that it does not create a
    // second one.
    expect(await repeated).toMatchObject({ input: { code: expect.any(Number) } })
    expect((await repeated).relations, 'the attendees are invited already').toBeUndefined()
    await expect(details).toHaveCount(0)
    await expect(page.getByText('Rundgang', { exact: true })).toHaveCount(1)
  })
})

test.describe('on a phone', () => {
  test.use({ viewport: { width: 390, height: 844 }, hasTouch: true })
  // The hour and the minute are chosen one after the other, so a valid end can pass through an
  // invalid one.
  test('passing an hour before the start in the time picker of the end does not move the start', async ({ page }) => {
    await signIn(page, undefined, `${LIST}/details/new`)
    const tapBeside = () => page.getByRole('heading', { name: /^Termin/ }).tap()
    // Waits at the end until no option is left, so that the next tap does not land on a picker
    // that is still closing.
    const choose = async (side: string, hour: number, minute: number, close: () => Promise<unknown> = tapBeside) => {
      await field(page, `Uhrzeit: ${side}`).tap()
      await page.getByRole('option', { name: `${hour} Stunden` }).tap()
      await page.getByRole('option', { name: `${minute} Minuten` }).tap()
      await close()
      await expect(page.getByRole('option')).toHaveCount(0)
    }
    // Here the picker is closed with the browser's Back, which must not leave the form.
    await choose('Beginn', 10, 30, () => page.goBack())
    await field(page, 'Beginn').tap()
    await page.getByRole('gridcell', { name: '15', exact: true }).tap()
    await expect(field(page, 'Ende'), 'follows the chosen day at once').toHaveValue(/^15\./)
    // One hour after the chosen start of 10:30.
    await expect(field(page, 'Uhrzeit: Ende')).toHaveValue('11:30')
    await choose('Ende', 11, 15)
    // The end is 11:15 before this. Choosing the hour 10 makes it 10:15 for a moment, which is
    // before the start at 10:30, and the minutes then make it 10:45. The start must not follow
    // that moment.
    await choose('Ende', 10, 45)
    await expect(field(page, 'Uhrzeit: Ende')).toHaveValue('10:45')
    await expect(field(page, 'Uhrzeit: Beginn')).toHaveValue('10:30')
  })

  test('the list of resources says what it offers, and a tap shows what the estimated time is for', async ({
    page,
  }) => {
    await signIn(page, undefined, `${LIST}/details/new`)
    await page.getByRole('button', { name: 'Ressource hinzufügen' }).tap()
    // The button has this name, and the field that replaces it while the picker opens a similar one.
    await expect(page.getByRole('dialog').getByText(/^Ressource(n| hinzufügen)$/)).toBeVisible()
    await page.goBack()
    // Containers come before their contents in the document, so the last match is the innermost
    // element around the field, and its icon is the one for this field.
    await page
      .locator('label, div')
      .filter({ has: field(page, 'Zeitschätzung') })
      .last()
      .locator('svg')
      .tap()
    await expect(page.getByRole('tooltip')).toHaveText('Diese Angabe dient der Ressourcenplanung')
  })
})
