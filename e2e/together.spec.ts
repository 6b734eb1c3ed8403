import type { Browser, Page } from '@playwright/test'
import { expect, listOf, signIn, storeSession, test } from './support.ts'

test.use({ viewport: { width: 1440, height: 900 } })

const name = (page: Page) => page.getByRole('textbox', { name: 'Kurzname' })
const openCustomer = async (page: Page, id: number) => {
  await page.goto(`${listOf('customer')}/details/${id}`)
  await expect(name(page)).toBeVisible()
}
/** Opens the application as another user in another browser. */
const colleague = async (browser: Browser, baseURL: string) => {
  const page = await (await browser.newContext({ baseURL, viewport: { width: 1440, height: 900 } })).newPage()
  await storeSession(page, 'kollegin@musterwerk.example')
  return page
}

interface Company {
  __typename: string
}
interface Offer {
  businessPartnerContactCombined: { businessPartner: { data: Company } }
}

test('the first user to open a record can edit it, and the second can continue with the saved values', async ({
  page,
  browser,
  baseURL,
  server,
}) => {
  await server('reset')
  await storeSession(page)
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

test("a contact that one user adds appears in another user's open form", async ({ page, browser, baseURL, server }) => {
  await server('reset')
  await storeSession(page)
  const other = await colleague(browser, baseURL!)
  for (const one of [page, other]) {
    await openCustomer(one, 12)
    await one.getByRole('tab', { name: 'Ansprechpartner' }).click()
  }
  // Contacts can be added even if the customer is locked.
  await other.getByRole('dialog').getByRole('button', { name: 'Hinzufügen' }).click()
  await other.getByRole('textbox', { name: 'Nachname' }).fill('Gemeinsam')
  await other.getByRole('button', { name: 'Speichern' }).last().click()
  for (const one of [page, other]) await expect(one.getByRole('row', { name: /Gemeinsam/ })).toBeVisible()
})

test('a list shows the new name of a linked company', async ({ page, server }) => {
  const answer = page.waitForResponse((response) => !!response.request().postData()?.includes('getAngebot('))
  await signIn(page, undefined, listOf('offer'))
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

test("two tabs of one user show each other's changes, even quick ones", async ({ page, context }) => {
  await signIn(page)
  const other = await context.newPage()
  await other.goto(listOf('customer'))
  let shown = 'Albrecht & Söhne Bäckerei'
  for (const here of [page, other, page]) {
    await here.bringToFront()
    await here.getByRole('row', { name: shown }).dblclick()
    await expect(name(here)).toBeEditable()
    // The name starts with "A", so that the customer stays at the top of the list.
    shown = `A ${Date.now()}`
    await name(here).fill(shown)
    await here.getByRole('button', { name: 'Speichern' }).click()
    for (const one of [page, other]) await expect(one.getByRole('row', { name: shown })).toBeVisible()
  }
})
