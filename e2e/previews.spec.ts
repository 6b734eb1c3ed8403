import type { Locator, Page } from '@playwright/test'
import { expect, isInSight, listOf, sentBy, signIn, smallTargets, test } from './support.ts'

test.use({ viewport: { width: 1440, height: 900 } })

const preview = (page: Page) => page.getByRole('region', { name: 'Vorschau' })
const title = (page: Page) => preview(page).getByRole('textbox').first()
const row = (page: Page, ...texts: string[]) =>
  texts.reduce((rows, hasText) => rows.filter({ hasText }), page.getByRole('row')).first()
const day = (page: Page) => preview(page).getByRole('textbox', { name: 'Datum', exact: true })
const openList = (page: Page, entity: string, user?: string) => signIn(page, user, listOf(entity))

test('two users browse through notes and edit the same one', async ({ page, browser, baseURL }) => {
  await openList(page, 'note')
  await page.getByRole('row').nth(2).click()
  await expect(title(page)).toBeVisible()
  const first = await title(page).inputValue()
  await page.keyboard.press('ArrowDown')
  await expect(title(page)).not.toHaveValue(first)
  const name = await title(page).inputValue()

  const other = await (await browser.newContext({ baseURL, viewport: { width: 1440, height: 900 } })).newPage()
  await openList(other, 'note', 'kollegin@musterwerk.example')
  await row(other, name).click()
  await expect(title(other)).toHaveValue(name)

  // A selected date is saved immediately, and the other user sees it.
  const [was, month, year] = (await day(page).inputValue()).split('.') as [string, string, string]
  const chosen = was === '01' ? '02' : String(Number(was) - 1).padStart(2, '0')
  await day(page).click()
  // The calendar also shows some days of the adjacent months.
  const days = page.getByRole('gridcell', { name: String(Number(chosen)), exact: true })
  await (Number(chosen) > 20 ? days.last() : days.first()).click()
  await expect(row(page, name, `${chosen}.${month}.${year}`)).toBeVisible()
  await expect(day(other)).toHaveValue(`${chosen}.${month}.${year}`)
  await expect(title(other), 'selecting a value does not lock the record').toBeEnabled()

  // While one user is typing, the other can only read. Both changes are kept.
  await title(page).fill('Gemeinsam berichtigt')
  await expect(preview(other).getByText('bearbeitet gerade dieses Objekt')).toBeVisible()
  await expect(title(other)).toBeDisabled()
  await title(page).press('Enter')
  await expect(title(other)).toHaveValue('Gemeinsam berichtigt')
  await expect(title(other)).toBeEnabled()
  await expect(row(page, 'Gemeinsam berichtigt', `${chosen}.${month}.${year}`)).toBeVisible()
})

for (const slow of ['upsertNotiz', 'setObjectLock'])
  test(`a form opened while its preview waits for ${slow} shows the saved values`, async ({ page, server }) => {
    await openList(page, 'note')
    const note = page.getByRole('row').nth(2)
    const form = page.getByRole('dialog')
    // The second time the form starts with the cached values.
    await note.dblclick()
    await expect(form.getByRole('textbox', { name: 'Datum', exact: true })).toBeVisible()
    await page.keyboard.press('Escape')
    await expect(form).toHaveCount(0)
    await title(page).fill('Gerade erst umbenannt')
    await server('fault', { on: slow, delay: 700 })
    await note.dblclick()
    await form.getByRole('textbox').first().press('End')
    await page.keyboard.type(' und ergänzt')
    await expect(form.getByRole('textbox').first()).toHaveValue('Gerade erst umbenannt und ergänzt')
  })

test('a record is free again after it was edited beside the list and in a drawer at the same time', async ({
  page,
  server,
}) => {
  await openList(page, 'visitationReport')
  await page.getByRole('row').nth(2).click()
  const locks: string[] = []
  page.on('request', (request) => locks.push(...(request.postData()?.match(/(set|remove)ObjectLock(?=\()/g) ?? [])))
  await server('fault', { on: 'upsertBesuchsbericht', delay: 1500 })
  const sent = sentBy(page, 'upsertBesuchsbericht')
  await title(page).fill('Eins')
  await title(page).press('Enter')
  // Opens the record over the page, as a notification does.
  await page.evaluate(
    (id) => {
      history.pushState({ ...history.state, idx: history.state.idx + 1 }, '', `${location.pathname}/details/${id}`)
      dispatchEvent(new PopStateEvent('popstate', { state: history.state }))
    },
    (await sent).input.code,
  )
  await expect(page.getByRole('dialog').getByRole('textbox').first()).toHaveValue('Eins')
  await expect.poll(() => locks.at(-1)).toBe('removeObjectLock')

  await server('fault', { on: 'upsertBesuchsbericht', delay: 1500 })
  await title(page).fill('Zwei')
  await title(page).press('Enter')
  await title(page).fill('Drei')
  await page.goBack()
  await expect(row(page, 'Drei')).toBeVisible()
  await expect.poll(() => locks.at(-1)).toBe('removeObjectLock')

  await title(page).fill('Vier')
  await title(page).press('Enter')
  await expect(row(page, 'Vier')).toBeVisible()
  await expect.poll(() => locks.at(-1)).toBe('removeObjectLock')
})

test('words that are typed into a record again and again arrive in order, however slow the answers are', async ({
  page,
  server,
}) => {
  await openList(page, 'task')
  const [edited, other] = [page.getByRole('row').nth(3), page.getByRole('row').nth(6)]
  await edited.click()
  await title(page).fill('Null')
  await title(page).press('Enter')
  await expect(row(page, 'Null')).toBeVisible()
  await server('fault', { delay: 700, times: 200 })
  const add = async (text: string) => {
    await title(page).click()
    await title(page).press('End')
    await page.keyboard.type(text)
  }
  await add(' eins')
  await page.keyboard.press('Enter')
  await add(' zwei')
  await page.keyboard.press('Enter')
  await other.click()
  await page.waitForTimeout(300)
  await edited.click()
  await expect(title(page)).toHaveValue('Null eins zwei')
  await add(' drei')
  await other.click()
  await expect(row(page, 'Null eins zwei drei')).toBeVisible()
  await expect(page.getByText('Noch nicht gespeichert')).toHaveCount(0)
  await server('clearFaults')
})

test('Escape takes back what was typed since the last Enter, even if the server is still saving', async ({
  page,
  server,
}) => {
  await openList(page, 'note')
  await page.getByRole('row').nth(2).click()
  await server('fault', { on: 'upsertNotiz', delay: 1500 })
  await title(page).fill('Neuer Titel')
  await title(page).press('Enter')
  await title(page).press('End')
  await page.keyboard.type('!')
  await page.keyboard.press('Escape')
  await expect(row(page, 'Neuer Titel')).toBeVisible()
  await expect(title(page)).toHaveValue('Neuer Titel')
})

test('Escape shows the title of a colleague that arrives while the user is typing', async ({ page, server }) => {
  await page.routeWebSocket(/./, (socket) => void socket.close())
  await openList(page, 'note')
  await page.getByRole('row').nth(2).click()
  await expect(day(page)).toHaveValue(/\d/)
  await server('put', 'note', { code: 599, titel: 'Vom Kollegen', datum: '2099-04-17T00:00:00Z' })
  await server('fault', { delay: 700, times: 5 })
  await title(page).fill('Verschrieben')
  await expect(day(page)).toHaveValue('17.04.2099')
  await title(page).press('Escape')
  await expect(title(page)).toHaveValue('Vom Kollegen')
})

test('the next record receives what the user enters while the previous one is still shown', async ({
  page,
  server,
}) => {
  const task = { benutzerCode: 5, datum: '2099-03-30T00:00:00Z', datumBis: '2099-03-31T00:00:00Z' }
  // Only adjacent records are loaded in advance.
  for (let index = 0; index < 7; index++)
    await server('put', 'task', { ...task, code: 9110 + index, titel: `Folgt ${index}` })
  await openList(page, 'task')
  await row(page, 'Folgt 0').click()
  await expect(title(page)).toHaveValue('Folgt 0')
  for (const [next, field, keys, result] of [
    ['Folgt 2', preview(page).getByRole('textbox', { name: 'Fällig', exact: true }), ['17.4.99', 'Tab'], '17.04.2099'],
    ['Folgt 4', preview(page).getByRole('button', { name: /^Status/ }), ['Erl', 'Enter'], 'Erledigt'],
    ['Folgt 6', title(page), ['!', 'Enter'], 'Folgt 6!'],
  ] as const) {
    const { x, y, width } = (await field.boundingBox())!
    await server('fault', { delay: 700, times: 9 })
    await row(page, next).click()
    await page.mouse.click(x + width - 10, y + 10)
    await page.keyboard.type(keys[0])
    await page.keyboard.press(keys[1])
    await expect(row(page, next, result)).toBeVisible()
    await server('clearFaults')
  }
})

test('a company chosen before the answer is stored, and a wrong date is named, if the user selects another record', async ({
  page,
  server,
}) => {
  const task = { sDObjType: 'KUNDE', sDObjMemberCode: 1, benutzerCode: 5, datum: '2099-03-30T00:00:00Z' }
  await server('put', 'task', { ...task, code: 9103, titel: 'Schnell verlassen' })
  await server('put', 'task', { ...task, code: 9104, titel: 'Die nächste' })
  await openList(page, 'task')
  const [edited, other] = [row(page, 'Schnell verlassen'), row(page, 'Die nächste')]
  const customer = preview(page).getByRole('button', { name: /^Kunde/ })
  await edited.click()
  await expect(title(page)).toHaveValue('Schnell verlassen')
  await server('fault', { delay: 500, times: 20 })
  await customer.focus()
  await page.keyboard.type('Jansen')
  await page.keyboard.press('Enter')
  await other.click()
  await expect(title(page)).toHaveValue('Die nächste')
  await server('clearFaults')
  await edited.click()
  await expect(title(page)).toHaveValue('Schnell verlassen')
  await expect(customer).toHaveAccessibleName(/Jansen/)

  await preview(page).getByRole('textbox', { name: 'Fällig' }).focus()
  await page.keyboard.type('31.11.')
  await other.click()
  const message = page.getByText('Noch nicht gespeichert: „Schnell verlassen“ | Fällig: 31.11.')
  await expect(message).toBeVisible()
  await edited.click()
  await expect(title(page)).toHaveValue('Schnell verlassen')
  await preview(page).getByRole('textbox', { name: 'Fällig' }).focus()
  await page.keyboard.type('30.11.')
  await page.keyboard.press('Tab')
  await expect(message).toBeHidden()
})

test('several tasks can be edited together after a question, and differing values stay', async ({ page }) => {
  await openList(page, 'task')
  await page.getByRole('row').nth(2).click()
  await page
    .getByRole('row')
    .nth(4)
    .click({ modifiers: ['Shift'] })
  await expect(preview(page).getByRole('heading', { name: '3 gewählt' })).toBeVisible()
  const choose = async (answer: string) => {
    await preview(page)
      .getByRole('button', { name: /^Bearbeiter/ })
      .click()
    await page.getByRole('option', { name: 'Norbert Huber' }).click()
    await expect(page.getByRole('dialog').getByText('Hierdurch werden 3 Datensätze geändert')).toBeVisible()
    await page.getByRole('button', { name: answer }).click()
  }
  await choose('Abbrechen')
  await expect(preview(page).getByRole('button', { name: 'Bearbeiter (Mehrere)' })).toBeVisible()
  await choose('OK')
  await expect(preview(page).getByRole('button', { name: /^Bearbeiter.*Norbert Huber/ })).toBeVisible()
  await expect(page.getByRole('row', { selected: true }).filter({ hasText: 'Norbert Huber' })).toHaveCount(3)
  await expect(
    preview(page)
      .getByRole('button', { name: /\(Mehrere\)$/ })
      .first(),
  ).toBeVisible()
})

test('if a colleague deletes one of several tasks during the question, only the others are changed', async ({
  page,
  server,
}) => {
  const task = { benutzerCode: 1, status: 'OFFEN', datum: '2099-03-30T00:00:00Z' }
  for (const code of [9501, 9502, 9503]) await server('put', 'task', { ...task, code, titel: `Pumpe ${code}` })
  await openList(page, 'task')
  await row(page, 'Pumpe 9501').click()
  for (const name of ['Pumpe 9502', 'Pumpe 9503']) await row(page, name).click({ modifiers: ['Control'] })
  await preview(page)
    .getByRole('button', { name: /^Status/ })
    .click()
  await page.getByRole('option', { name: 'Erledigt' }).click()
  const question = page.getByRole('dialog').filter({ hasText: '3 Datensätze geändert' })
  await expect(question).toBeVisible()
  await server('remove', 'task', 9502)
  await expect(row(page, 'Pumpe 9502')).toHaveCount(0)
  await question.getByRole('button', { name: 'OK' }).click()
  await expect(page.getByRole('alert')).toHaveText(['Geändert: 2. Inzwischen gelöscht: Pumpe 9502.'])
  for (const name of ['Pumpe 9501', 'Pumpe 9503']) await expect(row(page, name)).toContainText('Erledigt')
  await expect(row(page, 'Pumpe 9502'), 'it is not created again').toHaveCount(0)
})

test('a user with rights for their own records can edit these beside the list', async ({ page, server }) => {
  const mail = { art: 'AUSGEHEND', datum: '2099-01-01T00:00:00Z' }
  await server('put', 'eMail', { ...mail, code: 9501, betreff: 'Von mir', benutzerCode: 9 })
  await server('put', 'eMail', { ...mail, code: 9502, betreff: 'Von anderen', benutzerCode: 2 })
  await openList(page, 'eMail', 'eigene@musterwerk.example')
  await row(page, 'Von anderen').click()
  await expect(preview(page).getByRole('heading', { name: 'Von anderen' })).toBeVisible()
  await row(page, 'Von mir').click()
  await expect(title(page)).toHaveValue('Von mir')
  await title(page).fill('Von mir berichtigt')
  await title(page).press('Enter')
  await expect(row(page, 'Von mir berichtigt')).toBeVisible()
})

test('a renamed record that leaves the visible rows stays open, and the list keeps its position', async ({ page }) => {
  await openList(page, 'note')
  await page.getByRole('button', { name: 'Betreff' }).first().click()
  await page.getByRole('row').nth(4).click()
  await expect(title(page)).toBeVisible()
  const next = await page.getByRole('row').nth(5).innerText()
  await title(page).fill('zzz ganz ans Ende')
  await title(page).press('Enter')
  await expect(page.getByRole('row').nth(4)).toHaveText(next, { useInnerText: true })
  await expect(title(page)).toHaveValue('zzz ganz ans Ende')
  await page.getByRole('grid').focus()
  await page.keyboard.press('ArrowDown')
  await expect(page.getByRole('row', { selected: true })).toHaveText(next, { useInnerText: true })
})

test.describe('on a small tablet', () => {
  test.use({ viewport: { width: 840, height: 670 }, hasTouch: true, isMobile: true })

  test('the preview and the list share the page, without the filters', async ({ page }) => {
    await openList(page, 'customer')
    await page.getByRole('row').nth(2).tap()
    await expect.poll(async () => (await page.getByRole('grid').boundingBox())!.width).toBe(420)
  })

  test('the keyboard does not change the page in which the user writes', async ({ page }) => {
    await openList(page, 'note')
    await page.getByRole('row').nth(2).tap()
    const comment = page.getByRole('textbox', { name: 'Kommentar hinzufügen' })
    await comment.tap()
    await page.setViewportSize({ width: 840, height: 370 })
    await page.keyboard.type('Von unter')
    await expect(page.getByRole('row').first(), 'beside the preview').toBeVisible()
    await page.keyboard.type('wegs')
    await expect(comment).toHaveText('Von unterwegs')
  })
})

test.describe('on a phone', () => {
  test.use({ viewport: { width: 390, height: 844 }, hasTouch: true, isMobile: true })

  test('a tap shows the record with its actions at the bottom, and Back returns to the list', async ({ page }) => {
    await openList(page, 'note')
    await expect.poll(() => smallTargets(page)).toEqual([])
    await page.getByRole('row').nth(2).tap()
    await expect(title(page)).toBeVisible()
    const name = await title(page).inputValue()
    await expect.poll(() => smallTargets(page)).toEqual([])
    const comment = page.getByRole('textbox', { name: 'Kommentar hinzufügen' })
    await comment.tap()
    await page.keyboard.type('Von unter')
    for (const [width, height] of [
      [844, 390],
      [390, 844],
    ] as const) {
      await page.setViewportSize({ width, height })
      await expect(comment, 'turning the phone keeps the focus').toBeFocused()
    }
    await page.keyboard.type('wegs')
    await page.getByRole('button', { name: 'Kommentar hinzufügen' }).tap()
    await expect(preview(page).getByRole('article').getByText('Von unterwegs')).toBeVisible()
    const mayLeave = () => window.dispatchEvent(new Event('beforeunload', { cancelable: true }))
    await expect.poll(() => page.evaluate(mayLeave), 'a sent comment is not unsaved').toBe(true)
    await comment.tap()
    await preview(page).getByText('Von unterwegs').tap()
    await expect(
      page.getByRole('toolbar', { name: 'Formatierungsleiste' }),
      'the tap that leaves the empty field folds it',
    ).toBeHidden()
    await page.goBack()
    await expect(preview(page)).toBeHidden()
    await row(page, name).tap()
    await page.getByRole('toolbar').getByRole('link', { name: 'Bearbeiten' }).tap()
    await expect(page.getByRole('textbox', { name: 'Betreff' })).toHaveValue(name)
    await expect.poll(() => smallTargets(page)).toEqual([])
    // Back leads from the form to the preview, and from there to the list.
    await page.goBack()
    await expect(page.getByRole('dialog', { name: 'Vorschau' })).toBeVisible()
    await page.goBack()
    await row(page, name).tap()
    const mail = preview(page).getByRole('link', { name: 'E-Mail' })
    const opened = mail.evaluate((link) => new Promise((done) => link.addEventListener('click', () => done(true))))
    await mail.tap()
    expect(await opened, 'the focus does not move the link').toBe(true)
    await preview(page).getByRole('link', { name: 'Kundenakte öffnen' }).tap()
    await expect(page, 'the link stays below the finger').toHaveURL(/customers/)

    await page.goto('/t-1/customers/1?activeView=basedata')
    await expect(preview(page).getByRole('link', { name: /Maier Blechbearbeitung/ })).toBeVisible()
    await expect.poll(() => smallTargets(page)).toEqual([])
  })

  test('a date stays in sight below the title while the keyboard and its calendar are open', async ({
    page,
    server,
  }) => {
    await server('put', 'ticket', {
      iD: 9200,
      titel: 'Lange Beschreibung',
      problembeschreibung: '<p>Lager heiß.</p>'.repeat(20),
      creationDate: '2099-01-01T00:00:00Z',
    })
    await openList(page, 'ticket')
    await row(page, 'Lange Beschreibung').tap()
    const date = preview(page).getByRole('textbox', { name: 'Wiedervorlage' })
    await date.tap()
    await page.setViewportSize({ width: 390, height: 506 })
    await expect(page.getByRole('button', { name: 'Heute' })).toBeInViewport({ ratio: 1 })
    await expect.poll(() => date.evaluate(isInSight)).toBe(true)
  })
})

test('a record deleted by another user disappears from the preview', async ({ page, server }) => {
  const customer = { sDObjType: 'KUNDE', sDObjMemberCode: 1 }
  await server('put', 'note', { code: 9201, titel: 'Bald gelöscht', datum: '2099-01-01T00:00:00Z', ...customer })
  await signIn(page, undefined, '/t-1/customers/1')
  await page.getByText('Bald gelöscht').click()
  await expect(title(page)).toHaveValue('Bald gelöscht')
  await server('remove', 'note', 9201)
  await expect(preview(page).getByText('Diesen Datensatz gibt es nicht mehr.')).toBeVisible()
})

test.describe('a value that cannot be saved', () => {
  test.use({
    expectedErrors: [/GraphQL|Störung|500|Failed to (load|fetch)|DISCONNECTED|Network error|Replication|WebSocket/],
  })

  test('stays marked in its field until the server accepts it', async ({ page, server }) => {
    await openList(page, 'note')
    await page.getByRole('row').nth(2).click()
    await expect(title(page)).toBeVisible()
    await server('fault', { on: 'upsertNotiz', status: 500 })
    await title(page).fill('Kommt noch an')
    await title(page).press('Enter')
    await expect(title(page)).toHaveAttribute('aria-invalid', 'true')
    await expect(title(page)).toHaveValue('Kommt noch an')
    await title(page).press('Enter')
    await expect(row(page, 'Kommt noch an')).toBeVisible()
    await expect(title(page)).toHaveAttribute('aria-invalid', 'false')
    // The earlier error message disappears.
    await expect(page.getByRole('alert')).toBeHidden({ timeout: 2000 })
  })

  test('because the network is down is sent when it is back', async ({ page, context }) => {
    await openList(page, 'note')
    await page.getByRole('row').nth(2).click()
    await expect(title(page)).toBeVisible()
    await context.setOffline(true)
    await title(page).fill('Im Tunnel geschrieben')
    await title(page).press('Enter')
    await expect(title(page)).toHaveAttribute('aria-invalid', 'true')
    await context.setOffline(false)
    await expect(row(page, 'Im Tunnel geschrieben')).toBeVisible()
    await expect(title(page)).toHaveAttribute('aria-invalid', 'false')
  })

  test('is shown again when the user returns to the record', async ({ page, server }) => {
    await openList(page, 'note')
    await page.getByRole('row').nth(2).click()
    const name = await title(page).inputValue()
    await server('fault', { on: 'upsertNotiz', status: 500, delay: 500 })
    await title(page).fill('Zu früh gegangen')
    await page.getByRole('row').nth(5).click()
    await expect(page.getByRole('alert')).toBeVisible()
    await row(page, name).click()
    await expect(title(page)).toHaveValue('Zu früh gegangen')
    await expect(title(page)).toHaveAttribute('aria-invalid', 'true')
    await title(page).press('Enter')
    await expect(row(page, 'Zu früh gegangen')).toBeVisible()
    await page.getByRole('row').nth(5).click()
    await row(page, 'Zu früh gegangen').click()
    await expect(title(page)).toHaveAttribute('aria-invalid', 'false')
  })
})

test.describe('a colleague opens the record while the user is typing', () => {
  test.beforeEach(async ({ page, server }) => {
    await server('put', 'note', { code: 9301, titel: 'Vorher', datum: '2099-01-01T00:00:00Z' })
    await openList(page, 'note')
    await row(page, 'Vorher').click()
    await title(page).fill('Nicht ver')
    await server('lock', 'NOTIZ', '9301')
    await expect(preview(page).getByText('bearbeitet gerade dieses Objekt')).toBeVisible()
    await page.keyboard.type('loren')
    await page.keyboard.press('Enter')
    await expect(marked(page)).toHaveText('Nicht verloren')
  })
  const marked = (page: Page) => preview(page).getByTitle(/^Objekt durch .+ geöffnet$/)

  test('typed text stays, shows the reason, and is sent when the lock is released', async ({ page, server }) => {
    let isSent = false
    page.on('request', (request) => {
      isSent ||= !!request.postData()?.includes('upsertNotiz(')
    })
    await page.getByRole('row').nth(5).click()
    await expect(preview(page).getByText('Nicht verloren')).toBeHidden()
    await row(page, 'Vorher').click()
    await expect(marked(page)).toHaveText('Nicht verloren')
    expect(isSent, 'over the lock of a colleague').toBe(false)
    await server('unlock', 'NOTIZ', '9301')
    await expect(row(page, 'Nicht verloren')).toBeVisible()
    await expect(title(page)).toHaveAttribute('aria-invalid', 'false')
  })

  test('typed text that the user has left is sent when the lock is released', async ({ page, server }) => {
    const message = page.getByRole('status').filter({ hasText: /„Vorher“ \| Objekt durch .+ geöffnet/ })
    await page.getByRole('row').nth(5).click()
    await expect(message).toBeVisible()
    await page.getByRole('navigation').getByRole('link', { name: 'Kunden', exact: true }).click()
    await expect(page.getByRole('row').first()).toBeHidden()
    await expect(message).toBeVisible()
    await server('unlock', 'NOTIZ', '9301')
    await expect(message).toBeHidden()
    await page.goBack()
    await expect(row(page, 'Nicht verloren')).toBeVisible()
  })

  test("typed text does not overwrite the colleague's change", async ({ page, server }) => {
    await page.getByRole('row').nth(5).click()
    await row(page, 'Vorher').click()
    await expect(marked(page)).toHaveText('Nicht verloren')
    await server('put', 'note', { code: 9301, titel: 'Vom Kollegen' })
    await expect(row(page, 'Vom Kollegen')).toBeVisible()
    await server('unlock', 'NOTIZ', '9301')
    await expect(title(page)).toHaveAttribute('title', /von jemand anderem geändert/)
    await expect(title(page)).toHaveValue('Nicht verloren')
    await expect(row(page, 'Vom Kollegen')).toBeVisible()
    await title(page).press('Enter')
    await expect(row(page, 'Nicht verloren')).toBeVisible()
  })
})

test('a new start of a task is only saved together with the due date that it has moved', async ({ page, server }) => {
  const stored = { code: 9302, titel: 'Messe planen', datum: '2099-03-02T00:00:00Z', enddatum: '2099-03-05T00:00:00Z' }
  await server('put', 'task', stored)
  await openList(page, 'task')
  await row(page, 'Messe planen').click()
  const [start, due] = ['Beginn', 'Fällig'].map((name) => preview(page).getByRole('textbox', { name, exact: true }))
  await start!.focus()
  await page.keyboard.type('10032099')
  await server('lock', 'AUFGABE', '9302')
  await expect(preview(page).getByText('bearbeitet gerade dieses Objekt')).toBeVisible()
  await title(page).press('Tab')
  await expect(due!).toHaveValue('10.03.2099')
  await server('put', 'task', { code: 9302, enddatum: '2099-03-07T00:00:00Z' })
  await expect(row(page, 'Messe planen')).toContainText('07.03.2099')
  const sent = sentBy(page, 'upsertAufgabe')
  await server('unlock', 'AUFGABE', '9302')
  await expect(start!).toHaveAccessibleDescription(/von jemand anderem geändert/)
  await start!.press('Tab')
  expect((await sent).input).toMatchObject({
    datum: expect.stringMatching(/^2099-03-10/),
    enddatum: expect.stringMatching(/^2099-03-10/),
  })
})

test.describe('a record that cannot be loaded', () => {
  test.use({ expectedErrors: [/500|Network error/] })

  test('shows an error instead of the previous record and can be requested again', async ({ page }) => {
    await openList(page, 'note')
    await page.getByRole('row').nth(2).click()
    const first = await title(page).inputValue()
    await page.route('**/graphql*', (route) => route.fulfill({ status: 500 }))
    await page.getByRole('row').nth(8).click()
    await expect(preview(page).getByText('Der Datensatz konnte nicht geladen werden.')).toBeVisible()
    await page.unroute('**/graphql*')
    await preview(page).getByRole('button', { name: 'Erneut versuchen' }).click()
    await expect(title(page)).toBeVisible()
    await expect(title(page)).not.toHaveValue(first)
  })
})

test('the probability, the rating and the status of a sales opportunity stay consistent', async ({ page }) => {
  await openList(page, 'salesOpportunities')
  const chosen = page.getByRole('row').filter({ hasText: 'Offen' }).first()
  await chosen.click()
  const evaluation = preview(page).getByRole('button', { name: /^Bewertung/ })
  await evaluation.click()
  const percent = page.getByRole('textbox', { name: 'Bewertung', exact: true })
  // A text that is not a number stays in the form.
  await page.keyboard.type('5x')
  await page.getByRole('button', { name: 'OK', exact: true }).click()
  await expect(page.getByText('Bewertung: 5x: Ungültiger Wert.')).toBeVisible()
  await expect(percent).toHaveValue('5x')
  await percent.fill('34')
  await percent.press('Tab')
  await expect(percent).toHaveValue('30')
  await percent.fill('0')
  await expect(page.getByRole('button', { name: /^Status Verloren/ })).toBeVisible()
  await page.getByRole('button', { name: /^Bewertungsstatus/ }).click()
  await page.getByText('75 % - Verhandlung').click()
  await page.getByRole('textbox', { name: 'Kommentar', exact: true }).fill('Budget ist da')
  const nextSave = () => page.waitForRequest((request) => !!request.postData()?.includes('upsertVerkaufschance('))
  const saved = nextSave()
  await page.getByRole('button', { name: 'OK', exact: true }).click()
  expect((await saved).postData()).toContain('"ratings":{"set":[{"comment":"Budget ist da"}]}')
  await expect(evaluation).toHaveAccessibleName('Bewertung 75 %')
  await expect(chosen).toContainText('Offen')

  // Adding a comment changes nothing else. It is kept when the user clicks beside the form.
  await evaluation.click()
  const comment = page.getByRole('textbox', { name: 'Kommentar', exact: true })
  await expect(comment).toHaveValue('')
  await comment.fill('Bleibt dabei')
  await page.mouse.click(5, 5)
  await expect(comment).toHaveCount(0)
  await evaluation.click()
  await expect(comment).toHaveValue('Bleibt dabei')
  await percent.press('Tab')
  const commented = nextSave()
  await page.getByRole('button', { name: 'OK', exact: true }).click()
  expect((await commented).postData()).toMatch(
    /"input":\{"code":\d+\},"relations":\{"ratings":\{"set":\[\{"comment":"Bleibt dabei"\}\]/,
  )

  // A rating is kept, too.
  await evaluation.click()
  await percent.fill('40')
  await page.mouse.click(5, 5)
  await expect(page.getByText('Noch nicht gespeichert: „Bewertung“').first()).toBeVisible()
  await evaluation.click()
  await expect(percent).toHaveValue('40')
})

test('a typed rating counts although the form is confirmed before its answer', async ({ page, server }) => {
  await openList(page, 'salesOpportunities')
  await page.getByRole('row').filter({ hasText: 'Offen' }).first().click()
  await preview(page)
    .getByRole('button', { name: /^Bewertung/ })
    .click()
  await server('fault', { on: 'GetSalesOpportunityRatingStatus', delay: 1000 })
  await page.getByRole('button', { name: /^Bewertungsstatus/ }).focus()
  await page.keyboard.type('verhand')
  await page.keyboard.press('Tab')
  const saved = sentBy(page, 'upsertVerkaufschance')
  await page.keyboard.press('Control+Enter')
  expect((await saved).input).toMatchObject({ wahrscheinlichkeitProzent: 75 })
})

test('sales opportunities that are rated together keep their own status', async ({ page, server }) => {
  const soon = { datumErstellt: '2099-01-01T00:00:00Z' }
  await server('put', 'salesOpportunities', { ...soon, code: 901, name: 'Als Angebot', status: 'CONVERTED_TO_OFFER' })
  await server('put', 'salesOpportunities', { ...soon, code: 902, name: 'Noch offen', status: 'ACTIVE' })
  await openList(page, 'salesOpportunities')
  await row(page, 'Als Angebot').click()
  await row(page, 'Noch offen').click({ modifiers: ['Shift'] })
  await preview(page)
    .getByRole('button', { name: /^Bewertung/ })
    .click()
  await page.getByRole('textbox', { name: 'Bewertung', exact: true }).fill('0')
  await page.keyboard.press('Enter')
  await page.getByRole('dialog').getByRole('button', { name: 'OK', exact: true }).click()
  await expect(row(page, 'Noch offen')).toContainText('Verloren')
  await expect(row(page, 'Als Angebot')).toContainText('➔ Angebot')
})

/** A field that shrinks when the user leaves it must not move the target of the click. */
async function expectStillDuringClick(page: Page, target: Locator) {
  await target.hover()
  const top = async () => (await target.boundingBox())?.y
  const before = await top()
  await page.mouse.down()
  // Some fields close with the next task.
  await page.waitForTimeout(50)
  expect(await top()).toBe(before)
  await page.mouse.up()
}

test('a ticket cannot be closed without a solution if the company requires one', async ({ page, server }) => {
  await server('put', 'setting', { name: 'Pflichtfeld Ticketlösung', value: 'true', settingType: 'GLOBAL' })
  await server('put', 'ticket', {
    iD: 9001,
    nummer: 9001,
    titel: 'Ohne Lösung',
    status1: 'OFFEN',
    loesungsText: '<p> </p>',
    problembeschreibung: 'Erst <so>\nund dann so',
    creationDate: '2099-01-01T00:00:00Z',
  })
  await openList(page, 'ticket')
  await row(page, 'Ohne Lösung').click()
  await expect(preview(page).getByText('Erst <so>')).toBeVisible()
  const status = preview(page).getByRole('button', { name: /^Status/ })
  await title(page).fill(`Ohne Lösung ${'und immer noch '.repeat(9)}`)
  await expectStillDuringClick(page, status)
  await page.keyboard.press('Escape')
  await preview(page).getByText('Erst <so>').click()
  await page.keyboard.type('Wirklich! ')
  await expectStillDuringClick(page, preview(page).locator('[data-sends-itself]'))
  await status.click()
  await page.getByRole('option', { name: 'Erledigt' }).click()
  const refusal = page.getByText('Die Lösung ist ein Pflichtfeld')
  await expect(refusal).toBeVisible()
  await expect(status).toHaveAccessibleName('Status Offen')
  await expect(refusal).toHaveCount(0)
  await row(page, 'Ohne Lösung').getByRole('button', { name: 'Erledigt' }).click()
  await expect(refusal, 'the button in the list is refused, too').toBeVisible()
  await expect(status).toHaveAccessibleName('Status Offen')
})

test('a ticket that moves to another project loses its project step', async ({ page, server }) => {
  await server('put', 'ticket', {
    iD: 9002,
    titel: 'Zieht um',
    projektCode: 1,
    projektVorgangCode: 11,
    creationDate: '2099-01-01T00:00:00Z',
  })
  await openList(page, 'ticket')
  await row(page, 'Zieht um').click()
  await preview(page)
    .getByRole('button', { name: /^Projekt/ })
    .click()
  const sent = sentBy(page, 'upsertTicket')
  await page.getByRole('option', { selected: false }).last().click()
  const { input } = await sent
  expect(input).toMatchObject({ projektCode: expect.any(Number), projektVorgangCode: 0 })
})

test('choosing another company for a ticket clears its order and position', async ({ page, server }) => {
  const order = { bZObjType: 'AUFTRAG', bZObjMemberCode: 5001, position: { code: 1 } }
  await server('put', 'contract', { code: 5001 })
  await server('put', 'ticket', {
    ...order,
    iD: 9003,
    titel: 'Wechselt die Firma',
    sDObjType: 'KUNDE',
    sDObjMemberCode: 1,
    creationDate: '2099-01-01T00:00:00Z',
  })
  await openList(page, 'ticket')
  await row(page, 'Wechselt die Firma').click()
  await preview(page)
    .getByRole('button', { name: /^Kunde/ })
    .click()
  const sent = sentBy(page, 'upsertTicket')
  await page.getByRole('option', { selected: false }).last().click()
  const { input } = await sent
  expect(input.sDObjMemberCode).not.toBe(1)
  expect(input).toMatchObject({ bZObjMemberCode: 0, positionCode: 0 })
})

test('a due date before the start moves the start, also when several tasks are selected', async ({ page, server }) => {
  const soon = { benutzerCode: 5, datum: '2099-03-30T00:00:00Z' }
  await server('put', 'task', { ...soon, code: 9101, titel: 'Beginnt spät', datum: '2099-03-20T00:00:00Z' })
  await server('put', 'task', { ...soon, code: 9102, titel: 'Beginnt früh', datum: '2099-03-02T00:00:00Z' })
  await openList(page, 'task')
  const due = preview(page).getByRole('textbox', { name: 'Fällig' })
  const start = preview(page).getByRole('textbox', { name: 'Beginn', exact: true })
  await row(page, 'Beginnt spät').click()
  await expect(start).toHaveValue('20.03.2099')
  await due.focus()
  await page.keyboard.type('15032099\t')
  await expect(start).toHaveValue('15.03.2099')

  await row(page, 'Beginnt früh').click({ modifiers: ['ControlOrMeta'] })
  await expect(preview(page).getByRole('heading', { name: '2 gewählt' })).toBeVisible()
  await due.focus()
  await page.keyboard.type('10032099')
  await due.blur()
  await page.getByRole('button', { name: 'OK' }).click()
  await row(page, 'Beginnt früh').click()
  await expect(start).toHaveValue('02.03.2099')
  await row(page, 'Beginnt spät').click()
  await expect(start).toHaveValue('10.03.2099')
})

test('the contact and the editor of a ticket can be called from its preview', async ({ page }) => {
  await openList(page, 'ticket')
  await row(page, 'Offen').click()
  await preview(page).getByRole('button', { name: 'Anrufen', exact: true }).first().click()
  await expect(page.getByRole('heading', { name: 'extern' })).toBeVisible()
  const colleague = page.getByRole('heading', { name: 'intern' }).locator('..').getByRole('button').first()
  const name = await colleague.innerText()
  await colleague.click()
  await expect(page.getByRole('dialog', { name: `${name} anrufen` }).getByRole('link')).toHaveAttribute('href', /^tel:/)
})

test('the text of a document keeps its lines in the title, which leaves room for the file', async ({
  page,
  server,
}) => {
  const notiz = Array.from({ length: 15 }, (_, line) => `${line + 1}. Klemme geprüft, Schraube nachgezogen`).join('\n')
  await server('put', 'document', {
    code: 90_001,
    notiz,
    datum: '2099-01-01T00:00:00Z',
    infofensterName: '',
  })
  await page.setViewportSize({ width: 390, height: 844 })
  await signIn(page, undefined, '/t-1/more/entity/document')
  await page
    .getByRole('row', { name: /Klemme/ })
    .first()
    .click()
  const title = preview(page).getByRole('textbox').first()
  await expect(title).toHaveValue(notiz)
  expect((await preview(page).locator('header').first().boundingBox())!.height).toBeLessThan(220)
  await title.click()
  await page.keyboard.press('Control+End')
  await page.keyboard.type('!')
  await expect(title).toHaveValue(`${notiz}!`)
})

test('a letter typed into a word of a text is the only change', async ({ page, server }) => {
  const words = 'Hauptverteilung Treppenhaus ausgefallen.'
  await server('put', 'ticket', {
    iD: 9400,
    titel: 'Strom',
    problembeschreibung: `<p>${words}</p>`,
    creationDate: '2099',
  })
  await signIn(page, undefined, '/t-1/more/entity/ticket')
  await page.getByRole('row', { name: /Strom/ }).first().click()
  await page.getByText(words).click({ position: { x: 150, y: 8 } })
  const text = page.locator('[contenteditable=true]', { hasText: 'Hauptverteilung' })
  await expect(text).toBeFocused()
  await page.keyboard.type('x')
  await expect(text).toHaveText(/x/)
  expect((await text.innerText()).trim().replace('x', '')).toBe(words)
})

test('a mention shows the current name of a colleague', async ({ page, server }) => {
  await server('put', 'ticket', {
    iD: 9002,
    titel: 'Mit Erwähnung',
    problembeschreibung: '<p>Bitte @(Alter Name)[user:1] fragen</p>',
    creationDate: '2099-01-01T00:00:00Z',
  })
  await openList(page, 'ticket')
  await row(page, 'Mit Erwähnung').click()
  await expect(preview(page).getByText(/^Bitte/)).toHaveText(/^Bitte @(?!\(|Alter Name).+ fragen$/)
})

test('a link to a record without a form shows its preview, and a travel expense report links to its receipts', async ({
  page,
}) => {
  await openList(page, 'visitationReport/details/5')
  await expect(title(page)).toHaveValue(/\w/)
  await page.getByRole('button', { name: 'Schließen' }).click()
  await expect(preview(page)).toBeHidden()

  await page.goto(new URL('/t-1/more/entity/travelExpenses', page.url()).href)
  await page.getByRole('row').nth(2).click()
  await preview(page).getByRole('row').nth(1).click()
  await expect(page).toHaveURL(/details\/travelReceipts\/\d+/)
  await expect(page.getByRole('textbox', { name: 'Bezeichnung' })).toBeVisible()
})
