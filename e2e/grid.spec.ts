import type { Page } from '@playwright/test'
import { expect, listOf, signIn, test } from './support.ts'

const rows = (page: Page) => page.locator('[data-index]')
const selected = (page: Page) => page.locator('[role=row][aria-selected=true]')

test.beforeEach(async ({ page, server }) => {
  await server('reset')
  await signIn(page)
  await expect(rows(page).first()).toBeVisible()
})

test.describe('at a desk', () => {
  test.use({ viewport: { width: 1440, height: 900 } })

  test('the context menu contains the actions for the selection', async ({ page, context }) => {
    await rows(page).nth(1).click()
    await rows(page)
      .nth(3)
      .click({ modifiers: ['Control'] })
    await rows(page).nth(3).click({ button: 'right' })
    await expect(page.getByRole('menuitem')).toHaveText(['Löschen'])
    await page.keyboard.press('Escape')

    await rows(page).nth(5).click({ button: 'right' })
    await expect(selected(page)).toHaveCount(1)
    const name = await rows(page).nth(5).locator('[role=gridcell]').first().innerText()
    const opened = context.waitForEvent('page')
    await page.getByRole('menuitem', { name: 'In neuem Tab öffnen' }).click()
    await expect((await opened).getByText(name).first()).toBeVisible()
  })

  test('the context menu converts a note to a task or opens it in a new tab', async ({ page, context }) => {
    await page.goto(listOf('note'))
    await rows(page).nth(2).click({ button: 'right' })
    const opened = context.waitForEvent('page')
    await page.getByRole('menuitem', { name: 'In neuem Tab öffnen' }).click()
    await expect((await opened).getByRole('dialog', { name: 'Notiz' })).toBeVisible()
    await rows(page).nth(2).click({ button: 'right' })
    const convert = page.getByRole('menuitem', { name: 'Umwandeln' })
    await convert.click()
    // The second click leads back from the submenu.
    await convert.click()
    await expect(page.getByRole('menuitem', { name: 'Löschen' })).toBeVisible()
    await convert.click()
    await page.getByRole('menuitem', { name: 'Aufgabe' }).click()
    const form = page.getByRole('dialog', { name: 'Aufgabe' })
    await expect(form.getByRole('button', { name: /^(Kunde|Lieferant)\s\d/ })).toBeVisible()
  })

  test('a hidden column returns at the end', async ({ page }) => {
    const titles = async () => (await page.locator('[role=columnheader]').allInnerTexts()).filter(Boolean)
    const before = await titles()
    await page.getByRole('button', { name: 'Spalten' }).click()
    await page.getByRole('checkbox', { name: 'PLZ' }).uncheck()
    await expect.poll(titles).toEqual(before.filter((title) => title !== 'PLZ'))
    await page.getByRole('checkbox', { name: 'PLZ' }).check()
    await expect.poll(titles).toEqual([...before.filter((title) => title !== 'PLZ'), 'PLZ'])
    await page.getByRole('button', { name: 'Spalten zurücksetzen' }).click()
    await expect.poll(titles).toEqual(before)
    await page.keyboard.press('Escape')

    const width = () =>
      page
        .locator('[role=columnheader]')
        .nth(1)
        .evaluate((cell) => cell.clientWidth)
    const narrow = await width()
    const edge = (await page.locator('[role=columnheader]').nth(1).getByRole('separator').boundingBox())!
    await page.mouse.move(edge.x + edge.width / 2, edge.y + 10)
    await page.mouse.down()
    await page.mouse.move(edge.x + 80, edge.y + 10, { steps: 4 })
    await page.mouse.up()
    await expect.poll(width).toBeGreaterThan(narrow + 50)
    await page.setViewportSize({ width: 1280, height: 500 })
    await page.getByRole('button', { name: 'Spalten' }).click()
    const reset = page.getByRole('button', { name: 'Spalten zurücksetzen' })
    await expect(reset, 'below the list, which scrolls').toBeInViewport({ ratio: 1 })
    await reset.click()
    await expect.poll(width).toBe(narrow)
  })

  test('the lines between columns can be turned off, and the choice is saved', async ({ page }) => {
    const border = () =>
      rows(page)
        .first()
        .getByRole('gridcell')
        .nth(1)
        .evaluate((cell) => getComputedStyle(cell).borderRightWidth)
    expect(await border()).toBe('0px')
    await page.getByRole('button', { name: 'Optionen' }).click()
    await page.getByRole('menuitem', { name: 'Einstellungen' }).click()
    const saved = page.waitForResponse((response) => !!response.request().postData()?.includes('SetSetting'))
    await page.getByRole('checkbox', { name: 'Senkrechte Linien' }).check()
    await saved
    await page.reload()
    await expect(rows(page).first()).toBeVisible()
    await expect.poll(border).toBe('1px')
  })

  test('cells and headings stay aligned during horizontal scrolling, and the first columns stay fixed', async ({
    page,
  }) => {
    await page.goto(listOf('order'))
    const grid = page.getByRole('grid')
    await expect(rows(page).first().getByRole('gridcell').first()).toBeVisible()
    /** The visible headings without a cell at the same position. */
    const misplaced = () =>
      grid.evaluate((element) => {
        const { left, right } = element.getBoundingClientRect()
        const xOf = (cell?: Element | null) => cell && Math.round(cell.getBoundingClientRect().left)
        return [...element.querySelector('[role=row]')!.children].flatMap((heading, index) => {
          const box = heading.getBoundingClientRect()
          const cell = element.querySelector(`[data-index="2"] [aria-colindex="${index + 1}"]`)
          const isRight = cell ? xOf(cell) === xOf(heading) : box.right <= left || box.left >= right
          return isRight ? [] : [heading.textContent]
        })
      })
    for (const left of [0, 30, 500, 10_000, 300, 0]) {
      await grid.evaluate((element, left) => element.scrollTo({ left }), left)
      await expect.poll(misplaced).toEqual([])
    }
  })

  test('columns fill a list without a needless scroll bar, and keep their places beside a preview', async ({
    page,
  }) => {
    await page.goto(listOf('customer'))
    await expect(rows(page).first().getByRole('gridcell').first()).toBeVisible()
    const grid = page.getByRole('grid')
    const beginnings = () =>
      grid
        .getByRole('columnheader')
        .evaluateAll((all) => all.map((one) => Math.round(one.getBoundingClientRect().left)))
    const before = await beginnings()
    expect(await grid.evaluate((list) => list.scrollWidth - list.clientWidth)).toBe(0)
    await rows(page).first().click()
    await expect.poll(() => grid.evaluate((list) => list.scrollWidth - list.clientWidth)).toBeGreaterThan(100)
    expect(await beginnings()).toEqual(before)
  })

  test('scrolling quickly to the end of a list shows its rows', async ({ page }) => {
    const grid = page.getByRole('grid')
    const count = await grid.evaluate((element) => Number(element.ariaRowCount))
    expect(count).toBeGreaterThan(200)
    await grid.evaluate((element) => element.scrollTo(0, element.scrollHeight))
    await expect(page.locator(`[data-index="${count - 1}"] [role=row]`)).toBeVisible()
    await grid.evaluate((element) => element.scrollTo(0, element.scrollHeight / 2))
    await expect(page.locator(`[data-index="${Math.round(count / 2)}"] [role=row]`)).toBeVisible()
  })
})

test.describe('on a phone', () => {
  test.use({ viewport: { width: 390, height: 800 }, hasTouch: true, isMobile: true })

  test('a long press selects records, Back clears the selection, and deleting asks first', async ({ page, server }) => {
    for (const code of [1, 2])
      await server('put', 'customer', { code: 900000 + code, name: `AAA ${code}`, erloschen: 0 })
    const added = rows(page).filter({ hasText: 'AAA' })
    await expect(added).toHaveCount(2)

    const touch = async (type: 'touchStart' | 'touchEnd', points: { x: number; y: number }[]) =>
      session.send('Input.dispatchTouchEvent', { type, touchPoints: points })
    const session = await page.context().newCDPSession(page)
    const box = (await added.first().boundingBox())!
    const selectBoth = async () => {
      await touch('touchStart', [{ x: box.x + 150, y: box.y + 20 }])
      await expect(selected(page)).toHaveCount(1)
      await touch('touchEnd', [])
      await added.last().tap()
      await expect(selected(page)).toHaveCount(2)
    }
    await selectBoth()
    await page.goBack()
    await expect(selected(page)).toHaveCount(0)
    await selectBoth()

    await page.getByRole('button', { name: 'Optionen' }).click()
    await page.getByRole('menuitem', { name: 'Löschen' }).click()
    await expect(page.getByRole('dialog')).toContainText('2 Einträge')
    await page.getByRole('dialog').getByRole('button', { name: 'Löschen' }).click()
    await expect(added).toHaveCount(0)
  })
})
