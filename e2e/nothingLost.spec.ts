import type { Page } from '@playwright/test'
import { expect, isHeld, listOf, signIn, test } from './support.ts'

test.use({ viewport: { width: 1440, height: 900 }, expectedErrors: [/status.* 50\d|Network error|WebSocket/] })

type Server = Parameters<Parameters<typeof test>[2]>[0]['server']

const preview = (page: Page) => page.getByRole('region', { name: 'Vorschau' })
const title = (page: Page) => preview(page).getByRole('textbox').first()
const row = (page: Page, name: string) => page.getByRole('row', { name }).first()

/** Returns a function that counts the requests with this operation. */
function count(page: Page, operation: string) {
  let sent = 0
  page.on('request', (request) => {
    if (request.postData()?.includes(`${operation}(`)) sent++
  })
  return () => sent
}

async function openNote(page: Page, server: Server) {
  await server('put', 'note', { code: 9401, titel: 'Presse', datum: '2099-01-01T00:00:00Z' })
  await signIn(page, undefined, listOf('note'))
  await row(page, 'Presse').click()
  await expect(title(page)).toHaveValue('Presse')
}

/** Begins to correct a comment of a note. */
async function correctComment(page: Page, server: Server) {
  await openNote(page, server)
  const about = { objectType: 'NOTIZ', objectId: '9401', creationDate: '2099-01-01T00:00:00Z', userCode: 1 }
  await server('put', 'commentEvent', { id: 'Rat', ...about, text: 'Dichtung' })
  const comment = page.getByRole('article').filter({ hasText: 'Dichtung' })
  await comment.getByRole('button', { name: 'Weitere Optionen' }).click()
  await page.getByRole('menuitem', { name: 'Bearbeiten' }).click()
  await page.keyboard.press('Control+End')
  await page.keyboard.type(' ist bestellt')
}

test.describe('during an outage of more than a minute', () => {
  let isAway = false
  test.beforeEach(async ({ page }) => {
    isAway = false
    await page.routeWebSocket(/graphql/, (socket) => void (isAway ? socket.close() : socket.connectToServer()))
    await page.clock.install()
    await signIn(page)
  })
  async function goAway(page: Page, server: Server) {
    isAway = true
    await server('fault', { status: 502, times: 1e9 })
    await server('dropSockets')
    for (let step = 0; step < 8; step++) {
      await page.clock.runFor(10_000)
      // The attempts to connect fail in real time.
      await page.waitForTimeout(50)
    }
  }

  test('a form loses its lock, and shows what a colleague has changed before it saves', async ({ page, server }) => {
    await page.getByRole('row', { name: /Andreas Busch/ }).dblclick()
    const street = page.getByRole('textbox', { name: 'Straße' })
    await street.fill('Neue Straße 1')
    const id = /\d+$/.exec(page.url())![0]
    await goAway(page, server)
    await server('lock', 'KUNDE', id)
    await server('put', 'customer', { code: Number(id), strasse: 'Kollegenweg 7' })
    await server('unlock', 'KUNDE', id)
    await server('clearFaults')
    const sent = count(page, 'upsertKunde')
    const save = page.getByRole('button', { name: /Speichern/ })
    await save.click()
    await expect(page.getByText('Dieser Datensatz wurde gerade von jemand anderem geändert')).toBeVisible()
    // The second click of a double click is no answer to the warning.
    await save.click()
    await expect(save).toBeEnabled()
    expect([await street.inputValue(), sent()]).toEqual(['Neue Straße 1', 0])
    await page.clock.runFor(1000)
    await save.click()
    await expect.poll(sent).toBe(1)
  })

  test('an offer whose save has failed shows what a colleague has changed before it saves', async ({
    page,
    server,
  }) => {
    await server('put', 'offer', { code: 1, eingefroren: false, abgeschlossen: false, preisgruppe: 1 })
    await page.goto(`${listOf('offer')}/details/1`)
    const answerTo = (operation: string) =>
      page.waitForResponse((response) => !!response.request().postData()?.includes(`${operation}(`))
    const isTaken = answerTo('modifyShadowBzObject')
    await page.getByRole('textbox', { name: 'Notiz' }).first().fill('Förderband 2')
    await isTaken
    await server('fault', { status: 502, times: 1e9 })
    const save = page.getByRole('button', { name: /Speichern/ })
    const hasFailed = answerTo('persistShadowBzObject')
    await save.click()
    await hasFailed
    await goAway(page, server)
    await server('put', 'offer', { code: 1, notiz: 'Von der Kollegin' })
    await server('clearFaults')
    const sent = count(page, 'persistShadowBzObject')
    await save.click()
    await expect(page.getByText('Dieser Datensatz wurde gerade von jemand anderem geändert')).toBeVisible()
    expect(sent()).toBe(0)
    await page.clock.runFor(1000)
    await save.click()
    await expect.poll(sent).toBe(1)
  })

  test('a form misses that its record was deleted, and does not save it as a new one', async ({ page, server }) => {
    await page.getByRole('row', { name: /Andreas Busch/ }).dblclick()
    await page.getByRole('textbox', { name: 'Straße' }).fill('Neue Straße 1')
    await goAway(page, server)
    await server('remove', 'customer', 256)
    await server('clearFaults')
    const sent = count(page, 'upsertKunde')
    const save = page.getByRole('button', { name: /Speichern/ })
    await save.click()
    await expect(save).toBeDisabled()
    expect(sent()).toBe(0)
  })

  test('a yellow note misses that its customer was deleted, and does not create a new one', async ({
    page,
    server,
  }) => {
    await page.goto('/t-1/customers/3')
    await page.getByRole('button', { name: 'Gelber Zettel' }).click()
    const note = page.getByRole('region', { name: 'Gelber Zettel' })
    await note.getByRole('textbox').fill('Tor 3 ist zu')
    isAway = true
    await server('dropSockets')
    await server('remove', 'customer', 3)
    const sent = count(page, 'upsertKunde')
    await note.getByRole('button', { name: 'Speichern' }).click()
    await page.getByRole('dialog', { name: 'Dieser Datensatz wurde gelöscht' }).getByRole('button').last().click()
    await expect(note.getByRole('textbox')).toHaveValue('Tor 3 ist zu')
    expect(sent()).toBe(0)
  })

  test('a list misses changes, and is up to date a few seconds later', async ({ page, server }) => {
    await expect(row(page, 'Andreas Busch')).toBeVisible()
    await goAway(page, server)
    await server('put', 'customer', { code: 256, ort: 'Hiddensee' })
    await server('clearFaults')
    isAway = false
    await page.clock.runFor(6000)
    await expect(row(page, 'Hiddensee')).toBeVisible({ timeout: 3000 })
  })
})

test.describe('if a colleague deletes a record, the user can still copy', () => {
  const gone = (page: Page, words: string) =>
    expect(page.getByRole('alert').filter({ hasText: 'gibt es nicht mehr' })).toContainText(words)

  test('its new title, which is not sent', async ({ page, server }) => {
    await openNote(page, server)
    const sent = count(page, 'upsertNotiz')
    await title(page).fill('Presse in Halle 3')
    await server('remove', 'note', 9401)
    await gone(page, 'Presse in Halle 3')
    expect(sent()).toBe(0)
  })

  test.describe('refused by the server', () => {
    test.use({ expectedErrors: [/GraphQL error/] })
    test('its new title, whose save is already under way', async ({ page, server }) => {
      await openNote(page, server)
      await page.route(/graphql/, async (route) => {
        if (route.request().postData()?.includes('upsertNotiz(')) await server('remove', 'note', 9401)
        await route.continue()
      })
      await title(page).fill('Presse in Halle 3')
      await title(page).press('Enter')
      await expect(page.getByRole('alert').filter({ hasText: 'Presse in Halle 3' })).toBeVisible()
      await expect(row(page, 'Presse in Halle 3')).toHaveCount(0)
    })
  })

  test('an unsent comment', async ({ page, server }) => {
    await openNote(page, server)
    await page.getByRole('textbox', { name: 'Kommentar hinzufügen' }).click()
    await page.keyboard.type('Dichtung ist bestellt')
    await server('remove', 'note', 9401)
    await gone(page, 'Dichtung ist bestellt')
  })

  test('an unsent comment, although they have selected another record', async ({ page, server }) => {
    await openNote(page, server)
    await page.getByRole('textbox', { name: 'Kommentar hinzufügen' }).click()
    await page.keyboard.type('Dichtung ist bestellt')
    await page.getByRole('row').nth(5).click()
    await expect(title(page)).not.toHaveValue('Presse')
    await server('remove', 'note', 9401)
    await gone(page, 'Dichtung ist bestellt')
    expect(await isHeld(page)).toBe(false)
  })

  test('a change in a form that misses the news for a moment, and does not save it as a new record', async ({
    page,
    server,
  }) => {
    await openNote(page, server)
    await row(page, 'Presse').dblclick()
    await page.getByRole('textbox', { name: 'Betreff' }).fill('Presse in Halle 3')
    const sent = count(page, 'upsertNotiz')
    await server('dropSockets')
    await server('remove', 'note', 9401)
    await page.keyboard.press('Control+Enter')
    await expect(page.getByText('Dieser Datensatz wurde gelöscht').first()).toBeVisible()
    await expect(page.getByRole('textbox', { name: 'Betreff' })).toHaveValue('Presse in Halle 3')
    expect(sent()).toBe(0)
  })

  test('a comment that they are correcting', async ({ page, server }) => {
    await correctComment(page, server)
    await server('remove', 'commentEvent', 'Rat')
    await gone(page, 'Dichtung ist bestellt')
    expect(await isHeld(page)).toBe(false)
  })

  test('an unsaved yellow note', async ({ page, server }) => {
    await signIn(page, undefined, '/t-1/customers/3')
    await page.getByRole('button', { name: 'Gelber Zettel' }).click()
    await page.getByRole('region', { name: 'Gelber Zettel' }).getByRole('textbox').fill('Tor 3 ist zu')
    await server('remove', 'customer', 3)
    await gone(page, 'Tor 3 ist zu')
  })
})

test('a record stays open while the user types in its preview, although it leaves the list', async ({
  page,
  server,
}) => {
  await openNote(page, server)
  await page.getByLabel('Schnellsuche').fill('Presse')
  await expect(page.getByRole('row')).toHaveCount(2)
  const comment = page.getByRole('textbox', { name: 'Kommentar hinzufügen' })
  await comment.click()
  await page.keyboard.type('Dichtung')
  await server('put', 'note', { code: 9401, titel: 'Erledigt' })
  await expect(row(page, 'Presse')).toHaveCount(0)
  await expect(title(page)).toHaveValue('Erledigt')
  await page.keyboard.type(' ist bestellt')
  await expect(comment).toHaveText('Dichtung ist bestellt')
})

test('an older title that a colleague restores is not overwritten unseen', async ({ page, server }) => {
  await openNote(page, server)
  await title(page).fill('Presse 1')
  await title(page).press('Enter')
  await expect(row(page, 'Presse 1')).toBeVisible()
  await title(page).press('End')
  await page.keyboard.type(' 2')
  await server('put', 'note', { code: 9401, titel: 'Presse' })
  await expect(row(page, 'Presse 1')).toBeHidden()
  await page.keyboard.press('Enter')
  await expect(title(page)).toHaveAttribute('title', /von jemand anderem geändert/)
  // The next Enter replaces it, so the warning is also visible without a tooltip.
  const warning = page.getByRole('alert').filter({ hasText: 'von jemand anderem geändert' })
  await expect(warning).toBeVisible()
  await title(page).press('Enter')
  await expect(row(page, 'Presse 1 2')).toBeVisible()
  await expect(warning).toHaveCount(0)
})

test('a waiting change is sent after the user has switched the tenant and back', async ({ page, server }) => {
  await openNote(page, server)
  await server('fault', { on: 'upsertNotiz', status: 502, times: 1e9 })
  await title(page).fill('Presse 2')
  await page.getByRole('row').nth(5).click()
  const message = page.getByText('Noch nicht gespeichert')
  await expect(message).toBeVisible()
  for (const path of ['/t-2/home', '/t-1/home']) {
    await page.evaluate((path) => {
      history.pushState(null, '', path)
      dispatchEvent(new PopStateEvent('popstate'))
    }, path)
    await expect(message).toBeVisible({ visible: path.startsWith('/t-1') })
  }
  await server('clearFaults')
  await expect(message).toBeHidden({ timeout: 15_000 })
  await page.goto(listOf('note'))
  await expect(row(page, 'Presse 2')).toBeVisible()
})

test('a record is not duplicated with its old title while the new one waits', async ({ page, server }) => {
  await openNote(page, server)
  await server('fault', { on: 'upsertNotiz', status: 502, times: 1e9 })
  await title(page).fill('Presse 2')
  const duplicate = page.getByRole('button', { name: 'Duplizieren' })
  await duplicate.click()
  await expect(page.getByText('Noch nicht gespeichert: „Presse“')).toBeVisible()
  await server('clearFaults')
  await expect(row(page, 'Presse 2')).toBeVisible({ timeout: 15_000 })
  await duplicate.click()
  await expect(row(page, 'Presse 2 (Kopie)')).toBeVisible()
})

test('the correction of a comment does not replace one from another window unseen', async ({ page, server }) => {
  await correctComment(page, server)
  const reread = page.waitForResponse((response) => !!response.request().postData()?.includes('istor'))
  await server('put', 'commentEvent', { id: 'Rat', text: 'Dichtung fehlt' })
  await (await reread).finished()
  const sent = count(page, 'editComment')
  await page.keyboard.press('Control+Enter')
  const question = page.getByRole('dialog', { name: /jemand anderem geändert/ })
  await question.getByRole('button', { name: 'Abbrechen' }).click()
  expect(sent()).toBe(0)
  await expect(page.getByText('Dichtung ist bestellt')).toBeVisible()
})

test('a record is not copied twice because the first answer was lost', async ({ page, server }) => {
  await openNote(page, server)
  const sent = count(page, 'duplicateEntity')
  await server('fault', { on: 'duplicateEntity', lost: true })
  const duplicate = page.getByRole('button', { name: 'Duplizieren' })
  await duplicate.click()
  await expect(page.getByText('schiefgelaufen')).toBeVisible()
  await duplicate.click()
  const question = page.getByRole('dialog', { name: 'Presse: Vielleicht schon gespeichert' })
  await question.getByRole('button', { name: 'Abbrechen' }).click()
  expect(sent()).toBe(1)
  await duplicate.click()
  await question.getByRole('button', { name: 'Noch einmal speichern' }).click()
  await expect.poll(sent).toBe(2)
})

test('a ticked item does not ask to be ticked again because the answer was lost', async ({ page, server }) => {
  await signIn(page, undefined, listOf('checkList'))
  const item = preview(page).getByRole('button', { name: 'Erledigt: Einweisung erfolgt' })
  await page.getByRole('row').nth(1).click()
  const before = await item.getAttribute('aria-pressed')
  await server('fault', { on: 'upsertChecklistePosition', lost: true })
  const lost = page.waitForResponse((response) => response.status() === 504)
  await item.click()
  await lost
  // The message about a failure would stay for several seconds.
  await page.waitForTimeout(1500)
  expect(await page.getByRole('alert').count()).toBe(0)
  await expect(item).toHaveAttribute('aria-pressed', String(before !== 'true'))
})

test('a reload asks before it loses the search text of a picker', async ({ page, server }) => {
  await openNote(page, server)
  await preview(page)
    .getByRole('button', { name: /^Projekt/ })
    .click()
  expect(await isHeld(page)).toBe(false)
  await page.keyboard.type('Förder')
  expect(await isHeld(page)).toBe(true)
  await page.keyboard.press('Escape')
  await expect.poll(() => isHeld(page)).toBe(false)
})

test('an open offer does not report errors while the server restarts', async ({ page, server }) => {
  await signIn(page, undefined, `${listOf('offer')}/details/1`)
  await expect(page.getByRole('button', { name: /Speichern/ })).toBeVisible()
  const errors: string[] = []
  page.on('pageerror', ({ message }) => errors.push(message))
  const asked = page.waitForResponse(
    (response) => response.status() === 502 && !!response.request().postData()?.includes('getAngebot('),
  )
  await server('fault', { status: 502, times: 1e9 })
  await server('dropSockets')
  await asked
  expect(errors).toEqual([])
})

test('after a lost answer, a new bank account is stored once, with what the user adds to it afterwards', async ({
  page,
  server,
}) => {
  await signIn(page, undefined, '/t-1/more/entity/customer/details/1?openTab=erp')
  const button = (name: string) => page.getByRole('button', { name, exact: true })
  const account = page.getByRole('row', { name: /Zweite Bank/ })
  await button('Hinzufügen').last().click()
  await page.getByRole('textbox', { name: 'Kreditinstitut' }).fill('Zweite Bank')
  await button('Übernehmen').click()
  await server('fault', { on: 'upsertKunde', lost: true })
  await button('Speichern').click()
  await expect(page.getByRole('alert')).toBeVisible()
  // The page reads the record again, because the server has announced the change.
  await expect(button('Speichern')).toBeDisabled()
  await expect(account).toHaveCount(1)
  await account.dblclick()
  await page.getByRole('textbox', { name: 'IBAN' }).fill('DE75512108001245126199')
  await button('Übernehmen').click()
  await button('Speichern').click()
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await page.goto('/t-1/more/entity/customer/details/1?openTab=erp')
  await expect(account).toHaveCount(1)
  await expect(account).toContainText('DE75')
})
