import type { Page } from '@playwright/test'
import { expect, noticeChange, signIn, test } from './support.ts'

test.use({ viewport: { width: 1440, height: 900 } })

const list = (kind: string) => `/t-1/more/entity/${kind}`
const tab = (page: Page, name: string) => page.getByRole('tab', { name })
const save = (page: Page) => page.getByRole('button', { name: 'Speichern' })
const note = (page: Page) => page.getByLabel(/^Notiz/).first()
/** A field of the form: a text field, or a button that opens a picker. */
const field = (page: Page, name: string) => page.getByRole('tabpanel').getByLabel(name, { exact: true })

test('every kind of document can be created with the keyboard only', async ({ page }) => {
  test.slow()
  await signIn(page)
  const kinds = [
    { kind: 'calculation', company: 'Müller G', has: 'Gültig bis', lacks: 'Lieferart' },
    { kind: 'offer', company: 'Müller G', has: 'Teilrechnungslogik', lacks: 'Lieferscheinnummer' },
    { kind: 'contract', company: 'Müller G', has: 'Teilrechnungslogik', lacks: 'Gültig bis' },
    { kind: 'order', company: 'an', has: 'Dispo-Beginn', lacks: 'Teilrechnungslogik' },
    { kind: 'demand', company: 'an', has: 'Preisgruppe', lacks: 'Bankverbindung' },
    { kind: 'deliveryNote', company: 'Müller G', has: 'Lieferart', lacks: 'Dispo-Beginn' },
    { kind: 'inboundDeliveryNote', company: 'Müller G', has: 'Lieferscheinnummer', lacks: 'Zahlungsart' },
    { kind: 'invoice', company: 'Müller G', has: 'Lieferart', lacks: 'Gepl. Liefertermin' },
  ]
  for (const { kind, company, has, lacks } of kinds) {
    await page.goto(`${list(kind)}/details/new`)
    await expect(
      page
        .getByRole('dialog')
        .last()
        .getByPlaceholder(/suchen/),
    ).toBeFocused()
    await page.keyboard.type(company)
    await expect(page.getByRole('option').first()).toContainText(new RegExp(company, 'i'))
    await page.keyboard.press(kind === 'offer' ? 'Tab' : 'Enter')
    await expect(note(page), kind).toBeFocused()
    await page.keyboard.type(`Für das neue Lager: ${kind}`)
    await expect(field(page, has), `${kind} has ${has}`).toHaveCount(1)
    await expect(field(page, lacks), `${kind} lacks ${lacks}`).toHaveCount(0)
    await save(page).click()
    await expect(page.getByRole('row', { name: `Für das neue Lager: ${kind}` })).toBeVisible()
  }
})

test('a company typed while the page is still loading is the one that Enter takes', async ({ page, context }) => {
  await signIn(page)
  await context.route(/\/assets\/.*\.js$/, async (route) => {
    await new Promise((loaded) => setTimeout(loaded, 300))
    await route.continue()
  })
  await page.goto(`${list('calculation')}/details/new`, { waitUntil: 'commit' })
  await page.waitForFunction(() => 'earlyKeys' in window)
  await page.keyboard.type('Haas Pr', { delay: 100 })
  await page.keyboard.press('Enter')
  await expect(page.getByRole('tabpanel')).toContainText('Haas Präzisionsdrehteile')
  await expect(note(page)).toBeFocused()
  await expect(note(page)).toHaveValue('')
})

test('a document is not saved without a title', async ({ page }) => {
  await signIn(page, undefined, `${list('offer')}/details/349`)
  await note(page).fill(' ')
  await expect(page.getByText('Dieses Feld ist erforderlich')).toBeVisible()
  await expect(save(page)).toBeDisabled()
})

test('an offer is converted to an order, which can be edited', async ({ page }) => {
  await signIn(page, undefined, list('offer'))
  const offer = page.getByRole('row', { name: /20345/ })
  await expect(offer).toContainText('€')
  const [sum] = /[\d.]+,\d\d/.exec(await offer.innerText())!
  await offer.click()
  await page.getByRole('button', { name: 'Umwandeln' }).first().click()
  await page.getByRole('menuitem', { name: 'Auftrag' }).click()
  await page.getByRole('button', { name: 'Übernehmen' }).click()
  await note(page).fill('Bestellt am Telefon')
  await save(page).click()
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await page.goto(list('contract'))
  await expect(page.getByRole('row', { name: 'Bestellt am Telefon' })).toContainText(sum)
})

test.describe('if the answer to a conversion is lost', () => {
  test.use({ expectedErrors: [/504/] })

  test('the next attempt asks before it creates a second document', async ({ page, server }) => {
    await signIn(page, undefined, list('offer'))
    await page.getByRole('row', { name: /20345/ }).click()
    const apply = page.getByRole('button', { name: 'Übernehmen' })
    await page.getByRole('button', { name: 'Umwandeln' }).first().click()
    await page.getByRole('menuitem', { name: 'Auftrag' }).click()
    await server('fault', { on: 'convertBzObject', lost: true })
    await apply.click()
    await expect(page.getByRole('alert').first()).toBeVisible()
    await apply.click()
    const question = page.getByRole('dialog', { name: 'Beleg umwandeln' })
    await expect(question).toContainText('vielleicht schon umgewandelt')
    await question.getByRole('button', { name: 'Abbrechen' }).click()
    await expect(question).toHaveCount(0)
    await expect(apply).toBeEnabled()
  })

  for (const [kind, target, state] of [
    ['offer', 'Angebot', 'stays open'],
    ['invoice', 'Lieferschein', 'stays open'],
    ['offer', 'Rechnung', 'was closed before'],
  ] as const)
    test(`the next conversion to "${target}" asks, too, if the ${kind} ${state}`, async ({ page, server }) => {
      // The newest offer is the first row.
      const closed = { code: 350, datum: '2099-01-01T08:00:00Z', abgeschlossen: true }
      if (state === 'was closed before') await server('put', 'offer', closed)
      await signIn(page, undefined, list(kind))
      await page.getByRole('row', { name: /,\d\d/ }).first().click()
      let attempts = 0
      page.on('request', (request) => void (attempts += Number(request.postData()?.includes('convertBzObject') ?? 0)))
      const convert = async () => {
        await page.getByRole('button', { name: 'Umwandeln' }).first().click()
        await page.getByRole('menuitem', { name: target }).click()
        await page.getByRole('button', { name: 'Übernehmen' }).click()
      }
      await server('fault', { on: 'convertBzObject', lost: true })
      await convert()
      await expect(page.getByRole('alert').first()).toBeVisible()
      await page.getByRole('button', { name: 'Abbrechen' }).click()
      await convert()
      const question = page.getByRole('dialog', { name: 'Vielleicht schon gespeichert' })
      await question.getByRole('button', { name: 'Abbrechen' }).click()
      await expect(question).toHaveCount(0)
      expect(attempts).toBe(1)
    })
})

test('delivery notes of one company are combined into one invoice, even on a phone', async ({ page, server }) => {
  const firm = { datum: '2099-01-01T08:00:00Z', hauptadresseCompanyType: 'KUNDE', hauptadresseCompanyCode: 5 }
  const codes = [101, 102]
  for (const code of codes) await server('put', 'deliveryNote', { code, ...firm, notiz: `Teil ${code}` })
  await signIn(page, undefined, list('deliveryNote'))
  const convert = async () => {
    await page.getByRole('button', { name: 'Umwandeln' }).first().click()
    await page.getByRole('menuitem', { name: 'Rechnung' }).click()
    await expect(page.getByText('Die 2 markierten Belege werden zu einem zusammengefasst.')).toBeVisible()
  }
  await page.getByRole('row', { name: 'Teil 101' }).click()
  await page.getByRole('row', { name: 'Teil 102' }).click({ modifiers: ['Control'] })
  await convert()
  await page.getByRole('button', { name: 'Abbrechen' }).click()
  await page.setViewportSize({ width: 390, height: 844 })
  await convert()
  const request = page.waitForRequest((sent) => !!sent.postData()?.includes('convertBzObject'))
  await page.getByRole('button', { name: 'Übernehmen' }).click()
  expect((await request).postData()).toMatch(/"sourceBzObjectCodes":\[10[12],10[12]\]/)
  await expect(note(page)).toHaveValue(/Teil 10[12]/)

  // Both are invoiced now, which the next conversion says before it creates a second invoice.
  await page.setViewportSize({ width: 1440, height: 900 })
  await page.goto(list('deliveryNote'))
  await page.getByRole('row', { name: 'Teil 101' }).click()
  await page.getByRole('button', { name: 'Umwandeln' }).first().click()
  await page.getByRole('menuitem', { name: 'Rechnung' }).click()
  await expect(page.getByRole('dialog').getByRole('alert')).toContainText('vielleicht schon umgewandelt')
})

test('a text with special characters is the same in its editor and on the paper', async ({ page }) => {
  const text = 'Angebot für Müller & Söhne, Maß < 5 mm'
  await signIn(page, undefined, `${list('offer')}/details/345`)
  await page.getByRole('tab', { name: 'Texte' }).click()
  await page.getByRole('tabpanel').getByRole('textbox').first().click()
  await page.keyboard.press('Control+a')
  await page.keyboard.type(text)
  await page.getByRole('tab', { name: 'Einfacher Modus' }).click()
  await expect(page.getByRole('article').getByText(text, { exact: true })).toBeVisible()
})

test('the document of each tenant shows the name of that tenant', async ({ page }) => {
  await signIn(page, undefined, list('offer').replace('t-1', 't-2'))
  await page.getByRole('row').nth(2).dblclick()
  await page.getByRole('tab', { name: 'Einfacher Modus' }).click()
  await expect(page.getByText('Musterwerk Service GmbH - Bahnhofstraße 3 - 34117 Kassel')).toBeVisible()
})

test('a user without the right to edit documents can read them', async ({ page }) => {
  await signIn(page, 'nur-lesen@musterwerk.example', `${list('offer')}/details/349`)
  await expect(note(page)).toHaveValue('Umbau Kettenförderer KF 9')
  await expect(note(page)).toBeDisabled()
  await tab(page, 'Positionen').click()
  await expect(page.getByRole('grid').getByText('Summe Lieferung')).toBeVisible()
})

test('a locked document becomes editable when it is free, and nothing is lost', async ({ page, server }) => {
  await server('lock', 'ANGEBOT', '349')
  await signIn(page, undefined, `${list('offer')}/details/349`)
  await expect(page.getByText(/Objekt durch .* geöffnet/)).toBeVisible({ timeout: 20_000 })
  await server('fault', { on: 'createShadowBzObject', delay: 1500 })
  await server('unlock', 'ANGEBOT', '349')
  await note(page).fill('Endlich')
  await save(page).click()
  await expect(page.getByRole('row', { name: 'Endlich' })).toBeVisible()
})

test.describe('if the answer to a save is lost', () => {
  test.use({ expectedErrors: [/504/] })

  test('the next save does not store its file again', async ({ page, server }) => {
    await signIn(page, undefined, `${list('offer')}/details/349`)
    await tab(page, 'Anhänge').click()
    const chooser = page.waitForEvent('filechooser')
    await page.getByRole('button', { name: 'Hinzufügen', exact: true }).click()
    await (await chooser).setFiles('README.md')
    const file = page.getByRole('dialog').getByRole('row', { name: /README/ })
    await expect(file).toHaveCount(1)
    await server('fault', { on: 'persistShadowBzObject', lost: true })
    await save(page).click()
    await expect(page.getByText('Ups, etwas ist schiefgelaufen').first()).toBeVisible()
    await expect(save(page), 'the form learns that it is stored').toBeDisabled()
    await tab(page, 'Stammdaten').click()
    await note(page).fill('Mit Plan')
    await save(page).click()
    await expect(save(page)).toHaveCount(0)
    await page.goto(`${list('offer')}/details/349`)
    await tab(page, 'Anhänge').click()
    await expect(file).toHaveCount(1)
  })
})

test.describe('while the user is typing', () => {
  test.use({ expectedErrors: [/GraphQL error|Network error|Failed to load resource/] })
  test.beforeEach(({ page }) => signIn(page, undefined, `${list('offer')}/details/349`))

  test('an invalid number stays as typed until it is corrected, and nothing is lost without a connection', async ({
    page,
    context,
  }) => {
    const number = field(page, 'Nummer')
    await number.fill('A-27/1')
    await expect(page.getByText('Ungültiger Wert.')).toBeVisible()
    await expect(number).toHaveValue('A-27/1')
    await number.fill('20348')
    await expect(page.getByText('Die Nummer existiert bereits')).toBeVisible()
    await number.fill('2147483648')
    await note(page).fill('Ohne Netz')
    await expect(save(page)).toBeDisabled()
    await expect(number).toHaveValue('2147483648')

    await context.setOffline(true)
    await number.fill('77001')
    await field(page, 'Ihr Zeichen').fill('MM')
    await page.waitForTimeout(3000)
    await context.setOffline(false)
    await save(page).click()
    const saved = page.getByRole('row', { name: /77001/ })
    await expect(saved).toContainText('Ohne Netz')
    await saved.dblclick()
    await expect(field(page, 'Ihr Zeichen')).toHaveValue('MM')
  })

  test('another address adds its contact and can be removed again', async ({ page }) => {
    const button = (name: RegExp | string) => page.getByRole('tabpanel').getByRole('button', { name })
    const address = button(/^Lieferadresse/)
    await address.click()
    await address.click()
    await page.keyboard.type('Brauerei Wolf, Schm')
    await expect(page.getByRole('option')).toHaveCount(1)
    await page.keyboard.press('Enter')
    // This text comes from the server, so it has answered.
    await expect(page.getByLabel('Adresse', { exact: true })).toHaveValue(/Zum Wasserturm/)
    await expect(button('Kontakt Martina Brandt')).toBeVisible()
    await button('Leeren').first().click()
    await expect(button(/^Kontakt/)).toHaveCount(0)
    await save(page).click()
    await page.getByRole('row', { name: /20349/ }).dblclick()
    await expect(address).toHaveAccessibleName('Lieferadresse')
  })

  test('a lock by another user stops saving, and their changes are shown', async ({ page, server }) => {
    await note(page).fill('Meine Worte')
    await expect(save(page)).toBeEnabled()
    await server('lock', 'ANGEBOT', '349')
    // The page and the changed field both show who has locked the record.
    await expect(page.getByText(/Objekt durch .* geöffnet/)).toHaveCount(2, { timeout: 15_000 })
    await expect(save(page)).toBeDisabled()
    await server('put', 'offer', { code: 349, notiz: 'Seine Worte' })
    await server('unlock', 'ANGEBOT', '349')
    await noticeChange(page)
    await expect(note(page)).toHaveValue('Meine Worte')
    await save(page).click()
    await expect(page.getByRole('row', { name: 'Meine Worte' })).toBeVisible()
  })

  test('a frozen document is read-only, which can be reverted until it is saved, and its PDF shows the same', async ({
    page,
  }) => {
    const status = field(page, 'Status')
    const choose = async (name: string) => {
      await status.click()
      await page.getByRole('option', { name, exact: true }).click()
    }
    await choose('Eingefroren')
    await expect(note(page)).toBeDisabled()
    await choose('Offen')
    await expect(note(page)).toBeEnabled()
    const currency = field(page, 'Währung')
    for (const sign of ['$', '€']) {
      await currency.click()
      await page.getByRole('option', { name: sign }).first().click()
      await expect(note(page)).toBeEnabled({ enabled: sign === '€' })
      // Waits because the button saves the form first.
      await expect(page.getByRole('button', { name: 'PDF-Ansicht' })).toBeEnabled({ enabled: sign === '€' })
    }

    await tab(page, 'Einfacher Modus').click()
    const paper = page.getByRole('article')
    await paper.getByText('Sehr geehrte').hover()
    await paper.getByRole('button', { name: 'Bearbeiten' }).nth(1).click()
    await paper.getByRole('textbox', { name: 'Kopftext' }).fill('Guten Tag,')
    await paper.getByRole('button', { name: 'Erledigt' }).click()
    await expect(paper.getByText('Guten Tag,')).toBeVisible()

    await tab(page, 'Stammdaten').click()
    await choose('Eingefroren und geschlossen')
    await save(page).click()
    await page.getByRole('row', { name: /20349/ }).dblclick()
    await expect(page.getByText('eingefroren und geschlossen.')).toBeVisible()
    await expect(status).toBeDisabled()
    await tab(page, 'Einfacher Modus').click()
    await expect(paper.getByText('Guten Tag,')).toBeVisible()
    await expect(paper.getByRole('button', { name: 'Bearbeiten' })).toHaveCount(0)
  })
})
