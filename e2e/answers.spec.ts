import type { Page } from '@playwright/test'
import { startForeignServer } from './beacons.ts'
import { expect, paste, sentBy, signIn, storeSession, test } from './support.ts'

test.use({ viewport: { width: 1440, height: 900 } })

const list = '/t-1/more/entity/eMail'
const form = (page: Page) => page.getByRole('dialog').last()
const field = (page: Page, name: string) => form(page).getByRole('textbox', { name, exact: true })
const body = (page: Page) => field(page, 'Nachricht')
const button = (page: Page, name: RegExp) => form(page).getByRole('button', { name })
const recipients = (page: Page) => form(page).getByRole('button', { name: /^Entfernen: .*@/ })
const row = (page: Page, text: string) => page.getByRole('row').filter({ hasText: text }).first()
const answer = (page: Page, code: number, mode = 'reply') =>
  page.goto(`${list}/details/new?mode=${mode}&templateId=${code}`)
const arrived = { art: 'EINGEHEND_HTML', betreff: 'Anfrage', from: 'anna@kunde.example', to: 'demo@musterwerk.example' }

test('leaving the recipients takes the typed and pasted addresses', async ({ page }) => {
  await signIn(page, undefined, `${list}/details/new`)
  const search = page.getByRole('combobox', { name: 'Suchen' })
  const added = async (...addresses: string[]) => {
    await expect(recipients(page)).toHaveCount(addresses.length)
    for (const [place, address] of addresses.entries())
      await expect(recipients(page).nth(place)).toHaveAccessibleName(`Entfernen: ${address}`)
  }
  await expect(button(page, /^An( |$)/)).toBeFocused()
  await page.keyboard.type('a@eins.example')
  await page.keyboard.press('Tab')
  await expect(search).toBeHidden()
  await added('a@eins.example')
  await expect(button(page, /^CC/)).toBeFocused()

  await page.keyboard.type('b@zwei.example, c@drei.example')
  await page.keyboard.press('Escape')
  await added('a@eins.example', 'b@zwei.example', 'c@drei.example')

  await button(page, /^An( |$)/).click()
  await page.keyboard.type('d@vier.example; Berg, Dora <dora@vier.example>')
  await page.keyboard.press('Enter')
  await expect(search).toBeHidden()
  await expect(recipients(page)).toHaveCount(5)
  await button(page, /^An( |$)/).click()
  await page.keyboard.insertText('"Emil" <emil@fuenf.example>')
  await page.mouse.click(1300, 800)
  await expect(recipients(page)).toHaveCount(6)

  // An incomplete address is not dropped in silence.
  await button(page, /^An( |$)/).click()
  await page.keyboard.type('gerd@bäckerei.example, frieda@sechs')
  await page.keyboard.press('Enter')
  await expect(page.getByText('Die E-Mail-Adresse frieda@sechs ist ungültig')).toBeVisible()
  await expect(recipients(page)).toHaveCount(7)
})

test('a typed address is that of its contact, and not that of another with a longer one', async ({ page, server }) => {
  await signIn(page)
  const contact = { sdObjType: 'KUNDE', geschaeftspartnerCode: 9 }
  await server('put', 'contact', {
    ...contact,
    code: 9001,
    vorname: 'Hanna',
    name: 'Berg',
    eMail: 'hanna@neun.example',
  })
  await server('put', 'contact', { ...contact, code: 9002, anzeigename: 'Anna Berg', eMail: 'Anna@neun.example' })
  for (const key of ['Enter', 'Tab']) {
    await page.goto(`${list}/details/new`)
    await expect(button(page, /^An( |$)/)).toBeFocused()
    await page.keyboard.type('anna@neun.example')
    await page.keyboard.press(key)
    if (key === 'Enter') await page.keyboard.press('Escape')
    await expect(recipients(page)).toHaveAccessibleName(/: anna@neun.example$/i)
    await expect(button(page, /^Kontakt/)).toHaveAccessibleName(/Anna Berg/)
  }

  // The typed address is no recipient if the user chooses another one that it has found.
  for (const key of ['Tab', 'Escape']) {
    await page.goto(`${list}/details/new`)
    await expect(button(page, /^An( |$)/)).toBeFocused()
    await page.keyboard.type('anna@neun.example')
    await page.getByRole('option', { name: 'hanna@neun.example' }).click()
    await page.keyboard.press(key)
    await expect(page.getByRole('combobox', { name: 'Suchen' })).toBeHidden()
    await expect(recipients(page)).toHaveAccessibleName(/: hanna@neun.example$/)
  }
})

test('a quoted mail can neither cover the answer nor tell its sender that it is read', async ({ page, server }) => {
  const foreign = await startForeignServer()
  const spy = `<p style="background:url(${foreign.origin}/1) var(--x,)">Hallo</p>`
  const bodyHtml = `<div style="position:absolute;inset:0;z-index:9;background:red">Vorhang</div>${spy}`
  await signIn(page)
  await server('put', 'eMail', { ...arrived, code: 9001, bodyHtml })
  await answer(page, 9001)
  await expect(body(page)).toContainText('Vorhang')
  const first = (await body(page).boundingBox())!
  const top = await page.evaluate(
    ([x, y]) => document.elementFromPoint(x!, y!)?.textContent,
    [first.x + 20, first.y + 15],
  )
  expect(top).not.toBe('Vorhang')
  await page.keyboard.type('Danke!')
  await form(page).getByRole('button', { name: 'Als Entwurf speichern' }).click()
  await expect(body(page)).toBeHidden()
  await row(page, 'AW: Anfrage').dblclick()
  await expect(body(page)).toContainText(/Danke!.*Hallo/s)
  await page.waitForLoadState('networkidle')
  expect(foreign.requests).toEqual([])
  foreign.close()
})

test('a very long mail is quoted below the text and sent with it', async ({ page, server }) => {
  const bodyHtml = `<style>div { color: red }</style><table>${'<tr><td>Messwert</td></tr>'.repeat(20_000)}</table><p>Ende der Messung</p>`
  await signIn(page)
  await server('put', 'eMail', { ...arrived, code: 9001, bodyHtml })
  await answer(page, 9001)
  const quote = form(page).getByRole('region', { name: 'Zitierte E-Mail' })
  await expect(quote.frameLocator('iframe').getByText('Messwert').first()).toBeVisible()
  await expect(body(page)).not.toContainText('Messwert')
  await page.keyboard.type('Danke!')
  await form(page).getByRole('button', { name: 'Als Entwurf speichern' }).click()
  await expect(body(page)).toBeHidden()

  await row(page, 'AW: Anfrage').dblclick()
  await expect(body(page)).toHaveText('Danke!')
  await expect(quote).toBeVisible()
  await page.keyboard.press('Control+End')
  await body(page).click()
  await page.keyboard.type('Sehr. ')
  const sent = sentBy(page, 'upsertEMail')
  await form(page).getByRole('button', { name: 'Senden', exact: true }).click()
  const text = (await sent).input.bodyHtml
  expect(text).toMatch(/Danke!.*Von:.*anna@kunde.example.*Messwert.*Ende der Messung/s)
  expect(text.split('Von:')[0], 'the styles of the mail do not apply to the answer').not.toContain('red')
})

test('embedded pictures are visible in an answer, and the logo of the signature in its draft', async ({
  page,
  server,
  baseURL,
}) => {
  const foreign = await startForeignServer()
  await signIn(page)
  const text = (address: string) => `<p>Unser Logo: <img alt="Logo" src="${address}"></p>`
  const picture = `${baseURL}/assets/icons/Bubble_4.svg?a=1&amp;b=2`
  const mail = { ...arrived, code: 9001, bodyHtml: text('cid:logo@1'), rewrittenBodyHtml: text(picture) }
  await server('put', 'eMail', mail)
  await server('put', 'eMailSignature', {
    id: '00000000-0000-4000-8000-000000000002',
    name: 'Mit Logo',
    body: `<p>Musterwerk <img alt="Musterwerk" src="${foreign.origin}/logo.gif"></p>`,
  })
  await answer(page, 9001)
  await expect(body(page).getByRole('img', { name: 'Logo' })).toHaveAttribute('src', /Bubble_4\.svg\?a=1&b=2$/)
  await page.keyboard.type('Danke!')
  await button(page, /^Signatur/).click()
  await page.getByRole('option', { name: 'Mit Logo' }).click()
  const logo = body(page).getByRole('img', { name: 'Musterwerk' })
  await expect(logo).toHaveAttribute('src', /logo.gif/)
  const saved = sentBy(page, 'upsertEMail')
  await form(page).getByRole('button', { name: 'Als Entwurf speichern' }).click()
  const { bodyHtml } = (await saved).input
  expect(bodyHtml).toContain('src="cid:logo@1"')
  expect(bodyHtml).toContain(`src="${foreign.origin}/logo.gif"`)
  await row(page, 'AW: Anfrage').dblclick()
  await expect(logo).toHaveAttribute('src', /logo.gif/)

  // Text that the user adds to the signature is kept when the signature changes, also in a draft.
  await body(page).getByText('Musterwerk', { exact: true }).click()
  await page.keyboard.press('End')
  await page.keyboard.press('Enter')
  await page.keyboard.type('PS: Bis Montag.')
  await button(page, /^Signatur/).click()
  await page.getByRole('option', { name: 'Service' }).click()
  await expect(body(page)).toContainText(/Danke!.*Ihr Serviceteam.*PS: Bis Montag\..*Von:/s)
  await expect(logo).toHaveCount(0)
  await button(page, /^Signatur/).click()
  await page.getByRole('option', { name: 'Mit Logo' }).click()
  await expect(logo).toBeVisible()
  await form(page).getByRole('button', { name: 'Als Entwurf speichern' }).click()
  await expect(body(page)).toBeHidden()

  await page.goto('/t-1/more/entity/eMailSignature')
  await row(page, 'Mit Logo').click()
  const shown = page.getByRole('region', { name: 'Vorschau' }).frameLocator('iframe').getByRole('img')
  await expect.poll(() => shown.evaluate((picture: HTMLImageElement) => picture.naturalWidth)).toBe(1)
  foreign.close()
})

test('a ticket keeps the pictures of its mail, which load on request', async ({ page, server }) => {
  const foreign = await startForeignServer()
  const picture = `<img alt="Foto" src="${foreign.origin}/foto.gif">`
  await server('put', 'ticket', { iD: 9200, titel: 'Foto', problembeschreibung: `<p>Siehe Foto ${picture}</p>` })
  await signIn(page, undefined, '/t-1/more/entity/ticket/details/9200')
  const text = form(page).getByRole('textbox', { name: 'Problembeschreibung' })
  await text.click()
  await page.keyboard.press('Control+End')
  await page.keyboard.type(' Danke.')
  await paste(page, `<p>Neu ${picture.replace('foto', 'neu')}</p>`)
  await expect(text).toContainText('Neu')
  expect(foreign.requests).toEqual([])
  const saved = sentBy(page, 'upsertTicket')
  await form(page).getByRole('button', { name: 'Speichern' }).click()
  const { problembeschreibung } = (await saved).input
  expect(problembeschreibung).toContain(picture)
  expect(problembeschreibung).toContain('/neu.gif"')
  expect(problembeschreibung).not.toContain('data-web')

  await page.goto('/t-1/more/entity/ticket/details/9200')
  await form(page).getByRole('button', { name: 'Anzeigen', exact: true }).first().click()
  await expect.poll(() => foreign.requests).toEqual(expect.arrayContaining(['/foto.gif', '/neu.gif']))
  await expect(form(page).getByRole('button', { name: 'Speichern' }), 'looking is no change').toBeDisabled()
  foreign.close()
})

test("an answer goes to the recipients of the user's own mail, and never to its sender", async ({ page, server }) => {
  await signIn(page)
  const own = { art: 'AUSGEHEND', betreff: 'Angebot', from: 'demo@musterwerk.example', bodyHtml: '<p>Hallo</p>' }
  await server('put', 'eMail', { ...own, code: 9001, to: 'anna@kunde.example' })
  const to = 'demo@musterwerk.example;service@musterwerk.example;einkauf@musterwerk.example'
  await server('put', 'eMail', { ...arrived, code: 9002, to, bodyHtml: '<p>Hallo</p>' })
  await answer(page, 9001)
  await expect(recipients(page)).toHaveAccessibleName('Entfernen: anna@kunde.example')

  await answer(page, 9002, 'replyAll')
  const isTo = async (...addresses: string[]) => {
    await expect(recipients(page)).toHaveCount(addresses.length)
    for (const address of addresses) await expect(button(page, new RegExp(`^Entfernen: ${address}`))).toBeVisible()
  }
  await isTo('anna', 'service', 'einkauf')
  for (const [sender, other] of [
    ['service', 'einkauf'],
    ['einkauf', 'service'],
  ] as const) {
    await button(page, /^Absender/).click()
    await page.getByRole('option', { name: `${sender}@musterwerk.example` }).click()
    await isTo('anna', other)
  }
  await form(page).getByRole('button', { name: 'Als Entwurf speichern' }).click()
  await row(page, 'AW: Anfrage').dblclick()
  await isTo('anna', 'service')
  await button(page, /^Absender/).click()
  await page.getByRole('option', { name: 'service@musterwerk.example' }).click()
  // The draft does not store whom it has left out, so the earlier sender is not added again.
  await isTo('anna')
})

test('typing while a draft is being saved is neither lost nor taken for a change by a colleague', async ({
  page,
  server,
}) => {
  await storeSession(page)
  const marker = '<div style="display:none;" id="tnw-ticket4711|12">&nbsp;</div>'
  const quote = `<hr class="quoted-mail"><p>Von: Anna</p>${`<p>${'Messwert '.repeat(30)}</p>`.repeat(800)}`
  const draft = { betreff: 'Angefangen', from: 'demo@musterwerk.example', to: 'anna@kunde.example' }
  await server('put', 'eMail', { ...draft, code: 9001, art: 'ENTWURF', bodyHtml: '', body: 'Erste Zeile\nZweite' })
  const bodyHtml = `<div>Hallo</div><div class="signature">Gruß</div>${quote}\n${marker}`
  await server('put', 'eMail', { ...draft, code: 9002, art: 'ENTWURF_HTML', bodyHtml })
  await page.goto(`${list}/details/9001`)
  await expect(body(page)).toContainText(/Erste Zeile\s*Zweite/)

  await page.goto(`${list}/details/9002`)
  await body(page).getByText('Hallo').click()
  await page.keyboard.press('End')
  await page.keyboard.type(' Anna')
  await server('fault', { on: 'upsertEMail', delay: 1500 })
  const saving = form(page).getByRole('button', { name: 'Als Entwurf speichern' })
  const answered = page.waitForResponse((response) => !!response.request().postData()?.includes('upsertEMail('))
  await saving.click()
  await body(page).getByText('Hallo').click()
  await page.keyboard.press('End')
  await page.keyboard.type(' Berg')
  await answered
  await expect(saving).toBeEnabled()
  await expect(body(page)).toHaveText('Hallo Anna BergGruß')
  await expect(page.getByText('von jemand anderem geändert')).toHaveCount(0)
  const sent = sentBy(page, 'upsertEMail')
  await saving.click()
  const text: string = (await sent).input.bodyHtml
  expect(text).toMatch(/Hallo Anna Berg.*Gruß.*Von: Anna.*Messwert/s)
  expect(text.split(marker)).toHaveLength(2)
})

test.describe('if the text marks of a template cannot be filled', () => {
  test.use({ expectedErrors: [/500|GraphQL|Failed to load/] })

  test('the mail is not sent with their labels in its subject', async ({ page, server }) => {
    const mark = '<span class="textmarke" data-item="projekt.name" data-name="X">Projekt / Bezeichnung</span>'
    const template = { name: 'Projekt', betreff: `Ihr Projekt ${mark}`, body: '<p>Hallo</p>', vorlagenArt: 'KEINE' }
    await server('put', 'eMailTemplate', { id: '00000000-0000-4000-8000-000000000003', languageCode: 0, ...template })
    const emailTemplate = JSON.stringify({ id: '00000000-0000-4000-8000-000000000003', subject: template.betreff })
    const params = new URLSearchParams({ template: 'customer:9', basedon: 'EmailTemplate', emailTemplate })
    await server('fault', { on: 'getProcessedMailTemplateV2', status: 500 })
    await signIn(page, undefined, `${list}/details/new?${params}`)
    await expect(field(page, 'Betreff')).toHaveValue('Ihr Projekt Projekt / Bezeichnung')
    await form(page).getByRole('button', { name: 'Senden', exact: true }).click()
    const objection = form(page).getByText(/Platzhalter ohne Wert: Projekt/)
    await expect(objection).toBeVisible()
    // The subject of a draft is plain text.
    await field(page, 'Betreff').fill('Eilig: Ihr Projekt Projekt / Bezeichnung')
    await form(page).getByRole('button', { name: 'Als Entwurf speichern' }).click()
    await row(page, 'Eilig: Ihr Projekt').dblclick()
    await expect(objection).toHaveCount(0)
    await form(page).getByRole('button', { name: 'Senden', exact: true }).click()
    await expect(objection).toBeVisible()
  })
})
