import type { Locator, Page } from '@playwright/test'
import { expect, listOf, sentBy, signIn, test } from './support.ts'

const LIST = '/t-1/more/entity/customer'

const field = (page: Page, name: string) => page.getByRole('textbox', { name })
const save = (page: Page) => page.getByRole('button', { name: /Speichern|Save/ })
const question = (page: Page) => page.getByRole('dialog', { name: 'Nicht gespeicherte Änderungen' })

async function openCustomer(page: Page, id: number | 'new' = 7) {
  await signIn(page, undefined, `${LIST}/details/${id}`)
  await expect(field(page, 'Straße')).toBeVisible()
}

test('a customer is found in the list, edited and saved, and the list is updated', async ({ page }) => {
  await signIn(page)
  await page.getByRole('row', { name: /Andreas Busch/ }).dblclick()
  await field(page, 'PLZ').first().fill('99085')
  await save(page).click()
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await expect(page.getByRole('row', { name: /Andreas Busch/ })).toContainText('99085')
})

test('a new form begins in the field that people type first', async ({ page }) => {
  test.slow()
  await signIn(page)
  const firstFields = {
    appointment: 'Betreff',
    callMemo: 'Betreff',
    'contact/details/new?template=customer:1': 'Vorname',
    customer: 'Firma',
    eMailSignature: 'Name',
    eMailTemplate: 'Name',
    'inboundInvoice/details/new?template=supplier:1': 'Rechnungsnummer',
    note: 'Betreff',
    'offer/details/new?template=customer:1': 'Notiz',
    project: 'Bezeichnung',
    salesOpportunities: 'Bezeichnung',
    supplier: 'Firma',
    task: 'Betreff',
    textBuildingBlock: 'Name',
    // A ticket that is created from a mail already has a title.
    [`ticket/details/new?presetFields=${encodeURIComponent('{"title":"Pumpe"}')}`]: 'Titel',
    timeTracking: 'Nettozeit',
    travelReceipts: 'Bezeichnung',
  }
  for (const [address, name] of Object.entries(firstFields)) {
    await page.goto(`/t-1/more/entity/${address.includes('/') ? address : `${address}/details/new`}`)
    await expect(page.getByRole('textbox', { name, exact: true }), address).toBeFocused()
  }
})

test('after a new contact, Enter adds the next one', async ({ page }) => {
  await openCustomer(page)
  await page.getByRole('tab', { name: 'Ansprechpartner' }).click()
  const add = page.getByRole('tabpanel').getByRole('button', { name: 'Hinzufügen', exact: true })
  await add.click()
  for (const name of ['Nina', 'Elif']) {
    await expect(field(page, 'Vorname')).toBeFocused()
    await page.keyboard.type(name)
    await page.keyboard.press('Tab')
    await page.keyboard.type('Haas')
    await page.keyboard.press('Control+Enter')
    await expect(page.getByRole('row', { name: new RegExp(name) })).toBeVisible()
    await expect(add).toBeFocused()
    await page.keyboard.press('Enter')
  }
})

test('the first form in a new browser marks the required fields', async ({ page }) => {
  await signIn(page, undefined, '/t-1/more/entity/contact/details/new?template=customer:1')
  await expect(field(page, 'Nachname')).toHaveAttribute('aria-required', 'true')
})

test('only changed fields and their consequences are sent, even if these arrive late', async ({ page, server }) => {
  // The short name of customer 1 is composed from its name and city.
  await openCustomer(page, 1)
  await expect(save(page)).toBeDisabled()
  const sent = sentBy(page, 'upsertKunde')
  await field(page, 'Firma').fill('Lehmann Büro\nZentrale')
  await expect(field(page, 'Kurzname')).toHaveValue(/^Lehmann Büro, /)
  await server('fault', { on: 'GetCities', delay: 700 })
  await field(page, 'PLZ').fill('77694')
  await field(page, 'PLZ').press('Control+Enter')
  const { input } = await sent
  expect(Object.keys(input).sort()).toEqual(['code', 'firma1', 'firma2', 'name', 'ort', 'plz'])
  expect(input).toMatchObject({ plz: '77694', ort: 'Kehl', name: 'Lehmann Büro, Kehl' })
})

test('every way of leaving a changed form asks first', async ({ page }) => {
  await signIn(page)
  await page.getByRole('row', { name: /Andreas Busch/ }).dblclick()
  await field(page, 'Straße').fill('Neue Straße 1')
  const ways = [
    () => page.getByRole('button', { name: 'Schließen' }).click(),
    () => page.keyboard.press('Escape'),
    () => page.evaluate(() => history.back()),
  ]
  for (const leave of ways) {
    await leave()
    await question(page).getByRole('button', { name: 'Fortfahren' }).click()
    await expect(field(page, 'Straße')).toHaveValue('Neue Straße 1')
    await expect(field(page, 'Straße')).toBeFocused()
  }
  await ways[0]!()
  await question(page).getByRole('button', { name: 'Verwerfen' }).click()
  await expect(page.getByRole('dialog')).toHaveCount(0)
})

test('a form asks before it closes with an invalid date as its only change', async ({ page }) => {
  await signIn(page, undefined, '/t-1/more/entity/ticket/details/new')
  await field(page, 'Wiedervorlage').focus()
  await page.keyboard.type('31.02.2027')
  await page.keyboard.press('Tab')
  await page.getByRole('button', { name: 'Schließen' }).click()
  await question(page).getByRole('button', { name: 'Fortfahren' }).click()
  await expect(field(page, 'Wiedervorlage')).toHaveValue('31.02.2027')
})

test('a new customer gets a suggested city, a warning about duplicates, and appears in the list', async ({ page }) => {
  await signIn(page, undefined, `${LIST}/details/new`)
  await field(page, 'Firma').fill('Aal <b>"Söhne"')
  await field(page, 'PLZ').fill('50667')
  await field(page, 'PLZ').press('Tab')
  await expect(field(page, 'Kurzname')).toHaveValue('Aal <b>"Söhne", Köln')

  await save(page).click()
  const doubles = page.getByRole('dialog', { name: 'Mögliche Dubletten' })
  await expect(doubles.getByRole('cell', { name: 'Köln' }).first()).toBeVisible()
  await doubles.getByRole('button', { name: 'Abbrechen' }).click()
  await expect(field(page, 'Firma')).toHaveValue('Aal <b>"Söhne"')
  await save(page).click()
  await doubles.getByRole('button', { name: 'Ignorieren und speichern' }).click()
  await expect(page.getByRole('row', { name: 'Aal <b>"Söhne", Köln', selected: true })).toBeVisible()
})

test('deleting a customer asks first, and the form stays open if the server refuses', async ({ page, server }) => {
  await server('put', 'customer', { code: 900, name: 'Aalto', erloschen: 0 })
  await server('put', 'project', { code: 900, kundenCode: 900 })
  await signIn(page)
  const row = page.getByRole('row', { name: 'Aalto' })
  await row.dblclick()
  const remove = async () => {
    await page.getByRole('button', { name: 'Weitere Optionen' }).click()
    await page.getByRole('menuitem', { name: 'Löschen' }).click()
    await page.getByRole('dialog', { name: 'Hinweis' }).getByRole('button', { name: 'Löschen' }).click()
  }
  await remove()
  await expect(page.getByText('Zu diesem Kunden gibt es Projekte')).toBeVisible()
  await expect(field(page, 'Kurzname')).toHaveValue('Aalto')

  await server('remove', 'project', 900)
  await remove()
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await expect(row).toHaveCount(0)
})

test('a customer that another user is editing is read-only', async ({ page, server }) => {
  await server('lock', 'KUNDE', '7')
  await openCustomer(page)
  await expect(page.getByText('Bearbeitung nicht möglich')).toBeVisible()
  await expect(field(page, 'Straße')).toBeDisabled()
  await expect(save(page)).toBeDisabled()
  await field(page, 'Telefon').hover()
  await expect(page.locator('a[href^="tel:"]')).toBeVisible()
})

test.describe('while the user is typing', () => {
  test.use({ expectedErrors: [/500|Störung|GraphQL|Failed to load/] })

  test('the server is down, then refuses a field, and finally accepts the record', async ({ page, server }) => {
    await signIn(page)
    const row = page.getByRole('row', { name: /Andreas Busch/ })
    await row.waitFor()
    await server('fault', { on: 'getKunden', status: 500, times: 99 })
    await row.dblclick()
    const tryAgain = page.getByRole('dialog').getByRole('button', { name: 'Erneut versuchen' })
    await expect(tryAgain).toBeVisible()
    await server('clearFaults')
    await tryAgain.click()
    await field(page, 'Straße').fill('Neue Straße 2')

    await server('fault', { on: 'upsertKunde', status: 500 })
    await save(page).click()
    await expect(
      page
        .getByRole('alert')
        .or(page.getByText(/konnte nicht|schiefgelaufen|erreicht/))
        .first(),
    ).toBeVisible()
    await expect(field(page, 'Straße')).toHaveValue('Neue Straße 2')

    await server('fault', { on: 'upsertKunde', code: 'BzObject_NumberAlreadyExist', property: 'NUMMER' })
    await save(page).click()
    await expect(page.getByText('Die Nummer existiert bereits')).toBeVisible()
    await expect(field(page, 'Straße')).toHaveValue('Neue Straße 2')

    await server('expireTokens')
    await save(page).click()
    await expect(page.getByRole('dialog')).toHaveCount(0)
  })

  test('a new customer is only saved without the check for duplicates if the user agrees', async ({ page, server }) => {
    await signIn(page, undefined, `${LIST}/details/new`)
    await field(page, 'Firma').fill('Ungeprüft GmbH')
    await field(page, 'Straße').fill('Weg 1')
    await server('fault', { on: 'getKunden', status: 500, times: 99 })
    await save(page).click()
    const unchecked = page.getByRole('dialog', { name: 'Dubletten nicht geprüft' })
    await expect(unchecked.getByRole('button', { name: 'Abbrechen' })).toBeFocused()
    await page.keyboard.press('Enter')
    await expect(field(page, 'Firma')).toHaveValue('Ungeprüft GmbH')
    await save(page).click()
    await unchecked.getByRole('button', { name: 'Ungeprüft speichern' }).click()
    await server('clearFaults')
    await expect(page.getByRole('dialog')).toHaveCount(0)
  })

  test('a slow server causes no duplicates and no loss of text', async ({ page, server }) => {
    const sent: string[] = []
    page.on('request', (request) => sent.push(...(request.postData()?.match(/upsertKunde\(/g) ?? [])))
    await signIn(page, undefined, `${LIST}/details/new`)
    await field(page, 'Firma').fill('Langsam GmbH')
    await page.getByRole('tab', { name: 'Ansprechpartner' }).click()
    await server('fault', { on: 'upsertKunde', delay: 1500 })
    await page.getByRole('button', { name: 'Jetzt speichern' }).dblclick()
    await page.getByRole('tab', { name: 'Allgemein' }).click()
    await field(page, 'Straße').fill('Weg 1')
    await expect(field(page, 'Kundennummer')).toHaveValue(/\d/)
    await expect(page.getByText('gerade von jemand anderem geändert')).toHaveCount(0)
    expect(sent).toHaveLength(1)

    await server('fault', { on: 'upsertKunde', delay: 2000 })
    await save(page).click()
    await field(page, 'Firma').fill('Ganz langsam GmbH')
    await expect(save(page)).toBeEnabled()
    await save(page).click()
    await expect(page.getByRole('dialog')).toHaveCount(0)
    expect(sent).toHaveLength(3)
  })

  test('another user changes the record: typed values stay, all others are updated', async ({ page, server }) => {
    await openCustomer(page)
    await field(page, 'Straße').fill('Meine Straße 1')
    await server('put', 'customer', { code: 7, telefon: '0999 1' })
    await expect(field(page, 'Telefon')).toHaveValue('0999 1')
    await expect(field(page, 'Straße')).toHaveValue('Meine Straße 1')
    await server('put', 'customer', { code: 7, strasse: 'Deine Straße 2' })
    await expect(page.getByText('gerade von jemand anderem geändert')).toBeVisible()
    await expect(field(page, 'Straße')).toHaveValue('Meine Straße 1')
  })

  test('another user changes the record during a save and again during the reload', async ({ page, server }) => {
    await openCustomer(page)
    await field(page, 'Straße').fill('Meine Straße 1')
    await server('fault', { on: 'upsertKunde', delay: 2500 })
    await save(page).click()
    await field(page, 'PLZ').fill('99999')
    await server('put', 'customer', { code: 7, telefon: '0999 1' })
    await expect(field(page, 'Telefon')).toHaveValue('0999 1')
    await expect(save(page)).toBeEnabled()

    await server('put', 'customer', { code: 7, telefon: '0999 2' })
    await expect(field(page, 'Telefon')).toHaveValue('0999 2')
    await server('fault', { on: 'getKunden', delay: 1500 })
    const asked = page.waitForRequest((request) => !!request.postData()?.includes('getKunden'))
    await server('put', 'customer', { code: 7, telefon: '0999 3' })
    await asked
    await page.waitForTimeout(200)
    expect(await field(page, 'Telefon').inputValue(), 'the old value does not return').toMatch(/^0999 [23]$/)
    await expect(field(page, 'Telefon')).toHaveValue('0999 3')

    const sent = sentBy(page, 'upsertKunde')
    await save(page).click()
    expect(Object.keys((await sent).input).sort()).toEqual(['code', 'plz'])
  })

  test('another user locks the record: the typed text stays readable', async ({ page, server }) => {
    await openCustomer(page)
    await field(page, 'Straße').fill('Meine Straße 1')
    await server('lock', 'KUNDE', '7')
    // The form shows it after the next renewal of the lock.
    await expect(page.getByText('Bearbeitung nicht möglich')).toBeVisible({ timeout: 15_000 })
    await expect(field(page, 'Straße')).toHaveValue('Meine Straße 1')
    await expect(field(page, 'Straße')).toHaveAccessibleDescription(/^Objekt durch .+ geöffnet$/)
    await expect(save(page)).toBeDisabled()
    await server('unlock', 'KUNDE', '7')
    await expect(save(page)).toBeEnabled()
    await expect(field(page, 'Straße')).toHaveAccessibleDescription('')
  })

  test('another user deletes the record', async ({ page, server }) => {
    await openCustomer(page)
    await field(page, 'Straße').fill('Meine Straße 1')
    await server('remove', 'customer', 7)
    await expect(page.getByText('Dieser Datensatz wurde gelöscht')).toBeVisible()
    await expect(field(page, 'Straße')).toHaveValue('Meine Straße 1')
    await expect(save(page)).toBeDisabled()
  })
})

for (const { locale, required, label, one } of [
  { locale: 'de-DE', required: 'Dieses Feld ist erforderlich', label: 'Kurzname', one: '1 fehlerhaftes Feld' },
  { locale: 'en-US', required: 'This field is required', label: 'Abbreviation', one: '1 incorrect field' },
])
  test.describe(`in ${locale}`, () => {
    test.use({ locale })
    test('an invalid field shows an error, and its tab shows the number of errors', async ({ page }) => {
      await signIn(page, undefined, `${LIST}/details/7`)
      await field(page, label).fill('')
      await expect(page.getByText(required)).toBeVisible()
      await page.getByRole('tab', { name: /Individuell|Individual/ }).click()
      await expect(page.getByTitle(one)).toHaveText(/1$/)
      await expect(save(page)).toBeDisabled()
    })
  })

test.describe('on a phone', () => {
  test.use({ viewport: { width: 390, height: 844 }, hasTouch: true, isMobile: true })

  test('saving at the end of a long tab scrolls to the missing field', async ({ page }) => {
    await signIn(page, undefined, `${listOf('travelReceipts')}/details/new`)
    await page.getByRole('button', { name: 'Datei wählen' }).scrollIntoViewIfNeeded()
    const missing = page.getByRole('textbox', { name: 'Bezeichnung' })
    await expect(missing).not.toBeInViewport()
    await page.getByRole('button', { name: 'Speichern' }).tap()
    await expect(missing).toBeInViewport()
  })

  test('turning the phone shows the same fields of a long tab', async ({ page }) => {
    await signIn(page, undefined, `${LIST}/details/7`)
    const note = field(page, 'Notiz')
    await note.evaluate((element) => element.scrollIntoView({ block: 'center' }))
    await expect(note).toBeInViewport()
    for (const [width, height] of [
      [844, 390],
      [390, 844],
    ] as const) {
      await page.setViewportSize({ width, height })
      await expect(note).toBeInViewport()
    }
  })

  test('a row of tabs fades at the edge beyond which there are more', async ({ page }) => {
    await signIn(page, undefined, `${LIST}/details/7`)
    const tabs = page.getByRole('tablist')
    const fades = () =>
      tabs.evaluate((row) => {
        const look = getComputedStyle(row)
        return ['--fade-left', '--fade-right'].map((side) => Number.parseFloat(look.getPropertyValue(side)) > 0)
      })
    await expect.poll(fades).toEqual([false, true])
    await tabs.evaluate((row) => row.scrollBy(row.scrollWidth, 0))
    await expect.poll(fades).toEqual([true, false])
  })

  test('fields grow with their text, and titles have room beside their tools', async ({ page }) => {
    await page.setViewportSize({ width: 375, height: 667 })
    await signIn(page, undefined, `${listOf('salesOpportunities')}/details/new`)
    const note = page.getByRole('textbox', { name: 'Notiz' })
    await note.fill('Sensor getauscht.\n'.repeat(9))
    expect(await note.evaluate((field) => field.scrollHeight - field.clientHeight)).toBe(0)

    await page.goto(`${listOf('letter')}/details/new`)
    const chosen = page.waitForEvent('filechooser')
    await page.getByRole('button', { name: 'Datei wählen' }).tap()
    await (await chosen).setFiles('README.md')
    const title = page.getByRole('button', { name: 'Vorschau' })
    const start = await title.evaluate((button) => {
      const text = document.createRange()
      text.selectNodeContents(button)
      return text.getBoundingClientRect().left
    })
    expect(start).toBeGreaterThan(0)
  })

  test('calendars and the buttons below a signature are in reach, also in landscape', async ({ page }) => {
    await page.setViewportSize({ width: 844, height: 390 })
    await signIn(page, undefined, `${listOf('appointment')}/details/new`)
    await page.getByLabel('Beginn').first().tap()
    await expect(page.getByRole('columnheader').first()).toBeInViewport({ ratio: 1 })
    await page.getByRole('button', { name: 'Heute' }).tap()

    await page.goto(`${listOf('deliveryNote')}/details/new`)
    await page.getByRole('option').first().tap()
    await page.getByRole('button', { name: 'Signatur' }).tap()
    await expect(page.getByRole('button', { name: 'Bestätigen' })).toBeInViewport({ ratio: 1 })

    await page.setViewportSize({ width: 360, height: 740 })
    await page.goto('/t-1/home/details/vacationRequest/new')
    await page.getByRole('button', { name: /^\p{L}+\.? \d{4}$/u }).tap()
    await expect(page.getByRole('button', { name: 'Nächster Monat' })).toBeInViewport({ ratio: 1 })

    await page.goto(`${listOf('travelReceipts')}/details/new`)
    const date = page.getByRole('textbox', { name: 'Leistungsdatum' })
    await date.tap()
    const top = async (element: Locator) => (await element.boundingBox())!.y
    const space = async () => (await top(page.getByRole('grid'))) - (await top(date))
    await expect.poll(space, 'the calendar does not cover the date').toBeGreaterThan(80)
  })

  test('the text that is being written stays in sight when the keyboard opens and the phone is turned', async ({
    page,
  }) => {
    await page.setViewportSize({ width: 390, height: 740 })
    await signIn(page, undefined, listOf('ticket'))
    // The preview from which the form opens also adapts to the screen, and must not take the focus.
    await page.getByRole('row').nth(1).tap()
    await page.getByRole('link', { name: 'Bearbeiten' }).tap()
    const field = page.getByRole('tabpanel').locator('[contenteditable=true]').first()
    await field.tap()
    const line = field.getByText('Kessel')
    await page.keyboard.type('Kessel')
    for (const [width, height] of [
      [390, 400],
      [740, 180],
      [390, 400],
    ] as const) {
      await page.setViewportSize({ width, height })
      await expect(line).toBeInViewport({ ratio: 1 })
      await page.keyboard.type(' dicht')
    }
    await expect(line).toContainText('Kessel dicht dicht dicht')

    await page.setViewportSize({ width: 375, height: 667 })
    await page.goto('/t-1/customers/9/details/customer/9')
    await page.getByRole('tab', { name: 'Texte' }).tap()
    const empty = page.locator('[contenteditable=true]').last()
    await empty.tap()
    await page.setViewportSize({ width: 375, height: 400 })
    await expect(empty).toBeInViewport({ ratio: 0.2 })

    await page.goto(`${listOf('salesOpportunities')}/details/new`)
    const note = page.getByRole('textbox', { name: 'Notiz' })
    await note.tap()
    await note.fill('Sensor getauscht.\n'.repeat(20))
    await page.setViewportSize({ width: 740, height: 180 })
    const bottom = async (element: Locator) => {
      const { y, height } = (await element.boundingBox())!
      return y + height
    }
    const foot = page.getByRole('button', { name: 'Speichern' })
    await expect.poll(async () => (await bottom(note)) - (await bottom(foot))).toBeLessThan(0)
  })

  test('the last line of a long text stays above its tools while the keyboard is open', async ({ page }) => {
    await page.setViewportSize({ width: 390, height: 510 })
    await signIn(page, undefined, `${listOf('ticket')}/details/new`)
    await page.locator('[contenteditable=true]').first().tap()
    for (let line = 0; line < 15; line++) {
      await page.keyboard.type('Zeile')
      await page.keyboard.press('Enter')
    }
    await page.keyboard.type('Ende')
    const line = (await page.getByText('Ende', { exact: true }).last().boundingBox())!
    const tools = (await page.getByRole('toolbar').first().boundingBox())!
    expect(line.y + line.height).toBeLessThanOrEqual(tools.y + 1)
  })

  test('what is at the foot stays above the keyboard, also where browsers do not resize the page', async ({ page }) => {
    await signIn(page, undefined, '/t-1/home')
    // Emulates such a browser: only the visible part of the page becomes smaller.
    await page.addInitScript(() => {
      Object.defineProperty(VisualViewport.prototype, 'height', { get: () => 500 })
      addEventListener('focusin', () => window.visualViewport!.dispatchEvent(new Event('resize')))
    })
    const quickSearch = page.getByRole('textbox', { name: 'Schnellsuche' })
    const search = page.getByRole('combobox', { name: 'Kunden suchen' })
    const save = page.getByRole('button', { name: 'Speichern' })
    for (const [address, field, atFoot] of [
      [listOf('customer'), quickSearch, quickSearch],
      [`${listOf('note')}/details/new`, page.getByRole('textbox', { name: 'Betreff' }), save],
      ['/t-1/customers', search, search],
    ] as const) {
      await page.goto(address)
      await field.fill('x')
      const bottom = () => atFoot.evaluate((element) => element.getBoundingClientRect().bottom)
      await expect.poll(bottom, address).toBeLessThanOrEqual(500)
    }
  })
})

test('an address of several lines keeps them when it is edited', async ({ page, server }) => {
  await server('put', 'customer', { code: 7, strasse: 'Riverside House\n12 Dale Road' })
  await signIn(page, undefined, '/t-1/more/entity/customer/details/7')
  await field(page, 'Straße').press('Control+End')
  await page.keyboard.type(', rear')
  await expect(field(page, 'Straße')).toHaveValue('Riverside House\n12 Dale Road, rear')
})

test('an address with an unknown form says that the page does not exist', async ({ page }) => {
  await signIn(page, undefined, '/t-1/home/details/unknown/new')
  await expect(page.getByRole('dialog').getByRole('heading', { name: 'Diese Seite gibt es nicht' })).toBeVisible()
  await expect(page.getByText('in Entwicklung')).toHaveCount(0)
})
