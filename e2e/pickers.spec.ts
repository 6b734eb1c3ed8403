import type { Locator, Page } from '@playwright/test'
import { expect, findings, listOf, sentBy, signIn, test } from './support.ts'

const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name }).last()
const options = (page: Page) => page.getByRole('option')
const shortName = (page: Page) => page.getByRole('textbox', { name: 'Kurzname', exact: true })

async function openCustomer(page: Page, tab?: string) {
  await signIn(page)
  await page.getByRole('textbox', { name: 'Schnellsuche' }).fill('öße')
  const row = page.getByRole('row', { name: /Antriebstechnik Böß/ })
  // The rows move until the search has finished.
  await expect(page.locator('[data-index="0"]')).toContainText('Antriebstechnik Böß')
  if (page.viewportSize()!.width < 600) {
    await row.click()
    await page.getByRole('toolbar').getByRole('link', { name: 'Bearbeiten' }).click()
  } else await row.dblclick()
  await expect(shortName(page)).toBeVisible()
  if (tab) await page.getByRole('tab', { name: tab }).click()
}

test.describe('at a desk', () => {
  test.use({ viewport: { width: 1440, height: 900 } })

  test('values can be selected with the keyboard only', async ({ page, server }) => {
    await openCustomer(page)
    const city = button(page, 'Ort')
    await city.focus()
    await page.keyboard.press('Enter')
    await page.keyboard.type('ulm')
    await expect(options(page)).toHaveCount(1)
    await page.keyboard.press('Enter')
    await expect(options(page)).toHaveCount(0)
    await expect(city).toBeFocused()
    await expect(city).toHaveAccessibleName(/Ulm/)
    await expect(shortName(page)).toHaveValue(/, Ulm$/)

    // Letters open the picker. A name that is not in the list is taken on leaving, but not with Escape.
    const street = page.getByRole('textbox', { name: 'Straße' })
    await page.keyboard.type('Bad Neustadt-Kork')
    await page.keyboard.press('Tab')
    await expect(city).toHaveAccessibleName(/Bad Neustadt-Kork/)
    await expect(city).not.toBeFocused()
    const { x, y } = (await street.boundingBox())!
    await city.click()
    await page.keyboard.type('Neu-Kehl')
    await page.mouse.click(x + 20, y + 20)
    await expect(street).toBeFocused()
    await expect(city).toHaveAccessibleName(/Neu-Kehl/)
    await city.focus()
    await page.keyboard.type('ulm')
    await page.keyboard.press('Escape')
    await expect(city).toBeFocused()
    await expect(city).toHaveAccessibleName(/Neu-Kehl/)

    // After Enter, the next keys belong to the next field, even if the answer is late.
    await server('fault', { on: 'GetCities', delay: 700, times: 9 })
    await page.keyboard.type('ulm')
    await page.keyboard.press('Enter')
    await expect(city).toBeFocused()
    await street.click({ clickCount: 3 })
    await page.keyboard.type('Donau')
    await expect(city).toHaveAccessibleName(/Ulm/)
    await page.keyboard.type('weg 3')
    await expect(street).toHaveValue('Donauweg 3')

    // A tree opens at the selected group.
    const group = button(page, 'Gruppe')
    await group.focus()
    await page.keyboard.press('Enter')
    await expect(page.getByRole('treeitem', { selected: true })).toBeFocused()
    await page.keyboard.press('End')
    await page.keyboard.press('Enter')
    await expect(group).toBeFocused()
    await expect(group).toHaveAccessibleName(/Privatkunden/)
  })

  test('a company can be found, created or selected from the list', async ({ page }) => {
    await openCustomer(page, 'ERP')
    const address = button(page, 'Rechnungsadresse')
    const contact = page.getByRole('button', { name: /^Kontakt/ }).first()
    await address.click()
    await page.keyboard.type('becker{', { delay: 20 })
    await expect(page.getByText('Nichts gefunden')).toBeVisible()
    await page.keyboard.press('Backspace')
    await page.keyboard.press('Enter')
    await expect(address).toHaveAccessibleName(/Becker/)

    // A missing contact is created with the typed name.
    await contact.click()
    await page.keyboard.type('Frau Anna Grün')
    await button(page, 'Neu').click()
    await expect(page.getByRole('textbox', { name: 'Vorname' })).toHaveValue('Anna')
    await expect(page.getByRole('textbox', { name: 'Anrede (Brief' })).toHaveValue('Sehr geehrte Frau Grün,')
    await button(page, 'Speichern').click()
    await expect(contact).toHaveAccessibleName(/Grün/)

    // Enter keeps the chosen company, and so its contact.
    await address.press('Enter')
    await expect(options(page).first()).toHaveAttribute('aria-selected', 'true')
    await page.keyboard.press('Enter')
    await expect(options(page)).toHaveCount(0)
    await expect(address).toHaveAccessibleName(/Becker/)
    await expect(contact).toHaveAccessibleName(/Grün/)

    // Another company has its own contacts. In the whole list, too, typing searches and Enter chooses.
    await address.click()
    await page.getByRole('tab', { name: 'Lieferant' }).click()
    await button(page, 'Liste').click()
    const list = page.getByRole('dialog', { name: 'Lieferant wählen' })
    await expect(list.getByRole('textbox', { name: 'Schnellsuche' })).toBeFocused()
    await page.keyboard.type('wiß')
    await expect(list.locator('[data-index="0"]')).toContainText('Wißmann')
    await page.keyboard.press('ArrowDown')
    await page.keyboard.press('Enter')
    await expect(list).toHaveCount(0)
    await expect(address).toHaveAccessibleName(/Wißmann/)
    await expect(address).toBeFocused()
    await expect(contact).not.toHaveAccessibleName(/Grün/)

    // A double click chooses, too.
    await address.click()
    await button(page, 'Liste').click()
    await list.getByRole('textbox', { name: 'Schnellsuche' }).fill('wiß')
    await expect(list.locator('[data-index="0"]')).toContainText('Wißmann')
    await list.getByRole('row', { name: /Wißmann/ }).dblclick()
    await expect(list).toHaveCount(0)
    await expect(address).toHaveAccessibleName(/Wißmann/)

    // The last used companies are offered next time.
    await address.click()
    await page.getByRole('tab', { name: 'Kunde' }).click()
    await expect(options(page)).toHaveText([/Becker/])

    // Typed letters search, wherever the focus is in the picker.
    const search = page.getByRole('combobox', { name: 'Kunden suchen' })
    for (const name of ['Favoriten', 'Einstellungen']) {
      await page.getByRole('button', { name, exact: true }).last().click()
      if (name === 'Einstellungen') await page.keyboard.press('Escape')
      await page.keyboard.type('be')
      await expect(search).toHaveValue('be')
      await search.fill('')
    }

    // A missing company is created with the typed name.
    await page.keyboard.type('Neubau Quandt')
    await button(page, 'Neu').click()
    await expect(page.getByRole('textbox', { name: 'Firma' }).last()).toHaveValue('Neubau Quandt')
  })

  test('a company and its contact can be typed and saved without waiting for the answers', async ({ page, server }) => {
    await signIn(page, undefined, `${listOf('callMemo')}/details/new`)
    const form = page.getByRole('dialog')
    const company = form.getByRole('button', { name: /^Kunde/ })
    const contact = form.getByRole('button', { name: /^Kontakt/ })
    await form.getByRole('textbox', { name: 'Betreff' }).fill('Rückruf')
    await server('fault', { delay: 700, times: 200 })
    await company.focus()
    await page.keyboard.type('Koch Kä')
    await page.keyboard.press('Tab')
    await expect(contact).toBeFocused()
    // Chooses another contact than the main one, which the company would set by itself.
    await page.keyboard.type('Brandt')
    await page.keyboard.press('Enter')
    const created = sentBy(page, 'upsertTelefonat')
    await page.keyboard.press('Control+Enter')
    expect((await created).input).toMatchObject({ sDObjMemberCode: 173, ansprechpartnerCode: 519 })
    await expect(form).toHaveCount(0)

    // A stored record can be saved although the choice is its only change.
    await server('clearFaults')
    await page.goto(`${listOf('callMemo')}/details/1`)
    const stored = form.getByRole('button', { name: /^(Kunde|Lieferant)/ })
    await expect(stored).toBeVisible()
    await server('fault', { delay: 700, times: 200 })
    await stored.focus()
    await page.keyboard.type('Koch Kä')
    await page.keyboard.press('Enter')
    const changed = sentBy(page, 'upsertTelefonat')
    await page.keyboard.press('Control+Enter')
    expect((await changed).input).toMatchObject({ sDObjMemberCode: 173 })
  })

  test('the typed names of an unknown company and its contact become those of the new records', async ({ page }) => {
    await signIn(page, undefined, `${listOf('callMemo')}/details/new`)
    const form = page.getByRole('dialog')
    const company = form.getByRole('button', { name: /^Kunde/ })
    const contact = form.getByRole('button', { name: /^Kontakt/ })
    await expect(company).toBeVisible()
    await company.focus()
    await page.keyboard.type('Neubau Quandt')
    await page.keyboard.press('Tab')
    await page.keyboard.type('Frau Anna Grün')
    await page.keyboard.press('Tab')
    await expect(company).toHaveAccessibleDescription('Nichts gefunden')
    await page.keyboard.press('Control+Enter')
    await expect(page.getByText('Neubau Quandt: Nichts gefunden')).toBeVisible()

    // The field shows the words until there is a choice, and its picker continues with them.
    const search = page.getByRole('combobox')
    for (const key of ['Escape', 'Tab', undefined]) {
      await company.press('Enter')
      await expect(search).toHaveValue('Neubau Quandt')
      if (key) await page.keyboard.press(key)
      if (key) await expect(search).toHaveCount(0)
    }
    await button(page, 'Neu').click()
    await expect(page.getByRole('textbox', { name: 'Firma' }).last()).toHaveValue('Neubau Quandt')
    await button(page, 'Speichern').click()
    await expect(company).toHaveAccessibleName(/Neubau Quandt/)
    await expect(contact).toHaveAccessibleDescription('Nichts gefunden')
    await contact.press('Enter')
    await button(page, 'Neu').click()
    await expect(page.getByRole('textbox', { name: 'Vorname' })).toHaveValue('Anna')
  })

  test('a short list begins with its value, and Enter keeps it', async ({ page }) => {
    await signIn(page, undefined, `${listOf('task')}/details/new`)
    for (const [entity, name, value, letters, next] of [
      ['task', 'Priorität', 'Normal', 'h', 'Hoch'],
      ['task', 'Status', 'Offen', 'in', 'In Bearbeitung'],
      ['ticket', 'Priorität', 'Normal', 'n', 'Niedrig'],
      ['ticket', 'Status', 'Offen', 'e', 'Erledigt'],
    ] as const) {
      if (!page.url().includes(`/${entity}/`)) await page.goto(`${listOf(entity)}/details/new`)
      const field = page.getByRole('button', { name: new RegExp(`^${name}`) }).first()
      await expect(field).toHaveAccessibleName(`${name} ${value}`)
      await field.press('Enter')
      // Screen readers name the active entry of the element with the focus.
      const active = () =>
        page.evaluate(() => {
          const id = document.activeElement?.getAttribute('aria-activedescendant')
          return id && document.getElementById(id)?.textContent
        })
      await expect.poll(active, `${entity}: ${name}`).toBe(value)
      await page.keyboard.press('Enter')
      await expect(options(page)).toHaveCount(0)
      await expect(field).toHaveAccessibleName(`${name} ${value}`)

      await page.keyboard.press('Enter')
      await expect(page.getByRole('listbox')).toBeFocused()
      await page.keyboard.type(letters)
      await page.keyboard.press('Enter')
      await expect(field).toHaveAccessibleName(`${name} ${next}`)
    }
  })

  test('Enter takes the entry that a search in a tree has found', async ({ page }) => {
    await signIn(page, undefined, `${listOf('project')}/details/new`)
    for (const [entity, name, typed, chosen] of [
      ['project', 'Kategorien', 'erw', 'Bauart / Erweiterung'],
      ['customer', 'Kategorien', 'gold', 'Wartungsvertrag / Gold'],
      ['letter', 'Briefvorlage', 'brief', 'Brief'],
    ] as const) {
      if (!page.url().includes(`/${entity}/`)) await page.goto(`${listOf(entity)}/details/new`)
      if (entity === 'letter') await page.getByRole('button', { name: 'Dokument aus Vorlage erstellen' }).click()
      const field = page.getByRole('button', { name: new RegExp(`^${name}`) })
      await field.click()
      await expect(page.getByRole('treeitem').first()).toBeVisible()
      await page.keyboard.type('xyz')
      await expect(page.getByRole('status').filter({ hasText: 'Nichts gefunden' })).toBeVisible()
      await page.keyboard.press('Enter')
      // The next letters begin a new search.
      await page.keyboard.type(typed)
      await page.keyboard.press('Enter')
      if (entity !== 'letter') await page.keyboard.press('Escape')
      await expect(page.getByRole('tree')).toHaveCount(0)
      await expect(field).toHaveAccessibleName(new RegExp(`^${name}.*${chosen}`))
    }
  })

  test('pickers are accessible', async ({ page }) => {
    await openCustomer(page)
    for (const [tab, name] of [
      ['Allgemein', 'Kategorien'],
      ['Allgemein', 'Gruppe'],
      ['ERP', 'Währung'],
      ['ERP', 'Rechnungsadresse'],
    ] as const) {
      await page.getByRole('tab', { name: tab }).click()
      await button(page, name).click()
      await expect(options(page).or(page.getByRole('treeitem')).first()).toBeVisible()
      await expect(page.locator('[aria-busy=true]')).toHaveCount(0)
      expect(await findings(page), name).toEqual([])
      await page.keyboard.press('Escape')
    }
  })

  test('the list stays in its place while several people are chosen', async ({ page }) => {
    await signIn(page, undefined, `${listOf('timeTracking')}/details/new`)
    await page.getByRole('button', { name: /^Mitarbeiter/ }).click()
    const placeOf = async (index: number) => (await options(page).nth(index).boundingBox())!.y
    const [first, second] = [await placeOf(0), await placeOf(1)]
    // Only the user is chosen at first. Without them, the row of names is empty.
    await options(page).first().click()
    await expect(options(page).and(page.locator('[aria-selected=true]'))).toHaveCount(0)
    expect(await placeOf(0)).toBe(first)
    for (const index of [0, 1, 2, 3, 4]) await options(page).nth(index).click()
    await expect(page.getByRole('button', { name: /^Entfernen/ }).last()).toBeInViewport()
    expect(await placeOf(1)).toBe(second)
  })
})

test.describe('on a phone', () => {
  test.use({ viewport: { width: 390, height: 844 } })

  test('filters, hints and chosen attendees show their whole text on a narrow screen', async ({ page }) => {
    await page.setViewportSize({ width: 360, height: 740 })
    const isCut = (text: Locator) =>
      text.evaluateAll((all) =>
        all
          .flatMap((one) => [one, ...one.querySelectorAll('*')])
          .some((one) => one.scrollHeight > one.clientHeight + 1 && getComputedStyle(one).display !== 'inline'),
      )
    await signIn(page, undefined, listOf('contract'))
    await button(page, 'Filter').click()
    const company = page.getByRole('button', { name: 'Firma', exact: true })
    await company.click()
    await expect(button(page, 'Firmennummer')).toBeVisible()
    await company.last().click()
    await page.getByPlaceholder('Kunden suchen').fill('Söhne')
    await expect(options(page).first()).toContainText('Söhne')
    expect(await isCut(options(page))).toBe(false)

    await page.goto('/t-1/customers/13/entity/appointment')
    await page
      .getByRole('row', { name: /Köhler/ })
      .first()
      .click()
    const hint = page.locator('.jodit-placeholder')
    await expect(hint).toBeVisible()
    expect(await hint.evaluate((text) => text.scrollWidth - text.clientWidth)).toBeLessThanOrEqual(0)
    await page.getByRole('toolbar').getByRole('link', { name: 'Bearbeiten' }).click()
    await expect(page.getByText(/^Bäckerei Köhler, Passau \| /)).toBeVisible()
  })

  test('a picker fills the screen, and Back takes the typed text and closes only the picker', async ({ page }) => {
    await openCustomer(page)
    const path = page.url()
    const city = button(page, 'Ort')
    await city.click()
    await expect(page.getByRole('dialog', { name: /^Ort/ }).getByRole('option').first()).toBeVisible()
    await page.keyboard.insertText('Neu-Kehl')
    await page.goBack()
    await expect(options(page)).toHaveCount(0)
    await expect(shortName(page)).toBeVisible()
    await expect(city).toHaveAccessibleName(/Neu-Kehl/)

    await city.click()
    await options(page).filter({ hasText: 'Aachen' }).click()
    await expect(city).toHaveAccessibleName(/Aachen/)

    // The keyboards of Android still compose the word when the user presses Enter.
    await city.click()
    const keyboard = await page.context().newCDPSession(page)
    await keyboard.send('Input.imeSetComposition', { text: 'Bonn', selectionStart: 4, selectionEnd: 4 })
    await page.keyboard.press('Enter')
    await expect(city).toHaveAccessibleName(/Bonn/)
    expect(page.url()).toBe(path)
    // The picker has left no history entry, so the next Back asks to leave the form.
    await page.evaluate(() => history.back())
    await expect(page.getByRole('dialog', { name: /Änderungen/ })).toBeVisible()
  })

  test('pickers name their field, and everything in them is as large as a finger', async ({ page }) => {
    await signIn(page, undefined, `${listOf('ticket')}/details/new`)
    for (const name of ['Status', 'Kunde/Lieferant']) {
      await page
        .getByRole('button', { name: new RegExp(`^${name}`) })
        .first()
        .click()
      const picker = page.getByRole('dialog', { name: new RegExp(`^${name}`) })
      await expect(picker.getByRole('option').first()).toBeVisible()
      await expect(picker.getByText(name, { exact: true })).toBeVisible()
      for (const control of await picker
        .locator('input, [role=tab], [aria-pressed]:not([tabindex="-1"]), [role=option]')
        .all()) {
        const { width, height } = (await control.boundingBox())!
        // The button for the keyboard is out of sight.
        if (width > 1) expect(height, await control.innerText()).toBeGreaterThanOrEqual(42)
      }
      await page.goBack()
      await expect(picker).toHaveCount(0)
    }
  })

  test('a tap in the whole list selects a record and does not open it', async ({ page }) => {
    await openCustomer(page, 'ERP')
    const address = button(page, 'Rechnungsadresse')
    await address.click()
    await button(page, 'Liste').click()
    await page
      .getByRole('row', { name: /Albrecht Textilpflege/ })
      .first()
      .click()
    await button(page, 'Auswahl übernehmen').click()
    await expect(address).toHaveAccessibleName(/Albrecht Textilpflege/)
  })

  test('trees have a way back', async ({ page }) => {
    await signIn(page, undefined, `${listOf('project')}/details/new`)
    for (const [entity, name] of [
      ['project', 'Kategorien'],
      ['project', 'Projektgruppe'],
      ['letter', 'Briefvorlage'],
    ] as const) {
      if (!page.url().includes(`/${entity}/`)) await page.goto(`${listOf(entity)}/details/new`)
      if (entity === 'letter') await page.getByRole('button', { name: 'Dokument aus Vorlage erstellen' }).click()
      await page.getByRole('button', { name: new RegExp(`^${name}`) }).click()
      const picker = page.getByRole('dialog', { name: new RegExp(`^${name}`) })
      await expect(picker.getByRole('treeitem').first()).toBeVisible()
      await picker.getByRole('button', { name: 'Zurück' }).click()
      await expect(picker).toHaveCount(0)
    }
  })
})
