import type { Browser, Page } from '@playwright/test'
import { expect, listOf, signIn, test } from './support.ts'

test.use({ viewport: { width: 1440, height: 900 } })

const name = (page: Page) => page.getByRole('textbox', { name: 'Kurzname' })
const openCustomer = async (page: Page, id: number) => {
  await page.goto(new URL(`${listOf('customer')}/details/${id}`, page.url()).href)
  await expect(name(page)).toBeVisible()
}
/** Somebody else, at a computer of his own. */
const colleague = async (browser: Browser, baseURL: string) => {
  const page = await (await browser.newContext({ baseURL, viewport: { width: 1440, height: 900 } })).newPage()
  await signIn(page, 'kollegin@musterwerk.example')
  return page
}

interface Company {
  __typename: string
}
interface Offer {
  businessPartnerContactCombined: { businessPartner: { data: Company } }
}

test('who opens a record first edits it; the other reads, and goes on with what was saved', async ({
  page,
  browser,
  baseURL,
  server,
}) => {
  await server('reset')
  await signIn(page)
  await openCustomer(page, 12)
  await expect(name(page)).toBeEditable()
  const other = await colleague(browser, baseURL!)
  await openCustomer(other, 12)
  await expect(other.getByText('Bearbeitung nicht möglich')).toBeVisible()
  await expect(name(other)).not.toBeEditable()

  await name(page).fill('Zuerst gespeichert')
  await page.getByRole('button', { name: 'Speichern' }).click()
  await expect(name(page)).toBeHidden()
  await expect(name(other)).toBeEditable()
  await expect(name(other)).toHaveValue('Zuerst gespeichert')
})

test('a contact that one person adds stands in the other one’s open form', async ({
  page,
  browser,
  baseURL,
  server,
}) => {
  await server('reset')
  await signIn(page)
  const other = await colleague(browser, baseURL!)
  for (const one of [page, other]) {
    await openCustomer(one, 12)
    await one.getByRole('tab', { name: 'Ansprechpartner' }).click()
  }
  // Who only reads the customer may still care for his people.
  await other.getByRole('dialog').getByRole('button', { name: 'Hinzufügen' }).click()
  await other.getByRole('textbox', { name: 'Nachname' }).fill('Gemeinsam')
  await other.getByRole('button', { name: 'Speichern' }).last().click()
  for (const one of [page, other]) await expect(one.getByRole('row', { name: /Gemeinsam/ })).toBeVisible()
})

test('a list shows what somebody else has called a linked company', async ({ page, server }) => {
  await signIn(page)
  const answer = page.waitForResponse((response) => !!response.request().postData()?.includes('getAngebot('))
  await page.goto(listOf('offer'))
  const { data } = [await (await answer).json()].flat().find(({ data }) => data.getAngebot)
  const companies = data.getAngebot.data.map(
    (offer: Offer) => offer.businessPartnerContactCombined.businessPartner.data,
  )
  const { id, name } = companies.find(({ __typename }: Company) => __typename === 'Kunde')
  await expect(page.getByRole('row', { name }).first()).toBeVisible()
  await server('put', 'customer', { code: id, name: 'Umbenannt & Söhne' })
  await expect(page.getByRole('row', { name: 'Umbenannt & Söhne' }).first()).toBeVisible()
  await expect(page.getByRole('row', { name })).toHaveCount(0)
})

test('who works in two tabs sees in each what he changes in the other, however quickly', async ({ page, context }) => {
  await signIn(page)
  const other = await context.newPage()
  await other.goto(listOf('customer'))
  let shown = 'Albrecht & Söhne Bäckerei'
  for (const here of [page, other, page]) {
    await here.bringToFront()
    await here.getByRole('row', { name: shown }).dblclick()
    await expect(name(here)).toBeEditable()
    // It stays at the top of the list.
    shown = `A ${Date.now()}`
    await name(here).fill(shown)
    await here.getByRole('button', { name: 'Speichern' }).click()
    for (const one of [page, other]) await expect(one.getByRole('row', { name: shown })).toBeVisible()
  }
})
