import type { Page } from '@playwright/test'
import { expect, headerIsWhole, isHeld, signIn, test } from './support.ts'

test.use({ viewport: { width: 1440, height: 900 } })

const bar = (page: Page) => page.getByRole('banner')
const item = (page: Page, name: string) => bar(page).getByRole('link', { name, exact: true })
const folder = (page: Page, name: string) => bar(page).getByRole('button', { name, exact: true })
const entries = (page: Page) => page.getByRole('presentation').getByRole('button')
const openCenter = async (page: Page) => {
  await signIn(page, undefined, '/t-1/more')
  await headerIsWhole(page)
}
const star = (page: Page, name: string) => page.getByRole('button', { name: `Favoriten: ${name}`, exact: true })

test('starred links appear in the header and open with this and the last year', async ({ page }) => {
  await openCenter(page)
  await star(page, 'Angebote').click()
  await star(page, 'Kalender').click()
  await expect(page.getByText('Eigene Navigationsleiste')).toHaveCount(0)
  await item(page, 'Angebote').click()
  await expect(page).toHaveURL(/\/more\/entity\/offer\?settings=/)
  await expect(item(page, 'Angebote')).toHaveAttribute('aria-current', 'page')
  await page.reload()
  await expect(item(page, 'Angebote')).toBeVisible()

  await item(page, 'Angebote').click({ button: 'right' })
  await page.getByRole('menuitem', { name: 'Aus der Navigationsleiste entfernen' }).click()
  await expect(item(page, 'Angebote')).toHaveCount(0)
})

test('links and groups can be dragged into the header and into folders', async ({ page }) => {
  await openCenter(page)
  const center = page.getByRole('main')
  await center
    .getByRole('link', { name: 'Notizen', exact: true })
    .dragTo(bar(page), { targetPosition: { x: 800, y: 26 } })
  await expect(item(page, 'Notizen')).toBeVisible()
  await center.getByRole('link', { name: 'Aufgaben', exact: true }).dragTo(item(page, 'Notizen'))
  await expect(folder(page, 'Neuer Ordner 1')).toBeVisible()
  await folder(page, 'Neuer Ordner 1').click()
  await expect(entries(page)).toHaveText(['Notizen', 'Aufgaben'])
  await entries(page)
    .first()
    .dragTo(entries(page).last(), { targetPosition: { x: 50, y: 26 } })
  await expect(entries(page)).toHaveText(['Aufgaben', 'Notizen'])
  await page.keyboard.press('Escape')

  await folder(page, 'Neuer Ordner 1').click({ button: 'right' })
  await page.getByRole('menuitem', { name: 'Umbenennen' }).click()
  expect(await isHeld(page)).toBe(false)
  await page.keyboard.type('Täglich')
  await expect.poll(() => isHeld(page), 'the name is not saved yet').toBe(true)
  await page.keyboard.press('Enter')
  await expect.poll(() => isHeld(page)).toBe(false)
  await center.getByRole('heading', { name: 'CRM' }).dragTo(folder(page, 'Täglich'))
  await expect(folder(page, 'CRM'), 'folders cannot be nested').toBeVisible()
})

test('links that do not fit into the header are in a menu', async ({ page }) => {
  await openCenter(page)
  const names = ['Angebote', 'Aufgaben', 'Notizen', 'Tickets', 'Termine', 'E-Mails', 'Artikel', 'Dokumente']
  for (const name of names) await star(page, name).first().click()
  const more = bar(page).getByRole('button', { name: /^\d weitere$/ })
  await more.click()
  await entries(page).filter({ hasText: 'Dokumente' }).click()
  await expect(page).toHaveURL(/\/more\/entity\/document/)
  await expect(more).toHaveAttribute('aria-current', 'page')
  await page.setViewportSize({ width: 2400, height: 900 })
  await expect(item(page, 'Dokumente')).toBeVisible()
  await expect(more).toHaveCount(0)
})

test('dropping the legal notice of a website on the page creates a customer', async ({ page }) => {
  await signIn(page, undefined, '/t-1/customers')
  await headerIsWhole(page)
  const drag = (type: string, selector: string) =>
    page.evaluate(
      ({ type, selector }) => {
        const dataTransfer = new DataTransfer()
        dataTransfer.setData(
          'text/html',
          '<p>Impressum</p><p>Grünwald Pumpen GmbH<br>Am Hafen 7<br>54290 Trier</p><script>alert(1)</script>',
        )
        const target = [...document.querySelectorAll(selector)].at(0)!
        target.dispatchEvent(new DragEvent(type, { dataTransfer, bubbles: true, cancelable: true }))
      },
      { type, selector },
    )
  await drag('dragenter', 'main')
  const zone = page.getByRole('heading', { name: 'Kunde anlegen' })
  await expect(zone).toBeVisible()
  for (const type of ['dragenter', 'dragover', 'drop']) await drag(type, 'div:has(> h4)')
  await expect(zone).toHaveCount(0)
  await expect(page.getByRole('textbox', { name: 'Firma', exact: true })).toHaveValue('Grünwald Pumpen GmbH')
})

test.describe('on a phone', () => {
  test.use({ viewport: { width: 390, height: 844 }, hasTouch: true, isMobile: true })

  test('starred links are the first group of the Control Center', async ({ page }) => {
    await signIn(page, undefined, '/t-1/more')
    await star(page, 'Urlaub').tap()
    await page.getByRole('link', { name: 'Home' }).tap()
    await page.getByRole('link', { name: 'Control Center' }).tap()
    const favorites = page.locator('section').filter({ has: page.getByRole('heading', { name: 'Favoriten' }) })
    await favorites.getByRole('link', { name: 'Urlaub' }).tap()
    await expect(page).toHaveURL(/\/more\/vacation/)
  })
})
