import { readFile } from 'node:fs/promises'
import { createRequire } from 'node:module'
import { type BrowserContext, test as base, expect, type Page } from '@playwright/test'
import type { Sandbox } from '../sandbox/sandbox.ts'
import { startServer } from './server.ts'

type Control = Sandbox['controls']

interface Fixtures {
  /** Changes the server while a test runs: `await server('lock', 'KUNDE', '9')`. */
  server: <N extends keyof Control>(name: N, ...args: Parameters<Control[N]>) => Promise<void>
  /** Messages that this test expects on the console; any other error fails it. */
  expectedErrors: RegExp[]
}

/**
 * Every test has a server of its own with fresh records, and fails when the page writes an error to the console.
 * With BASE_URL the tests run against a server that is already there, for example `npm run dev`.
 */
export const test = base.extend<Fixtures & { own: { origin: string } }>({
  // biome-ignore lint/correctness/noEmptyPattern: the runner reads the fixtures from this pattern
  own: async ({}, use) => {
    const running = process.env.BASE_URL
    if (running) return use({ origin: running })
    const server = await startServer()
    await use(server)
    server.close()
  },
  baseURL: async ({ own }, use) => use(own.origin),
  server: async ({ own }, use) => {
    await use(async (name, ...args) => {
      const answer = await fetch(`${own.origin}/sandbox/${name}`, { method: 'POST', body: JSON.stringify(args) })
      expect(answer.ok, `sandbox control ${name}`).toBe(true)
    })
  },
  expectedErrors: [[], { option: true }],
  context: async ({ context, expectedErrors }, use) => {
    // As on phones that cannot tell idle moments: no test waits behind the code of screens that it never opens.
    await context.addInitScript(() => Object.assign(window, { requestIdleCallback: undefined }))
    const errors: string[] = []
    const note = (text: string) => {
      if (!expectedErrors.some((expected) => expected.test(text))) errors.push(text)
    }
    context.on('console', (message) => message.type() === 'error' && note(message.text()))
    context.on('weberror', (error) => note(String(error.error())))
    await use(context)
    expect(errors).toEqual([])
  },
})
export { expect }

/** The address of a list, and of the forms below it. */
export const listOf = (entity: string) => `/t-1/more/entity/${entity}`

/** Sets what an installer would write into the host page. */
export async function install(context: BrowserContext, settings: Record<string, string>) {
  // A page that does not come from the server itself may otherwise not speak to it.
  await context.grantPermissions(['local-network-access'])
  await context.route(/\/[^.]*$/, async (route) => {
    if (route.request().resourceType() !== 'document') return route.fallback()
    const response = await route.fetch()
    const html = (await response.text()).replace(/"(\w+)": "[^"]*"/g, (line, name: string) =>
      name in settings ? `"${name}": "${settings[name]}"` : line,
    )
    await route.fulfill({ response, body: html })
  })
}

/** Opens the page and signs in as the demo user, or as another one of the sandbox; most tests begin with the customers. */
export async function signIn(page: Page, user = 'demo@musterwerk.example', path = listOf('customer')) {
  await page.goto(path)
  await page.getByLabel(/E-Mail/).fill(user)
  await page.getByLabel(/Passwort|Password/).fill('demo')
  await page.getByRole('button', { name: /Anmelden|Login|Sign in/ }).click()
  await page.waitForURL(/\/t-\d+\//)
}

/** The last tools of the header come when the page has settled. */
export const headerIsWhole = (page: Page) =>
  expect(page.getByRole('navigation', { name: 'Eigene Navigationsleiste' })).toBeVisible()

/** Stands in the header of every page of a signed-in user. */
export const userButton = (page: Page) => page.getByRole('button', { name: /^Profil/ })

export async function signOut(page: Page) {
  await userButton(page).click()
  await page.getByRole('button', { name: 'Abmelden' }).click()
}

/** What the page asks the server for next with this operation; call it before, await it after. */
export async function sentBy(page: Page, operation: string) {
  const request = await page.waitForRequest((request) => !!request.postData()?.includes(`${operation}(`))
  return [request.postDataJSON()].flat().find(({ query }) => query.includes(`${operation}(`)).variables
}

/** Whether the browser would ask before it loads the page again. */
export const isHeld = (page: Page) =>
  page.evaluate(() => !window.dispatchEvent(new Event('beforeunload', { cancelable: true })))

/** What a screen reader or the keyboard would stumble over; the contrast of the colours is decided. */
export async function findings(page: Page) {
  await page.evaluate(() => Promise.allSettled(document.getAnimations().map(({ finished }) => finished)))
  // Evaluated, because the page's policy forbids scripts that are put into it.
  await page.evaluate(await readFile(createRequire(import.meta.url).resolve('axe-core'), 'utf8'))
  return page.evaluate(async () => {
    const { violations } = await (window as unknown as { axe: typeof import('axe-core') }).axe.run(document, {
      rules: {
        'color-contrast': { enabled: false },
        // A menu over the page belongs to no region of it.
        region: { enabled: false },
        // The page has four sizes of its own in place of the browser's zoom.
        'meta-viewport': { enabled: false },
      },
    })
    return violations.map(({ id, nodes }) => `${id}: ${nodes.map(({ html }) => html).join(' ')}`)
  })
}
