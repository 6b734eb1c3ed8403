import type { Page } from '@playwright/test'
import { attacks } from '../src/ui/richText/attacks.ts'
import { mails, words } from './completeMails.ts'
import { expect, sentBy, signIn, test } from './support.ts'

test.use({ viewport: { width: 1440, height: 900 } })

const preview = (page: Page) => page.getByRole('region', { name: 'Vorschau' })
test('complete mails can be viewed and edited as descriptions without losing a word', async ({ page, server }) => {
  test.setTimeout(180_000)
  expect(mails.length).toBeGreaterThanOrEqual(10)
  for (const [index, problembeschreibung] of mails.entries())
    await server('put', 'ticket', {
      iD: 9100 + index,
      titel: `Mail ${index}.`,
      problembeschreibung,
      creationDate: `2099-01-01T00:00:${10 + index}Z`,
    })
  await signIn(page)
  await page.goto('/t-1/more/entity/ticket')
  for (const [index, mail] of mails.entries()) {
    const expected = await words(page, mail)
    await page
      .getByRole('row')
      .filter({ hasText: `Mail ${index}.` })
      .click()
    await expect(preview(page).getByRole('textbox').first()).toHaveValue(`Mail ${index}.`)
    const shown = preview(page).locator('[data-self-saving]').filter({ hasText: 'Problembeschreibung' })
    await expect.poll(async () => words(page, await shown.innerHTML())).toContain(expected)

    await shown
      .locator('table')
      .first()
      .click({ position: { x: 5, y: 5 } })
    const editor = preview(page).locator('[contenteditable=true]').first()
    await expect(editor).toBeFocused()
    await page.keyboard.press('Control+End')
    await page.keyboard.type('Ende')
    const saved = sentBy(page, 'upsertTicket')
    await preview(page).getByRole('textbox').first().click()
    const { input } = await saved
    const text = await words(page, input.problembeschreibung)
    expect(text.replace('Ende', '').replace(/\s+/g, ''), `mail ${index}`).toBe(expected.replace(/\s+/g, ''))
  }
})

test.describe('an attack', () => {
  // Chromium logs this when it parses such a text, even if nothing is executed.
  test.use({ expectedErrors: [/Executing inline event handler/] })

  test('is not executed anywhere', async ({ page, server }) => {
    const text = `<p>Angriff</p>${attacks.join('\n')}`
    const newest = '2099-01-01T00:00:00Z'
    await server('put', 'ticket', { iD: 9200, titel: text, problembeschreibung: text, creationDate: newest })
    await server('put', 'note', { code: 9200, titel: 'Angriff', notiz: text, datum: newest })
    await server('put', 'eMail', { code: 9200, betreff: 'Angriff', bodyHtml: text, datum: newest })
    await server('put', 'textBuildingBlock', { code: 9200, name: 'Angriff', text })
    await server('put', 'eMailTemplate', { id: 'Angriff', name: 'Angriff', body: text })
    const about = { objectType: 'NOTIZ', objectId: '9200', creationDate: newest, userCode: 2 }
    await server('put', 'commentEvent', { id: 'Angriff', ...about, text })

    const harmful = async () => {
      const found = page
        .frames()
        .map((frame) =>
          frame.evaluate(() =>
            [...document.querySelectorAll('*')].flatMap((element) =>
              [...element.attributes]
                .filter(({ name, value }) => /^on/.test(name) || /^[\0- ]*(java|vb)script:/i.test(value))
                .map(() => element.outerHTML.slice(0, 100)),
            ),
          ),
        )
      return (await Promise.all(found)).flat()
    }
    await signIn(page)
    for (const entity of ['ticket', 'note', 'eMail', 'textBuildingBlock', 'eMailTemplate']) {
      await page.goto(`/t-1/more/entity/${entity}`)
      await page.getByRole('row').filter({ hasText: 'Angriff' }).first().click()
      // The text is visible in the list and in the preview, which can use a frame.
      const counts = () => Promise.all(page.frames().map((frame) => frame.getByText('Angriff').count()))
      await expect.poll(async () => (await counts()).reduce((sum, count) => sum + count)).toBeGreaterThan(1)
      await page.waitForLoadState('networkidle')
      expect(await harmful(), entity).toEqual([])
    }
    await page.goto('/t-1/more/entity/note/details/9200')
    await page.getByRole('tab', { name: 'Historie' }).click()
    await expect(page.getByRole('article').getByText('Angriff')).toBeVisible()
    expect(await harmful(), 'comment').toEqual([])
  })
})
