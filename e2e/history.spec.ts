import type { Page } from '@playwright/test'
import { expect, isHeld, listOf, signIn, storeSession, test } from './support.ts'

test.use({ viewport: { width: 1440, height: 900 } })

const openHistory = async (page: Page) => {
  await page.goto('/t-1/more/entity/customer/details/12')
  await page.getByRole('tab', { name: 'Historie' }).click()
}
const comments = (page: Page) => page.getByRole('region', { name: 'Historie' }).getByRole('article')
const composer = (page: Page) => page.getByRole('textbox', { name: 'Kommentar hinzufügen' })
const add = (page: Page) => page.getByRole('button', { name: 'Kommentar hinzufügen' })

test('a comment mentions a colleague, can be edited by its author and appears immediately for other users', async ({
  page,
  browser,
  baseURL,
}) => {
  const other = await (await browser.newContext({ baseURL, viewport: { width: 1440, height: 900 } })).newPage()
  await signIn(other, 'kollegin@musterwerk.example')
  await openHistory(other)
  await composer(other).click()
  await other.keyboard.type('Ich schreibe')

  await storeSession(page)
  await openHistory(page)
  await composer(page).click()
  await page.keyboard.type('Bitte ansehen, @Dan')
  await page.getByRole('option').first().click()
  await page.getByRole('tab', { name: 'Allgemein' }).click()
  await page.getByRole('tab', { name: 'Historie' }).click()
  await expect(composer(page), 'the text survives a change of tab').toContainText('Bitte ansehen, @Dan')
  await add(page).click()
  const comment = comments(page).filter({ hasText: 'Bitte ansehen' })
  await expect(comment.locator('[data-mention]')).toContainText('@Dan')
  await expect(composer(page)).toHaveText('')

  await comment.hover()
  await comment.getByRole('button', { name: 'Weitere Optionen' }).click()
  await page.getByRole('menuitem', { name: 'Bearbeiten' }).click()
  await page.keyboard.press('Control+End')
  await page.keyboard.type(' Eilt!')
  await page.getByRole('tab', { name: 'Allgemein' }).click()
  await page.getByRole('tab', { name: 'Historie' }).click()
  await page.getByRole('tab', { name: /^Ereignisse/ }).click()
  await page.getByRole('tab', { name: 'Alle' }).click()
  await comment.getByRole('button', { name: 'Speichern' }).click()
  await expect(comment).toContainText('Eilt!')
  await expect(comment.getByRole('textbox')).toHaveCount(0)

  const seen = comments(other).filter({ hasText: 'Eilt!' })
  await expect(seen).toBeVisible()
  await seen.hover()
  await expect(seen.getByRole('button'), 'only the author can edit a comment').toHaveCount(0)
  await expect(composer(other)).toHaveText('Ich schreibe')
  await add(other).click()
  await expect(comments(page).filter({ hasText: 'Ich schreibe' })).toBeVisible()

  await comment.hover()
  await comment.getByRole('button', { name: 'Weitere Optionen' }).click()
  await page.getByRole('menuitem', { name: 'Löschen' }).click()
  await page.getByRole('button', { name: 'Löschen' }).click()
  await expect(comment).toHaveCount(0)
  await expect(seen).toHaveCount(0)
})

test('a corrected comment is saved by its button in Safari, too', async ({ page }) => {
  // Safari only gives the focus to a clicked button if its `tabindex` is set. Otherwise an element around it receives it.
  await page.addInitScript(() =>
    addEventListener('mousedown', (event) => {
      const button = (event.target as Element).closest('button:not([tabindex])')
      if (!button) return
      event.preventDefault()
      button.closest<HTMLElement>('[tabindex]')?.focus({ preventScroll: true })
    }),
  )
  await storeSession(page)
  await openHistory(page)
  await composer(page).click()
  await page.keyboard.type('Bitte ansehen')
  await add(page).click()
  const comment = comments(page).filter({ hasText: 'Bitte ansehen' })
  await comment.hover()
  await comment.getByRole('button', { name: 'Weitere Optionen' }).click()
  await page.getByRole('menuitem', { name: 'Bearbeiten' }).click()
  await page.keyboard.press('Control+End')
  await page.keyboard.type(' Eilt!')
  await comment.getByRole('button', { name: 'Speichern' }).click()
  await expect(comment.getByRole('textbox')).toHaveCount(0)
  await expect(comment).toContainText('Eilt!')
})

test('a comment that is being sent is not offered again when the user returns to the record', async ({
  page,
  server,
}) => {
  await signIn(page, undefined, '/t-1/more/entity/note')
  const rows = page.getByRole('row')
  await rows.nth(1).click()
  await composer(page).click()
  await page.keyboard.type('Nur einmal')
  await server('fault', { on: 'addComment', delay: 3000 })
  await add(page).click()
  await rows.nth(2).click()
  await expect(composer(page)).toHaveText('')
  await rows.nth(1).click()
  await expect(composer(page), 'the comment is still being sent').toHaveText('Nur einmal')
  await expect(comments(page).filter({ hasText: 'Nur einmal' })).toHaveCount(1)
  await expect(composer(page)).toHaveText('')
})

test('a comment that is typed while the last one is being sent is kept', async ({ page, server }) => {
  await signIn(page, undefined, listOf('note'))
  await page.getByRole('row').nth(1).click()
  await composer(page).click()
  await page.keyboard.type('Dichtung bestellt')
  await server('fault', { on: 'addComment', delay: 1500 })
  await page.keyboard.press('Control+Enter')
  await expect(add(page)).toBeDisabled()
  await page.keyboard.type('Kommt Montag')
  await expect(composer(page)).toHaveText('Kommt Montag')
  await expect(comments(page).filter({ hasText: 'Dichtung bestellt' })).toHaveCount(1)

  // Also if they have clicked the button, and select another record before the answer arrives.
  await server('fault', { on: 'addComment', delay: 1500 })
  await add(page).click()
  await expect(composer(page)).toHaveCount(0)
  await page.getByText('Kommt Montag').click()
  await page.keyboard.type('Bitte melden')
  await page.getByRole('row').nth(2).click()
  await expect(composer(page)).toHaveText('')
  await page.getByRole('row').nth(1).click()
  await expect(composer(page)).toHaveText('Bitte melden')
})

test('an unfinished comment is discarded with its deleted record and no longer blocks the page', async ({ page }) => {
  await signIn(page, undefined, listOf('note'))
  await page.getByRole('row').nth(2).click()
  await composer(page).click()
  await page.keyboard.type('Halber Satz')
  await expect.poll(() => isHeld(page)).toBe(true)
  await page.getByRole('button', { name: 'Löschen' }).click()
  await page.getByRole('dialog').getByRole('button', { name: 'Löschen' }).click()
  await expect.poll(() => isHeld(page)).toBe(false)
})

test('a comment on a ticket can contain pictures and waits for their upload', async ({ page, server }) => {
  await signIn(page, undefined, '/t-1/more/entity/ticket')
  await page.getByRole('row').nth(1).click()
  await composer(page).click()
  const chosen = page.waitForEvent('filechooser')
  await page.getByRole('toolbar').getByRole('button', { name: 'Bild' }).click()
  await (await chosen).setFiles('docs/customers.png')
  await expect(composer(page).locator('img')).toBeVisible()
  await server('fault', { on: '/api/file/inlinemailimage', delay: 1500 })
  const another = page.waitForEvent('filechooser')
  await page.getByRole('toolbar').getByRole('button', { name: 'Bild' }).click()
  await (await another).setFiles('docs/customers.png')
  await add(page).click()
  await expect(comments(page).locator('img')).toHaveCount(2)
  await expect(composer(page).locator('img')).toHaveCount(0)
})

test('a comment receives its picture although the user has selected another ticket', async ({ page, server }) => {
  await signIn(page, undefined, '/t-1/more/entity/ticket')
  await page.getByRole('row').nth(1).click()
  await composer(page).click()
  await page.keyboard.type('Siehe Bild')
  await server('fault', { on: '/api/file/inlinemailimage', delay: 1500 })
  const uploaded = page.waitForResponse(/inlinemailimage/)
  const chosen = page.waitForEvent('filechooser')
  await page.getByRole('toolbar').getByRole('button', { name: 'Bild' }).click()
  await (await chosen).setFiles('docs/customers.png')
  await page.getByRole('row').nth(5).click()
  await expect(composer(page)).toHaveText('')
  await uploaded
  await page.getByRole('row').nth(1).click()
  await expect(composer(page)).toHaveText('Siehe Bild')
  await expect(composer(page).locator('img')).toBeVisible()
})

test.describe('if a picture cannot be uploaded', () => {
  test.use({ expectedErrors: [/could not be uploaded|Failed to load/] })

  test('the comment is not sent without it', async ({ page, server }) => {
    await signIn(page, undefined, '/t-1/more/entity/ticket')
    await page.getByRole('row').nth(1).click()
    await composer(page).click()
    await page.keyboard.type('Siehe Bild')
    await server('fault', { on: '/api/file/inlinemailimage', delay: 1000, status: 500 })
    const chosen = page.waitForEvent('filechooser')
    await page.getByRole('toolbar').getByRole('button', { name: 'Bild' }).click()
    await (await chosen).setFiles('docs/customers.png')
    await add(page).click()
    await expect(page.getByText('konnte nicht eingefügt werden')).toBeVisible()
    await expect(add(page)).toBeEnabled()
    await expect(composer(page)).toHaveText('Siehe Bild')
    await expect(comments(page).filter({ hasText: 'Siehe Bild' })).toHaveCount(0)
  })
})

test('a changed plain text is shown as it was typed', async ({ page, server }) => {
  const changes = [
    { __typename: 'ChangeEventChangeInfo', propertyName: 'EMail', newValue: 'Anna <anna@kunde.example>' },
    { __typename: 'ChangeEventChangeInfo', propertyName: 'Notiz', newValue: '<p>Bitte <b>schnell</b></p>' },
  ]
  const about = { objectType: 'KUNDE', objectId: '12', creationDate: '2099-01-01T00:00:00Z', userCode: 2 }
  await server('put', 'changeEvent', { id: 'Angabe', ...about, changes })
  await storeSession(page)
  await openHistory(page)
  await expect(comments(page).getByText('Anna <anna@kunde.example>')).toBeVisible()
  await expect(comments(page).getByText('schnell', { exact: true })).toHaveCSS('font-weight', '700')
})

test.describe('if the answer to a comment is lost', () => {
  test.use({ expectedErrors: [/504|Network error/] })

  test('the field is emptied as soon as the comment appears in the history', async ({ page, server }) => {
    await signIn(page, undefined, listOf('note'))
    await page.getByRole('row').nth(2).click()
    await composer(page).click()
    await page.keyboard.type('Nur einmal')
    await server('fault', { on: 'addComment', lost: true })
    await add(page).click()
    await expect(comments(page).filter({ hasText: 'Nur einmal' })).toHaveCount(1)
    await expect(composer(page)).toHaveText('')
  })

  test('the next attempt finds it and does not send it twice', async ({ page, server }) => {
    await signIn(page, undefined, listOf('note'))
    await page.getByRole('row').nth(2).click()
    await composer(page).click()
    await page.keyboard.type('Nur einmal')
    await server('fault', { on: 'addComment', lost: true })
    await server('fault', { on: 'GetHistory', delay: 4000 })
    await add(page).click()
    await expect(page.getByRole('alert').first()).toBeVisible()
    await add(page).click()
    await expect(composer(page)).toHaveText('')
    await expect(comments(page).filter({ hasText: 'Nur einmal' })).toHaveCount(1)
  })

  test('the next attempt completes it if the user has gone on typing', async ({ page, server }) => {
    await signIn(page, undefined, listOf('note'))
    await page.getByRole('row').nth(2).click()
    await composer(page).click()
    await page.keyboard.type('Nur einmal')
    for (const on of ['addComment', 'editComment']) await server('fault', { on, lost: true })
    await server('fault', { on: 'GetHistory', delay: 4000 })
    await add(page).click()
    await expect(page.getByRole('alert').first()).toBeVisible()
    await composer(page).click()
    await page.keyboard.press('Control+End')
    await page.keyboard.type(' und ganz')
    await add(page).click()
    await expect(composer(page)).toHaveText('')
    await expect(comments(page).filter({ hasText: 'Nur einmal' })).toHaveText([/Nur einmal und ganz/])
  })
})
