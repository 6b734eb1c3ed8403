/*
 * Drives a browser through writing, answering, forwarding and sending mails, and checks both what
 * the form shows and what is sent to the server. The helpers at the top are lazy locators: they
 * are looked up again at each use, so the same expression can mean a new mail first and the
 * reopened one later. Tests prepare records with `server('put', …)` and slow down or break a named
 * operation with `server('fault', …)`. A fault has to be set after the steps that need the normal
 * answer and before the step that it should disturb. In the same way, a wait for a request or a
 * file chooser begins before the action that triggers it.
 */
import type { Locator, Page } from '@playwright/test'
import { mails, words } from './completeMails.ts'
import { expect, sentBy, signIn, storeSession, test } from './support.ts'

test.use({ viewport: { width: 1440, height: 900 } })

/**
 * A string matches as a case-insensitive part of the row's text. `first()` is needed because a
 * locator that matches several rows would make a click or an assertion fail.
 */
const row = (page: Page, text: string | RegExp) => page.getByRole('row').filter({ hasText: text }).first()
/**
 * The last dialog in the document is the one that was opened on top, for example an answer above
 * the mail it answers. After a mail has closed, `toBeHidden` passes because no dialog is left to
 * match.
 */
const form = (page: Page) => page.getByRole('dialog').last()
/**
 * The name has to match exactly and the role has to be a textbox, so this finds fields that can be
 * typed in. Recipients, template and contact are buttons and need their own locators.
 */
const field = (page: Page, name: string) => form(page).getByRole('textbox', { name, exact: true })
const body = (page: Page) => field(page, 'Nachricht')
/** The text of a read-only mail, which is in a frame. */
const arrived = (page: Page) => form(page).frameLocator('iframe')
/**
 * Without `exact`, the name would also match "nochmal senden" and "Erneut senden", because names
 * are otherwise compared as case-insensitive parts.
 */
const send = (page: Page) => form(page).getByRole('button', { name: 'Senden', exact: true }).click()
/**
 * Finds recipients by their remove buttons, so clicking a match removes that person. The fields
 * An, CC and BCC are counted together: two recipients and one hidden copy give 3. An entry whose
 * label has no @ is not counted.
 */
const recipients = (page: Page) => form(page).getByRole('button', { name: /^Entfernen: .*@/ })
const list = '/t-1/more/entity/eMail'

test('a new mail to a customer is addressed, signed and sent, and every tab shows its status', async ({
  page,
  context,
}) => {
  await signIn(page, undefined, '/')
  // The second tab shares the session of the first because it belongs to the same context. It
  // opens the list before the mail exists and is not reloaded, so the row can appear there only
  // through an update that reaches the other tab.
  const other = await context.newPage()
  await other.goto(list)
  await page.goto('/t-1/more/entity/customer')
  await page.getByRole('row').nth(3).click()
  await page.getByRole('button', { name: 'Umwandeln' }).first().click()
  await page.getByRole('menuitem', { name: 'E-Mail' }).click()

  await expect(
    form(page)
      .getByText(/@.*example/)
      .first(),
  ).toBeVisible()
  await field(page, 'Betreff').fill('Ihr Besuch bei uns')
  await body(page).click()
  await page.keyboard.type('Wir freuen uns auf Sie.')
  await form(page)
    .getByRole('button', { name: /^Signatur/ })
    .click()
  await page.getByRole('option', { name: 'Service' }).click()
  // The signature is chosen after the text was typed, so both assertions together show that it is
  // added to the text and does not replace it.
  await expect(body(page)).toContainText('Wir freuen uns auf Sie.')
  await expect(body(page)).toContainText('Ihr Serviceteam')
  await body(page).press('Control+Enter')
  await expect(form(page)).toBeHidden()

  const sent = row(other, 'Ihr Besuch bei uns')
  await expect(sent).toContainText('Ausgehend')
  await sent.dblclick()
  await expect(arrived(other).getByText('Wir freuen uns auf Sie.')).toBeVisible()
  await expect(form(other).getByRole('button', { name: 'Antworten', exact: true })).toBeVisible()
})

test('a mail to two people found by one search, with a hidden copy, is written with the keyboard alone', async ({
  page,
  server,
}) => {
  await signIn(page, undefined, `${list}/details/new`)
  // Typing goes to whatever has the focus, so the test waits until the recipient field has it.
  await expect(form(page).getByRole('button', { name: /^An( |$)/ })).toBeFocused()
  // Late answers make the keys below arrive while searches are still under way, as they do for a
  // fast typist.
  await server('fault', { on: 'searchMailContact', delay: 300, times: 50 })
  await page.keyboard.type('sauer')
  const found = page.getByRole('option', { name: /sauer/i })
  // `allTextContents` reads the options at once and does not wait. This assertion waits until the
  // first option is a hit for the typed name.
  await expect(page.getByRole('option').first()).toHaveText(/sauer/i)
  const addresses = (await found.allTextContents()).slice(0, 2).map((name) => /<(.+)>/.exec(name)![1])
  await page.keyboard.press('Enter')
  // Longer than the delay of 300 ms, so an answer that is still on its way has arrived before the
  // arrow key moves through the options.
  await page.waitForTimeout(500)
  await page.keyboard.press('ArrowDown')
  await page.keyboard.press('Enter')
  // Enter on somebody who was just chosen ends the choice and does not remove them.
  await page.keyboard.press('Enter')
  await expect(recipients(page)).toHaveCount(2)

  const reveal = form(page).getByRole('button', { name: 'BCC' })
  // Walks backwards through the form until the BCC button has the focus. This proves that the
  // button can be reached without a mouse.
  while (!(await reveal.evaluate((button) => button === document.activeElement))) await page.keyboard.press('Shift+Tab')
  await page.keyboard.press('Enter')
  await page.keyboard.type('archiv@musterwerk.example')
  await page.keyboard.press('Enter')
  await page.keyboard.press('Escape')
  await expect(recipients(page)).toHaveCount(3)
  await page.keyboard.press('Tab')
  await page.keyboard.type('Der Termin')
  await page.keyboard.press('Enter')
  await page.keyboard.type('Bis Montag!')
  // Both waits begin before the shortcut, because the requests may leave as soon as the keys are
  // pressed. Saving and sending are two operations: the first carries the content, the second the
  // mailbox.
  const [saved, sent] = [sentBy(page, 'upsertEMail'), sentBy(page, 'startJobSaveSendMail')]
  await page.keyboard.press('Control+Enter')
  const { input } = await saved
  expect(input).toMatchObject({ to: addresses.join(';'), bcc: 'archiv@musterwerk.example', betreff: 'Der Termin' })
  expect(input.cc).toBe('')
  expect(input.bodyHtml).toContain('Bis Montag!')
  expect((await sent).senderMailAddress).toBe('demo@musterwerk.example')
})

test.describe('a foreign mail', () => {
  // Chromium logs the blocked content.
  test.use({ expectedErrors: [/Content Security Policy/] })

  test('is quoted in a reply to all others without running anything, and keeps its colours', async ({
    page,
    server,
  }) => {
    await signIn(page)
    // The record collects awkward input: markup in the subject, a comma within the quoted name of
    // the sender, capitals in an address, and content that would run code. The comma must not
    // split the sender into two recipients.
    await server('put', 'eMail', {
      code: 9001,
      art: 'EINGEHEND_HTML',
      datum: new Date().toISOString(),
      betreff: 'Angebot <b>A & B</b>',
      from: '"Anna, Einkauf" <anna@a-und-b.example>',
      to: 'demo@musterwerk.example; Kollegin@Musterwerk.example',
      bodyHtml: `<style>p { color: #c00 }</style><p onclick="alert(1)">Bitte <i>schnell</i>.</p><script>document.title = 'x'</script>
      <img src="x:" onerror="document.title = 'y'"><span class="textmarke" DATA-ITEM="kunde.umsatz">Umsatz</span>
      <div style="display:none;" id="tnw-ticket4711|12">&nbsp;</div>`,
    })
    await page.goto(list)
    await row(page, 'Angebot <b>').click()
    await page.getByRole('button', { name: 'Allen antworten' }).first().click()

    await expect(field(page, 'Betreff')).toHaveValue('AW: Angebot <b>A & B</b>')
    await expect(recipients(page)).toHaveCount(2)
    await expect(recipients(page).first()).toHaveAccessibleName('Entfernen: anna@a-und-b.example')
    await expect(recipients(page).last()).toHaveAccessibleName('Entfernen: kollegin@musterwerk.example')
    await expect(body(page)).toContainText('Von: "Anna, Einkauf" <anna@a-und-b.example>')
    // The colour #c00 is rgb(204, 0, 0), since hexadecimal cc is 204. The rule comes from the
    // style element of the foreign mail, so this fails if that element is dropped from the
    // quotation.
    await expect(body(page).locator('p', { hasText: 'Bitte schnell.' })).toHaveCSS('color', 'rgb(204, 0, 0)')
    // There is no click before this, so the text arrives only if the answer opens with the focus
    // in its body.
    await page.keyboard.type('Gern! ')

    // Changing the assignment must not change the recipients.
    await form(page)
      .getByRole('button', { name: /^Kunde/ })
      .click()
    await page.getByRole('option').first().click()
    await expect(form(page).getByRole('button', { name: /^Kontakt/ })).toBeVisible()
    await expect(recipients(page)).toHaveCount(2)
    await send(page)
    await expect(form(page)).toBeHidden()
    // The script in the mail would set the title to "x" and the failing image would set it to "y".
    // The pattern matches exactly these two titles.
    await expect(page).not.toHaveTitle(/^[xy]$/)
    await expect(page.getByRole('row', { selected: true }), 'the selection of the list is kept').toContainText(
      'Eingehend',
    )
    // The server uses this marker to file the next reply.
    await row(page, 'AW: Angebot <b>').dblclick()
    // The id contains a vertical bar, which a selector with # would need to escape, so the
    // attribute is compared instead. The marker has to survive quoting, saving and sending with
    // its style unchanged, or it would become visible.
    await expect(arrived(page).locator('[id="tnw-ticket4711|12"]')).toHaveAttribute('style', 'display:none;')
  })
})

test('a forwarded mail includes its files, and a template adds its own files and the name of the recipient', async ({
  page,
}) => {
  await signIn(page, undefined, list)
  // Picks a mail by the image named "1" in its row. The forwarded mail is then expected to begin
  // with exactly one file.
  await page
    .getByRole('row')
    .filter({ has: page.getByRole('img', { name: '1' }) })
    .first()
    .click()
  await page.getByRole('button', { name: 'Weiterleiten' }).first().click()
  const files = form(page).getByRole('list', { name: 'Anhänge' }).getByRole('listitem')
  // This has to hold before the template is chosen. Otherwise the two files below would not show
  // which of them came from the forwarded mail.
  await expect(files).toHaveCount(1)

  await form(page)
    .getByRole('button', { name: /^An( |$)/ })
    .click()
  await page.keyboard.type('neu@ganz-neu.example')
  await page.getByRole('option', { name: 'neu@ganz-neu.example' }).click()
  await page.keyboard.press('Escape')
  await expect(recipients(page)).toHaveCount(1)

  await form(page)
    .getByRole('button', { name: /^Vorlage/ })
    .click()
  await page.getByRole('option', { name: 'Angebot verschicken' }).click()
  // An array of patterns also checks the number and the order: first the file of the template,
  // then the forwarded one, which may have any name.
  await expect(files).toHaveText([/Lieferbedingungen/, /./])
  // The flag s lets the dots cross line breaks. One pattern thus checks the order: greeting, text
  // of the template, header of the forwarded mail.
  await expect(body(page)).toContainText(/Sehr geehrte.*im Anhang finden Sie unser Angebot.*Von:/s)
  await field(page, 'Betreff').fill('Mit zwei Dateien')
  await send(page)
  await row(page, 'Mit zwei Dateien').dblclick()
  // The locator is evaluated again here and now reads the files of the reopened mail, so both have
  // been stored with it.
  await expect(files).toHaveCount(2)
})

test('files can be dropped anywhere on a mail until it has been sent', async ({ page, server }) => {
  await signIn(page)
  await server('put', 'eMail', { code: 9002, art: 'EINGEHEND_HTML', betreff: 'Angekommen', bodyHtml: '<p>Hallo</p>' })
  /** Returns whether the drop zone appears before the drop. */
  const dropOn = (target: Locator) =>
    target.evaluate(async (element) => {
      // The file and the events are created within the page, because a `DataTransfer` is an object
      // of the browser and cannot be passed in from the test.
      const dataTransfer = new DataTransfer()
      dataTransfer.items.add(new File(['1,25 mm'], 'Messprotokoll.txt'))
      // The events have to bubble, since the handler may be on an element far above the target.
      // The same `dataTransfer` goes through the whole drag, so the drop still carries the file.
      const drag = (type: string) =>
        element.dispatchEvent(new DragEvent(type, { dataTransfer, bubbles: true, cancelable: true }))
      drag('dragenter')
      drag('dragover')
      // A callback for an animation frame runs before that frame is painted. The second one
      // therefore runs after the changes from `dragover` had a full frame to appear, and the icon
      // can be looked up.
      await new Promise((drawn) => requestAnimationFrame(() => requestAnimationFrame(drawn)))
      const isTaken = !!document.querySelector('.lucide-upload')
      drag('drop')
      return isTaken
    })
  await page.goto(`${list}/details/new?template=customer:9`)
  expect(await dropOn(body(page))).toBe(true)
  await expect(form(page).getByRole('list', { name: 'Anhänge' })).toContainText('Messprotokoll')

  await page.goto(`${list}/details/9002`)
  await expect(arrived(page).getByText('Hallo')).toBeVisible()
  // A mail that has arrived still has a field for its subject, so the drop is tried there and on
  // the tabs. Neither may show the drop zone.
  expect(await dropOn(field(page, 'Betreff'))).toBe(false)
  expect(await dropOn(form(page).getByRole('tablist').first())).toBe(false)
})

test('sending a mail waits for the upload of a picture in its text', async ({ page, server }) => {
  await signIn(page, undefined, `${list}/details/new?template=customer:9`)
  const sending = form(page).getByRole('button', { name: 'Senden', exact: true })
  // Shows that the button can be used before the upload, so the disabled state below is caused by
  // the upload and not by an incomplete form.
  await expect(sending).toBeEnabled()
  // The upload has to last long enough for the disabled button and the message to be seen while it
  // is still running.
  await server('fault', { on: '/api/file/inlinemailimage', delay: 1500 })
  const chosen = page.waitForEvent('filechooser')
  await form(page).getByRole('button', { name: 'Bild einfügen' }).click()
  await (await chosen).setFiles('docs/customers.png')
  await expect(sending).toBeDisabled()
  // The shortcut does not go through the button, so disabling the button is not enough. The
  // message proves that this way is blocked too.
  await body(page).press('Control+Enter')
  await expect(page.getByText('Es wird noch geladen')).toBeVisible()
  await expect(sending).toBeEnabled()
  await expect(body(page).getByRole('img')).toBeVisible()
})

test('a picture keeps its caption, and Escape closes the picture tools but not the mail', async ({ page }) => {
  await signIn(page, undefined, `${list}/details/new`)
  await field(page, 'Betreff').fill('Die neue Halle')
  await body(page).click()
  const chosen = page.waitForEvent('filechooser')
  await form(page).getByRole('button', { name: 'Bild einfügen' }).click()
  await (await chosen).setFiles('docs/customers.png')
  // Used for the new mail and later for the reopened draft. It needs no second definition because
  // it is looked up at each use.
  const picture = body(page).locator('img')
  await picture.click()
  const caption = page.getByRole('button', { name: 'Bildunterschrift' })
  await expect(caption).toBeVisible()
  await page.keyboard.press('Escape')
  await expect(caption).toBeHidden()
  // Clicking the picture again works only if Escape has left the mail open, so this is also the
  // check for the second half of the title.
  await picture.click()
  await caption.click()
  // The angle brackets show that the caption is treated as text. Read as markup, "<gesehen>" would
  // vanish from the visible words.
  await page.keyboard.type('Von Süden <gesehen>')
  // The name also matches "Als Entwurf speichern" as a part, so `last()` selects the button that
  // comes later in the document.
  await page.getByRole('button', { name: 'Speichern' }).last().click()
  await expect(body(page)).toContainText('Von Süden <gesehen>')
  await form(page).getByRole('button', { name: 'Als Entwurf speichern' }).click()
  await expect(body(page)).toBeHidden()

  await row(page, 'Die neue Halle').dblclick()
  await expect(body(page)).toContainText('Von Süden <gesehen>')
  // Deleting the picture also deletes its caption.
  await picture.click()
  await page.getByRole('button', { name: 'Löschen' }).last().click()
  await expect(body(page)).not.toContainText('Von Süden')
  // A single undo has to bring back the caption that was deleted together with its picture.
  await page.keyboard.press('Control+z')
  await expect(body(page)).toContainText('Von Süden <gesehen>')
})

test('a failed mail shows the reason and can be sent from another mailbox', async ({ page }) => {
  await signIn(page, undefined, `${list}/details/new?template=customer:9&senderAddress=gestoert@musterwerk.example`)
  await field(page, 'Betreff').fill('Zweimal gesendet')
  await send(page)
  // Matches by the subject, which stays the same, so the last line can use it to see the status of
  // the same mail after it has been sent again.
  const failed = row(page, 'Zweimal gesendet')
  await expect(failed.getByRole('img', { name: 'Sendefehler' })).toBeVisible()
  await failed.dblclick()
  await expect(form(page).getByText('Der Mailserver hat die Anmeldung abgelehnt.')).toBeVisible()
  await form(page)
    .getByRole('button', { name: /^Absender/ })
    .click()
  await page.getByRole('option', { name: 'service@musterwerk.example' }).click()
  await form(page).getByRole('button', { name: 'nochmal senden' }).click()
  await expect(failed).toContainText('Ausgehend')
})

test('a mail that the user discards while it is being sent stays a draft', async ({ page, server }) => {
  // The user has not typed anything.
  await signIn(page, undefined, `${list}/details/new?template=customer:9`)
  await expect(recipients(page)).toHaveCount(1)
  // Saving comes before sending. Three seconds leave enough time to press Escape and confirm while
  // the mail is still being saved and no send has begun.
  await server('fault', { on: 'upsertEMail', delay: 3000 })
  await send(page)
  await expect(form(page).getByRole('button', { name: 'Senden', exact: true })).toBeDisabled()
  await page.keyboard.press('Escape')
  await page.getByRole('button', { name: 'Verwerfen' }).click()
  const saved = page.getByRole('row', { selected: true })
  await expect(saved).toContainText('Daniela Huber')
  // "Entwurf" may already be shown before a wrongly started send changes it, and the assertion
  // would pass at once. The pause gives such a change time to appear.
  await page.waitForTimeout(500)
  await expect(saved).toContainText('Entwurf')
})

/**
 * Leaves the cursor behind "Eins.", so that the caller can go on typing. It signs in itself and
 * has to run before any fault is set, since it needs the form to open normally.
 */
async function beginMail(page: Page, subject: string) {
  await signIn(page, undefined, `${list}/details/new?template=customer:1`)
  await field(page, 'Betreff').fill(subject)
  await body(page).click()
  await page.keyboard.type('Eins.')
}

test('a mail is sent with the latest words while its draft is still being saved, and only once', async ({
  page,
  server,
}) => {
  await beginMail(page, 'Gleich danach')
  await server('fault', { on: 'upsertEMail', delay: 1500 })
  await page.getByRole('button', { name: 'Als Entwurf speichern' }).click()
  await body(page).click()
  // The click may put the cursor anywhere in the text, depending on where the middle of the field
  // is. Control+End moves it behind "Eins.".
  await page.keyboard.press('Control+End')
  await page.keyboard.type(' Zwei.')
  let sent = 0
  // Counts requests whose body calls the operation. A request without a body has `postData()`
  // null, which becomes false and adds 0.
  page.on('request', (request) => void (sent += Number(!!request.postData()?.includes('startJobSaveSendMail('))))
  // The second press comes while the first one is still waiting for the draft to be saved. The
  // count below has to stay 1.
  for (let press = 0; press < 2; press++) await page.keyboard.press('Control+Enter')
  await expect(form(page)).toBeHidden()
  expect(sent).toBe(1)
  await row(page, 'Gleich danach').dblclick()
  // The draft was being saved with "Eins." alone. Finding both words proves that the later text
  // was used for sending and not the state of that first save.
  await expect(arrived(page).getByText('Eins. Zwei.')).toBeVisible()
})

test.describe('a refused mail', () => {
  test.use({ expectedErrors: [/GraphQL error/] })
  test('a mail that is being sent shows its file and takes no more words, and after a refusal the user writes on', async ({
    page,
    server,
  }) => {
    await beginMail(page, 'Ganz')
    const chosen = page.waitForEvent('filechooser')
    await page.getByRole('button', { name: 'Anhänge' }).click()
    await (await chosen).setFiles('docs/customers.png')
    const files = form(page).getByRole('list', { name: 'Anhänge' }).getByRole('listitem')
    await expect(files).toHaveCount(1)
    await body(page).click()
    // The server refuses after 1.5 seconds. The words typed after half a second thus fall into the
    // time in which the mail is being sent.
    await server('fault', { on: 'startJobSaveSendMail', delay: 1500, code: 'USER_RIGHTS' })
    await page.keyboard.press('Control+Enter')
    await page.waitForTimeout(500)
    // This word has to be dropped. If it were accepted, it would stand between "Eins." and "Zwei."
    // and the last assertion would not match.
    await page.keyboard.type('Verloren')
    await expect(files, 'the file is still there').toHaveCount(1)
    await expect(page.getByRole('alert')).toBeVisible()
    await expect(files).toHaveCount(1)
    // The focus has to return to the text by itself, because the next words are typed without a
    // click.
    await expect(body(page)).toBeFocused()
    await page.keyboard.type('Zwei.')
    await page.keyboard.press('Control+Enter')
    await expect(form(page)).toBeHidden()
    await row(page, 'Ganz').dblclick()
    await expect(arrived(page).getByText('Eins. Zwei.')).toBeVisible()
  })
})

test('a new mail focuses its recipients, so that the user can type immediately', async ({ page }) => {
  await signIn(page, undefined, `${list}/details/new`)
  await expect(form(page).getByRole('button', { name: /^An( |$)/ })).toBeFocused()
  await page.keyboard.type('elif.weber')
  await expect(page.getByRole('option', { name: /Elif Weber/ }).first()).toBeVisible()
  // The first key opens the picker and the others go to its search field. The full value shows
  // that no letter was lost in the change.
  await expect(page.getByRole('combobox', { name: 'Suchen' })).toHaveValue('elif.weber')

  await page.goto(`${list}/details/new?template=customer:9`)
  await expect(field(page, 'Betreff'), 'the recipient is already known').toBeFocused()
})

test('a mail that is typed before its form has appeared has every word in its field', async ({ page, server }) => {
  await signIn(page, undefined, list)
  // Holds back the form for 1.5 seconds, while the whole mail is typed below without waiting for
  // any field.
  await server('fault', { on: 'getMailboxConfigurations', delay: 1500 })
  await page.getByRole('link', { name: 'Neu' }).click()
  // Within the loop, `words` is a string and hides the imported function. The address is followed
  // by two Tabs, past CC to the subject. "Der Termin" is followed by Enter, which leads to the
  // body.
  for (const words of ['neu@neun.example', 'Der Termin', 'Bis Montag!']) {
    await page.keyboard.type(words)
    // The field for copies (CC) is between the recipients and the subject.
    for (const key of words.includes('@') ? ['Tab', 'Tab'] : ['Enter']) await page.keyboard.press(key)
  }
  await expect(body(page)).toContainText('Bis Montag!')
  await expect(field(page, 'Betreff')).toHaveValue('Der Termin')
  // This assertion needs exactly one match, so it also fails if the early typing created a second
  // recipient.
  await expect(recipients(page)).toHaveAccessibleName(/neu@neun.example/)
})

test('an answer that is typed at once has every word, although another form is still open', async ({
  page,
  server,
}) => {
  await server('put', 'eMail', { code: 9010, art: 'EINGEHEND', betreff: 'Frage', from: 'x@y.example', body: 'Wann?' })
  await signIn(page, undefined, `${list}/details/9010`)
  const reply = form(page).getByRole('button', { name: 'Antworten', exact: true })
  await expect(reply).toBeEnabled()
  // Set after the received mail is ready, so that the delay affects the answer and not the mail
  // that is still open behind it.
  await server('fault', { on: 'getMailboxConfigurations', delay: 1500 })
  await reply.click()
  await page.keyboard.type('Guten Tag,')
  await page.keyboard.press('Enter')
  await page.keyboard.type('am Montag.')
  // The comparison uses the plain text content, in which a break between two blocks may leave no
  // space at all. Hence `\s*` and not `\s`.
  await expect(body(page)).toHaveText(/^Guten Tag,\s*am Montag\./)
})

test('a mail from the form of a ticket has every word that is typed at once', async ({ page, server }) => {
  await signIn(page, undefined, '/t-1/more/entity/ticket')
  await page.getByRole('row').nth(3).dblclick()
  await form(page).getByRole('button', { name: 'E-Mail', exact: true }).click()
  // The form of the ticket is already open here, so the delay affects the form of the mail. The
  // text is typed immediately after the template is chosen.
  await server('fault', { on: 'getMailboxConfigurations', delay: 1000 })
  await page.getByRole('button', { name: 'Ticket: Eingang bestätigen' }).click()
  await page.keyboard.type('Wir kommen morgen.')
  await expect(body(page)).toContainText('Wir kommen morgen.')
})

test('a recipient typed by name is found after the user has gone on, and one who is not found stops sending', async ({
  page,
  server,
}) => {
  await signIn(page, undefined, `${list}/details/new`)
  await expect(form(page).getByRole('button', { name: /^An( |$)/ })).toBeFocused()
  // The answer takes half a second, so Enter and Tab are pressed before the name has been found.
  // The recipient has to be added afterwards, and in first place.
  await server('fault', { on: 'searchMailContact', delay: 500, times: 20 })
  await page.keyboard.type('Elif Weber')
  await page.keyboard.press('Enter')
  await page.keyboard.type('neu@neun.example')
  await page.keyboard.press('Tab')
  await expect(recipients(page)).toHaveCount(2)
  await expect(recipients(page).first()).toHaveAccessibleName(/elif.weber/)

  const copy = form(page).getByRole('button', { name: /^CC/ })
  // Hides the helper of the same name within this test. Here `send` is a locator, so that it can
  // be clicked while the mail is expected to stay open.
  const send = form(page).getByRole('button', { name: 'Senden', exact: true })
  await copy.focus()
  await page.keyboard.type('Elif Wbeer')
  await page.keyboard.press('Tab')
  await field(page, 'Betreff').fill('An alle')
  // The first click leaves the mail open and marks the field as invalid, with the typed name still
  // in it. The second click, after the search has ended, names the field and the text in a
  // message.
  await send.click()
  await expect(copy).toHaveAccessibleName(/Elif Wbeer/)
  await expect(copy).toHaveAttribute('aria-invalid', 'true')
  await send.click()
  await expect(page.getByText(/^CC: Elif Wbeer/).first()).toBeVisible()

  // The field opens with the text, so that it can be corrected.
  await copy.click()
  await expect(page.getByRole('combobox', { name: 'Suchen' })).toHaveValue('Elif Wbeer')
  // Typing has to replace the text that is already there. Added to its end, it would give "Elif
  // Wbeerboessenecker", which no search would match as intended.
  await page.keyboard.type('boessenecker')
  await page.keyboard.press('Tab')
  await send.click()
  await expect(form(page)).toBeHidden()
  await row(page, 'An alle').dblclick()
  // The order is that of the fields: both recipients in An, then the copy that was corrected.
  await expect(form(page)).toContainText(/elif\.weber.*neu@neun\.example.*boessenecker/s)
})

test('a mail is not sent to a record whose address is incomplete', async ({ page }) => {
  // The recipient comes from the address of the page and not from the picker, so nothing has
  // checked it before. The JSON contains quotes and braces and has to be encoded for the query.
  const receivers = JSON.stringify([{ id: 'Kontakt_1', mailAddress: 'f.hohenstein' }])
  await signIn(page, undefined, `${list}/details/new?receivers=${encodeURIComponent(receivers)}`)
  await field(page, 'Betreff').fill('Ihr Termin')
  await send(page)
  await expect(page.getByText('Die E-Mail-Adresse f.hohenstein ist ungültig').first()).toBeVisible()
  // The pattern expects a space behind "An", so the field has to keep the recipient in its name
  // and not merely be marked as empty.
  await expect(form(page).getByRole('button', { name: /^An / })).toHaveAttribute('aria-invalid', 'true')
})

test('the click that ends the selection of recipients reaches the text or the button beneath', async ({ page }) => {
  await signIn(page, undefined, `${list}/details/new`)
  const to = form(page).getByRole('button', { name: /^An( |$)/ })
  // The layer of the picker covers the form, so the clicks are forced.
  const text = await body(page).elementHandle()
  // Both handles are taken before the picker opens. A locator by role would have to search again
  // and skips elements that are hidden from the accessibility tree, while a handle keeps its
  // element.
  const sending = await form(page).getByRole('button', { name: 'Senden', exact: true }).elementHandle()
  await field(page, 'Betreff').fill('Ein Klick genügt')
  await to.click()
  await page.keyboard.type('eins@neun.example')
  // `force` skips the check whether another element covers the target. The click goes to that
  // point on the screen, has to end the choice there and also put the cursor into the text.
  await text!.click({ force: true })
  await page.keyboard.type('Hallo Anna')
  await expect(recipients(page)).toHaveCount(1)
  await expect(body(page)).toContainText('Hallo Anna')

  await to.click()
  await page.keyboard.type('zwei@neun.example')
  // One click has to do two things: take over the address that was just typed and send the mail.
  // The reopened mail shows whether the address was included.
  await sending!.click({ force: true })
  await expect(form(page)).toBeHidden()
  await row(page, 'Ein Klick genügt').dblclick()
  await expect(form(page)).toContainText('zwei@neun.example')
})

test('a new mail goes to the selected contact, and its salutation changes with them until the user edits the text', async ({
  page,
  server,
}) => {
  // Ties the new contact to the customer with code 9, whose mail is opened below, so that the
  // contact is offered in the list.
  const contactOf = { sdObjType: 'KUNDE', geschaeftspartnerCode: 9, entlassen: false }
  await server('put', 'contact', { ...contactOf, code: 9001, name: 'Berg', anzeigename: 'Otto Berg', eMail: '' })
  await signIn(page, undefined, `${list}/details/new?template=customer:9`)
  const choose = async (name: RegExp, option: RegExp) => {
    await form(page).getByRole('button', { name }).click()
    await page.getByRole('option', { name: option }).first().click()
  }
  const contact = form(page).getByRole('button', { name: /^Kontakt/ })
  // The subject follows the template until the user writes their own.
  const subject = field(page, 'Betreff')
  // The subject goes from "Rechnung" to "Unser Angebot" while it still comes from a template.
  // After the user's own subject is filled in, a third template changes the text and leaves the
  // subject alone.
  await choose(/^Vorlage/, /Rechnung verschicken/)
  await expect(subject).toHaveValue('Rechnung')
  // No question, because nothing was typed.
  await choose(/^Vorlage/, /Angebot verschicken/)
  await expect(subject).toHaveValue('Unser Angebot')
  await subject.fill('Rückfrage zu AB 4711')
  await choose(/^Vorlage/, /Allgemeines Anschreiben/)
  await expect(body(page)).toContainText('Sehr geehrte Frau Weber')
  await expect(subject).toHaveValue('Rückfrage zu AB 4711')
  // Nobody else gets the mail to a contact without an address.
  await choose(/^Kontakt/, /Otto Berg/)
  await expect(recipients(page)).toHaveCount(0)
  // Delete on the focused button clears the contact. With nobody to greet, the salutation falls
  // back to the general one.
  await contact.press('Delete')
  await expect(body(page)).toContainText('Sehr geehrte Damen und Herren')

  // The recipient also becomes the contact.
  await form(page)
    .getByRole('button', { name: /^An( |$)/ })
    .click()
  await page.keyboard.type('elif.weber')
  await page
    .getByRole('option', { name: /Elif Weber/ })
    .first()
    .click()
  await page.keyboard.press('Escape')
  await expect(recipients(page)).toHaveCount(1)

  // Enter leads behind the last sentence of the template.
  await subject.press('Enter')
  await page.keyboard.type('Mein Satz.')
  await choose(/^Kontakt/, /Weber/)
  await expect(recipients(page)).toHaveAccessibleName(/elif.weber/)
  // The greeting still follows, because only other lines were changed.
  await expect(body(page)).toContainText(/Frau Weber.*\.\sMein Satz\./s)
})

/** Begins a mail to the contact of a customer with a template that greets them. */
async function greetContact(page: Page) {
  await signIn(page, undefined, `${list}/details/new?template=customer:9`)
  await form(page)
    .getByRole('button', { name: /^Vorlage/ })
    .click()
  await page.getByRole('option', { name: 'Allgemeines Anschreiben' }).click()
  await expect(body(page)).toContainText('Sehr geehrte Frau Weber')
}

test('a mail belongs to the person who is left after the first recipient is removed, and greets them', async ({
  page,
}) => {
  await greetContact(page)
  await form(page)
    .getByRole('button', { name: /^An( |$)/ })
    .click()
  await page.keyboard.type('boessenecker')
  await page
    .getByRole('option', { name: /boessenecker/ })
    .first()
    .click()
  await page.keyboard.press('Escape')
  await expect(recipients(page)).toHaveCount(2)
  // Clicking the remove button of the first recipient leaves the one who was added second.
  // Customer and greeting both have to move on to that person.
  await recipients(page).first().click()
  await expect(form(page).getByRole('button', { name: /^Kunde/ })).toHaveAccessibleName(/Metallbau Sauer/)
  // Accepts "Sehr geehrter Herr B…" as well as "Sehr geehrte Frau B…". The start of the text is
  // part of the pattern, so no other greeting may stand before it.
  await expect(body(page)).toContainText(/^Sehr geehrter? (Herr|Frau) B/)
})

test('a mail is not sent to the company under which the user files it', async ({ page }) => {
  await signIn(page, undefined, `${list}/details/new`)
  await form(page).getByRole('button', { name: 'Kunde/Lieferant' }).click()
  await page.keyboard.type('Gebäudereinigung Lorenz')
  await page.keyboard.press('Enter')
  const contact = form(page).getByRole('button', { name: /^Kontakt/ })
  // Something has to stand behind the label, so a contact was filled in along with the company.
  // Even so, the next line expects no recipient: only a contact that the user chooses is added.
  await expect(contact).toHaveAccessibleName(/Kontakt \S/)
  await expect(recipients(page)).toHaveCount(0)
  await contact.click()
  await page.getByRole('option', { name: 'Theresa Otto' }).click()
  await expect(recipients(page)).toHaveCount(1)
})

test('a mail to an address without a record does not greet the recipient whom it has replaced', async ({ page }) => {
  await greetContact(page)
  // Removes the single recipient, so the new address takes the first place. The greeting becomes
  // general because there is no name, but the mail stays filed under the company.
  await recipients(page).first().click()
  await form(page)
    .getByRole('button', { name: /^An( |$)/ })
    .click()
  await page.keyboard.type('neu@x.example')
  await page.keyboard.press('Tab')
  await expect(body(page)).toContainText('Damen und Herren')
  await expect(form(page).getByRole('button', { name: /^Kunde/ })).toHaveAccessibleName(/Gebäudereinigung/)
})

test('a copy does not change the recipient or the company, a draft keeps its signature, and a forwarded mail its subject', async ({
  page,
  server,
}) => {
  await signIn(page)
  const datum = new Date().toISOString()
  await server('put', 'eMail', {
    code: 9003,
    art: 'EINGEHEND',
    datum,
    betreff: 'Messwerte',
    body: 'Alles\r\nin Ordnung',
  })
  // A template without a signature of its own and with a text mark for the salutation. It shows
  // below that the signature chosen earlier stays in a draft.
  await server('put', 'eMailTemplate', {
    id: '00000000-0000-4000-8000-000000000001',
    name: 'Ohne Unterschrift',
    betreff: 'Ihr Projekt',
    body: '<p><span class="textmarke" data-item="Anrede" data-name="x">Anrede</span>, es geht um Ihr Projekt.</p>',
    vorlagenArt: 'KEINE',
    languageCode: 0,
  })
  // `typed` narrows the list before the choice. Its default is empty, which presses no keys, for
  // lists that already show the option.
  const choose = async (name: RegExp, option: string | RegExp, typed = '') => {
    await form(page).getByRole('button', { name }).click()
    await page.keyboard.type(typed)
    await page.getByRole('option', { name: option }).first().click()
  }
  await page.goto(`${list}/details/new?template=customer:9`)
  const company = form(page).getByRole('button', { name: /^Kunde/ })
  // Records the company and the single recipient before the copy is added. Reading the attribute
  // also fails if there is more than one recipient at this point.
  const [filed, to] = [await company.ariaSnapshot(), await recipients(page).getAttribute('aria-label')]
  await choose(/^CC/, /boessenecker/, 'boessenecker')
  await page.keyboard.press('Escape')
  await expect(recipients(page)).toHaveCount(2)
  await expect(recipients(page).first()).toHaveAccessibleName(to!)
  // A snapshot is compared once and not repeated. The assertions above wait until the copy is
  // there, so this reads the state after the change.
  expect(await company.ariaSnapshot()).toBe(filed)

  await choose(/^Signatur/, 'Service')
  await expect(body(page)).toContainText('Ihr Serviceteam')
  await field(page, 'Betreff').fill('Noch nicht fertig')
  await form(page).getByRole('button', { name: 'Als Entwurf speichern' }).click()
  await row(page, 'Noch nicht fertig').dblclick()
  await expect(body(page)).toBeFocused()
  await choose(/^Vorlage/, 'Ohne Unterschrift')
  // The text comes from the new template and the signature from the earlier choice, in this order.
  await expect(body(page)).toContainText(/es geht um.*Ihr Serviceteam/s)
  await expect(field(page, 'Betreff')).toHaveValue('Noch nicht fertig')
  // A draft does not store its template, so the subject of any template can be replaced.
  await field(page, 'Betreff').fill('Rechnung')
  await choose(/^Vorlage/, 'Angebot verschicken')
  await expect(field(page, 'Betreff')).toHaveValue('Unser Angebot')
  await form(page).getByRole('button', { name: 'Als Entwurf speichern' }).click()

  await row(page, 'Messwerte').click()
  await page.getByRole('button', { name: 'Weiterleiten' }).first().click()
  await choose(/^Vorlage/, 'Allgemeines Anschreiben')
  // The template goes above the forwarded mail. That mail is plain text with a line break, which
  // the dots cross because of the flag s.
  await expect(body(page)).toContainText(/Damen und Herren.*Alles.*in Ordnung/s)
  await choose(/^An( |$)/, /Elif Weber/, 'elif.weber')
  await page.keyboard.press('Escape')
  await expect(body(page)).toContainText('Sehr geehrte Frau Weber')
  await expect(field(page, 'Betreff')).toHaveValue('WG: Messwerte')
  // The mail belongs to the recipient who has replaced the first one.
  await expect(company).toHaveAccessibleName(/Yıldız/)
  // Works as a click on the one recipient who is left, and fails if there are several. The next
  // person therefore takes the first place and brings a new company.
  await recipients(page).click()
  await choose(/^An( |$)/, /boessenecker/, 'boessenecker')
  await page.keyboard.press('Escape')
  await expect(company).toHaveAccessibleName(/Metallbau Sauer/)

  await form(page)
    .getByRole('button', { name: /^An( |$)/ })
    .click()
  await page.keyboard.type('Niemand')
  await page.keyboard.press('Tab')
  await expect(form(page).getByText('Nichts gefunden')).toBeVisible()
  // The name that was not found stays in the form exactly once. A count of 2 would mean that it
  // was also taken over somewhere else.
  await expect(form(page).getByText('Niemand')).toHaveCount(1)
})

test('an answer begins below the greeting of its own template, and a cleared template takes its text and files along', async ({
  page,
  server,
}) => {
  await signIn(page)
  await server('put', 'eMail', { code: 9008, art: 'EINGEHEND', betreff: 'Frage', from: 'x@y.example', body: 'Wann?' })
  const template = form(page).getByRole('button', { name: /^Vorlage/ })
  const choose = async (name: string) => {
    await template.click()
    await page.getByRole('option', { name }).click()
  }
  const files = form(page).getByRole('list', { name: 'Anhänge' }).getByRole('listitem')
  await page.goto(`${list}/details/new?mode=forward&templateId=9008`)
  await choose('Angebot verschicken')
  await expect(body(page)).toContainText(/im Anhang.*Wann/s)
  // The forwarded mail has no files of its own, so this one comes from the template. It has to
  // disappear with the template and come back once, not twice.
  await expect(files).toHaveCount(1)
  await template.press('Delete')
  await expect(body(page)).not.toContainText('im Anhang')
  await expect(files).toHaveCount(0)
  await choose('Angebot verschicken')
  await expect(files).toHaveCount(1)

  await page.goto(`${list}/details/new?mode=reply&templateId=9008`)
  await expect(body(page)).toContainText('Wann?')
  // The template chosen for forwarding must not appear in an answer. The two kinds of mail keep
  // their templates apart.
  await expect(body(page)).not.toContainText('im Anhang')
  await choose('Allgemeines Anschreiben')
  await expect(body(page)).toContainText('Sehr geehrte')
  // The next answer is expected to begin with this greeting although no template is chosen there.
  // The pause lets the choice be stored before the page is loaded again.
  await page.waitForTimeout(500)
  await page.goto(`${list}/details/new?mode=reply&templateId=9008`)
  await expect(body(page)).toBeFocused()
  await page.keyboard.type('OK')
  // "OK" has to be a line of its own directly in the body. Typed into the greeting or the
  // quotation, it would not match the whole line.
  await expect(body(page).locator('> div', { hasText: /^OK$/ })).toBeVisible()
  await expect(body(page)).toContainText(/^Sehr geehrte.*OK.*Wann/s)
})

test('tables, text modules and emoticons can be used with the keyboard', async ({ page }) => {
  await signIn(page, undefined, `${list}/details/new`)
  await body(page).click()
  const press = async (...keys: string[]) => {
    for (const key of keys) await page.keyboard.press(key)
  }
  await form(page).getByRole('button', { name: 'Tabelle einfügen' }).click()
  await page.getByRole('button', { name: '2 × 2' }).click()
  // Starts in the first of four cells: a, Tab to b, down to d, back with Shift+Tab to c. The last
  // ArrowDown leaves the table, so e stands below it and is not in a cell.
  await press('a', 'Tab', 'b', 'ArrowDown', 'd', 'Shift+Tab', 'c', 'ArrowDown', 'e')
  await expect(body(page).getByRole('cell')).toHaveText(['a', 'b', 'c', 'd'])
  // After a choice, the next space belongs to the text and not to the button.
  await form(page).getByRole('button', { name: 'Emoticons' }).press('Enter')
  await press('ArrowDown', 'ArrowRight', 'Enter')
  await expect(body(page)).toContainText('e😄')
  await page.keyboard.type(' und f')
  // An editor may store the typed space as a non-breaking one, which `\s` also matches.
  await expect(body(page)).toContainText(/e😄\sund f/)
  await form(page).getByRole('button', { name: 'Textbaustein' }).click()
  // As high as above the keyboard of a phone.
  await page.setViewportSize({ width: 1280, height: 440 })
  await page.getByRole('button', { name: 'Lieferung', exact: true }).click()
  // A ratio of 1 means completely visible. On the low screen, opening the group has to scroll its
  // entries into view.
  await expect(page.getByRole('button', { name: 'Lieferzeit' })).toBeInViewport({ ratio: 1 })
  await page.getByRole('searchbox').focus()
  await page.keyboard.type('zahlungsplan')
  await press('Enter')
  await expect(page.getByRole('searchbox')).toHaveCount(0)
  // The search field is gone and the text no longer ends with "und f", so Enter has inserted the
  // module behind it.
  await expect(body(page)).not.toHaveText(/und f$/)
})

test('a user with rights for their own mails can change only their subject beside the list', async ({
  page,
  server,
}) => {
  const mail = { art: 'AUSGEHEND', datum: new Date().toISOString(), bodyHtml: '<p>Hallo</p>' }
  // The two mails differ only in code, subject and `benutzerCode`. The user signed in below is
  // expected to own the one with 9 and not the one with 2.
  await server('put', 'eMail', { ...mail, code: 9004, betreff: 'Von mir', benutzerCode: 9 })
  await server('put', 'eMail', { ...mail, code: 9005, betreff: 'Von ihr', benutzerCode: 2 })
  await signIn(page, 'eigene@musterwerk.example', list)
  const preview = page.getByRole('region', { name: 'Vorschau' })
  await row(page, 'Von ihr').click()
  // Beside the list, the subject of somebody else's mail is a heading. That of the user's own mail
  // is a text field, which is named after its content.
  await expect(preview.getByRole('heading', { name: 'Von ihr' })).toBeVisible()
  await row(page, 'Von mir').click()
  await expect(preview.getByRole('textbox', { name: 'Von mir' })).toBeVisible()
})

test('a reply to a ticket uses its template and contains the marker for filing the next reply', async ({ page }) => {
  await signIn(page, undefined, '/t-1/more/entity/ticket')
  await page.getByRole('row').nth(3).click()
  await page.getByRole('button', { name: 'E-Mail', exact: true }).first().click()
  await page.getByRole('button', { name: 'Standard für diesen Zweck' }).first().click()
  // Waits until the template is marked as the default before it is used, so that the choice below
  // does not overtake the change.
  await expect(page.getByRole('button', { name: 'Standard für diesen Zweck', pressed: true })).toBeVisible()
  await page.getByRole('button', { name: 'Ticket: Eingang bestätigen' }).click()
  await expect(field(page, 'Betreff')).toHaveValue(/Ihre Meldung \S+/)
  await expect(recipients(page)).toHaveCount(1)
  await field(page, 'Betreff').fill('Ticket gemeldet')
  // As a draft it still belongs to the ticket.
  await form(page).getByRole('button', { name: 'Als Entwurf speichern' }).click()
  await expect(form(page)).toBeHidden()
  await page.goto(list)
  await row(page, 'Ticket gemeldet').dblclick()
  // The draft is loaded after its form opens. Sending before the text has arrived would not test
  // the stored draft.
  await expect(body(page)).not.toBeEmpty()
  const sent = sentBy(page, 'startJobSaveSendMail')
  await send(page)
  const { attachToEntityType, attachToEntityPK } = await sent
  expect(attachToEntityType).toBe('Ticket')
  // Checks the form of the key, 36 letters, digits, underscores or hyphens, because its value is
  // not known in advance. The mail that is sent again is compared with this value.
  expect(attachToEntityPK).toMatch(/^[\w-]{36}$/)
  await expect(form(page)).toBeHidden()
  await row(page, 'Ticket gemeldet').dblclick()
  await expect(arrived(page).locator('[id^="tnw-ticket"]')).toHaveCount(1)
  // The mail also belongs to the ticket when it is sent again.
  await form(page).getByRole('button', { name: 'Erneut senden' }).click()
  const repeated = sentBy(page, 'startJobSaveSendMail')
  await send(page)
  expect((await repeated).attachToEntityPK).toBe(attachToEntityPK)
})

test.describe('if the server fails', () => {
  test.use({ expectedErrors: [/50\d|GraphQL|Failed to load/] })

  test('a mail that is saved but cannot be sent stays open as a draft with its pictures', async ({ page, server }) => {
    const text = (address: string) => `<p>Hallo <img alt="Logo" src="${address}"></p>`
    // The same text with two addresses for its picture: a reference into the mail, which a browser
    // cannot load, and a rewritten one, which it can. The form has to go on showing the second
    // after the failure.
    const pictures = { bodyHtml: text('cid:logo@1'), rewrittenBodyHtml: text('/assets/icons/Bubble_4.svg') }
    await server('put', 'eMail', { code: 9006, art: 'EINGEHEND_HTML', from: 'anna@kunde.example', ...pictures })
    await signIn(page, undefined, `${list}/details/new?mode=reply&templateId=9006`)
    await field(page, 'Betreff').fill('Nicht verloren')
    await server('fault', { on: 'startJobSaveSendMail', status: 500 })
    await send(page)
    await expect(page.getByRole('alert').first()).toBeVisible()
    await expect(field(page, 'Betreff')).toHaveValue('Nicht verloren')
    // The address changes from "new" to the number of the mail. The draft was therefore saved
    // before sending failed, and the next attempt uses the same mail. That is why one row is
    // expected below.
    await expect(page).toHaveURL(/details\/\d+/)
    await expect(body(page).getByRole('img', { name: 'Logo' })).toHaveAttribute('src', /Bubble_4/)
    await send(page)
    await expect(form(page)).toBeHidden()
    await expect(page.getByRole('row', { name: /Nicht verloren/ })).toHaveCount(1)
    await expect(row(page, 'Nicht verloren')).toContainText('Ausgehend')
  })

  test('a sent mail closes without an error if only the answer was lost', async ({ page, server }) => {
    await server('put', 'eMail', { code: 9007, art: 'EINGEHEND_HTML', from: 'anna@kunde.example' })
    await signIn(page, undefined, `${list}/details/new?mode=reply&templateId=9007`)
    await field(page, 'Betreff').fill('Nur einmal')
    // The mail is sent, but the client gets no answer. It has to find out that the mail has left
    // instead of showing an error or offering to send it again.
    await server('fault', { on: 'startJobSaveSendMail', lost: true })
    await send(page)
    await expect(form(page)).toBeHidden()
    await expect(row(page, 'Nur einmal')).toContainText('Ausgehend')
    await expect(page.getByText('schiefgelaufen')).toHaveCount(0)
  })
})

test('a reply to a complete foreign mail contains every word and fills none of its text marks', async ({
  page,
  server,
}) => {
  // The loop opens, answers and sends a mail for each entry of `mails`, which takes longer than a
  // usual test.
  test.setTimeout(180_000)
  const mark = '<span class="textmarke" data-item="kunde.umsatz" data-name="X">Umsatz</span>'
  await storeSession(page)
  for (const [index, mail] of mails.entries()) {
    const code = 9300 + index
    // Puts a text mark at the end of the foreign mail. A mail without a closing body tag would
    // stay as it is, and the check for the disabled mark would then fail.
    const bodyHtml = mail.replace('</body>', `${mark}</body>`)
    await server('put', 'eMail', { code, art: 'EINGEHEND_HTML', betreff: 'Neuigkeiten', from: 'x@y.example', bodyHtml })
    await page.goto(`${list}/details/new?mode=reply&templateId=${code}`)
    await expect(body(page)).toBeFocused()
    await page.keyboard.type('Danke!')
    const sent = page.waitForRequest((request) => !!request.postData()?.includes('upsertEMail('))
    await send(page)
    // The body of the request is a list of operations. This picks the one whose input has a text,
    // and the destructuring fails if there is none.
    const { variables } = JSON.parse((await sent).postData()!).find(
      (sent: { variables: { input?: { bodyHtml?: string } } }) => sent.variables.input?.bodyHtml,
    )
    const answer = variables.input.bodyHtml
    // Spacing and line breaks may change when a mail is quoted, so they are removed on both sides:
    // "Guten  Tag" and "Guten Tag" both become "GutenTag".
    const plain = (text: string) => text.replace(/\s+/g, '')
    expect(plain(await words(page, answer)), `mail ${index}`).toContain(plain(await words(page, bodyHtml)))
    // The mark of the sender stays as text, but under another attribute name. With `data-item` it
    // would be filled with the figures of the user's own customer and sent out.
    expect(answer).toContain('data-item-disabled="kunde.umsatz"')
    expect(answer).not.toMatch(/<script| on\w+=/i)
  }
})
