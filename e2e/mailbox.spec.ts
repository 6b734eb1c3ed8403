import type { Locator, Page } from '@playwright/test'
import { expect, isInSight, listOf, sentBy, signIn, tapBesideMouse, test } from './support.ts'

test.use({ viewport: { width: 1440, height: 900 } })

const mails = (page: Page) =>
  page.getByRole('row').filter({ has: page.getByRole('button', { name: 'Jetzt zuordnen' }) })
const preview = (page: Page) => page.getByRole('region', { name: 'Vorschau' })
const cell = (row: Locator, name: 'date' | 'time' | 'sender' | 'subject') =>
  row.getByRole('gridcell').nth(['subject', 'sender', 'date', 'time'].indexOf(name) + 2)
/** Identifies a mail by its content, because it can move and senders can repeat. */
async function known(page: Page, row = mails(page).first()) {
  const texts = [cell(row, 'sender'), cell(row, 'date'), cell(row, 'time')].map((one) => one.textContent())
  return page.getByRole('row').filter({ hasText: (await Promise.all(texts)).join('') })
}

/** After a mail has moved, clicks are ignored until the user can have seen it. */
const untilClicksCount = (page: Page) => page.waitForTimeout(600)

/** Notes the requests that would tell the sender of a mail who reads it. */
function foreignRequests(page: Page) {
  const requests: string[] = []
  page.on('request', (request) => {
    if (request.url().includes('zaehlpixel')) requests.push(request.url())
  })
  return requests
}

const open = (page: Page, entity: string, user?: string) => signIn(page, user, listOf(entity))

test('mails are filed under a suggested contact, a selected one, and a new ticket', async ({ page }) => {
  const foreign = foreignRequests(page)
  await open(page, 'mailboxContent')
  const subject = (await cell(mails(page).first(), 'subject').textContent())!
  const first = await known(page)
  await first.getByRole('button', { name: 'Jetzt zuordnen' }).click()
  await expect(first).toHaveCount(0)

  await untilClicksCount(page)
  // There are two possible senders.
  const doubtful = page.getByRole('row').filter({ hasText: '2 gefunden' }).first()
  const second = await known(page, doubtful)
  await doubtful.getByRole('button', { name: '2 gefunden' }).first().click()
  await page.getByRole('option').nth(1).click()
  await second.getByRole('button', { name: 'Jetzt zuordnen' }).click()
  await expect(second).toHaveCount(0)

  await untilClicksCount(page)
  const third = await known(page)
  await cell(third, 'date').click()
  await expect(preview(page).getByRole('heading')).toHaveText((await cell(third, 'subject').textContent())!)
  // A typed name that is not found stops the assignment.
  await preview(page)
    .getByRole('button', { name: /^Kontakt/ })
    .click()
  await page.keyboard.type('Zzyx')
  await page.keyboard.press('Tab')
  await expect(preview(page)).toContainText('Nichts gefunden')
  await preview(page).getByRole('button', { name: 'Zuordnen' }).click()
  await expect(page.getByRole('alert')).toContainText('Zzyx')
  await expect(third).toHaveCount(1)
  const other = await known(page, mails(page).nth(1))
  await other.getByRole('button', { name: 'Jetzt zuordnen' }).click()
  await expect(other, 'other mails can be filed').toHaveCount(0)
  await untilClicksCount(page)

  const problem = (await cell(third, 'subject').textContent())!
  await page.getByRole('button', { name: 'Ticket' }).click()
  await page.getByRole('button', { name: 'Neues Ticket' }).click()
  await expect(page.getByRole('textbox', { name: 'Titel' })).toHaveValue(problem)
  const created = sentBy(page, 'upsertTicket')
  await page.getByRole('button', { name: 'Speichern' }).click()
  expect((await created).input.problembeschreibung).toContain('<img src="https://zaehlpixel.example')
  expect(foreign, 'the pictures of the mail are kept, but not loaded').toEqual([])
  await expect(third).toHaveCount(0)
  await expect(page.getByRole('row', { selected: true }), 'the next mail is selected').toHaveCount(1)

  // The filed mail is in the list of e-mails.
  await page.goto(new URL('/t-1/more/entity/eMail', page.url()).href)
  await expect(page.getByRole('row').filter({ hasText: subject }).filter({ hasText: 'Eingehend' })).not.toHaveCount(0)
  await page.goto(new URL('/t-1/more/entity/ticket', page.url()).href)
  await page.getByRole('textbox', { name: 'Schnellsuche' }).fill(problem)
  await page.getByRole('row').filter({ hasText: problem }).first().dblclick()
  await page.getByRole('tab', { name: 'Anhänge' }).click()
  await expect(
    page
      .getByRole('row')
      .filter({ hasText: problem.slice(0, 12) })
      .last(),
  ).toBeVisible()
})

test('a mail that takes long to file is filed only once, despite further clicks', async ({ page, server }) => {
  await open(page, 'mailboxContent')
  const mail = await known(page)
  await server('fault', { on: 'assignMail', delay: 1500 })
  let sent = 0
  page.on('request', (request) => void (sent += Number(!!request.postData()?.includes('assignMail('))))
  const button = mail.getByRole('button', { name: 'Jetzt zuordnen' })
  await button.click()
  await button.click({ force: true })
  await expect(mail).toHaveCount(0)
  expect(sent).toBe(1)
})

test('a finger selects a mail where only the mouse shows the button that ignores it', async ({ page }) => {
  await open(page, 'mailboxContent')
  const mail = mails(page).first()
  const { x, y } = (await mail.getByRole('button', { name: 'Ignorieren' }).boundingBox())!
  await tapBesideMouse(page, x + 9, y + 9)
  await expect(mail).toHaveAttribute('aria-selected', 'true')
})

test.describe('on a phone', () => {
  test.use({ viewport: { width: 390, height: 844 }, hasTouch: true })

  test('the addresses of a mail are shown whole on a small phone', async ({ page }) => {
    await page.setViewportSize({ width: 320, height: 640 })
    await open(page, 'mailboxContent')
    await page.getByRole('row').nth(2).click()
    const addresses = preview(page).getByText(/^\S+@\S+$/)
    await expect(addresses).toHaveCount(2)
    for (const address of await addresses.all())
      expect(await address.evaluate((text) => text.scrollWidth - text.clientWidth)).toBeLessThanOrEqual(0)
  })

  test('one step back closes a mail whose pictures were shown', async ({ page }) => {
    await page.route(/zaehlpixel/, (route) => route.fulfill({ body: '' }))
    await open(page, 'mailboxContent')
    await page.getByRole('row').nth(2).click()
    const show = preview(page).getByRole('button', { name: 'Anzeigen' })
    await show.tap()
    await expect(show).toHaveCount(0)
    await page.goBack()
    await expect(preview(page)).toHaveCount(0)
  })

  test('the message after a tap does not cover the menu', async ({ page }) => {
    await open(page, 'mailboxContent')
    await mails(page).first().getByRole('button', { name: 'Ignorieren' }).tap()
    await expect(page.getByText(/^Ignoriert:/)).toBeVisible()
    await page.getByRole('button', { name: 'Optionen' }).tap()
    const entries = page.getByRole('menuitem')
    await expect(entries.last()).toBeVisible()
    // At once, because the message disappears.
    for (const entry of await entries.all()) expect(await entry.evaluate(isInSight)).toBe(true)
  })

  test('hasty taps ignore only one mail, and its message undoes that', async ({ page, server }) => {
    await open(page, 'mailboxContent')
    await page.getByRole('row').nth(2).click()
    const title = preview(page).getByRole('heading')
    const first = (await title.textContent())!
    const ignore = page.getByRole('toolbar').getByRole('button', { name: 'Ignorieren' })
    // Waits until the preview has slid in.
    await ignore.tap({ trial: true })
    const { x, y } = (await ignore.boundingBox())!
    await untilClicksCount(page)
    await server('fault', { on: 'ignoreMail', delay: 600 })
    let sent = 0
    page.on('request', (request) => void (sent += Number(!!request.postData()?.includes('ignoreMail('))))
    const tap = () => page.touchscreen.tap(x + 20, y + 20)
    await tap()
    await expect(ignore).toBeDisabled()
    await tap()
    await expect(title).not.toHaveText(first)
    await tap()
    await expect(page.getByText(`Ignoriert: ${first}`)).toBeVisible()
    await page.waitForTimeout(500)
    expect(sent).toBe(1)
    const undone = sentBy(page, 'unignoreMail')
    await page.getByRole('button', { name: 'Rückgängig' }).click()
    await undone
    await preview(page).getByRole('button', { name: 'Schließen' }).click()
    await expect(page.getByRole('row', { name: first }).first()).toBeVisible()
  })
})

test('two users file the same mail, and the second one sees a message', async ({ page, browser, baseURL }) => {
  await open(page, 'mailboxContent')
  const other = await (await browser.newContext({ baseURL, viewport: { width: 1440, height: 900 } })).newPage()
  await open(other, 'mailboxContent', 'kollegin@musterwerk.example')
  const [mine, theirs] = [await known(page), await known(other)]
  await mine.getByRole('button', { name: 'Jetzt zuordnen' }).click()
  await expect(mine).toHaveCount(0)
  await page.keyboard.press('ArrowDown')
  await expect(page.getByRole('row', { selected: true }), 'the arrow keys still work in the list').toHaveCount(1)

  await theirs.getByRole('button', { name: 'Jetzt zuordnen' }).click()
  await expect(other.getByText('Die E-Mail ist schon zugeordnet.')).toBeVisible()
  await expect(theirs).toHaveCount(0)
})

test('a mail keeps its folder, even if another one opens before the server has answered', async ({ page, server }) => {
  await open(page, 'mailboxContent')
  const mail = await known(page)
  await server('fault', { on: 'ignoreMail', delay: 1500 })
  await mail.getByRole('button', { name: 'Ignorieren' }).click()
  const folders = page.getByRole('navigation', { name: 'Postfächer' })
  await folders
    .getByRole('button', { name: /^Posteingang/ })
    .nth(1)
    .click()
  await expect(mail).toHaveCount(0)
  await expect(mails(page).first()).toBeVisible()
  await page.waitForTimeout(1500)
  await folders
    .getByRole('button', { name: /^Posteingang/ })
    .first()
    .click()
  await expect(mails(page).first()).toBeVisible()
  await expect(mail).toHaveCount(0)

  // An ignored mail can be restored.
  await page.getByRole('button', { name: 'Entfernen: Status: Nicht zugeordnet' }).click()
  await expect(mail).toBeVisible()
  // A click right after a change of the list does not count.
  await page.waitForTimeout(600)
  await mail.getByRole('button', { name: 'Rückgängig' }).click()
  await expect(mail.getByRole('button', { name: 'Jetzt zuordnen' })).toBeVisible()
})

test('a mail loads nothing from its sender, and folders and senders can be hidden', async ({ page }) => {
  const foreign = foreignRequests(page)
  await open(page, 'mailboxContent')
  const folders = page.getByRole('navigation', { name: 'Postfächer' })
  const unread = page.getByRole('row').nth(1)
  await cell(unread, 'date').click()
  await expect(preview(page).frameLocator('iframe:not([hidden])').getByText('Guten Tag')).toBeVisible()
  await expect(preview(page).getByText('Bilder aus dem Internet sind ausgeblendet.')).toBeVisible()
  await expect(cell(unread, 'time'), 'the preview leaves room for the time').toBeInViewport({ ratio: 0.8 })
  await expect(folders.getByRole('button', { name: 'Posteingang 30' })).toBeVisible()
  await page.keyboard.press('ArrowDown')
  await expect(folders.getByRole('button', { name: 'Posteingang 29' }).first()).toBeVisible()
  expect(foreign).toEqual([])

  // A mail without a known sender has fewer icons. The others keep their places.
  const places: number[] = []
  for (const [row, tickets] of [
    [page.getByRole('row').nth(2), 0],
    [mails(page).first(), 1],
  ] as const) {
    await cell(row, 'date').click()
    await expect(preview(page).getByRole('button', { name: 'Ticket' })).toHaveCount(tickets)
    places.push((await preview(page).getByRole('button', { name: 'Ignorieren' }).boundingBox())!.x)
  }
  expect(places[0]).toBe(places[1])

  const sender = (await cell(mails(page).first(), 'sender').textContent())!
  await cell(mails(page).first(), 'date').click()
  await page.getByRole('button', { name: 'Ausblenden' }).click()
  await page.getByRole('menuitem', { name: sender, exact: true }).click()
  await expect(page.getByRole('row').filter({ hasText: sender })).toHaveCount(0)

  await page.getByRole('button', { name: 'Einstellungen' }).first().click()
  await expect(page.getByRole('dialog').getByText(sender)).toBeVisible()
  await page.getByRole('checkbox', { name: 'Projekte' }).check()
  await page.getByRole('button', { name: 'Schließen' }).click()
  await expect(folders.getByRole('button', { name: /^Projekte/ })).toBeVisible()
})

test('a template can have two languages', async ({ page }) => {
  await open(page, 'eMailTemplate')
  const template = page.getByRole('row').filter({ hasText: 'Allgemeines Anschreiben' })
  const text = page.getByRole('textbox', { name: 'Text' })
  const language = (name: string) => page.getByRole('tab', { name })
  await template.dblclick()
  await language('Englisch').click()
  await expect(text).toContainText('this is about your project')
  await text.press('Control+End')
  await text.pressSequentially(' Thank you.')
  await language('Französisch').click()
  await expect(text).toHaveText('')
  await text.pressSequentially('Bonjour')
  await language('Deutsch').click()
  await expect(text).toContainText('es geht um Ihr Projekt')
  await text.press('Control+End')
  await text.pressSequentially(' Danke.')
  const subject = page.getByRole('textbox', { name: 'Betreff' })
  await subject.press('Control+End')
  await page.getByRole('button', { name: 'Textmarke' }).first().click()
  await page.getByPlaceholder('Suchen').last().fill('nummer')
  await page.getByRole('treeitem').first().click()
  await page.keyboard.type(' wie besprochen')
  await expect(subject).toHaveText(/Projekt \/ Bezeichnung.*Nummer.* wie besprochen$/)
  await page.getByRole('button', { name: 'Speichern' }).click()
  await expect(page.getByRole('heading', { name: /^E-Mail-Vorlage / })).toHaveCount(0)

  await template.dblclick()
  await expect(text).toContainText('Danke.')
  await language('Englisch').click()
  await expect(text).toContainText('Thank you.')
  await language('Französisch').click()
  await expect(text).toHaveText('Bonjour')
})

test('a mail that only loads a font claims no hidden pictures, and one in plain text has links', async ({
  page,
  server,
}) => {
  const mail = { datum: '2099-01-01T00:00:00Z', from: 'x@y.example' }
  const font =
    '<style>@media screen { @font-face { font-family: F; src: url(https://f.example/f) } }</style><p>Mit Schrift</p>'
  await server('put', 'eMail', { ...mail, code: 9001, art: 'EINGEHEND_HTML', betreff: 'Schrift', bodyHtml: font })
  const body = 'Menge\t3  Stück\nSiehe https://kunde.example/plan.'
  await server('put', 'eMail', { ...mail, code: 9002, art: 'EINGEHEND', betreff: 'Nur Text', body })
  await open(page, 'eMail')
  const shown = preview(page).frameLocator('iframe:not([hidden])')
  await page.getByRole('row').filter({ hasText: 'Schrift' }).first().click()
  await expect(shown.getByText('Mit Schrift')).toBeVisible()
  await expect(preview(page).getByText('Bilder aus dem Internet')).toHaveCount(0)
  await page.getByRole('row').filter({ hasText: 'Nur Text' }).first().click()
  await expect(shown.getByRole('link')).toHaveAttribute('href', 'https://kunde.example/plan')
  await expect(shown.getByText('Menge')).toHaveCSS('white-space', 'pre-wrap')
})

test('links of a mail open in a new tab, and those to a place in the mail scroll to it', async ({ page, server }) => {
  const bodyHtml = `<a href="#unten">Nach unten</a> <a href="/t-1/home" target="_self">Selbst</a>
    <a href="/t-1/home" target="_top">Oben</a><p style="height: 3000px"></p><p id="unten">Ganz unten</p>`
  const mail = { betreff: 'Verweise', bodyHtml, rewrittenBodyHtml: bodyHtml, datum: '2099-01-01T00:00:00Z' }
  await server('put', 'eMail', { ...mail, code: 9200, art: 'EINGEHEND_HTML', from: 'x@y.example' })
  await open(page, 'eMail')
  await page.getByRole('row', { name: /Verweise/ }).click()
  const shown = preview(page).frameLocator('iframe:not([hidden])')
  await shown.getByRole('link', { name: 'Nach unten' }).click()
  await expect(shown.getByText('Ganz unten')).toBeInViewport()
  for (const name of ['Selbst', 'Oben']) {
    const opened = page.waitForEvent('popup')
    await shown.getByRole('link', { name }).click()
    await (await opened).close()
    await expect(shown.getByText('Ganz unten')).toBeAttached()
  }
})

test('a style sheet cannot add elements to a mail or end the preview', async ({ page, server }) => {
  const hidden = String.raw`p::before { content: "\3c/style>\3c a target=_self href=https://evil.example>Gefahr\3c/a>" }`
  const bodyHtml = `<style>${hidden} ${'@media all {'.repeat(5000)}</style><p>Guten Tag</p>`
  const mail = { betreff: 'Falle', bodyHtml, rewrittenBodyHtml: bodyHtml, datum: '2099-01-01T00:00:00Z' }
  await server('put', 'eMail', { ...mail, code: 9201, art: 'EINGEHEND_HTML', from: 'x@y.example' })
  await open(page, 'eMail')
  await page.getByRole('row', { name: /Falle/ }).click()
  const shown = preview(page).frameLocator('iframe:not([hidden])')
  await expect(shown.getByText('Guten Tag')).toBeVisible()
  await expect(shown.getByRole('link')).toHaveCount(0)
})
