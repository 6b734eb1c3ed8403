// Dates, times and durations are stored as typed. Each case is compared with what the server received.
import type { Page } from '@playwright/test'
import { expect, sentBy, signIn, storeSession, tapBesideMouse, test } from './support.ts'

test.use({ timezoneId: 'Europe/Berlin', viewport: { width: 1440, height: 900 } })

const field = (page: Page, name: string | RegExp) => page.getByRole('textbox', { name, exact: true })
const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name })
const year = new Date().getFullYear()
/** The date or time of a sent moment in the time zone of the office. */
const day = (moment: string) => new Date(moment).toLocaleDateString('en-CA', { timeZone: 'Europe/Berlin' })
const time = (moment: string) => new Date(moment).toLocaleTimeString('en-GB', { timeZone: 'Europe/Berlin' }).slice(0, 5)

/** A day near today, as stored and as typed without a year. */
function nearDay(daysAhead: number) {
  const stored = day(new Date(Date.now() + daysAhead * 24 * 3600 * 1000).toISOString())
  const [, month, date] = stored.split('-')
  return { stored, typed: `${date}.${month}.` }
}
const [lastWeek, nextWeek] = [nearDay(-7), nearDay(7)]

type Way = 'keys' | 'click' | 'selected' | 'pasted' | 'tap'

async function enter(page: Page, name: string | RegExp, text: string, way: Way) {
  const input = field(page, name)
  if (way === 'tap') await input.tap()
  else await input.focus()
  // The middle of a wide field is beside its text.
  if (way === 'click') await input.click()
  if (way === 'selected') await page.keyboard.press('Control+a')
  if (way === 'pasted')
    await input.evaluate((element, text) => {
      const clipboardData = new DataTransfer()
      clipboardData.setData('text', text)
      element.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }))
    }, text)
  // The on-screen keypad fires no key events, only input events.
  else if (way === 'tap') for (const key of text) await page.keyboard.insertText(key)
  else await page.keyboard.type(text)
  await page.keyboard.press('Tab')
}

const bookings: [way: Way, date: string, stored: string, net: string, hours: number][] = [
  ['keys', '30.11.2027', '2027-11-30', '130', 1.5],
  ['click', '29.11.2027', '2027-11-29', '1:30', 1.5],
  ['selected', '532027', '2027-03-05', '1,5', 1.5],
  ['pasted', '6.3.27', '2027-03-06', '1.5', 1.5],
  ['click', '28.12.27', '2027-12-28', '8', 8],
  ['keys', '28.12.27', '2027-12-28', '4,25', 4.25],
  ['click', '28.12.27', '2027-12-28', '4:45', 4.75],
  ['selected', lastWeek.typed, lastWeek.stored, '0045', 0.75],
  ['pasted', lastWeek.typed, lastWeek.stored, '12:45', 12.75],
]

const languages = [
  [
    'de-DE',
    { add: 'Projektzeit hinzufügen', project: /^Projekt$/, date: 'Datum', net: 'Nettozeit', save: 'Speichern' },
  ],
  ['en-US', { add: 'Add project time', project: /^Project$/, date: 'Date', net: 'Net time', save: 'Save' }],
] as const

async function book(
  page: Page,
  words: (typeof languages)[number][1],
  [way, date, stored, net, hours]: (typeof bookings)[number],
) {
  await button(page, words.add).last().click()
  await button(page, words.project).click()
  await page.getByRole('option').first().click()
  await enter(page, words.date, date, way)
  await enter(page, words.net, net, way)
  const sent = sentBy(page, 'upsertZeiterfassung')
  await button(page, words.save).click()
  const { input } = await sent
  expect.soft([day(input.datum), input.anzahl], `${way}: ${date}, ${net}`).toEqual([stored, hours])
  await expect(page.getByRole('dialog')).toHaveCount(0)
}

for (const [locale, words] of languages)
  test.describe(locale, () => {
    test.use({ locale })
    test('times are booked as typed', async ({ page }) => {
      await signIn(page, undefined, '/t-1/more/timetracking')
      await page.getByRole('tab').nth(1).click()
      for (const booking of bookings) await book(page, words, booking)
    })
  })

test('an empty date gets the nearest year, the end that of its start, and three digits are a time', async ({
  page,
}) => {
  await signIn(page, undefined, '/t-1/more/entity/task/details/new')
  await field(page, 'Betreff').fill('Rückruf')
  await enter(page, 'Beginn', `1.3.${year + 2}`, 'keys')
  await enter(page, 'Fällig', '30.6.', 'keys')
  await enter(page, 'Erinnerung', nextWeek.typed, 'click')
  await enter(page, 'Uhrzeit: Erinnerung', '930', 'keys')
  const sent = sentBy(page, 'upsertAufgabe')
  await button(page, 'Speichern').click()
  const { enddatum, erinnernDate } = (await sent).input
  expect([day(enddatum), day(erinnernDate), time(erinnernDate)]).toEqual([
    `${year + 2}-06-30`,
    nextWeek.stored,
    '09:30',
  ])
})

test('a missing year of what has happened is in the past', async ({ page }) => {
  const past = new Date(Date.now() - 100 * 24 * 3600 * 1000)
  await storeSession(page)
  for (const entity of ['note', 'callMemo']) {
    await page.goto(`/t-1/more/entity/${entity}/details/new`)
    await enter(page, 'Datum', `${past.getDate()}.${past.getMonth() + 1}.`, 'keys')
    await expect(field(page, 'Datum')).toHaveValue(new RegExp(`${past.getFullYear()}$`))
  }
})

test('a missing year of what is planned is in the future, that of a document in the past', async ({ page }) => {
  const expectYear = async (name: string, daysAgo: number, later: number) => {
    const day = new Date(Date.now() - daysAgo * 24 * 3600 * 1000)
    await enter(page, name, `${day.getDate()}.${day.getMonth() + 1}.`, 'selected')
    await expect(field(page, name)).toHaveValue(new RegExp(`${day.getFullYear() + later}$`))
  }
  await storeSession(page)
  const plans = {
    appointment: ['Beginn', 'Erinnerung'],
    task: ['Beginn', 'Erinnerung'],
    ticket: ['Wiedervorlage'],
    salesOpportunities: ['Nächste Bewertung', 'Entscheidung'],
  }
  for (const [entity, names] of Object.entries(plans)) {
    await page.goto(`/t-1/more/entity/${entity}/details/new`)
    for (const name of names) await expectYear(name, 60, 1)
  }
  await page.goto('/t-1/more/entity/offer/details/new')
  await page.getByRole('option').first().click()
  for (const name of ['Leistungsbeginn', 'Dispo-Beginn']) await expectYear(name, 60, 1)
  await expectYear('Datum', 110, 0)
  // The last day of the cash discount follows the date of the document.
  await expectYear('Fälligkeitsdatum', 100, 0)
})

test('an appointment has the typed times, also if its end is typed first', async ({ page, context }) => {
  await context.grantPermissions(['clipboard-read', 'clipboard-write'])
  await signIn(page, undefined, '/t-1/more/entity/appointment/details/new')
  await field(page, 'Betreff').fill('Abnahme')
  await enter(page, 'Beginn', '28.12.27', 'keys')
  await enter(page, 'Uhrzeit: Beginn', '1600', 'keys')
  await enter(page, 'Uhrzeit: Ende', '1130', 'keys')
  await enter(page, 'Uhrzeit: Beginn', '930', 'keys')
  // A corrected typing error does not leave the start earlier.
  for (const end of ['0830', '1130']) await enter(page, 'Uhrzeit: Ende', end, 'keys')
  // The text has the form of a copied line from the list of booked times.
  await page.evaluate(() => navigator.clipboard.writeText('04:00 h'))
  await field(page, 'Zeitschätzung').focus()
  await page.keyboard.press('Control+V')
  const sent = sentBy(page, 'upsertTermin')
  await button(page, 'Speichern').click()
  const { datumVon, datumBis, projektPlanungDauer } = (await sent).input
  expect([day(datumVon), time(datumVon), time(datumBis)]).toEqual(['2027-12-28', '09:30', '11:30'])
  // The server stores working days of eight hours.
  expect(projektPlanungDauer).toBe(0.5)
})

test('a birthday is in the past', async ({ page }) => {
  await signIn(page, undefined, '/t-1/more/entity/contact/details/new?template=customer:1')
  await field(page, 'Nachname').fill('Probst')
  await enter(page, 'Geburtsdatum', '12.05.75', 'click')
  const sent = sentBy(page, 'upsertAnsprechpartner')
  await button(page, 'Speichern').click()
  expect(JSON.stringify((await sent).input)).toContain('1975-05-1')
})

test('Escape closes the calendar but not the form, wherever the pointer is', async ({ page }) => {
  await signIn(page, undefined, '/t-1/more/entity/task/details/new')
  const calendar = page.getByRole('dialog', { name: 'Datum' })
  await field(page, 'Beginn').hover()
  await button(page, 'Datum').first().click()
  await expect(calendar).toBeVisible()
  await page.keyboard.press('Escape')
  await expect(calendar).toHaveCount(0)
  await field(page, 'Beginn').click()
  await calendar.getByText('Mo', { exact: true }).click()
  await page.keyboard.press('Escape')
  await expect(calendar).toHaveCount(0)
  await expect(field(page, 'Betreff')).toBeVisible()
})

test('the arrow keys select a day in the calendar', async ({ page }) => {
  await signIn(page, undefined, '/t-1/more/calendar?view=week&date=2026-03-18')
  await button(page, /^KW/).press('Enter')
  await expect(page.getByRole('gridcell', { selected: true })).toBeFocused()
})

test('a finger opens a date where only the mouse shows the button that empties it', async ({ page }) => {
  await signIn(page, undefined, '/t-1/more/entity/ticket/details/new')
  const date = field(page, 'Wiedervorlage')
  const { x, y, width, height } = (await date.boundingBox())!
  await tapBesideMouse(page, x + width - 14, y + height / 2)
  await expect(page.getByRole('button', { name: 'Heute' })).toBeVisible()
  await expect(date).not.toHaveValue('')
})

test.describe('on a phone', () => {
  test.use({ viewport: { width: 390, height: 844 }, hasTouch: true })
  test('durations are typed on a keypad without special characters, and times are selected', async ({ page }) => {
    await signIn(page, undefined, '/t-1/more/timetracking')
    await page.getByRole('tab', { name: 'Projektzeit' }).tap()
    await book(page, languages[0][1], ['tap', '532027', '2027-03-05', '130', 1.5])
    await button(page, 'Projektzeit hinzufügen').last().tap()
    const net = field(page, 'Nettozeit')
    // Taps on the hours, on the minutes, and behind the text.
    for (const [x, selected, keys, text] of [
      [15, '0,2', ['130'], '01:30'],
      [39, '3,5', ['45'], '01:45'],
      [120, '0,2', ['Backspace', 'Backspace', '15'], '01:15'],
    ] as const) {
      await net.tap({ position: { x, y: 14 } })
      const selection = (input: HTMLInputElement) => `${input.selectionStart},${input.selectionEnd}`
      await expect.poll(() => net.evaluate(selection)).toBe(selected)
      for (const key of keys) await (/\d/.test(key) ? page.keyboard.type(key) : page.keyboard.press(key))
      await field(page, 'Kommentar').tap()
      await expect(net).toHaveValue(text)
    }
    await page.getByRole('checkbox', { name: 'Beginn und Ende angeben' }).check()
    await expect(field(page, 'Beginn')).not.toBeEditable()

    await page.goto('/t-1/more/entity/appointment/details/new')
    await field(page, 'Beginn').tap()
    for (const key of '4.1.27 10:30') await page.keyboard.insertText(key)
    await expect(field(page, 'Beginn')).toHaveValue('04.01.2027')
    await page.getByRole('dialog', { name: 'Uhrzeit' }).getByRole('option', { name: '10 Stunden' }).tap()
    await expect(field(page, 'Uhrzeit: Beginn')).toHaveValue(/^10:/)
    await enter(page, 'Ende', '5. 1. 28', 'tap')
    await expect(field(page, 'Ende')).toHaveValue('05.01.2028')
    // The keyboard offers a copied date and inserts it as a whole.
    await field(page, 'Ende').tap()
    await page.keyboard.insertText('06.01.2028')
    await expect(field(page, 'Ende')).toHaveValue('06.01.2028')
  })
})
