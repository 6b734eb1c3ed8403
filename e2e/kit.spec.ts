/*
 * Tests a page of sample controls in a real browser. One server for that page starts before the
 * tests and is closed after them, and open loads the page anew in every test, so no test depends
 * on what another one left on it. The tests drive the controls with mouse, keyboard and inserted
 * text, and check accessibility, the question about unsaved changes, speed, typed dates, focus and
 * resizing. Names are looked up in German because they are the labels on the page.
 */
import type { Page } from '@playwright/test'
import { serveSpecimen } from './specimen.ts'
import { expect, findings, test } from './support.ts'

let specimen: Awaited<ReturnType<typeof serveSpecimen>>

// This mode runs the tests of the file in order in one worker, even where the configuration runs
// tests in parallel. The specimen is then started once for all of them, and again only if a
// failure makes Playwright replace the worker.
test.describe.configure({ mode: 'default' })
test.beforeAll(async () => {
  specimen = await serveSpecimen()
})
test.afterAll(() => specimen.close())

const open = async (page: Page) => {
  await page.goto(specimen.address)
  await page.getByRole('heading', { name: 'Bausteine' }).waitFor()
}
/**
 * Without exact, a name also matches as a part of a longer one and in any case, so a short name
 * such as "Menü" could find several buttons.
 */
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })

for (const colorScheme of ['light', 'dark'] as const)
  test(`every control is accessible in the ${colorScheme} theme`, async ({ page }) => {
    await page.emulateMedia({ colorScheme })
    await open(page)
    // Proves that the emulated scheme has reached the page. Otherwise both runs could inspect the
    // same theme and still pass.
    await expect(page.locator('html')).toHaveAttribute('data-theme', colorScheme)
    expect(await findings(page)).toEqual([])
    for (const name of ['Rückfrage', 'Text ändern', 'Blatt', 'Menü', 'Formular öffnen']) {
      await button(page, name).click()
      expect(await findings(page), name).toEqual([])
      await page.keyboard.press('Escape')
      // The next control can only be clicked once the overlay of this one has gone, so the loop
      // waits for that after Escape.
      await expect(page.getByRole('presentation')).toHaveCount(0)
    }
  })

test('the browser asks before a changed form is lost, however the user leaves', async ({ page }) => {
  await open(page)
  const name = page.getByRole('textbox', { name: 'Name', exact: true })
  const question = page.getByRole('dialog', { name: 'Nicht gespeicherte Änderungen' })
  const link = page.getByRole('link', { name: 'Woanders hin' })
  await button(page, 'Formular öffnen').click()
  await link.click()
  await expect(name, 'no question without a change').toHaveCount(0)

  await button(page, 'Formular öffnen').click()
  await name.fill('Müller')
  const ways = {
    // Goes back from inside the page, because page.goBack waits for a navigation, and here the
    // question holds it up.
    back: () => page.evaluate(() => history.back()),
    close: () => page.getByRole('dialog', { name: 'Kunde' }).getByTestId('closeIcon').click(),
    escape: () => page.keyboard.press('Escape'),
  }
  // Each way has to raise the question, and "Fortfahren" has to lead back to the form with
  // "Müller" still in it. That is why the next way can start from the same form.
  for (const leave of Object.values(ways)) {
    await leave()
    await question.getByRole('button', { name: 'Fortfahren' }).click()
    await expect(question).toHaveCount(0)
    await expect(name).toHaveValue('Müller')
  }
  // Listening starts before the page is closed, so the dialog cannot be missed. With
  // runBeforeUnload, close does not wait for the page to go, and the browser's dialog has to be
  // accepted for that.
  const unload = page.waitForEvent('dialog')
  const closing = page.close({ runBeforeUnload: true })
  expect((await unload).type()).toBe('beforeunload')
  await (await unload).accept()
  await closing
})

test('the page responds quickly', async ({ page }) => {
  await open(page)
  // Takes the best of several runs, because other tests may slow down the machine.
  const best = async (measure: () => Promise<number>) => {
    const times = []
    for (let run = 0; run < 7; run++) times.push(await measure())
    return Math.min(...times)
  }
  /** Measures the time from the click to the finished layout. */
  const opening = (name: string, what: string) => async () => {
    // The click and the clock both run inside the page, so the time that messages between test and
    // browser take is not counted.
    const time = await button(page, name).evaluate((element, selector) => {
      const start = performance.now()
      ;(element as HTMLElement).click()
      return new Promise<number>((resolve) => {
        // Looks again in microtasks, which run before the browser gets to timers or the next
        // frame. This adds no waiting time to the result, but it requires that the control opens
        // without a timer or frame, since neither gets its turn while the loop runs.
        const look = () => {
          const opened = document.querySelector(selector)
          // Reading the height forces the browser to compute the layout, so the measured time
          // includes it.
          if (opened?.getBoundingClientRect().height) resolve(performance.now() - start)
          else queueMicrotask(look)
        }
        queueMicrotask(look)
      })
    }, what)
    await page.keyboard.press('Escape')
    // If the old element were still there, the next run would find it at once and report a time
    // near zero.
    await expect(page.locator(what)).toHaveCount(0)
    return time
  }
  const figures = {
    fields: await best(async () => {
      await button(page, '200 Felder zeichnen').click()
      return Number(await page.locator('output').last().textContent())
    }),
    menu: await best(opening('Menü', '[role=menu]')),
    dialog: await best(opening('Hinweis', '[role=dialog]')),
  }
  expect(figures.fields).toBeLessThan(20)
  expect(figures.menu).toBeLessThan(50)
  expect(figures.dialog).toBeLessThan(50)
})

test('dates can be typed section by section, with a keyboard and on a touch screen', async ({ page }) => {
  await open(page)
  const fields = page.getByRole('region', { name: 'Datum, Zeit, Zahl' })
  const date = fields.getByRole('textbox', { name: 'Datum' }).first()
  const selected = () =>
    date.evaluate((input: HTMLInputElement) => input.value.slice(input.selectionStart ?? 0, input.selectionEnd ?? 0))
  await fields.getByRole('textbox', { name: 'Uhrzeit' }).first().focus()
  await page.keyboard.press('Shift+Tab')
  expect(await selected(), 'the whole day is selected').toBe('15')
  // The full stop ends the day after one digit: "7." turns 15 into 07 and moves the selection on
  // to the month.
  await page.keyboard.type('7.')
  expect([await date.inputValue(), await selected()]).toEqual(['07.03.2024', '03'])
  // Touch keyboards fire no key events, only input events.
  for (const digit of '11') await page.keyboard.insertText(digit)
  // Two digits fill the month, so 11 needs no full stop before the year is selected.
  expect([await date.inputValue(), await selected()]).toEqual(['07.11.2024', '2024'])
  const box = (await date.boundingBox())!
  await page.mouse.click(box.x + 16, box.y + box.height - 12)
  expect(await selected(), 'a click selects the section under it').toBe('07')
  await expect(page.getByRole('gridcell', { name: '7', exact: true }).first()).toBeVisible()
  await page.keyboard.press('Enter')
  await expect(page.getByRole('dialog'), 'Enter closes the calendar').toHaveCount(0)
  await expect(date).toBeFocused()
  await page.mouse.click(box.x + 16, box.y + box.height - 12)
  await expect(page.getByRole('dialog')).toBeVisible()
  await page.keyboard.press('Tab')
  await expect(page.getByRole('dialog'), 'Tab closes the calendar').toHaveCount(0)
  await expect(fields.getByRole('textbox', { name: 'Uhrzeit' }).first()).toBeFocused()
  await page.getByText('Privatadresse').click()
  await expect(page.getByRole('radio', { name: 'Privatadresse' }), 'a click while text is selected').toBeChecked()
})

test('a calendar in a dialog handles the keyboard and returns the focus', async ({ page }) => {
  await open(page)
  await button(page, 'Termin verschieben').click()
  const day = page.getByRole('textbox', { name: 'Neuer Tag', exact: true })
  await day.press('Enter')
  await expect(page.getByRole('gridcell', { name: '15' })).toBeFocused()
  // One row down in the calendar is one week later: 15 + 7 = 22, the day that Enter then puts into
  // the field.
  await page.keyboard.press('ArrowDown')
  await page.keyboard.press('Enter')
  await expect(day).toBeFocused()
  await expect(day).toHaveValue('22.03.2024')
  await day.press('Enter')
  await expect(page.getByRole('gridcell', { name: '22' })).toBeFocused()
  await page.keyboard.press('Escape')
  await expect(day, 'Escape closes the calendar and not the dialog').toBeFocused()
})

test('an area can be resized by dragging its edge or with the arrow keys', async ({ page }) => {
  await open(page)
  const edge = page.getByRole('separator', { name: 'Größe ändern' })
  const tree = page.getByRole('tree', { name: 'Kategorien' })
  const width = async () => Math.round((await tree.boundingBox())!.width)
  await edge.scrollIntoViewIfNeeded()
  const { x, y, height } = (await edge.boundingBox())!
  const start = await width()
  await page.mouse.move(x + 4, y + height / 2)
  await page.mouse.down()
  // The pointer moves from x + 4 to x + 44, so the area must grow by 40. One press of the left
  // arrow then takes off 16, which leaves start + 24.
  await page.mouse.move(x + 44, y + height / 2, { steps: 4 })
  await page.mouse.up()
  expect(await width()).toBe(start + 40)
  await edge.press('ArrowLeft')
  expect(await width()).toBe(start + 24)
  // Twenty more presses would take off another 320 pixels, so the width has to stop at its lower
  // limit.
  for (let i = 0; i < 20; i++) await edge.press('ArrowLeft')
  expect(await width(), 'never narrower than allowed').toBe(160)
})
