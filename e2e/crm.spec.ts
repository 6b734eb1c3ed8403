/*
 * Runs the forms for customers, suppliers, contacts, projects and notes through a real browser,
 * from typing to the stored result. The first group repeats one long scenario for different
 * partners, languages and devices; the rest runs in German at a desk. Tests usually open a form by
 * its address, change it through the shared helpers, and then check either the request that was
 * sent or the form after loading it again. Where a test needs special records, delays or lost
 * answers, it arranges them through the server fixture before the step that depends on them.
 */
import type { Page, Request } from '@playwright/test'
import de from '../src/i18n/de.json' with { type: 'json' }
import en from '../src/i18n/en.json' with { type: 'json' }
import { expect, findings, listOf, sentBy, signIn, test } from './support.ts'

/**
 * Role names otherwise match any part of the text regardless of case, so a search for Speichern
 * would also find Jetzt speichern.
 */
const field = (page: Page, name: string) => page.getByRole('textbox', { name, exact: true })
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
const tab = (page: Page, name: string) => page.getByRole('tab', { name })
/** While two views slide over each other, the later one counts. */
const save = (page: Page) => page.getByRole('button', { name: /^(Speichern|Save)$/ }).last()
/** Opens a row with a double click, on a phone with a tap. */
const openRow = async (page: Page, name: RegExp) => {
  const row = page.getByRole('row', { name })
  // The widths used here are 390 and 1440. On the narrow one a tap only selects the row, and the
  // toolbar then offers the link for editing.
  if (page.viewportSize()!.width >= 600) return row.dblclick()
  await row.tap()
  await page
    .getByRole('toolbar')
    .getByRole('link', { name: /^(Bearbeiten|Edit)$/ })
    .tap()
}

const desk = { viewport: { width: 1440, height: 900 } }
/**
 * Playwright's tap() throws unless the context has touch enabled, so openRow depends on hasTouch.
 */
const phone = { viewport: { width: 390, height: 844 }, hasTouch: true, isMobile: true }
const german = { locale: 'de-DE', texts: de }
const english = { locale: 'en-US', texts: en }
/**
 * The typed text is just a piece of the name, in lower case and with special letters: wiß has to
 * find Wißmann.
 */
const customer = { entity: 'customer', typed: 'öße', name: /Antriebstechnik Böß/ }
const supplier = { entity: 'supplier', typed: 'wiß', name: /Wißmann/ }

// Four of the eight possible combinations are enough for every pairing to occur once: each partner
// meets both languages and both devices, and each language meets both devices.
for (const { title, partner, texts, locale, device } of [
  { title: 'a customer, in German at a desk', partner: customer, ...german, device: desk },
  { title: 'a customer, in English on a phone', partner: customer, ...english, device: phone },
  { title: 'a supplier, in German on a phone', partner: supplier, ...german, device: phone },
  { title: 'a supplier, in English at a desk', partner: supplier, ...english, device: desk },
])
  test.describe(title, () => {
    // The browser's locale and the texts used to find fields must belong to the same language,
    // otherwise no label would match.
    test.use({ locale, ...device })

    test('gets another address, a new contact and other terms', async ({ page }) => {
      await signIn(page, undefined, listOf(partner.entity))
      await field(page, texts['INPUTS.QUICKSEARCH']).fill(partner.typed)
      await openRow(page, partner.name)
      await field(page, texts['INPUTS.STREET_HOUSE_NUMBER']).fill('Am Hafen 12')

      // Opening the contacts saves the street. After returning, the contacts are still there.
      await tab(page, texts['MASK.CONTACT_PERSON']).click()
      await button(page, texts['MASK.ADD_TO']).last().click()
      await page
        .getByRole('dialog', { name: texts['ALERTS.UNSAVED_CHANGES_TITLE'] })
        .getByRole('button', { name: texts['ALERTS.BTN_SAVE'] })
        .click()
      await field(page, texts['INPUTS.NAME']).fill('Jörg')
      await field(page, texts['INPUTS.LAST_NAME']).fill('Grün')
      // The greeting follows the last name and is German in the English runs too.
      await expect(field(page, texts['INPUTS.GREETING_LETTER_EMAIL'])).toHaveValue('Sehr geehrter Herr Grün,')
      const eMail = page.getByRole('combobox', { name: texts['COMMON.EMAIL'] })
      await eMail.click()
      // The suggested address is built from the name with its umlauts spelled out: Jörg Grün
      // becomes joerg.gruen.
      await page.getByRole('option', { name: 'joerg.gruen@kontakt-1.example' }).click()
      await save(page).click()
      await expect(page.getByRole('row', { name: /Grün/ })).toContainText('joerg.gruen@')

      await tab(page, texts['MASK.ERP']).click()
      await page.getByRole('button', { name: texts['INPUTS.PAYMENT_KIND'] }).click()
      await page.getByRole('option', { name: '10 Tage 3 % Skonto, 60 Tage netto' }).click()
      // Choosing the terms fills the separate field as well: 60 Tage netto gives 60.
      await expect(field(page, texts['INPUTS.NET_PAYMENT_DUE_AFTER'])).toHaveValue('60')
      await save(page).click()
      // On a phone the form returns to the preview that opened it.
      const preview = page.getByRole('dialog', { name: texts['COMMON.PREVIEW'] })
      if (device === phone) await preview.getByRole('button', { name: texts['ALERTS.CLOSE'] }).click()
      await expect(page.getByRole('dialog')).toHaveCount(0)
      // Opening the record again shows that the street, saved on the way to the contacts, was not
      // overwritten by the later save.
      await openRow(page, partner.name)
      await expect(field(page, texts['INPUTS.STREET_HOUSE_NUMBER'])).toHaveValue('Am Hafen 12')
    })
  })

test.describe('at a desk', () => {
  test.use(desk)

  // Takes the part of the address after entity/ and waits for the save button, so that a test does
  // not type before the form is there.
  const open = async (page: Page, address: string) => {
    await signIn(page, undefined, `/t-1/more/entity/${address}`)
    await expect(save(page)).toBeVisible()
  }
  // Limited to dialogs, because the list behind an open form can contain rows with the same text.
  const row = (page: Page, name: string | RegExp) => page.getByRole('dialog').getByRole('row', { name })
  // Opens a selection, types to narrow it down and takes the first match. The label may be any
  // part of the button's name, and of several such buttons the last one counts.
  const pick = async (page: Page, label: string, option: string) => {
    await page.getByRole('button', { name: label }).last().click()
    await page.keyboard.type(option)
    await page.getByRole('option', { name: option }).first().click()
  }

  test('contacts can be added and deleted beside unsaved changes, even by other users', async ({ page, server }) => {
    await open(page, 'customer/details/1')
    await field(page, 'Kurzname').fill('Noch nicht gespeichert')
    await tab(page, 'Ansprechpartner').click()
    await row(page, /Schäfer/).click()
    // The first click asks for the deletion in the contact's dialog, the second confirms it in the
    // dialog named Hinweis.
    await page.getByRole('dialog').getByRole('button', { name: 'Löschen' }).click()
    await page.getByRole('dialog', { name: 'Hinweis' }).getByRole('button', { name: 'Löschen' }).click()
    await expect(row(page, /Schäfer/)).toHaveCount(0)

    // Stands for another user's work: the contact goes straight to the server while the form is
    // open, and its row has to appear without a reload.
    const colleague = { sdObjType: 'KUNDE', geschaeftspartnerCode: 1, name: 'Dazugekommen', telefon: '24' }
    await server('put', 'contact', { code: 90_001, ...colleague })
    // The number of the company precedes the extension.
    await expect(row(page, /Dazugekommen/)).toContainText('09122 6410-24')

    await tab(page, 'Allgemein').click()
    await expect(field(page, 'Kurzname')).toHaveValue('Noch nicht gespeichert')
  })

  // Each case names an operation that answers late and a value that the form fills in by itself.
  // The saved part lists what must still be in the request, such as the main contact flag for a
  // customer who has no contacts yet.
  for (const { what, address, late, name, mutation, saved } of [
    {
      what: 'a project with all groups',
      address: 'project/details/new',
      late: 'getProjectAccessGroups',
      name: 'Bezeichnung',
      mutation: 'upsertProjekt',
      saved: {
        relations: { projectAccessGroups: { add: expect.arrayContaining([1, 2, 3, 4]) } },
      },
    },
    {
      what: 'the first contact as the main one',
      address: 'contact/details/new?template=customer:90000',
      late: 'getAnsprechpartner',
      name: 'Nachname',
      mutation: 'upsertAnsprechpartner',
      saved: { input: { hauptansprechpartner: true, briefanrede: 'Sehr geehrter Herr Schnell,' } },
    },
  ])
    test(`a slow server gets ${what}, even if the form is saved immediately`, async ({ page, server }) => {
      await server('put', 'customer', { code: 90_000, name: 'Neu' })
      // The delay has to be in place before signing in, because the form asks for this data as
      // soon as it opens.
      await server('fault', { on: late, delay: 2500, times: 9 })
      await signIn(page, undefined, `/t-1/more/entity/${address}`)
      await field(page, name).fill('Schnell')
      // Listening starts before the click, so that the request cannot be missed.
      const sent = sentBy(page, mutation)
      await save(page).click()
      // The button stays busy while the form waits for the late answer. Sending at once would lose
      // the groups or the flag.
      await expect(save(page)).toHaveAttribute('aria-busy', 'true')
      expect(await sent).toMatchObject(saved)
      await expect(page.getByRole('dialog')).toHaveCount(0)
    })

  test('a started comment survives when the form is saved before opening a contact', async ({ page }) => {
    await open(page, 'customer/details/2')
    await tab(page, 'Historie').click()
    const comment = page.getByRole('textbox', { name: 'Kommentar hinzufügen' })
    await comment.click()
    await page.keyboard.type('Ruft morgen an')
    await tab(page, 'Allgemein').click()
    await field(page, 'Kurzname').fill('Maier & Töchter')
    await tab(page, 'Ansprechpartner').click()
    // Any row with an e-mail address will do, as the contact itself does not matter here.
    await row(page, /@/).first().dblclick()
    const question = page.getByRole('dialog', { name: 'Nicht gespeicherte Änderungen' })
    // The question is answered in two steps, first saving the form and then continuing. The
    // comment has to outlast both.
    await question.getByRole('button', { name: 'Speichern' }).click()
    await question.getByRole('button', { name: 'Fortfahren' }).click()
    await tab(page, 'Historie').click()
    await expect(comment).toHaveText('Ruft morgen an')
  })

  test('a typed salutation does not change with the name', async ({ page }) => {
    await open(page, 'contact/details/new?template=customer:1')
    const eMail = page.getByRole('combobox', { name: 'E-Mail' })
    await field(page, 'Nachname').fill('Öz')
    await field(page, 'Vorname').fill('Ayşe')
    await eMail.click()
    // The suggested address appears only as a placeholder. If it were a value, saving would store
    // an address nobody had confirmed.
    await expect(eMail, 'a suggestion is not a value').toHaveAttribute('placeholder', /@kontakt-1/)
    await expect(eMail).toHaveValue('')
    await page.getByRole('option', { name: 'oez@boessenecker.example', exact: true }).click()
    await field(page, 'Vorname').fill('Aylin')
    await expect(field(page, 'Anrede (Brief/E-Mail)')).toHaveValue('Sehr geehrter Herr Öz,')
    // Gives a delayed recalculation time to happen. Without the pause the next check would pass at
    // once, even if the chosen address were replaced a moment later.
    await page.waitForTimeout(600)
    await expect(eMail).toHaveValue('oez@boessenecker.example')

    // The suggestions do not cover the next field once the address is complete.
    await eMail.fill('aylin@boessenecker')
    await expect(page.getByRole('option')).toHaveCount(1)
    await eMail.fill('aylin@boessenecker.example')
    await expect(page.getByRole('option')).toHaveCount(0)
  })

  test("a new supplier is saved before opening a contact, and the form continues over the supplier's page", async ({
    page,
  }) => {
    await open(page, 'supplier/details/new')
    await field(page, 'Firma').fill('Neue Quelle GmbH')
    await tab(page, 'ERP').click()
    // An account can be added only once the supplier is stored, so the tab first offers to save.
    // Afterwards the same form goes on with the new record.
    await button(page, 'Jetzt speichern').last().click()
    await button(page, 'Hinzufügen').last().click()
    await field(page, 'Kontoinhaber').fill('Quelle')
    // The first account becomes the main one without being asked, which is checked again in the
    // request below.
    await expect(page.getByRole('checkbox', { name: /Standard-Bankverbindung/ })).toBeChecked()
    // The shortcut confirms the account's dialog, not the whole supplier, whose form is still used
    // afterwards.
    await page.keyboard.press('Control+Enter')
    await expect(row(page, 'Quelle')).toBeVisible()
    await pick(page, 'Lieferart', 'Ab Werk')
    await pick(page, 'Standardkonto', 'Bürobedarf')
    const sent = sentBy(page, 'upsertLieferant')
    await save(page).click()
    const { input, relations } = await sent
    // The request carries codes instead of the displayed names: Ab Werk is sent as 2 and
    // Bürobedarf as 4930.
    expect(input).toMatchObject({ lieferungsArtCode: 2, standardkonto: 4930 })
    expect(relations.bankAccounts.addModify).toMatchObject([{ accountowner: 'Quelle', mainBank: true }])
    await expect(page.getByRole('dialog')).toHaveCount(0)
    // The number in the address shows that the new supplier's own page lies under the closed form.
    await expect(page).toHaveURL(/\/suppliers\/\d+$/)
  })

  test('accounts, texts and relations are saved', async ({ page }) => {
    await open(page, 'customer/details/1')
    await tab(page, 'ERP').click()
    await button(page, 'Hinzufügen').last().click()
    await field(page, 'Kreditinstitut').fill('Zweite Bank')
    await page.getByRole('checkbox', { name: /Standard-Bankverbindung/ }).check()
    await button(page, 'Übernehmen').click()
    // A new account has no id yet and is identified by its position.
    await row(page, /Zweite Bank/).dblclick()
    await field(page, 'IBAN').fill('DE75512108001245126199')
    await button(page, 'Übernehmen').click()

    await tab(page, 'Texte').click()
    const [header, closing] = [0, 1].map((index) => page.getByRole('textbox', { name: 'Angebot' }).nth(index))
    // The comparison uses the plain text content, in which separate lines join without a space,
    // hence Anfrage.Wir.
    await expect(header!).toHaveText('Vielen Dank für Ihre Anfrage.Wir bieten Ihnen an:')
    await expect(closing!.locator('b')).toHaveText('30 Tage')
    await page.getByRole('tab', { name: 'Rechnung' }).last().click()
    // Typed markup has to stay text. If it were not escaped on the way to the stored HTML, the
    // tags would vanish and Danke would come back bold.
    await page.getByRole('textbox', { name: 'Rechnung' }).first().fill('<b>Danke</b> & "bis bald"')

    await tab(page, 'Beziehungen').click()
    await button(page, 'Hinzufügen').last().click()
    await pick(page, 'Art der Beziehung', 'Architekt')
    await pick(page, 'Kunde/Lieferant', 'Bäckerei Becker')
    // Changes the kind once more after the partner has been picked, so the last choice has to win
    // without losing the partner.
    await pick(page, 'Art der Beziehung', 'Steuerberater')
    await button(page, 'Anwenden').click()
    await expect(row(page, /Steuerberater/)).toContainText('Bäckerei Becker')
    await save(page).click()
    await expect(page.getByRole('dialog')).toHaveCount(0)

    // A fresh page load drops whatever the form kept in memory, so the checks below see what the
    // server stored.
    await page.goto('/t-1/more/entity/customer/details/1?openTab=erp')
    await expect(row(page, /Zweite Bank/)).toContainText('DE75512108001245126199')
    await tab(page, 'Texte').click()
    await page.getByRole('tab', { name: 'Rechnung' }).first().click()
    await expect(page.getByRole('textbox', { name: 'Rechnung' }).first()).toHaveText('<b>Danke</b> & "bis bald"')
  })

  test.describe('if the answer to a new relation is lost', () => {
    test.use({ expectedErrors: [/504/] })

    test('the next attempt changes it instead of adding another one', async ({ page, server }) => {
      await open(page, 'customer/details/1')
      await tab(page, 'Beziehungen').click()
      await expect(row(page, /Maier Blechbearbeitung/)).toBeVisible()
      // Counted only after a known row is visible, because a count does not wait for the list to
      // load.
      const count = await page.getByRole('row').count()
      await button(page, 'Hinzufügen').last().click()
      await pick(page, 'Art der Beziehung', 'Architekt')
      await pick(page, 'Kunde/Lieferant', 'Bäckerei Becker')
      await pick(page, 'Art der Beziehung', 'Steuerberater')
      // Set immediately before applying, so that it hits this first attempt and not the second
      // one.
      await server('fault', { on: 'upsertAdressVerknuepfung', lost: true })
      await button(page, 'Anwenden').click()
      await expect(page.getByRole('alert').first()).toBeVisible()

      // The button is found by its current value here, since the kind chosen before is part of its
      // name.
      await pick(page, 'Steuerberater', 'Tochter')
      await button(page, 'Anwenden').click()
      await expect(page.getByRole('dialog', { name: 'Beziehung' })).toHaveCount(0)
      await expect(row(page, /Bäckerei Becker/)).toContainText('Tochter')
      // One more row than before means that the second attempt changed the stored relation. Two
      // more would mean that each attempt had created one.
      await expect(page.getByRole('row')).toHaveCount(count + 1)
    })
  })

  test('a deleted relation disappears at both companies', async ({ page, server }) => {
    // Gives customer 2 a second relation, to customer 7, which has to survive the deletion.
    const other = { sdObjTypeB: 'KUNDE', sdObjMemberCodeB: 7, verknuepfungCode: 20 }
    await server('put', 'addressConnection', { code: 90, sdObjTypeA: 'KUNDE', sdObjMemberCodeA: 2, ...other })
    await open(page, 'customer/details/1')
    await tab(page, 'Beziehungen').click()
    await row(page, /Maier Blechbearbeitung/).click()
    await page.getByRole('dialog').getByRole('button', { name: 'Löschen' }).click()
    const deletions: Request[] = []
    // Collects the requests from here on. Both directions of the relation must go with a single
    // one, otherwise a failure between two requests would leave half of it.
    page.on('request', (request) => request.postData()?.includes('deleteEntity(') && deletions.push(request))
    await page.getByRole('dialog', { name: 'Hinweis' }).getByRole('button', { name: 'Löschen' }).click()
    await expect(row(page, /Maier Blechbearbeitung/)).toHaveCount(0)
    expect(deletions, 'a lost connection cannot leave one direction').toHaveLength(1)
    await page.goto('/t-1/more/entity/customer/details/2')
    await tab(page, 'Beziehungen').click()
    // Waiting for the surviving relation first makes the next check meaningful, since an empty
    // list that is still loading would pass it too.
    await expect(row(page, /Andreas Busch|Tochter/)).toBeVisible()
    await expect(row(page, /Antriebstechnik/)).toHaveCount(0)
  })

  test('a new note has its company, another company brings its own contact, and a project its customer', async ({
    page,
    server,
  }) => {
    // The project belongs to customer 2, while the note starts with customer 1 and then moves to a
    // supplier.
    await server('put', 'project', { code: 900, name: 'Anbau Süd', kundenCode: 2 })
    await open(page, 'note/details/new?template=customer:1')
    await expect(field(page, 'Betreff')).toBeFocused()
    await page.keyboard.type('Rückruf')
    // A selection's button is named after its label followed by its value, so a pattern can ask
    // for both.
    const picked = (label: string | RegExp) => page.getByRole('button', { name: label })
    await expect(picked(/^Kunde\s\d+ Antriebstechnik/)).toBeVisible()
    // The company is chosen in two steps, first the kind on a tab and then the name, which can be
    // typed right away.
    await picked(/^Kunde\s\d+ Antriebstechnik/).click()
    await page.getByRole('tab', { name: 'Lieferant' }).click()
    await page.keyboard.type('Wißmann')
    await page
      .getByRole('option', { name: /Wißmann/ })
      .first()
      .click()
    await expect(picked('Lieferant')).toBeVisible()
    await pick(page, 'Projekt', 'Anbau Süd')
    await expect(picked('Projektvorgang')).toBeVisible()
    const sent = sentBy(page, 'upsertNotiz')
    await save(page).click()
    const { input } = await sent
    // The note keeps the supplier picked earlier, although the project added afterwards has a
    // customer of its own.
    expect(input).toMatchObject({ titel: 'Rückruf', sDObjType: 'LIEFERANT', projektCode: 900 })
  })

  test('a form that stays open after saving sends only changed accounts, and each only once', async ({ page }) => {
    await open(page, 'customer/details/1')
    await tab(page, 'ERP').click()
    await button(page, 'Hinzufügen').last().click()
    await field(page, 'Kontoinhaber').fill('Zweitkonto')
    await button(page, 'Übernehmen').click()
    await expect(row(page, 'Zweitkonto')).toBeVisible()

    const saves: { relations?: { bankAccounts?: { addModify: object[] } } }[] = []
    // The listener must be in place before the first save. A request can hold one operation or a
    // list of them, and flat() turns both into a list.
    page.on('request', (request) => {
      if (!request.postData()?.includes('upsertKunde(')) return
      saves.push(...[request.postDataJSON()].flat().map(({ variables }) => variables))
    })
    await tab(page, 'Ansprechpartner').click()
    await button(page, 'Hinzufügen').last().click()
    // This is the first save: the new account goes out, and the form stays open behind the new
    // contact.
    await page.getByRole('dialog', { name: 'Nicht gespeicherte' }).getByRole('button', { name: 'Speichern' }).click()
    await expect(field(page, 'Nachname')).toBeVisible()
    await page.getByRole('button', { name: 'Zurück' }).click()
    await tab(page, 'ERP').click()
    await row(page, 'Zweitkonto').dblclick()
    await field(page, 'IBAN').fill('DE02120300000000202051')
    await button(page, 'Übernehmen').click()
    await save(page).click()
    await expect(page.getByRole('dialog')).toHaveCount(0)
    // One account per save: the new one first, then the same one with its IBAN. Other accounts of
    // the customer, being unchanged, must not be sent.
    expect(saves.map(({ relations }) => relations?.bankAccounts?.addModify.length)).toEqual([1, 1])
    // The second request has to carry the code that the server assigned in the first, otherwise
    // the account would be created twice.
    expect(saves[1]!.relations!.bankAccounts!.addModify[0]).toMatchObject({ code: expect.any(Number) })
  })

  test('every tab is accessible', async ({ page }) => {
    await open(page, 'customer/details/1')
    for (const name of ['Ansprechpartner', 'ERP', 'Texte', 'Beziehungen']) {
      await tab(page, name).click()
      // A tab that is still loading would be examined without its content, so the check waits
      // until no progress bar is left.
      await expect(page.getByRole('progressbar')).toHaveCount(0)
      expect(await findings(page), name).toEqual([])
    }
    // The loop ends on the tab with the relations, which is why this row can be opened directly.
    await row(page, /Tochter/).dblclick()
    await expect(page.getByRole('dialog', { name: 'Beziehung' })).toContainText('Muttergesellschaft')
    expect(await findings(page), 'a relation').toEqual([])
    await page.goto('/t-1/more/entity/contact/details/new?template=customer:1')
    // Without a last name the greeting ends right after Herr. Waiting for it also ensures that the
    // form has been filled before it is examined.
    await expect(field(page, 'Anrede (Brief/E-Mail)')).toHaveValue('Sehr geehrter Herr,')
    expect(await findings(page), 'a contact').toEqual([])
  })

  test.describe('bad input', () => {
    test.use({ expectedErrors: [/GraphQL|Firma dieses/] })

    test('is saved as typed or refused with a reason', async ({ page, server }) => {
      await open(page, 'contact/details/new?template=customer:8')
      // Five characters repeated 60 times make 300, more than the 255 that the message allows.
      await field(page, 'Nachname').fill('lang '.repeat(60))
      await expect(page.getByText(/255/)).toBeVisible()
      // Saving must not close the form here, since the next lines go on typing in it.
      await save(page).click()
      // Stays within the limit with 109 characters: 100 for the words and 9 for tags and quotes,
      // which must come back unchanged.
      const odd = `<b>"${'lang '.repeat(20)}"</b>`
      for (const name of ['Vorname', 'Nachname', 'Namenszusatz', 'Notiz']) await field(page, name).fill(odd)
      await save(page).click()
      await expect(page.getByRole('dialog')).toHaveCount(0)
      await page.goto('/t-1/more/entity/customer/details/8?openTab=contact')
      await row(page, /lang lang/).dblclick()
      await expect(field(page, 'Nachname')).toHaveValue(odd)

      // The company disappears while its contact is still open. The form has to say so, and a
      // refused save must keep what was typed.
      await server('remove', 'customer', 8)
      await expect(page.getByText('Diese Firma gibt es nicht mehr')).toBeVisible()
      await field(page, 'Nachname').fill('Zu spät')
      await save(page).click()
      await expect(page.getByRole('alert')).toBeVisible()
      await expect(field(page, 'Nachname')).toHaveValue('Zu spät')
    })

    test('prevents saving a contact without a customer or supplier', async ({ page }) => {
      await signIn(page, undefined, '/t-1/more/entity/contact/details/5')
      await expect(page.getByText('Ein Ansprechpartner gehört zu einem Kunden oder Lieferanten.')).toBeVisible()
    })
  })
})
