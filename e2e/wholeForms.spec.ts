import de from '../src/i18n/de.json' with { type: 'json' }
import en from '../src/i18n/en.json' with { type: 'json' }
import { expect, listOf, signIn, test } from './support.ts'
import { emptyForm, fillForm, readForm, saveForm, tabsOf } from './wholeForm.ts'

interface Whole {
  entity: string
  /** A new one has not all fields yet. */
  id?: number
  /** Whose it is, where it cannot be without somebody. */
  of?: string
  /** Asks first what it is made of: here a page of the web. */
  isLinked?: boolean
  /** Where not any text or record will do; null leaves a field as it is. */
  entries?: { [label in keyof typeof de]?: string | null }
  /** What would not stay empty, or would leave another field without its value. */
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
      test(`what is typed into the form of a ${entity} is there again, and so is what was emptied`, async ({
        page,
      }) => {
        test.slow()
        page.setDefaultTimeout(10_000)
        await signIn(page, undefined, listOf(entity))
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
