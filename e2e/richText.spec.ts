import type { Page } from '@playwright/test'
import { serveSpecimen } from './specimen.ts'
import { expect, paste, storeSession, test } from './support.ts'

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
const save = (page: Page) => button(page, 'Speichern')
/** The introduction of offers to a customer. */
const offer = (page: Page) => page.getByRole('textbox', { name: 'Angebot' }).first()

async function openTexts(page: Page) {
  await page.goto('/t-1/more/entity/customer/details/1')
  await page.getByRole('tab', { name: 'Texte' }).click()
}

const FROM_WORD = `<html xmlns:o="urn:schemas-microsoft-com:office:office"><head><style><!--
 p.MsoNormal { margin: 0cm; font-size: 11.0pt; font-family: "Calibri",sans-serif; }
 span.Wichtig { color: #C00000; font-weight: bold; }
--></style></head><body lang=DE><!--StartFragment-->
<p class=MsoNormal>Sehr geehrte <span class=Wichtig>Frau Berg</span>,<o:p></o:p></p>
<p class=MsoListParagraph style='text-indent:-18.0pt;mso-list:l0 level1 lfo1'><![if !supportLists]><span
style='mso-list:Ignore'>·<span style='font:7.0pt "Times New Roman"'>&nbsp;&nbsp; </span></span><![endif]>zwei Motoren</p>
<table border=1><tr><td style='background:yellow'>Menge</td></tr></table><!--EndFragment--></body></html>`

test.describe('in a form', () => {
  test.beforeEach(({ page }) => storeSession(page))

  test('a text can be written, formatted and saved', async ({ page }) => {
    await openTexts(page)
    const text = offer(page)
    await text.click()
    await page.keyboard.press('Control+End')
    await expect(save(page), 'focusing the text is no change').toBeDisabled()
    await page.keyboard.type(' x')
    await expect(save(page)).toBeEnabled()
    await expect(button(page, 'Rückgängig').first()).toBeEnabled()
    await page.keyboard.press('Backspace')
    await page.keyboard.press('Backspace')
    await expect(save(page), 'a reverted change is no change').toBeDisabled()

    await page.keyboard.press('Enter')
    await button(page, 'Fett').first().click()
    await page.keyboard.type('Rabatt')
    await button(page, 'Fett').first().click()
    await page.keyboard.type(' 3 %')
    await expect(text.locator('strong')).toHaveText('Rabatt')
    await button(page, 'Tabelle einfügen').first().click()
    await button(page, '2 × 1').click()
    await page.keyboard.type('Menge')
    await text.getByText('Vielen Dank').dblclick()
    for (const address of ['www.vertippt.example', 'www.musterwerk.example']) {
      await button(page, 'Link einfügen').first().click()
      await page.getByRole('textbox', { name: 'Adresse oder E-Mail' }).fill(address)
      await page.keyboard.press('Enter')
      await text.locator('a').click()
    }
    await page.keyboard.press('Control+a')
    await button(page, 'Textfarbe').first().click()
    await button(page, '#c0392b').click()
    await text.getByText('Rabatt').click()
    await button(page, 'Weitere Formate').first().click()
    await button(page, 'Listenzeichen').click()
    await page.getByRole('menuitem', { name: 'a. b. c.', exact: true }).click()
    await save(page).click()
    await expect(page.getByRole('dialog')).toHaveCount(0)

    await openTexts(page)
    await expect(text.locator('li')).toHaveText('Rabatt 3 %')
    await expect(text.locator('li')).toHaveCSS('list-style-type', 'lower-alpha')
    await expect(text.locator('td').first()).toHaveText('Menge')
    await expect(text.getByText('Rabatt'), 'a colour applies to the whole selected text').toHaveCSS(
      'color',
      'rgb(192, 57, 43)',
    )
    await expect(text.locator('a')).toHaveAttribute('href', 'https://www.musterwerk.example')
    await expect(save(page)).toBeDisabled()
  })

  test('Delete empties the selected cells of a table and nothing else', async ({ page }) => {
    await openTexts(page)
    const text = offer(page)
    await text.click()
    await page.keyboard.press('Control+End')
    await button(page, 'Tabelle einfügen').first().click()
    await button(page, '2 × 1').click()
    await page.keyboard.type('Menge')
    await page.keyboard.press('Tab')
    await page.keyboard.type('Preis')
    const written = (await text.textContent())!
    await text.getByText('Menge').dragTo(text.getByText('Preis'))
    await page.keyboard.press('Delete')
    await expect(text).toHaveText(written.replace('MengePreis', ''))
  })

  test('a text pasted from Word keeps its appearance', async ({ page }) => {
    await openTexts(page)
    const text = offer(page)
    await text.click()
    await page.keyboard.press('Control+a')
    await paste(page, FROM_WORD)
    await expect(text.getByText('Frau Berg')).toHaveCSS('color', 'rgb(192, 0, 0)')
    await expect(text.getByText('Sehr geehrte')).toHaveCSS('margin-top', '0px')
    await expect(text.locator('li')).toHaveText('zwei Motoren')
    await expect(text.locator('td')).toHaveCSS('background-color', 'rgb(255, 255, 0)')
    await expect(text.locator('style')).toHaveCount(0)
    await expect(text).not.toContainText('Vielen Dank')
    await page.keyboard.type('Weiter im Text')
    await expect(text.getByText('Weiter im Text')).toBeVisible()
    await expect(text.locator('td')).toHaveText('Menge')
  })

  test.describe('if its code cannot be loaded', () => {
    test.use({ expectedErrors: [/Failed to load|RichText|ChunkLoadError|dynamically imported/] })

    test('the editor shows an error, the form stays usable, and the user can try again', async ({ page }) => {
      // Blocked from the start, because a form preloads the editor.
      await page.route('**/RichText*.js', (route) => route.abort())
      await page.goto('/t-1/more/entity/customer/details/1')
      // With unsaved changes the page does not reload to get a newer build.
      await page.getByRole('textbox', { name: 'Kurzname' }).first().fill('Getippt')
      await page.getByRole('tab', { name: 'Texte' }).click()
      await expect(page.getByRole('alert').first()).toContainText('konnte nicht geladen werden')
      await page.unroute('**/RichText*.js')
      await button(page, 'Erneut versuchen').first().click()
      await expect(offer(page)).toContainText('Vielen Dank')
      await page.getByRole('tab').first().click()
      await expect(page.getByRole('textbox', { name: 'Kurzname' }).first()).toHaveValue('Getippt')
    })
  })
})

test.describe('everywhere', () => {
  let specimen: Awaited<ReturnType<typeof serveSpecimen>>
  test.beforeAll(async () => {
    specimen = await serveSpecimen()
  })
  test.afterAll(() => specimen.close())

  const text = (page: Page) => page.getByRole('textbox', { name: 'Text', exact: true })

  test('a colleague can be mentioned with a few letters, and the mention is deleted as a whole', async ({ page }) => {
    await page.goto(specimen.address)
    await text(page).click()
    await page.keyboard.press('Control+End')
    await page.keyboard.press('Enter')
    await page.keyboard.type('anna@example.org ')
    await expect(page.getByRole('option')).toHaveCount(0)
    await page.keyboard.type('@')
    await expect(page.getByRole('option')).toHaveText([/Anna Berg/, /Otto Kern/, /Miriam Öztürk/])
    await text(page).getByText('Sehr geehrte').click()
    await expect(page.getByRole('option'), 'the user goes on elsewhere').toHaveCount(0)
    await page.keyboard.press('Control+End')
    await page.keyboard.type('ker')
    await page.keyboard.press('Enter')
    const mention = text(page).locator('[data-mention-user]')
    await expect(mention).toHaveText('@Otto Kern')
    await page.keyboard.type(' ok')
    for (let letter = 0; letter < 3; letter++) await page.keyboard.press('Backspace')
    await expect(mention).toHaveText('@Otto Kern')
    await page.keyboard.press('Backspace')
    await expect(mention).toHaveCount(0)
    await expect(text(page)).toContainText('anna@example.org')
  })

  test('a text mark can be found by name and is deleted as a whole', async ({ page }) => {
    await page.goto(specimen.address)
    await text(page).click()
    await page.keyboard.press('Control+End')
    await button(page, 'Weiteres einfügen').click()
    await page.getByRole('presentation').getByRole('button', { name: 'Textmarke' }).click()
    await expect(page.getByRole('presentation').getByRole('searchbox')).toBeFocused()
    await page.keyboard.type('telefon')
    await page.keyboard.press('ArrowDown')
    await page.keyboard.press('Enter')
    const mark = text(page).locator('.textmarke')
    await expect(mark).toHaveText('Benutzer / Telefonnummer')
    await page.keyboard.type('!')
    await expect(text(page)).toContainText(/Telefonnummer\uFEFF?!/)
    await expect(mark).toHaveText('Benutzer / Telefonnummer')
    // A click selects the whole text mark. Typing continues after it.
    await mark.click()
    await page.keyboard.type('a?')
    await expect(text(page)).toContainText(/Telefonnummer\uFEFF?a\?\uFEFF?!/)
    for (let letter = 0; letter < 3; letter++) await page.keyboard.press('Backspace')
    await expect(mark).toHaveCount(0)
  })

  // This page has no content security policy that would block scripts.
  test.describe('foreign code', () => {
    test.use({ expectedErrors: [/ERR_|Failed to load/] })

    test('is never executed, however it is inserted', async ({ page }) => {
      await page.goto(specimen.address)
      await page.evaluate(() => Object.assign(window, { ran: [], attack: (way: string) => window.ran.push(way) }))
      const attacks = (way: string) => `harmlos ${way}
        <script>attack('${way}')</script>
        <img src=x onerror="attack('${way}')"><svg onload="attack('${way}')"></svg>
        <iframe srcdoc="<script>parent.attack('${way}')</script>"></iframe>
        <details open ontoggle="attack('${way}')">x</details>
        <input autofocus onfocus="attack('${way}')">
        <noscript><p title="</noscript><img src=x onerror=attack('${way}')>"></noscript>
        <a href="javascript:attack('${way}')">Klick ${way}</a>
        <style>body { display: none }</style>
        <div style="position: fixed; inset: 0; background: red">Vorhang</div>`
      await text(page).click()
      await page.keyboard.press('Control+a')
      await paste(page, attacks('paste'))
      await expect(text(page)).toContainText('harmlos paste')
      await button(page, 'Weiteres einfügen').click()
      await page.getByRole('presentation').getByRole('button', { name: 'HTML bearbeiten' }).click()
      await page.getByRole('textbox', { name: 'HTML bearbeiten' }).fill(attacks('source'))
      await page.getByRole('dialog').getByRole('button', { name: 'Speichern' }).click()
      await expect(page.getByText('harmlos source'), 'edited, and twice only shown').toHaveCount(3)
      for (const link of await page.getByText('Klick source').all()) await link.click()
      await expect(page.getByRole('heading', { name: 'Bausteine' })).toBeVisible()
      await page.getByRole('button', { name: 'Dunkel' }).click()
      expect(await page.evaluate(() => window.ran)).toEqual([])
    })
  })
})

declare global {
  interface Window {
    ran: string[]
  }
}
