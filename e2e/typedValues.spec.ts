import type { Page } from '@playwright/test'
import de from '../src/i18n/de.json' with { type: 'json' }
import en from '../src/i18n/en.json' with { type: 'json' }
import { expect, listOf, sentBy, signIn, test } from './support.ts'

const desk = { viewport: { width: 1440, height: 900 } }
const phone = { viewport: { width: 390, height: 844 }, hasTouch: true, isMobile: true }
const german = { locale: 'de-DE', texts: de }
const english = { locale: 'en-US', texts: en }

/** An offer with one position, whose amount and price each test changes. */
const offer = {
  code: 1,
  eingefroren: false,
  abgeschlossen: false,
  waehrungCode: 1,
  preisgruppe: 1,
  positionen: [
    {
      __typename: 'Position',
      code: 900_001,
      posCode: 0,
      positionsArt: 'STANDARD',
      langtext: 'Rollenbahn',
      kurztext: 'Rollenbahn',
      anzahl: 1234.5,
      einheit: 'Stk.',
      einzelpreis: 1234.5,
      rabatt: 0,
      mwst: 19,
      customFields: [],
    },
  ],
}

/**
 * Typed or pasted texts and the values that the server receives. No value repeats the previous one, because it would
 * not be sent again.
 */
const numbers = [
  ['14', 14],
  ['12,50', 12.5],
  ['2.5', 2.5],
  ['12.50', 12.5],
  ['1250.5', 1250.5],
  ['1.250', 1250],
  // In English a comma separates thousands, too, unless the field held decimals.
  ['12,500', { de: 12.5, en: 12_500 }],
  ['0.375', 0.375],
  ['1,125', 1.125],
  ['0,0375', 0.0375],
  ['1.234,50', 1234.5],
  ['45.90', 45.9],
  ['1,234.50', 1234.5],
  ['1.234.567', 1_234_567],
] as const

const row = (page: Page) => page.getByRole('grid').last().locator('[data-index]').first()

for (const { title, locale, texts, device } of [
  { title: 'in German at a desk', ...german, device: desk },
  { title: 'in English on a phone', ...english, device: phone },
])
  test.describe(title, () => {
    test.use({ locale, ...device })
    const isPhone = device === phone
    const enter = (page: Page, name: string) => {
      const field = page.getByRole('textbox', { name: new RegExp(`^${name}`) }).first()
      return isPhone ? field.tap() : field.click()
    }
    /** The keyboard of a phone sends no key events, only the entered text. */
    const type = async (page: Page, text: string) => {
      if (!isPhone) return page.keyboard.type(text)
      for (const sign of text) await page.keyboard.insertText(sign)
    }

    test('a typed number replaces the previous one', async ({ page }) => {
      await signIn(page)
      for (const { entity, name, tab, values, operation, sent } of [
        {
          entity: 'customer',
          name: 'INPUTS.FIRM',
          tab: 'MASK.ERP',
          values: { 'INPUTS.NET_PAYMENT_DUE_AFTER': '14', 'INPUTS.DISCOUNT_PROPOSAL': '5' },
          operation: 'upsertKunde',
          sent: { zahlungsfrist: 14, rabattvorschlag: 5 },
        },
        {
          entity: 'ticket',
          name: 'COMMON.TITLE',
          values: { 'INPUTS.TIME_ESTIMATION': isPhone ? '1,5' : '1:30' },
          operation: 'upsertTicket',
          sent: { zeitbedarf: 1.5 },
        },
        {
          entity: 'salesOpportunities',
          name: 'INPUTS.DESCRIPTION',
          values: { 'COMMON.EXPECTED_SALES': '25' },
          operation: 'upsertVerkaufschance',
          sent: { wert: 25 },
        },
      ] as const) {
        await page.goto(`${listOf(entity)}/details/new?template=customer:1`)
        await page.getByRole('textbox', { name: texts[name] }).first().fill('Neu')
        if (tab) await page.getByRole('tab', { name: texts[tab] }).click()
        for (const [label, text] of Object.entries(values)) {
          await enter(page, texts[label as keyof typeof texts])
          await type(page, text)
        }
        const saved = sentBy(page, operation)
        await page.getByRole('button', { name: texts['INPUTS.SAVE'] }).last().click()
        expect.soft((await saved).input).toMatchObject(sent)
      }
    })

    test('amounts and prices are stored as typed', async ({ page, context, server }) => {
      await context.grantPermissions(['clipboard-read', 'clipboard-write'])
      await server('put', 'offer', offer)
      await signIn(page, undefined, `${listOf('offer')}/details/1`)
      await page.getByRole('tab', { name: texts['MASK.POSITIONS'] }).click()
      if (isPhone) await page.getByRole('listitem').first().getByRole('button').click()
      for (const [column, sentAs, way] of [
        ['amount', 'anzahl', 'typed'],
        ['singlePriceNet', 'einzelpreis', 'pasted'],
      ] as const)
        for (const [text, meant] of numbers) {
          const sent = sentBy(page, 'ModifyShadowBzObjectModifyPosition')
          if (isPhone) await enter(page, texts[`FIELDS.${column}`])
          else await row(page).locator(`[data-column=${column}]`).click()
          if (way === 'typed') await type(page, text)
          else {
            await page.evaluate((text) => navigator.clipboard.writeText(text), text)
            await page.keyboard.press('Control+V')
          }
          await page.keyboard.press(isPhone ? 'Tab' : 'Enter')
          const number = typeof meant === 'number' ? meant : meant[isPhone ? 'en' : 'de']
          expect.soft((await sent).position, `"${text}" ${way}`).toMatchObject({ [sentAs]: number })
        }
    })
  })

test.describe('at a desk', () => {
  test.use(desk)

  test('a click on another number of the row selects it', async ({ page, server }) => {
    await server('put', 'offer', offer)
    await signIn(page, undefined, `${listOf('offer')}/details/1`)
    await page.getByRole('tab', { name: 'Positionen' }).click()
    const price = row(page).locator('[data-column=singlePriceNet]')
    await row(page).locator('[data-column=amount]').click()
    await expect(price.getByRole('textbox')).toHaveValue('1.234,50')
    await price.getByRole('textbox').click()
    const sent = sentBy(page, 'ModifyShadowBzObjectModifyPosition')
    await page.keyboard.type('7.5')
    await page.keyboard.press('Enter')
    expect((await sent).position).toMatchObject({ einzelpreis: 7.5 })
    await expect(price).toHaveText('7,50')
  })

  test('a second click places the caret, dragging selects text, and typing can be undone', async ({ page }) => {
    await signIn(page, undefined, `${listOf('customer')}/details/new`)
    const street = page.getByRole('textbox', { name: 'Straße' })
    await street.click()
    await page.keyboard.type('Werkstraße 5')
    await page.getByRole('button', { name: /^Land/ }).focus()
    await page.keyboard.press('Control+Z')
    await expect(street, 'only the field with the focus changes').toHaveValue('Werkstraße 5')

    await page.getByRole('tab', { name: 'ERP' }).click()
    const field = page.getByRole('textbox', { name: 'Kreditlimit' })
    const selected = () =>
      field.evaluate((input: HTMLInputElement) => input.value.slice(input.selectionStart!, input.selectionEnd!))
    await field.click()
    await page.keyboard.type('12345.5')
    await page.keyboard.press('Control+Z')
    await expect(field).toHaveValue('0,00')
    await page.keyboard.type('12345.5')
    await page.keyboard.press('Tab')
    await expect(field).toHaveValue('12.345,50')

    await field.click()
    expect(await selected()).toBe('12345,50')
    await field.click()
    expect(await selected()).toBe('')
    await page.keyboard.press('Tab')
    const { x, y, width, height } = (await field.boundingBox())!
    await page.mouse.move(x + width - 50, y + height - 12)
    await page.mouse.down()
    await page.mouse.move(x + width, y + height - 12, { steps: 5 })
    await page.mouse.up()
    expect('12345,50'.endsWith(await selected())).toBe(true)
    expect((await selected()).length).toBeGreaterThan(0)
    expect((await selected()).length).toBeLessThan(8)
    await page.keyboard.press('Tab')
    await page.keyboard.press('Shift+Tab')
    expect(await selected()).toBe('12345,50')
    await field.click()
    expect(await selected(), 'first click after Tab').toBe('12345,50')
  })
})
