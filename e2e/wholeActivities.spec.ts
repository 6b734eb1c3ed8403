import type { Locator, Page } from '@playwright/test'
import { expect, listOf, signIn, test } from './support.ts'
import { type Entries, fillForm, readForm } from './wholeForm.ts'

test.use({ viewport: { width: 1440, height: 900 } })

interface Case {
  entity: string
  template?: string
  /** By the German label and the English one. */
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

const openForm = async (page: Page, path: string) => {
  await page.goto(path)
  const form = page.locator('form').last()
  await expect(form.getByRole('tabpanel').getByRole('textbox').first()).toBeVisible()
  return form
}

/** The fields alone: the tools of a text follow the room there is, and only a stored ticket has its history beside it. */
const readFields = async (form: Locator, tab: string) =>
  (await readForm(form, [tab])).replace(/\n *- complementary[^]*$/, '').replace(/( *)- toolbar .*\n(\1 {2}.*\n)+/g, '')

/** Saves, and answers the id of the record. */
async function save(page: Page) {
  const [response] = await Promise.all([
    page.waitForResponse((response) => /\bupsert\w+\(/.test(response.request().postData() ?? '')),
    page.getByRole('button', { name: /^(Speichern|Save)$/ }).click(),
  ])
  const answers: { data: Record<string, { id: string | number }> }[] = [await response.json()].flat()
  const saved = answers.flatMap(({ data }) => Object.entries(data)).find(([name]) => name.startsWith('upsert'))
  await expect(page.getByRole('dialog')).toHaveCount(0)
  return saved![1].id
}

for (const { locale, general } of [
  { locale: 'de-DE', general: 'Allgemein' },
  { locale: 'en-US', general: 'General' },
])
  test.describe(`in ${locale}`, () => {
    test.use({ locale })
    for (const { entity, template, entries } of cases)
      test(`every field of a ${entity} is kept, and can be emptied`, async ({ page }) => {
        await signIn(page)
        let form = await openForm(page, `${listOf(entity)}/details/new${template ? `?template=${template}` : ''}`)
        await fillForm(form, entries)
        const filled = await readFields(form, general)
        const record = `${listOf(entity)}/details/${await save(page)}`
        form = await openForm(page, record)
        await expect(async () => expect(await readFields(form, general)).toBe(filled)).toPass()

        const chosen = form.locator('button[aria-haspopup=dialog][aria-labelledby$="-value"]:enabled')
        // What is chosen for another field may go with it.
        for (let index = 0; index < (await chosen.count()); index++) await chosen.nth(index).press('Delete')
        await form.getByRole('tabpanel').getByRole('textbox').first().fill('Neu benannt')
        const emptied = await readFields(form, general)
        expect(emptied).not.toBe(filled)
        await save(page)
        form = await openForm(page, record)
        await expect(async () => expect(await readFields(form, general)).toBe(emptied)).toPass()
      })
  })
