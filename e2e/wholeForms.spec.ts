import de from '../src/i18n/de.json' with { type: 'json' }
import en from '../src/i18n/en.json' with { type: 'json' }
import { expect, listOf, storeSession, test } from './support.ts'
import { emptyForm, fillForm, readForm, saveForm, tabsOf } from './wholeForm.ts'

interface Whole {
  entity: string
  /** The id of an existing record, because a new one does not have all fields. */
  id?: number
  /** The record that it must belong to. */
  of?: string
  /** The form first asks for the source of the record. Here it is a web page. */
  isLinked?: boolean
  /** The values of fields that do not accept any text or record. Null skips the field. */
  entries?: { [label in keyof typeof de]?: string | null }
  /** Fields that cannot be emptied, or whose value other fields need. */
  kept?: (keyof typeof de)[]
}

const company = { 'INPUTS.POSTAL_CODE': '50667', 'MASK.PRIVATE_ADDRESS': null }
const link = { 'INPUTS.LINK': 'handbuch.example/kf10' }

const forms: Whole[] = [
  { entity: 'customer', id: 7, entries: company, kept: ['INPUTS.FIRM', 'INPUTS.CLIENT_NUMBER', 'COMMON.LANGUAGE'] },
  { entity: 'supplier', id: 7, entries: company, kept: ['INPUTS.FIRM', 'INPUTS.SUPPLIER_NUMBER', 'COMMON.LANGUAGE'] },
  {
    entity: 'contact',
    of: 'customer:1',
    entries: { 'INPUTS.POSTAL_CODE': '50667' },
    kept: ['INPUTS.COMPANY_MAIN_CONTACT'],
  },
  { entity: 'project', entries: { 'COMMON.SUPPLIER': 'Wiß' }, kept: ['INPUTS.NUMBER'] },
  { entity: 'salesOpportunities' },
  { entity: 'document', isLinked: true, entries: link },
  { entity: 'letter', isLinked: true, entries: link },
]

for (const { locale, texts } of [
  { locale: 'de-DE', texts: de },
  { locale: 'en-US', texts: en },
])
  test.describe(locale, () => {
    test.use({ locale, viewport: { width: 1440, height: 900 } })
    for (const { entity, id, of, isLinked, entries = {}, kept } of forms)
      test(`every field of a ${entity} can be saved and emptied`, async ({ page }) => {
        test.slow()
        page.setDefaultTimeout(10_000)
        await storeSession(page)
        const open = (id: number | string) => page.goto(`${listOf(entity)}/details/${id}${of ? `?template=${of}` : ''}`)
        await open(id ?? 'new')
        if (isLinked) {
          await page.getByRole('button', { name: texts['FILE.createFrom.link'] }).click()
          await page.keyboard.type('handbuch.example/kf9')
          await page.keyboard.press('Enter')
        }
        const form = page.getByRole('dialog').first()
        await fillForm(
          form,
          Object.fromEntries(Object.entries(entries).map(([key, entry]) => [texts[key as keyof typeof texts], entry])),
        )
        const tabs = await tabsOf(form)
        const typed = await readForm(form, tabs)
        const savedId = await saveForm(page)
        await open(savedId)
        await expect(async () => expect(await readForm(form, tabs)).toBe(typed)).toPass({ timeout: 20_000 })

        await emptyForm(
          form,
          kept?.map((key) => texts[key]),
        )
        const left = await readForm(form, tabs)
        expect(left).not.toBe(typed)
        await saveForm(page)
        await open(savedId)
        await expect(async () => expect(await readForm(form, tabs)).toBe(left)).toPass({ timeout: 20_000 })
      })
  })
