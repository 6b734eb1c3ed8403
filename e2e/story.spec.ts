import type { Locator, Page } from '@playwright/test'
import { findChromium } from '../tools/chromium.mjs'
import { expect, listOf, sentBy, signIn, signInByHand, test } from './support.ts'

test.use({
  launchOptions: {
    executablePath: findChromium(),
    args: ['--use-fake-device-for-media-stream', '--use-fake-ui-for-media-stream'],
  },
})

const desk = { viewport: { width: 1440, height: 900 } }
const phone = { viewport: { width: 390, height: 844 }, hasTouch: true, isMobile: true }
const customer = 'Haas Präzisionsdrehteile'
const caller = /Sabine Brandt|Brandt Sabine/
const colleague = 'Georg Richter'

for (const device of [desk, phone]) {
  const isPhone = device === phone
  const press = (target: Locator) => (isPhone ? target.tap() : target.click())
  const button = (within: Page | Locator, name: string | RegExp) => within.getByRole('button', { name, exact: true })
  const field = (within: Page | Locator, name: string) => within.getByRole('textbox', { name, exact: true })
  /** The topmost form. */
  const form = (page: Page) => page.getByRole('dialog').last()

  const write = async (page: Page, name: string, text: string) => {
    await press(field(form(page), name).first())
    await page.keyboard.type(text)
  }
  const choose = async (page: Page, name: string | RegExp, option: string | RegExp) => {
    await press(button(page, name).last())
    await press(page.getByRole('option', { name: option }).first())
    await expect(page.getByRole('option')).toHaveCount(0)
  }
  const save = async (page: Page, operation: string) => {
    const sent = sentBy(page, operation)
    await press(button(form(page), 'Speichern'))
    return sent
  }
  /** Creates a record in the open file. On a phone, the list of existing records opens first. */
  const add = async (page: Page, kind: string) => {
    if (!isPhone) return press(page.getByRole('link', { name: `${kind} hinzufügen` }))
    await press(page.getByRole('link', { name: new RegExp(`^${kind}`) }))
    await press(page.getByRole('link', { name: 'Neu', exact: true }))
  }
  const openWhatIsOpen = (page: Page, kind: string) => press(page.locator(`dt:has-text("${kind}") + dd a`).first())

  test.describe(isPhone ? 'on a phone' : 'at a desk', () => {
    test.use(device)

    test('a machine fails: the user takes a call, creates a ticket, a colleague solves it, and the customer is informed', async ({
      page,
      browser,
      baseURL,
    }) => {
      await signInByHand(page, undefined, '/')
      await press(page.getByRole('link', { name: isPhone ? 'Akten' : 'Kunden' }))
      await press(page.getByRole('combobox', { name: 'Kunden suchen' }))
      await page.keyboard.type(customer)
      await press(page.getByRole('option', { name: customer }))
      if (isPhone) await press(button(page, /^Ansprechpartner/))
      await press(page.getByText(caller).last())
      // New records belong to the contact as soon as the page shows its name.
      await expect(page.getByText('Sabine Brandt', { exact: true }).first()).toBeVisible()

      await add(page, 'Gesprächsnotiz')
      await write(page, 'Betreff', 'Palettierer steht still')
      await write(page, 'Notiz', 'Seit 7 Uhr, Fehler E14.')
      const { input: memo } = await save(page, 'upsertTelefonat')
      expect(memo).toMatchObject({ sDObjType: 'KUNDE', sDObjMemberCode: 33, notiz: 'Seit 7 Uhr, Fehler E14.' })
      await expect(page.getByRole('dialog')).toHaveCount(0)
      if (isPhone) await press(button(page, 'Zurück'))

      await add(page, 'Ticket')
      await write(page, 'Titel', 'Palettierer: Fehler E14')
      await write(page, 'Problembeschreibung', 'Steht seit 7 Uhr.')
      await choose(page, /^Priorität/, 'Hoch')
      const { input: ticket } = await save(page, 'upsertTicket')
      expect(ticket).toMatchObject({
        sDObjMemberCode: 33,
        ansprechpartnerCode: memo.ansprechpartnerCode,
        prioritaet: 1,
      })
      await expect(page.getByRole('dialog')).toHaveCount(0)

      // Assigns the ticket in the preview beside the list.
      await press(page.getByRole(isPhone ? 'row' : 'link', { name: /Fehler E14/ }))
      const assigned = sentBy(page, 'upsertTicket')
      await press(button(page, /^Bearbeiter -/))
      await press(page.getByRole('option', { name: colleague }))
      expect((await assigned).input).toMatchObject({ bearbeiter1Code: 2 })

      const his = await (await browser.newContext({ ...device, baseURL, locale: 'de-DE' })).newPage()
      await signInByHand(his, 'kollegin@musterwerk.example', '/')
      await openWhatIsOpen(his, 'Tickets')
      await press(his.getByRole('row', { name: /Fehler E14/ }))
      await press(his.getByRole(isPhone ? 'link' : 'button', { name: 'Bearbeiten' }).last())
      await press(button(his, 'Projektzeit erfassen'))
      await press(button(his, /^Projekt$/).last())
      await his.keyboard.type('P10176')
      await press(his.getByRole('option', { name: 'Wartung Palettierer' }))
      await press(field(form(his), 'Nettozeit'))
      await his.keyboard.type('0130')
      const { input: hours } = await save(his, 'upsertZeiterfassung')
      expect(hours).toMatchObject({ anzahl: 1.5, benutzerCode: 2, projectCode: 176, ticketNumber: 1501 })

      await press(his.getByRole('tab', { name: 'Lösung' }))
      // On phones, the tools below the text appear with the caret. Until then, a tap there belongs to the text.
      const solution = field(his, 'Lösung')
      const { height } = (await solution.boundingBox())!
      await (isPhone ? solution.tap({ position: { x: 40, y: height - 12 } }) : solution.click())
      await his.keyboard.type('Lichtschranke gereinigt, läuft wieder.')
      await choose(his, /^Status (?!2)/, 'Erledigt')
      const solved = sentBy(his, 'upsertTicket')
      await press(button(form(his), 'E-Mail').first())
      await press(button(his, 'Ticket: gelöst'))
      expect((await solved).input).toMatchObject({
        status1: 'ERLEDIGT',
        loesungsText: '<div>Lichtschranke gereinigt, läuft wieder.</div>',
      })
      await expect(button(his, 'Entfernen: sabine.brandt@kontakt-33.example')).toBeVisible()
      await expect(field(his, 'Nachricht')).toContainText('Lichtschranke gereinigt')
      await choose(his, /^Absender/, 'service@musterwerk.example')
      const mail = sentBy(his, 'upsertEMail')
      await press(button(form(his), 'Senden'))
      expect((await mail).input).toMatchObject({ to: expect.stringContaining('sabine.brandt@kontakt-33.example') })
      await expect(form(his).getByRole('heading', { name: 'Ticket' })).toBeVisible()
      await expect(button(page, /^Status Erledigt/), 'the user who took the call sees the new status').toBeVisible()
    })

    test('the user updates three sales opportunities', async ({ page }) => {
      await signInByHand(page, undefined, '/')
      await openWhatIsOpen(page, 'Verkaufschancen')
      for (const place of [0, 1, 2]) {
        await press(page.locator('[data-index] [role=row]').nth(place))
        await press(button(page, /^Bewertung \d+ %/))
        await choose(page, /^Bewertungsstatus/, '75 % - Verhandlung')
        const sent = sentBy(page, 'upsertVerkaufschance')
        await press(button(page, 'OK'))
        expect((await sent).input).toMatchObject({ wahrscheinlichkeitProzent: 75 })
        await expect(button(page, 'Bewertung 75 %')).toBeVisible()
        if (isPhone) await press(button(form(page), 'Schließen'))
      }
    })

    test('a taxi receipt is photographed, and its kind determines the account', async ({ page }) => {
      await signInByHand(page, undefined, '/')
      await openWhatIsOpen(page, 'Belege')
      await press(page.getByRole('link', { name: 'Neu', exact: true }))
      await write(page, 'Bezeichnung', 'Taxi zum Kunden')
      await choose(page, /^Zahlungsart/, 'Bar verauslagt')
      await choose(page, /^Belegart/, 'Taxi und Bahn')
      await choose(page, /^Reisekosten/, 'Taxi')
      await expect(button(page, /4660/)).toBeVisible()
      await write(page, 'Brutto', '23,80')

      const receipt = page.getByRole('region', { name: 'Dokument' })
      const chosen = page.waitForEvent('filechooser')
      await press(button(receipt, 'Datei wählen'))
      await (await chosen).setFiles('docs/customers.png')
      await expect(receipt.getByRole('img', { name: 'customers' })).toBeVisible()
      await press(button(receipt, 'Löschen'))
      await press(button(form(page), 'Löschen'))
      await press(button(receipt, 'Foto aufnehmen'))
      await press(button(page, 'Erteilen'))
      const camera = page.getByRole('region', { name: 'Foto aufnehmen' })
      await expect
        .poll(() => camera.locator('video').evaluate((video: HTMLVideoElement) => video.videoWidth))
        .toBeTruthy()
      await press(button(camera, 'Foto aufnehmen'))
      const photo = receipt.getByRole('img', { name: 'camera' })
      await expect(photo).toBeVisible()
      const { input, relations } = await save(page, 'upsertSimpleReceipt')
      expect(input).toMatchObject({ betragBrutto1: 23.8, mwst1: 7, sachkonto: 4660, zahlungsart: 1, belegartCode: 1 })
      expect(relations.attachements.add).toHaveLength(1)
      expect(relations.supplierCode).toBeGreaterThan(0)
      await expect(page.getByRole('dialog')).toHaveCount(0)

      await press(page.getByRole('row', { name: /Taxi zum Kunden/ }))
      await press(page.getByRole(isPhone ? 'link' : 'button', { name: 'Bearbeiten' }).last())
      await expect(button(form(page), /4660/)).toBeVisible()
      await expect.poll(() => photo.evaluate((image: HTMLImageElement) => image.naturalWidth)).toBeGreaterThan(100)
      await field(form(page), 'Bezeichnung').fill('Taxi zur Messe')
      await save(page, 'upsertSimpleReceipt')
      if (isPhone)
        await press(page.getByRole('dialog', { name: 'Vorschau' }).getByRole('button', { name: 'Schließen' }))
      await expect(page.getByRole('row', { name: /Taxi zur Messe/ })).toBeVisible()
    })

    test('a receipt shows a message if the camera is blocked or the currency has no rate', async ({ page }) => {
      await signIn(page, undefined, `${listOf('travelReceipts')}/details/new`)
      await page.evaluate(() => {
        navigator.mediaDevices.getUserMedia = () => Promise.reject(new DOMException('', 'NotAllowedError'))
      })
      await press(button(page, 'Foto aufnehmen'))
      await press(button(page, 'Erteilen'))
      const camera = page.getByRole('region', { name: 'Foto aufnehmen' })
      await expect(camera).toContainText('Die Kamera startet nicht.')
      await press(button(camera, 'Schließen'))
      await choose(page, /^Währung/, 'GBP')
      await press(button(page, 'Speichern'))
      await expect(page.getByText('Für diese Währung gibt es keinen Kurs.')).toBeVisible()
    })
  })
}
