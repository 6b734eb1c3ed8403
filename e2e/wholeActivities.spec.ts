import type { Page } from '@playwright/test'
import { expect, listOf, storeSession, test } from './support.ts'
import { type Entries, fillForm, readForm, saveForm, tabsOf } from './wholeForm.ts'

test.use({ viewport: { width: 1440, height: 900 } })

interface Case {
  entity: string
  template?: string
  /** Keyed by the German and the English label. */
  entries?: Entries
}

const company = { template: 'customer:1', entries: { 'Kunde\u00a010001': null, 'Customer\u00a010001': null } }
const cases: Case[] = [
  { entity: 'task', ...company },
  { entity: 'note', ...company },
  { entity: 'callMemo', ...company },
  { entity: 'ticket', ...company },
  { entity: 'travelReceipts', entries: { Belegart: 'Taxi', 'Document type': 'Taxi' } },
  { entity: 'textBuildingBlock' },
]

const openMask = async (page: Page, path: string) => {
  await page.goto(path)
  const form = page.locator('form').last()
  await expect(form.getByRole('tabpanel').getByRole('textbox').first()).toBeVisible()
  return form
}

for (const locale of ['de-DE', 'en-US'])
  test.describe(`in ${locale}`, () => {
    test.use({ locale })
    for (const { entity, template, entries } of cases)
      test(`every field of a ${entity} can be saved and emptied`, async ({ page }) => {
        await storeSession(page)
        let form = await openMask(page, `${listOf(entity)}/details/new${template ? `?template=${template}` : ''}`)
        await fillForm(form, entries)
        const general = (await tabsOf(form)).slice(0, 1)
        const filled = await readForm(form, general)
        const record = `${listOf(entity)}/details/${await saveForm(page)}`
        form = await openMask(page, record)
        await expect(async () => expect(await readForm(form, general)).toBe(filled)).toPass()

        const chosen = form.locator('button[aria-haspopup=dialog][aria-labelledby$="-value"]:enabled')
        // Emptying one field can also empty others.
        for (let index = 0; index < (await chosen.count()); index++) await chosen.nth(index).press('Delete')
        await form.getByRole('tabpanel').getByRole('textbox').first().fill('Neu benannt')
        const emptied = await readForm(form, general)
        expect(emptied).not.toBe(filled)
        await saveForm(page)
        form = await openMask(page, record)
        await expect(async () => expect(await readForm(form, general)).toBe(emptied)).toPass()
      })
  })
