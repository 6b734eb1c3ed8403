import type { Page } from '@playwright/test'
import { expect, findings, smallTargets, storeSession, test } from './support.ts'

const LIST = '/t-1/more/entity/offer'
const OFFER = 1

/** An open offer with four positions in euros. */
const offer = {
  code: OFFER,
  eingefroren: false,
  abgeschlossen: false,
  waehrungCode: 1,
  preisgruppe: 1,
  positionen: ['Rollenbahn', 'Kurve', 'Lichtschranke', 'Montage'].map((langtext, index) => ({
    __typename: 'Position',
    code: 900_001 + index,
    posCode: 0,
    positionsArt: 'STANDARD',
    langtext,
    kurztext: langtext,
    anzahl: index + 1,
    einheit: 'Stk.',
    einzelpreis: 100.125,
    rabatt: 0,
    mwst: 19,
    customFields: [],
  })),
}

const MOVED = ['Kurve', 'Lichtschranke', 'Rollenbahn', 'Montage']

const rows = (page: Page) => page.getByRole('grid').last().locator('[data-index]')
const cell = (page: Page, row: number, column: string) => rows(page).nth(row).locator(`[data-column=${column}]`)
const texts = (page: Page) => rows(page).locator('[data-column=longtext]').allInnerTexts()
const save = (page: Page) => page.getByRole('button', { name: 'Speichern' })
const add = (page: Page) => page.getByRole('button', { name: 'Position', exact: true }).first()

async function openPositions(page: Page) {
  await page.goto(`${LIST}/details/${OFFER}`)
  await expect(page.getByRole('tabpanel')).toBeVisible()
  await page.getByRole('tab', { name: 'Positionen' }).click()
  await expect(rows(page).first()).toBeVisible()
}

/** Converts a displayed amount to cents. */
const cents = (text: string) => Math.round(Number(text.replace(/[^\d,-]/g, '').replace(',', '.')) * 100)
const total = async (page: Page) => cents(await page.getByRole('grid').last().getByRole('row').last().innerText())
/** Waits until all calculations have finished and the total matches the rows. */
const expectRightTotal = (page: Page) =>
  expect
    .poll(async () => {
      const sums = await rows(page).locator('[data-column=totalPriceNet]').allInnerTexts()
      const isBusy = await page.locator('[data-busy]').count()
      return isBusy ? 'busy' : (await total(page)) - sums.reduce((sum, text) => sum + cents(text), 0)
    })
    .toBe(0)

test.describe('at a desk', () => {
  test.use({ viewport: { width: 1440, height: 900 } })
  test.beforeEach(async ({ page, server }) => {
    await server('put', 'offer', offer)
    await storeSession(page)
  })

  test('articles are added and edited with the keyboard only and saved with the same sum', async ({ page }) => {
    await openPositions(page)
    const { keyboard } = page
    await add(page).focus()
    await keyboard.press('Enter')
    // Tab leads from the discount through the text to a new row, which asks for an article.
    const toNextRow = ['Tab', 'Tab', 'Tab']
    for (const [search, amount, price, end] of [
      ['Pumpe', '12', '1999,5', toNextRow],
      ['Filter', '3', '10', ['Enter']],
    ] as const) {
      await expect(page.getByPlaceholder('Artikel suchen')).toBeFocused()
      await keyboard.type(search)
      await expect(page.getByRole('option').first()).toContainText(search)
      await keyboard.press('Enter')
      await expect(page.getByRole('textbox', { name: 'Menge' }).first()).toBeFocused()
      await keyboard.type(amount)
      for (const _ of ['unit', 'price']) await keyboard.press('Tab')
      await keyboard.type(price)
      for (const key of end) await keyboard.press(key)
    }
    // After Enter no cell is open, so typing looks for the next article.
    await keyboard.type('Gurt')
    await expect(page.getByPlaceholder('Artikel suchen')).toHaveValue('Gurt')
    await keyboard.press('Escape')
    await expect(rows(page)).toHaveCount(6)
    await expect(cell(page, 4, 'totalPriceNet')).toHaveText('23.994,00')
    await expect(cell(page, 5, 'totalPriceNet')).toHaveText('30,00')
    await expectRightTotal(page)
    const sum = await total(page)
    // A text that is no amount is red as soon as the next cell has the focus.
    await cell(page, 0, 'amount').click()
    for (const text of ['1x', '1']) {
      await keyboard.type(text)
      await keyboard.press('Tab')
      const colour = text === '1' ? 'rgb(35, 39, 53)' : 'rgb(225, 78, 46)'
      await expect(cell(page, 0, 'amount').getByRole('textbox')).toHaveCSS('color', colour)
      await keyboard.press('Shift+Tab')
    }
    await save(page).click()
    await expect(page.getByRole('dialog')).toHaveCount(0)
    await openPositions(page)
    expect(await total(page)).toBe(sum)
  })

  for (const [confirm, delay] of [
    ['Enter', 600],
    ['Tab', 0],
  ] as const)
    test(`a row typed blindly is stored as typed: ${confirm}, answers after ${delay} ms`, async ({ page, server }) => {
      await openPositions(page)
      const type = async (...keys: string[]) => {
        for (const key of keys)
          await (/^(Enter|Tab)$/.test(key) ? page.keyboard.press(key) : page.keyboard.type(key, { delay: 20 }))
      }
      const values = () =>
        Promise.all(['amount', 'unit', 'singlePriceNet'].map((column) => cell(page, 4, column).innerText()))
      await add(page).click()
      await expect(page.getByPlaceholder('Artikel suchen')).toBeFocused()
      await expect(page.getByRole('option').first()).toBeVisible()
      if (delay) await server('fault', { delay, times: 30 })
      await page.keyboard.type('Pumpp')
      if (!delay) await expect(page.getByRole('option')).toHaveCount(0)
      await type(confirm, '12', 'Tab', 'kg', 'Tab', '99,95', 'Enter')
      const alert = rows(page).nth(4).getByRole('alert')
      await expect(alert).toHaveText('Nichts gefunden')
      expect(await values()).toEqual(['12', 'kg', '99,95'])
      // Another article for the same row.
      await cell(page, 1, 'totalPriceNet').click()
      await page.getByRole('button', { name: 'Pumpp' }).click()
      await expect(page.getByPlaceholder('Artikel suchen')).toBeFocused()
      await expect(
        page.locator('[data-index="4"][aria-selected=true], [data-index="4"] [aria-selected=true]'),
      ).toHaveCount(1)
      await page.keyboard.type('Pumpe')
      if (!delay) await expect(page.getByRole('option').first()).toContainText('Pumpe')
      await type(confirm, '13', 'Enter')
      await server('clearFaults')
      await expect(cell(page, 4, 'longtext')).toContainText('Pumpe Bau')
      await expect(alert).toHaveCount(0)
      await expectRightTotal(page)
      expect(await values()).toEqual(['13', 'kg', '99,95'])
      await expect(rows(page)).toHaveCount(5)
    })

  test('twenty changes typed in a row arrive in order on a slow server', async ({ page, server }) => {
    await openPositions(page)
    await server('fault', { on: 'ModifyShadowBzObjectModifyPosition', delay: 500, times: 10 })
    const sent: string[] = []
    page.on('request', (request) => {
      const { operationName, variables } = [request.postDataJSON() ?? {}].flat()[0]
      if (operationName === 'ModifyShadowBzObjectModifyPosition') sent.push(variables.position.langtext)
    })
    const columns = ['longtext', 'amount', 'unit', 'singlePriceNet', 'discount']
    const typed = [1, 2, 3, 4].map((row) => [`Text ${row}`, `${row}7`, `E${row}`, `${row}0,00`, `${row},00`])
    // Texts are continued where the user has clicked, or after Tab at the end. Everything else is replaced.
    const stored = ['Text 1Rollenbahn', 'KurveText 2', 'LichtschrankeText 3', 'MontageText 4'].map((text, row) => [
      text,
      ...typed[row]!.slice(1),
    ])
    await cell(page, 0, 'longtext').click({ position: { x: 9, y: 12 } })
    for (const value of typed.flatMap((values) => [...values, ''])) {
      await page.keyboard.type(value)
      await page.keyboard.press('Tab')
    }
    await page.keyboard.press('Escape')
    const shown = () =>
      Promise.all([0, 1, 2, 3].map((row) => Promise.all(columns.map((column) => cell(page, row, column).innerText()))))
    expect(await shown()).toEqual(stored)
    await expectRightTotal(page)
    expect(sent).toEqual(stored.map(([text]) => text))
    await save(page).click()
    await expect(page.getByRole('dialog')).toHaveCount(0)
    await openPositions(page)
    expect(await shown()).toEqual(stored)
  })

  test.describe('while the server restarts', () => {
    test.use({ expectedErrors: [/503/] })

    test('everything written in ten seconds without a server is stored', async ({ page, server }) => {
      await openPositions(page)
      await server('fault', { status: 503, times: 1e6 })
      const isBack = new Promise((resolve) => setTimeout(resolve, 10_000)).then(() => server('clearFaults'))
      const more = page.getByRole('toolbar').first().getByRole('button', { name: 'Optionen' })
      const sentences = ['Erster Satz', 'Zweiter Satz', 'Dritter Satz', 'Vierter Satz']
      for (const [index, sentence] of sentences.entries()) {
        await more.click()
        await page.getByRole('menuitem', { name: 'Text' }).click()
        await page.keyboard.type(sentence)
        await cell(page, index, 'amount').click()
        await page.keyboard.type(`${index + 5}`)
        await page.keyboard.press('Enter')
      }
      await cell(page, 1, 'number').click()
      await page.getByRole('toolbar').first().getByRole('button', { name: 'Löschen' }).click()
      const notice = page.getByText('Der Server antwortet gerade nicht.')
      await expect(notice).toBeVisible()
      const written = ['Rollenbahn', 'Lichtschranke', 'Montage', ...sentences]
      expect(await texts(page)).toEqual(written)

      await isBack
      await expect(notice).toBeHidden()
      await expectRightTotal(page)
      await save(page).click()
      await expect(page.getByRole('dialog')).toHaveCount(0)
      await openPositions(page)
      expect(await texts(page)).toEqual(written)
      expect(await rows(page).locator('[data-column=amount]').allInnerTexts()).toEqual(['5', '7', '8', '', '', '', ''])
    })

    test('a save that fails because a change before it was not answered says so', async ({ page, server }) => {
      await openPositions(page)
      await server('fault', { on: 'ModifyShadowBzObjectModifyPosition', status: 503, delay: 500 })
      await cell(page, 0, 'amount').click()
      await page.keyboard.type('55')
      await page.keyboard.press('Control+Enter')
      await expect(page.getByText('Bitte versuchen Sie es noch einmal.')).toBeVisible()
      await save(page).click()
      await expect(page.getByRole('dialog')).toHaveCount(0)
    })
  })

  test.describe('refused', () => {
    test.use({ expectedErrors: [/GraphQL error/] })

    test('a refused value stays marked in its row and prevents saving until it is corrected', async ({
      page,
      server,
    }) => {
      await openPositions(page)
      await server('fault', { on: 'ModifyShadowBzObjectModifyPosition', code: 'Zu viel', property: 'anzahl', times: 2 })
      // The first click opens the side area, which moves the cell away from the pointer.
      const { x, y } = (await cell(page, 0, 'amount').boundingBox())!
      await page.mouse.click(x + 20, y + 10)
      await page.mouse.down({ clickCount: 2 })
      await page.mouse.up({ clickCount: 2 })
      await page.keyboard.type('99')
      await page.keyboard.press('Enter')
      const alert = rows(page).first().getByRole('alert')
      await expect(alert).toHaveText('Zu viel')
      await expect(cell(page, 0, 'amount')).toHaveText('99')
      await page.getByRole('tab', { name: 'Stammdaten' }).click()
      await save(page).click()
      const tab = page.getByRole('tab', { name: 'Positionen' })
      await expect(tab).toHaveText('Positionen1')
      // Saving leads to the refused row.
      await expect(tab).toHaveAttribute('aria-selected', 'true')
      await expect(alert).toHaveText('Zu viel')
      await save(page).click()
      await expect(page.getByRole('dialog')).toHaveCount(0)
    })

    test('a refused part shows its reason although its bill of materials was closed', async ({ page, server }) => {
      const [whole, part, ...others] = offer.positionen
      const positionen = [{ ...whole, positionsArt: 'STUECKLISTE' }, { ...part, posCode: whole!.code }, ...others]
      await server('put', 'offer', { ...offer, positionen })
      await openPositions(page)
      await server('fault', { on: 'ModifyShadowBzObjectModifyPosition', code: 'Zu viel', property: 'rabatt', times: 2 })
      const fold = rows(page).first().getByRole('button', { name: 'Mehr anzeigen' })
      await fold.click()
      await cell(page, 1, 'discount').click()
      await page.keyboard.type('9')
      await fold.click()
      await save(page).click()
      await expect(rows(page).nth(1).getByRole('alert')).toHaveText('Zu viel')
    })
  })

  test('a click reaches its cell although an error above moves the row', async ({ page }) => {
    await openPositions(page)
    await cell(page, 0, 'amount').click()
    await page.keyboard.type('2,5 t')
    const { x, y } = (await cell(page, 1, 'amount').boundingBox())!
    await page.mouse.move(x + 20, y + 10)
    await page.mouse.down()
    await page.mouse.move(x + 21, y + 10)
    await page.mouse.up()
    await expect(rows(page).first().getByRole('alert')).toHaveText('Ungültiger Wert.')
    await page.keyboard.type('9')
    await page.keyboard.press('Enter')
    await expect(cell(page, 0, 'amount')).toHaveText('2,5 t')
    await expect(cell(page, 1, 'amount')).toHaveText('9')
  })

  test('rows can be moved by their handle and return if they are dropped elsewhere', async ({ page }) => {
    await openPositions(page)
    const grid = page.getByRole('grid').last()
    expect(await grid.evaluate((all) => all.scrollHeight - all.clientHeight), 'no needless scroll bar').toBe(0)
    // On a busy computer, a quick drag is over before the next frame.
    await page.evaluate(() => {
      const draw = requestAnimationFrame
      window.requestAnimationFrame = (step) => Number(setTimeout(() => draw(step), 100))
    })
    const drag = async (from: number, to: { x: number; y: number }) => {
      await rows(page).nth(from).hover()
      const handle = (await rows(page).nth(from).getByRole('button').first().boundingBox())!
      await page.mouse.move(handle.x + 10, handle.y + 10)
      await page.mouse.down()
      await page.mouse.move(handle.x + 20, handle.y + 10, { steps: 3 })
      await page.mouse.move(to.x, to.y)
      await page.waitForTimeout(200)
      await page.mouse.move(to.x + 1, to.y)
      await page.mouse.up()
    }
    const last = (await rows(page).nth(2).boundingBox())!
    await drag(0, { x: last.x + 200, y: last.y + 10 })
    await expect.poll(() => texts(page)).toEqual(MOVED)
    await drag(0, { x: 900, y: 40 })
    await drag(1, { x: 100, y: 500 })
    expect(await texts(page)).toEqual(MOVED)
  })

  test('a row stays open with its text while the user drags the scroll bar', async ({ page }) => {
    await page.setViewportSize({ width: 1440, height: 330 })
    await openPositions(page)
    await cell(page, 0, 'longtext').dblclick()
    const text = page.getByRole('grid').last().getByRole('textbox', { name: 'Langtext' })
    await expect(text).toBeFocused()
    const grid = page.getByRole('grid').last()
    const { x, y, width } = (await grid.boundingBox())!
    await page.mouse.move(x + width - 4, y + 10)
    await page.mouse.down()
    await page.mouse.move(x + width - 4, y + 30)
    await page.mouse.up()
    await expect.poll(() => grid.evaluate((all) => all.scrollTop)).toBeGreaterThan(0)
    await expect(text).toBeFocused()
  })

  test('the focus stays in the positions if a new one has no editable cell', async ({ page }) => {
    await openPositions(page)
    const more = page.getByRole('toolbar').first().getByRole('button', { name: 'Optionen' })
    await more.press('Enter')
    await page.getByRole('menuitem', { name: 'Seitenumbruch' }).press('Enter')
    await expect(more).toBeFocused()
    await add(page).press('Enter')
    await page.keyboard.type('Antriebspaket')
    await expect(page.getByRole('option')).toHaveCount(1)
    await page.keyboard.press('Enter')
    // The amount is open first, because the parts are multiplied by it.
    await expect(page.getByRole('grid').last().getByRole('textbox', { name: 'Menge' })).toBeFocused()
    await page.keyboard.press('Enter')
    // This display style adds only the parts of the bill of materials.
    await expect(rows(page)).toHaveCount(9)
    const places = add(page).or(page.getByRole('grid').last())
    await expect(places.and(page.locator(':focus'))).toHaveCount(1)
  })

  test('the parts of a bill of materials keep their prices, whatever was typed for the whole', async ({ page }) => {
    await openPositions(page)
    const { keyboard } = page
    const typed = (...keys: string[]) =>
      keys.reduce((before, key) => before.then(() => keyboard.press(key, { delay: 20 })), Promise.resolve())
    await add(page).click()
    await page.getByPlaceholder('Artikel suchen').fill('Bedienplatz komplett')
    await expect(page.getByRole('option')).toHaveCount(1)
    await typed('Enter')
    await expect(page.getByRole('textbox', { name: 'Menge' }).first()).toBeFocused()
    // The question about the parts waits until the user has left the row, however slowly they type.
    await typed('3')
    await page.waitForTimeout(800)
    await typed('Tab', 'Tab', '5', '0', '0', 'Enter')
    await page.getByRole('button', { name: 'Einfügen' }).click()
    await expect(rows(page).nth(4).getByRole('alert')).toContainText('Bitte leeren Sie: Einzelpreis netto.')
    await cell(page, 4, 'singlePriceNet').click()
    await typed('Delete', 'Enter')
    await expect(rows(page)).toHaveCount(8)
    await expectRightTotal(page)
    const prices = await rows(page).locator('[data-column=singlePriceNet]').allInnerTexts()
    expect(prices.slice(5).filter((price) => cents(price) > 0)).toHaveLength(3)
    expect(await cell(page, 5, 'amount').innerText()).toBe('3')

    // A cell that cannot be edited takes no text, and does not look for an article either.
    await cell(page, 5, 'totalPriceNet').click()
    await typed('3', 'Enter')
    await expect(page.getByPlaceholder('Artikel suchen')).toHaveCount(0)
    await expect(rows(page)).toHaveCount(8)
  })

  test('custom fields of a position are stored with it', async ({ page, server }) => {
    const options = ';;;```S235```;;;```S355```'
    for (const [index, [fieldType, name]] of Object.entries([
      ['TEXT', 'Farbe'],
      ['NUMERIC', 'Bohrungen'],
      ['CHECK', 'Lackiert'],
      ['COMBO', `Güte${options}`],
      ['DATE_TYPE', 'Prüfung'],
    ]))
      await server('put', 'customFieldDefinition', {
        code: 901 + Number(index),
        fieldNumber: Number(index),
        tableType: 'POSITIONEN',
        fieldType,
        name,
      })
    const area = page.getByRole('region', { name: 'Position', exact: true })
    const quality = area.getByRole('button', { name: /^Güte/ })
    await openPositions(page)
    await cell(page, 1, 'number').click()
    await area.getByLabel('Farbe').fill('rot "matt"')
    const holes = area.getByLabel('Bohrungen')
    await holes.fill('zwölf')
    await cell(page, 0, 'number').click()
    await expect(holes, 'the text belongs to the other position').toHaveValue('0')
    await expect(rows(page).nth(1)).toContainText('Ungültiger Wert')
    await cell(page, 1, 'number').click()
    await expect(holes).toHaveValue('zwölf')
    await holes.fill('12,5')
    const inspection = area.getByLabel('Prüfung')
    await inspection.click()
    await page.keyboard.type('31022027')
    await cell(page, 0, 'number').click()
    await expect(inspection).toHaveValue('')
    await expect(rows(page).nth(1)).toContainText('Ungültiger Wert')
    await cell(page, 1, 'number').click()
    await expect(inspection).toHaveValue('31.02.2027')
    await inspection.click()
    await page.keyboard.type('28022027')
    await area.getByLabel('Lackiert').check()
    await quality.click()
    await page.getByRole('option', { name: 'S355' }).click()
    await save(page).click()
    await expect(page.getByRole('tab', { name: 'Positionen' })).toHaveCount(0)

    await openPositions(page)
    await cell(page, 1, 'number').click()
    await expect(area.getByLabel('Farbe')).toHaveValue('rot "matt"')
    await expect(holes).toHaveValue('12,5')
    await expect(inspection).toHaveValue('28.02.2027')
    await expect(area.getByLabel('Lackiert')).toBeChecked()
    await expect(quality).toHaveAccessibleName(/S355/)
    await cell(page, 0, 'number').click()
    await expect(area.getByLabel('Farbe')).toHaveValue('')
  })

  test('deleting several positions asks once, and a hidden column stays hidden', async ({ page }) => {
    await openPositions(page)
    await cell(page, 0, 'number').click()
    await cell(page, 1, 'number').click({ modifiers: ['Control'] })
    await page.getByRole('toolbar').first().getByRole('button', { name: 'Löschen' }).click()
    await page.getByRole('dialog').last().getByRole('button', { name: 'Löschen' }).click()
    await expect.poll(() => texts(page)).toEqual(['Lichtschranke', 'Montage'])

    // The side area shows the selected position. Without one it is closed, and its button selects the first.
    const area = page.getByRole('button', { name: 'Position', exact: true }).last()
    await expect(area).toHaveAttribute('aria-pressed', 'false')
    await area.click()
    await expect(page.getByRole('textbox', { name: 'Langtext' })).toHaveValue('Lichtschranke')
    await area.click()
    await expect(page.getByRole('textbox', { name: 'Langtext' })).toHaveCount(0)

    await page.getByRole('button', { name: 'Spalten' }).click()
    await page.getByRole('checkbox', { name: 'Einheit' }).uncheck()
    await page.keyboard.press('Escape')
    await expect(cell(page, 0, 'unit')).toHaveCount(0)
    expect(await findings(page)).toEqual([])
  })
})

test.describe('on a phone', () => {
  test.use({ viewport: { width: 390, height: 844 }, hasTouch: true, isMobile: true })

  test('a position opens on its own screen', async ({ page, server }) => {
    await server('put', 'offer', offer)
    await server('put', 'customFieldDefinition', {
      code: 905,
      fieldNumber: 5,
      tableType: 'POSITIONEN',
      fieldType: 'DATE_TYPE',
      name: 'Prüfung',
    })
    await storeSession(page)
    await page.goto(`${LIST}/details/${OFFER}`)
    await page.getByRole('tab', { name: 'Positionen' }).click()
    await page.getByRole('listitem').first().getByRole('button').click()
    for (const [name, value] of [
      ['Menge', '7'],
      ['Einzelpreis netto', '10'],
    ] as const) {
      await page.getByRole('textbox', { name }).click()
      await page.getByRole('textbox', { name }).fill(value)
    }
    const inspection = page.getByLabel('Prüfung')
    await inspection.click()
    await page.keyboard.type('2802')
    // Unlike a click on a button, this does not take the focus out of the field first.
    await page.goBack()
    await expect(page.getByRole('listitem').first()).toContainText('70,00 €')
    await page.getByRole('listitem').first().getByRole('button').click()
    await expect(inspection).toHaveValue(/^28\.02\.2/)
    await page.goBack()
    // An article that was not found can be replaced.
    await server('fault', { delay: 600, times: 5 })
    await page.getByRole('button', { name: 'Position hinzufügen' }).click()
    await page.getByPlaceholder('Artikel suchen').pressSequentially('Pumpp')
    await page.keyboard.press('Enter')
    // What was typed for it can be removed if the parts of the article do not take it.
    await page.getByRole('textbox', { name: 'Einzelpreis netto' }).fill('50')
    await page.getByRole('button', { name: 'Pumpp' }).click()
    await page.getByPlaceholder('Artikel suchen').fill('Bedienplatz komplett')
    await page.getByRole('option').first().click()
    await page.getByRole('button', { name: 'Einfügen' }).click()
    await page.goBack()
    await page.getByRole('listitem').last().getByRole('button').click()
    await expect(page.getByText('Bitte leeren Sie: Einzelpreis netto.').first()).toBeVisible()
    await page.getByRole('textbox', { name: 'Einzelpreis netto' }).fill('')
    await page.goBack()
    await page.getByRole('button', { name: 'Position hinzufügen' }).click()
    await page.getByPlaceholder('Artikel suchen').fill('Pumpe')
    await page.getByRole('option', { name: /Pumpe/ }).first().click()
    await expect(page.getByRole('textbox', { name: 'Langtext' })).toHaveValue(/^Pumpe Bau/)
    await page.goBack()
    await page.getByRole('button', { name: 'Position hinzufügen' }).click()
    await page.getByText('Funktionen').click()
    await page.getByRole('option', { name: 'Text', exact: true }).click()
    await expect(page.getByRole('textbox', { name: 'Langtext' })).toBeFocused()
    await page.keyboard.type('Montage vor Ort')
    await page.goBack()
    await expect(page.getByRole('listitem').last()).toContainText('Montage vor Ort')
    // A page break has nothing to edit, so the list stays.
    await page.getByRole('button', { name: 'Position hinzufügen' }).click()
    await page.getByText('Funktionen').click()
    await page.getByText('Seitenumbruch').click()
    await expect(page.getByRole('listitem').last()).toContainText('Seitenumbruch')
    await expect.poll(() => smallTargets(page)).toEqual([])
    await expect(page.getByRole('dialog', { name: 'Position', exact: true })).toHaveCount(0)
    await save(page).click()
    await expect(page.getByRole('tab', { name: 'Positionen' })).toHaveCount(0)
  })

  test('the question about the parts comes before the form, which only offers what the parts take', async ({
    page,
    server,
  }) => {
    await server('put', 'offer', offer)
    await storeSession(page)
    await page.goto(`${LIST}/details/${OFFER}`)
    await page.getByRole('tab', { name: 'Positionen' }).click()
    for (const answer of ['Abbrechen', 'Einfügen']) {
      await page.getByRole('button', { name: 'Position hinzufügen' }).click()
      await page.getByPlaceholder('Artikel suchen').fill('Bedienplatz komplett')
      await page.getByRole('option').first().click()
      await expect(page.getByRole('textbox', { name: 'Menge' })).toHaveCount(0)
      await page.getByRole('button', { name: answer }).click()
    }
    await expect(page.getByRole('textbox', { name: 'Menge' })).toBeFocused()
    await expect(page.getByRole('textbox', { name: 'Langtext' })).toBeDisabled()
    await page.keyboard.type('3')
    await page.goBack()
    await expect(page.getByRole('listitem')).toHaveCount(8)
    await expect(page.getByRole('alert')).toHaveCount(0)
  })

  test('articles that are still sought are found although the user goes on', async ({ page, server }) => {
    await server('put', 'offer', offer)
    await storeSession(page)
    await page.goto(`${LIST}/details/${OFFER}`)
    await page.getByRole('tab', { name: 'Positionen' }).click()
    await expect(page.getByRole('button', { name: 'Position hinzufügen' })).toBeEnabled()
    await server('fault', { delay: 1500, times: 30 })
    for (const article of ['Pumpe', 'Filter']) {
      await page.getByRole('button', { name: 'Position hinzufügen' }).click()
      await page.getByPlaceholder('Artikel suchen').pressSequentially(article)
      await page.keyboard.press('Enter')
      await expect(page.getByRole('textbox', { name: 'Menge' })).toBeFocused()
      await page.goBack()
    }
    await page.getByRole('tab').first().click()
    await save(page).click()
    await expect(page.getByRole('tab', { name: 'Positionen' })).toHaveCount(0)
    await server('clearFaults')
    await page.goto(`${LIST}/details/${OFFER}`)
    await page.getByRole('tab', { name: 'Positionen' }).click()
    await expect(page.getByRole('listitem').nth(4)).toContainText('Pumpe')
    await expect(page.getByRole('listitem').nth(5)).toContainText('Filter')
  })
})
