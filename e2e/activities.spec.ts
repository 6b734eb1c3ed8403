import type { Page } from '@playwright/test'
import { expect, signIn, test } from './support.ts'

test.use({ viewport: { width: 1440, height: 900 } })

const field = (page: Page, name: string) => page.getByRole('textbox', { name, exact: true })
const save = (page: Page) => page.getByRole('button', { name: 'Speichern' })
const sentBy = async (page: Page, operation: string) => {
  const request = await page.waitForRequest((request) => !!request.postData()?.includes(`${operation}(`))
  return [request.postDataJSON()].flat()[0].variables
}

test('a call is noted while one talks, with whom it was', async ({ page }) => {
  await signIn(page)
  await page.goto('/t-1/more/entity/note/details/1')
  await page.getByRole('button', { name: /^Kontakt/ }).hover()
  await page.getByRole('button', { name: 'Anrufen' }).click()
  const dialog = page.getByRole('dialog', { name: /anrufen/ })
  await dialog.getByRole('checkbox').check()
  // There is no telephone here.
  await page.evaluate(() => document.addEventListener('click', (event) => event.preventDefault(), { once: true }))
  await dialog.getByRole('link').first().click()

  await field(page, 'Bezeichnung').last().fill('Maschine steht')
  const sent = sentBy(page, 'upsertTelefonat')
  await save(page).last().click()
  const { input } = await sent
  expect(input).toMatchObject({ titel: 'Maschine steht', sDObjMemberCode: expect.any(Number) })
  expect(input.ansprechpartnerCode).toBeGreaterThan(0)
})

test('a task moves its dates together, and keeps its topic in its title', async ({ page }) => {
  await signIn(page)
  await page.goto('/t-1/more/entity/task/details/new')
  await field(page, 'Bezeichnung').fill('Rückruf')
  const [start, due] = [field(page, 'Beginn'), field(page, 'Fällig')]
  await start.focus()
  await page.keyboard.type('24122040\t')
  await expect(due).toHaveValue('24.12.2040')
  await due.focus()
  await page.keyboard.type('01122040\t')
  await expect(start).toHaveValue('01.12.2040')

  await page.getByRole('button', { name: 'Kategorie' }).click()
  await page.getByRole('option').first().click()
  await expect(field(page, 'Bezeichnung')).toHaveValue(/^Rückruf \| \S/)
  await page.getByRole('button', { name: /^Priorität/ }).click()
  await page.getByRole('option', { name: 'Hoch' }).click()
  await field(page, 'Zeitschätzung').fill('4')

  const sent = sentBy(page, 'upsertAufgabe')
  await save(page).click()
  const { input, relations } = await sent
  expect(input).toMatchObject({ status: 'OFFEN', prioritaet: 12, zeitbedarf: 0.5 })
  expect(relations.topic.set).toBeGreaterThan(0)
})

test('a ticket is about one order or service contract, keeps its checklist, and calls whoever waits for it', async ({
  page,
}) => {
  await signIn(page)
  await page.goto('/t-1/more/entity/ticket/details/new?template=customer:1')
  await field(page, 'Titel').fill('Maschine steht')
  await page.getByRole('button', { name: /^Priorität/ }).click()
  await page.getByRole('option', { name: 'Hoch' }).click()
  await page.getByRole('button', { name: 'Auftrag/Abo-Vertrag' }).click()
  await page.getByRole('option').first().click()
  await page.getByRole('button', { name: 'Position' }).click()
  await page.getByRole('option').first().click()
  await page.getByRole('checkbox').first().check()
  const sent = sentBy(page, 'upsertTicket')
  await save(page).click()
  const { input, relations } = await sent
  expect(input).toMatchObject({ titel: 'Maschine steht', prioritaet: 1, bZObjType: 'AUFTRAG', sDObjMemberCode: 1 })
  expect(input.positionCode).toBeGreaterThan(0)
  expect(relations.checklistMarks.check).toHaveLength(1)
  await expect(page.getByRole('dialog')).toHaveCount(0)

  await page
    .getByRole('row', { name: /Maschine steht/ })
    .first()
    .dblclick()
  await expect(page.getByRole('complementary', { name: 'Historie' })).toBeVisible()
  await expect(page.getByRole('checkbox', { checked: true })).toHaveCount(1)
  await expect(page.getByRole('button', { name: /^Position ./ })).toBeVisible()
  await page.getByRole('button', { name: 'Anrufen' }).last().click()
  await page.getByRole('button', { name: 'Daniela Huber' }).click()
  await expect(
    page
      .getByRole('dialog', { name: /Daniela Huber/ })
      .getByRole('link')
      .first(),
  ).toHaveAttribute('href', /^tel:/)
})
