import type { Locator, Page } from '@playwright/test'
import { expect } from './support.ts'

/** What is typed or picked where any text or the next item will not do, by the label of the field; null leaves it alone. */
export type Entries = Record<string, string | null>

/** Fills every field of a form as a person does, tab by tab, also the fields that appear on the way. */
export async function fillForm(form: Locator, entries: Entries = {}) {
  await form.locator(untouched).first().waitFor()
  for (const name of await tabsOf(form)) {
    const tab = form.getByRole('tab', { name, disabled: false })
    if (!(await tab.count())) continue
    await tab.click()
    await fillFields(form.getByRole('tabpanel'), entries)
  }
}

/** Empties every field of a form that need not be filled, but for those that are to be kept. */
export async function emptyForm(form: Locator, kept: string[] = []) {
  const page = form.page()
  for (const name of await tabsOf(form)) {
    const tab = form.getByRole('tab', { name, disabled: false })
    if (!(await tab.count())) continue
    await tab.click()
    const panel = form.getByRole('tabpanel')
    await openSections(panel)
    const next = panel.locator(untouched)
    while (await next.count()) {
      const label = await labelOf(next.first())
      const isKept = kept.some((one) => label.startsWith(one)) || (await next.first().getAttribute('aria-required'))
      const control = (await next.first().elementHandle())!
      await control.evaluate((element) => element.setAttribute('data-filled', ''))
      if (isKept) continue
      const type = await control.getAttribute('type')
      if (type === 'radio') continue
      if (type === 'checkbox') {
        await control.uncheck()
        continue
      }
      await control.focus()
      await page.keyboard.press('End')
      await page.keyboard.press('ControlOrMeta+a')
      // A date loses its year, its month and its day.
      for (let section = 0; section < 3; section++) await page.keyboard.press('Backspace')
    }
  }
}

/** All that a form shows on these tabs. */
export async function readForm(form: Locator, tabs: string[]) {
  const shown: string[] = []
  for (const name of tabs) {
    await form.getByRole('tab', { name }).click()
    const panel = form.getByRole('tabpanel')
    await openSections(panel)
    shown.push(await panel.ariaSnapshot())
  }
  // What can no longer be changed is still there, and shows its links at once.
  return (
    shown
      .join('\n')
      .replaceAll(' [disabled]', '')
      // The tools of a text follow the room there is, and only a stored record has its history beside it.
      .replaceAll(/( *)- toolbar .*\n(\1 {2}.*\n)+/g, '')
      .replaceAll(/\n *- complementary[^]*?(?=\n- tabpanel|$)/g, '')
      .replaceAll(/\n *- link .*\n *- \/url: .*/g, '')
  )
}

/** Saves the form, and answers the id of its record. */
export async function saveForm(page: Page) {
  const [response] = await Promise.all([
    page.waitForResponse((response) => /\bupsert\w+\(/.test(response.request().postData() ?? '')),
    page.getByRole('button', { name: /^(Speichern|Save)$/ }).click(),
  ])
  const answers: { data: Record<string, { id: string | number }> }[] = [await response.json()].flat()
  const saved = answers.flatMap(({ data }) => Object.entries(data)).find(([name]) => name.startsWith('upsert'))
  await expect(page.getByRole('dialog')).toHaveCount(0)
  return saved![1].id
}

/** Those that can be chosen now, but for the history, which tells of the filling itself. */
export const tabsOf = (form: Locator) =>
  form
    .getByRole('tablist')
    .first()
    .getByRole('tab', { disabled: false })
    .filter({ hasNotText: /^(Historie|History)$/ })
    .allTextContents()

const controls = [
  'input',
  'textarea',
  '[contenteditable=true]',
  'button[aria-haspopup=dialog][aria-labelledby$="-value"]',
]
const untouched = controls
  .map((control) => `${control}:visible:enabled:not([readonly], [data-filled], [role=row] *, [role=search] *)`)
  .join()

async function openSections(panel: Locator) {
  const closed = panel.locator('section > header > button[aria-expanded=false]')
  while (await closed.count()) await closed.first().click()
}

async function fillFields(panel: Locator, entries: Entries) {
  await openSections(panel)
  const next = panel.locator(untouched)
  for (let count = 1; await next.count(); count++) {
    await next.first().evaluate((element, mark) => element.setAttribute('data-filled', mark), String(count))
    const control = panel.locator(`[data-filled="${count}"]`)
    const label = await labelOf(control)
    const entry = entries[label]
    if (entry !== null) await fill(control, entry, `${label} ${count}`)
  }
}

async function fill(control: Locator, entry: string | undefined, anyText: string) {
  const page = control.page()
  const type = await control.getAttribute('type')
  await control.click()
  if (type === 'checkbox' || type === 'radio') return
  if (type === 'button') return pick(page, entry)
  // A date begins with its day wherever it was clicked.
  await page.keyboard.press('Home')
  await page.keyboard.press('ControlOrMeta+a')
  await page.keyboard.type(entry ?? (await fittingText(control, anyText)))
  await page.keyboard.press('Tab')
}

async function pick(page: Page, entry?: string) {
  const picker = page.locator('.MuiPopover-root, .MuiDialog-root').last()
  if (entry) await page.keyboard.type(entry)
  const branch = picker.locator('[role=treeitem][aria-expanded=false]').first()
  await picker.getByRole('option').or(picker.getByRole('treeitem')).first().waitFor()
  if (await branch.count()) await branch.press('ArrowRight')
  const others = picker.locator(
    '[role=option]:not([aria-selected=true], [aria-disabled=true]), [role=treeitem]:not([aria-expanded])',
  )
  const wanted = others.filter({ hasText: entry })
  // A list of one item that is chosen already has no other.
  if (entry || (await wanted.count())) await wanted.first().click()
  // Where several can be chosen the picker stays.
  if (await picker.isVisible()) await page.keyboard.press('Escape')
  await picker.waitFor({ state: 'detached' })
}

/** Dates and times show their sections as soon as somebody is in them. */
async function fittingText(control: Locator, anyText: string) {
  const value = await control.evaluate((element) => (element as HTMLInputElement).value ?? '')
  if (/^..\...\.....$/.test(value)) return '17032027'
  if (/^..:..$/.test(value)) return '1430'
  return (await control.getAttribute('inputmode')) ? '12' : anyText
}

const labelOf = (control: Locator) =>
  control.evaluate((element) => {
    const id = element.getAttribute('aria-labelledby')?.split(' ')[0]
    const label = id ? document.getElementById(id) : (element as HTMLInputElement).labels?.[0]
    return (label?.textContent ?? '').replace('*', '').trim()
  })
