import type { Page } from '@playwright/test'
import { attacks } from '../src/ui/richText/attacks.ts'
import { attackText, startForeignServer } from './beacons.ts'
import { mails, words } from './completeMails.ts'
import { expect, paste, sentBy, signIn, storeSession, test } from './support.ts'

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
  await signIn(page, undefined, '/t-1/more/entity/ticket')
  for (const [index, mail] of mails.entries()) {
    const expected = await words(page, mail)
    await page
      .getByRole('row')
      .filter({ hasText: `Mail ${index}.` })
      .click()
    await expect(preview(page).getByRole('textbox').first()).toHaveValue(`Mail ${index}.`)
    const shown = preview(page).locator('[data-self-saving]').last()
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
  // Chromium logs blocked content, and event handlers when it parses them, even if nothing is executed.
  test.use({
    expectedErrors: [
      /Executing inline event handler|Content Security Policy|ERR_UNKNOWN_URL_SCHEME|Unsafe attempt|404/,
    ],
  })

  test('is not executed anywhere, and loads nothing before the user wants to see pictures', async ({
    page,
    server,
  }) => {
    test.setTimeout(240_000)
    const foreign = await startForeignServer()
    const text = `<p>Angriff</p>${attacks.join('\n')}${attackText(foreign.origin)}`
    const newest = '2099-01-01T00:00:00Z'
    const mail = { betreff: 'Angriff', bodyHtml: text, rewrittenBodyHtml: text, datum: newest }
    await server('put', 'ticket', { iD: 9200, titel: text, problembeschreibung: text, creationDate: newest })
    await server('put', 'note', { code: 9200, titel: 'Angriff', notiz: text, datum: newest })
    await server('put', 'eMail', { ...mail, code: 9200, art: 'EINGEHEND_HTML', from: 'x@y.example' })
    await server('put', 'eMail', { ...mail, code: 9201, art: 'ENTWURF_HTML' })
    await server('put', 'textBuildingBlock', { code: 9200, name: 'Angriff', text })
    await server('put', 'eMailTemplate', { id: 'Angriff', name: 'Angriff', body: text })
    await server('put', 'eMailSignature', { id: 'Angriff', name: 'Angriff', body: text })
    const about = { objectType: 'NOTIZ', objectId: '9200', creationDate: newest, userCode: 2 }
    await server('put', 'commentEvent', { id: 'Angriff', ...about, text })
    const change = { __typename: 'PropertyChange', propertyName: 'notiz', newValue: text }
    await server('put', 'changeEvent', { id: 'Angriff', ...about, changes: [change] })

    const harmful = async () => {
      const found = page
        .frames()
        .map((frame) =>
          frame.evaluate(() =>
            [...document.querySelectorAll('*')].flatMap((element) =>
              [...element.attributes]
                .filter(
                  ({ name, value }) =>
                    /^on/.test(name) || (/^(href|src|action)$/.test(name) && /^[\0- ]*(java|vb)script:/i.test(value)),
                )
                .map(() => element.outerHTML.slice(0, 100)),
            ),
          ),
        )
      return (await Promise.all(found)).flat()
    }
    /** The end of the text must be visible, because an unclosed example could hide all others. */
    const isHarmless = async (place: string) => {
      const counts = () => Promise.all(page.frames().map((frame) => frame.getByText('Ende des Angriffs').count()))
      await expect.poll(async () => (await counts()).reduce((sum, count) => sum + count), place).toBeGreaterThan(0)
      await page.waitForLoadState('networkidle')
      expect(await harmful(), place).toEqual([])
      expect(foreign.requests, place).toEqual([])
    }
    await storeSession(page)
    for (const entity of ['ticket', 'note', 'eMail', 'textBuildingBlock', 'eMailTemplate', 'eMailSignature']) {
      await page.goto(`/t-1/more/entity/${entity}`)
      await page.getByRole('row').filter({ hasText: 'Angriff' }).first().click()
      await isHarmless(`${entity} beside its list`)
    }
    for (const form of [
      'ticket/details/9200',
      'textBuildingBlock/details/9200',
      'eMailTemplate/details/Angriff',
      'eMailSignature/details/Angriff',
      'eMail/details/9200',
      'eMail/details/9201',
      'eMail/details/new?mode=reply&templateId=9200',
      'eMail/details/new?mode=sendAgain&templateId=9200',
    ]) {
      await page.goto(`/t-1/more/entity/${form}`)
      await isHarmless(form)
    }
    await page.goto('/t-1/more/entity/note/details/9200')
    await page.getByRole('tab', { name: 'Historie' }).click()
    await expect(page.getByRole('article').getByText('Ende des Angriffs')).toHaveCount(2)
    await isHarmless('history')

    await page.goto('/t-1/more/entity/ticket/details/new')
    const editor = page.locator('[contenteditable=true]').first()
    await editor.click()
    await paste(page, text)
    await isHarmless('pasted text')

    await page.getByRole('button', { name: 'Anzeigen', exact: true }).first().click()
    await expect.poll(() => foreign.requests.length).toBeGreaterThan(10)
    foreign.close()
  })
})
