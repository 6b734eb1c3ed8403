import type { Page } from '@playwright/test'
import { expect, listOf, signIn, test } from './support.ts'

const field = (page: Page, name: string) => page.getByRole('textbox', { name })
const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name }).last()
const tab = (page: Page, name: string) => page.getByRole('tab', { name })
const question = (page: Page) => page.getByRole('dialog', { name: 'Nicht gespeicherte Änderungen' })
const back = (page: Page) => page.evaluate(() => history.back())

test.use({ viewport: { width: 1440, height: 900 } })

async function openCustomer(page: Page) {
  await signIn(page)
  await field(page, 'Schnellsuche').fill('öße')
  // The rows move until the search has finished.
  await expect(page.locator('[data-index="0"]')).toContainText('Antriebstechnik Böß')
  await page.getByRole('row', { name: /Antriebstechnik Böß/ }).dblclick()
  await expect(field(page, 'Straße')).toBeVisible()
}

test('Back closes the newest layer, and then the page', async ({ page }) => {
  await openCustomer(page)
  const form = page.url()
  const kinds = {
    menu: [() => button(page, 'Weitere Optionen').click(), page.getByRole('menu')],
    picker: [() => button(page, /^Ort/).click(), page.getByRole('option').first()],
    'later view': [() => page.getByRole('row', { name: /@/ }).first().dblclick(), field(page, 'Nachname')],
    dialog: [
      async () => {
        await button(page, 'Weitere Optionen').click()
        await page.getByRole('menuitem', { name: 'Löschen' }).click()
      },
      page.getByRole('dialog', { name: 'Hinweis' }),
    ],
    relation: [() => button(page, 'Hinzufügen').last().click(), page.getByRole('dialog', { name: 'Beziehung' })],
    popover: [() => button(page, 'Hinzufügen').click(), page.getByRole('dialog', { name: 'Bankverbindung' })],
  } as const
  const tabs: Partial<Record<keyof typeof kinds, string>> = {
    'later view': 'Ansprechpartner',
    relation: 'Beziehungen',
    popover: 'ERP',
  }
  for (const [kind, [open, opened]] of Object.entries(kinds)) {
    const on = tabs[kind as keyof typeof kinds]
    if (on) await tab(page, on).click()
    await open()
    await expect(opened, kind).toBeVisible()
    await back(page)
    await expect(opened, kind).toHaveCount(0)
    await expect(page, kind).toHaveURL(form)
  }

  await test.step('a form over a list over a form', async () => {
    await button(page, 'Rechnungsadresse').click()
    await button(page, 'Neu').click()
    await field(page, 'Firma').last().fill('Grün')
    await back(page)
    await question(page).getByRole('button', { name: 'Verwerfen' }).click()
    await expect(page.getByRole('dialog')).toHaveCount(1)
    await expect(page).toHaveURL(form)
  })
  await back(page)
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await expect(page).toHaveURL(/\/customer$|\/customer\?/)
})

test('a form that starts with a question closes together with it', async ({ page }) => {
  await signIn(page, undefined, listOf('offer'))
  for (const _ of ['once', 'again']) {
    await page.getByRole('link', { name: 'Neu', exact: true }).click()
    await expect(page.getByRole('dialog', { name: /Auswahl/ })).toBeVisible()
    await back(page)
    await expect(page).toHaveURL(/entity\/offer$/)
    await expect(page.getByRole('dialog')).toHaveCount(0)
  }
})

test('opening another page closes all layers after a single question', async ({ page }) => {
  await signIn(page)
  await page.getByRole('link', { name: 'Lieferanten' }).click()
  await page.getByRole('link', { name: 'Control Center' }).click()
  await expect(page.getByRole('heading', { name: 'CRM' })).toBeVisible()
  const create = async () => {
    await button(page, 'Suchen').click()
    await page.getByRole('tab', { name: 'Kunde' }).click()
    await button(page, /^Neuer Kunde$/).click()
    await field(page, 'Firma').fill('Grün')
  }
  const leave = () => page.evaluate(() => history.go(-2))
  await create()
  await leave()
  await question(page).getByRole('button', { name: 'Verwerfen' }).click()
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await expect(page).toHaveURL(/customer/)
  await create()
  await page.keyboard.press('Escape')
  await expect(question(page), 'the next form asks, too').toBeVisible()
})

test('a list opened by a picker in a dialog is on top', async ({ page }) => {
  await openCustomer(page)
  await tab(page, 'Beziehungen').click()
  await button(page, 'Hinzufügen').click()
  await button(page, /^Kunde\/Lieferant/).click()
  await button(page, 'Liste').click()
  await page
    .getByRole('row', { name: /Albrecht Textilpflege/ })
    .first()
    .click()
  await button(page, 'Auswahl übernehmen').click()
  await expect(button(page, /^Kunde\s\d+ Albrecht Textilpflege/)).toBeVisible()
})

test('closing an edited bank account asks first', async ({ page }) => {
  await openCustomer(page)
  await tab(page, 'ERP').click()
  await button(page, 'Hinzufügen').click()
  await field(page, 'Kreditinstitut').fill('Zweite Bank')
  for (const leave of [() => page.keyboard.press('Escape'), () => back(page), () => page.mouse.click(5, 500)]) {
    await leave()
    await question(page).getByRole('button', { name: 'Fortfahren' }).click()
    await expect(field(page, 'Kreditinstitut')).toHaveValue('Zweite Bank')
    // The test must wait until the focus has returned.
    await expect(question(page)).toHaveCount(0)
    await expect(page.locator('[role=dialog]:focus-within')).toHaveCount(1)
  }
  await page.keyboard.press('Escape')
  await question(page).getByRole('button', { name: 'Verwerfen' }).click()
  await expect(field(page, 'Kreditinstitut')).toHaveCount(0)
  await page.keyboard.press('Escape')
  await expect(page.getByRole('dialog'), 'no question, because the form below is unchanged').toHaveCount(0)
})

test('a closed form does not block the page while it slides out', async ({ page }) => {
  await signIn(page)
  const row = page.getByRole('row', { name: /Andreas Busch/ })
  const { x, y } = (await row.boundingBox())!
  await row.dblclick()
  await expect(field(page, 'Straße')).toBeVisible()
  await page.keyboard.press('Escape')
  await page.mouse.dblclick(x + 300, y + 10)
  await expect(page).toHaveURL(/details/)
  await expect(field(page, 'Straße')).toBeVisible()
})

test('Back leaves a page that was opened by its address, whatever layers were open before', async ({ page }) => {
  await signIn(page)
  await page.goto('about:blank')
  for (const [path, way] of [
    [listOf('customer'), 'the list'],
    [`${listOf('customer')}/details/9`, 'a form'],
  ] as const) {
    await page.goto(path)
    if (way === 'a form') {
      await button(page, 'Weitere Optionen').click()
      await expect(page.getByRole('menu')).toBeVisible()
      await back(page)
      await expect(page.getByRole('menu')).toHaveCount(0)
      await expect(field(page, 'Straße')).toBeVisible()
      await page.keyboard.press('Escape')
      await expect(field(page, 'Straße')).toHaveCount(0)
    } else {
      await button(page, 'Suchen').click()
      await expect(page.getByRole('tab', { name: 'Kunde' })).toBeVisible()
      await page.keyboard.press('Escape')
      await expect(page.getByRole('tab', { name: 'Kunde' })).toHaveCount(0)
    }
    await back(page)
    await expect(page, way).toHaveURL('about:blank')
  }
})
