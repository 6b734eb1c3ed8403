import type { Locator, Page } from '@playwright/test'
import { expect } from './support.ts'

/** The values of fields that do not accept any text or record, by label. Null skips the field. */
export type Entries = Record<string, string | null>

/** Fills every field of a form like a user, tab by tab, including the fields that appear meanwhile. */
export async function fillForm(form: Locator, entries: Entries = {}) {
  await form.locator(untouched).first().waitFor()
  for (const name of await tabsOf(form)) {
    if (name && !(await tabOf(form, name).count())) continue
    await openTab(form, name)
    await fillFields(form.getByRole('tabpanel'), entries)
  }
}

/** Empties every optional field of a form, except the given ones. */
export async function emptyForm(form: Locator, kept: string[] = []) {
  const page = form.page()
  for (const name of await tabsOf(form)) {
    if (name && !(await tabOf(form, name).count())) continue
    await openTab(form, name)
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
      // Deletes the year, the month and the day of a date.
      for (let section = 0; section < 3; section++) await page.keyboard.press('Backspace')
    }
  }
}

/** The content of a form on these tabs. */
export async function readForm(form: Locator, tabs: string[]) {
  const shown: string[] = []
  for (const name of tabs) {
    await openTab(form, name)
    const panel = form.getByRole('tabpanel')
    await openSections(panel)
    shown.push(await panel.ariaSnapshot())
  }
  // Ignores whether a field is disabled. Disabled fields also show their links directly.
  return (
    shown
      .join('\n')
      .replaceAll(' [disabled]', '')
      // The toolbar of an editor depends on its width, and only stored records have a history.
      .replaceAll(/( *)- toolbar .*\n(\1 {2}.*\n)+/g, '')
      .replaceAll(/\n *- complementary[^]*?(?=\n- tabpanel|$)/g, '')
      .replaceAll(/\n *- link .*\n *- \/url: .*/g, '')
  )
}

/** Saves the form and returns the id of its record. */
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

/**
 * The enabled tabs, except the history, which contains the changes of the test itself. A form with a single tab has no
 * tab bar, so its tab has no name.
 */
export async function tabsOf(form: Locator) {
  const tabs = form.getByRole('tablist').first().getByRole('tab', { disabled: false })
  const names = await tabs.filter({ hasNotText: /^(Historie|History)$/ }).allTextContents()
  return names.length ? names : ['']
}

const tabOf = (form: Locator, name: string) => form.getByRole('tab', { name, disabled: false })

/** Also takes the focus off the last field, which shows more buttons while it has it. */
const openTab = (form: Locator, name: string) => (name ? tabOf(form, name) : form.getByRole('heading').first()).click()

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
  // Selects the first section of a date, independent of the clicked position.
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
  // If the only option is already selected, there is no other one.
  if (entry || (await wanted.count())) await wanted.first().click()
  // A picker for several values stays open.
  if (await picker.isVisible()) await page.keyboard.press('Escape')
  await picker.waitFor({ state: 'detached' })
}

/** Dates and times show their sections only while they are focused. */
async function fittingText(control: Locator, anyText: string) {
  const value = await control.evaluate((element) => (element as HTMLInputElement).value ?? '')
  if (/^..\...\.....$/.test(value)) return `1703${new Date().getFullYear() + 1}`
  if (/^..:..$/.test(value)) return '1430'
  return (await control.getAttribute('inputmode')) ? '12' : anyText
}

const labelOf = (control: Locator) =>
  control.evaluate((element) => {
    const id = element.getAttribute('aria-labelledby')?.split(' ')[0]
    const label = id ? document.getElementById(id) : (element as HTMLInputElement).labels?.[0]
    return (label?.textContent ?? '').replace('*', '').trim()
  })
