import { readFile } from 'node:fs/promises'
import { createRequire } from 'node:module'
import { type Browser, type BrowserContext, test as base, expect, type Page } from '@playwright/test'
import type { Sandbox } from '../sandbox/sandbox.ts'
import { md5 } from '../sandbox/sessions.ts'
import { sessionUserOf } from '../src/app/login/sessionUser.ts'
import { startServer } from './server.ts'

type Control = Sandbox['controls']

interface Fixtures {
  /** Controls the server during a test: `await server('lock', 'KUNDE', '9')`. */
  server: <N extends keyof Control>(name: N, ...args: Parameters<Control[N]>) => Promise<void>
  /** Expected messages on the console. Any other error fails the test. */
  expectedErrors: RegExp[]
}

/** The tests of a worker use the same port, because the browser keeps compiled scripts by their address. */
let port = 0

/**
 * Leaves nothing in the browser that could affect the next test. Pages that stayed open would send requests to its
 * server.
 */
async function leave(browser: Browser, context: BrowserContext) {
  const others = browser.contexts().filter((other) => other !== context)
  await Promise.all(others.map((other) => other.close()))
  // A page that is closing needs nothing.
  await Promise.all(
    context.pages().map((page) =>
      page
        .removeAllListeners('dialog')
        .goto('about:blank')
        .catch(() => {}),
    ),
  )
  await context.setOffline(false)
  await context.clearPermissions()
}

/**
 * Every test has its own server with new records, and fails if the page logs an error. With BASE_URL the tests use a
 * running server, for example that of `npm run dev`.
 */
export const test = base.extend<Fixtures & { own: { origin: string } }, { firstPage: void }>({
  // The first page of a browser and of a server loads slowly. Here it is not subject to the time limits of a test.
  firstPage: [
    async ({ browser }, use) => {
      const server = await startServer()
      const page = await browser.newPage({ baseURL: server.origin })
      await signIn(page)
      await page.getByRole('row').nth(1).waitFor()
      await page.close()
      server.close()
      await use()
    },
    { scope: 'worker', auto: true, timeout: 120_000 },
  ],
  // biome-ignore lint/correctness/noEmptyPattern: the test runner reads the names of fixtures from this pattern
  own: async ({}, use) => {
    const running = process.env.BASE_URL
    if (running) return use({ origin: running })
    const server = await startServer(undefined, port)
    port = Number(new URL(server.origin).port)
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
  context: async ({ browser, context, expectedErrors }, use) => {
    // What waits for an idle browser then waits only for a timer: while many tests run, browsers are hardly ever idle.
    await context.addInitScript(() => Object.assign(window, { requestIdleCallback: undefined }))
    const errors: string[] = []
    const note = (text: string) => {
      if (!expectedErrors.some((expected) => expected.test(text))) errors.push(text)
    }
    context.on('console', (message) => message.type() === 'error' && note(message.text()))
    context.on('weberror', (error) => note(String(error.error())))
    await use(context)
    expect(errors).toEqual([])
    await leave(browser, context)
  },
})
export { expect }

const DEMO = 'demo@musterwerk.example'

/** Whether nothing covers the middle of an element. Tapping it would not tell, because that first scrolls the page. */
export const isInSight = (element: Element) => {
  const { x, y, width, height } = element.getBoundingClientRect()
  return element.contains(document.elementFromPoint(x + width / 2, y + height / 2))
}

/** The address of a list. Its forms open below it. */
export const listOf = (entity: string) => `/t-1/more/entity/${entity}`

/** Sets deployment settings in the host page, as an installer does. */
export async function install(context: BrowserContext, settings: Record<string, string>) {
  // Chromium requires this permission for requests to localhost, because the modified page does not come from there.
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

/**
 * Opens a page as a signed-in user, by default as the demo user on the list of customers. A new browser gets the stored
 * session, which saves the time for the sign-in page.
 */
export async function signIn(page: Page, user?: string, path = listOf('customer')) {
  const isNewBrowser = page.url() === 'about:blank' && page.context().pages().length === 1
  if (!isNewBrowser) return signInByHand(page, user, path)
  await storeSession(page, user)
  await page.goto(path)
  await page.locator('#tnw-root').waitFor({ state: 'attached' })
}

/** Opens a page and signs in like a user. */
export async function signInByHand(page: Page, user = DEMO, path = listOf('customer')) {
  await page.goto(path)
  await page.getByLabel(/E-Mail/).fill(user)
  await page.getByLabel(/Passwort|Password/).fill('demo')
  await page.getByRole('button', { name: /Anmelden|Login|Sign in/ }).click()
  await page.waitForURL(/\/t-\d+\//)
}

/**
 * Signs in without opening a page, for tests that then open their own. A new browser reads the session from the
 * database, which is created here before the program opens it.
 */
export async function storeSession(page: Page, username = DEMO) {
  const data = { username, passwordHash: md5('demo'), mfaCode: null }
  const response = await page.request.post('/api/Auth/login', { data })
  const user = sessionUserOf(await response.json(), new URL(response.url()).origin)
  await page.addInitScript((user) => {
    // Frames and empty pages have no storage.
    if (window !== top || origin === 'null') return
    const opening = indexedDB.open('tarnwellv2', 1)
    opening.onupgradeneeded = () => {
      const [local] = ['local', 'documents', 'checkpoints'].map((name) => opening.result.createObjectStore(name))
      local!.put({ user }, 'usermeta')
    }
    opening.onsuccess = () => opening.result.close()
  }, user)
}

/** Waits for the last tools of the header, which load after the page. */
export const headerIsWhole = (page: Page) =>
  expect(page.getByRole('navigation', { name: 'Eigene Navigationsleiste' })).toBeVisible()

/** The user's button in the header of every page. */
export const userButton = (page: Page) => page.getByRole('button', { name: /^Profil/ })

export async function signOut(page: Page) {
  await userButton(page).click()
  await page.getByRole('button', { name: 'Abmelden' }).click()
}

/**
 * Waits for the next request with this operation and returns its content. Call it before the action and await it
 * afterwards.
 */
export async function sentBy(page: Page, operation: string) {
  const request = await page.waitForRequest((request) => !!request.postData()?.includes(`${operation}(`))
  return [request.postDataJSON()].flat().find(({ query }) => query.includes(`${operation}(`)).variables
}

/** Puts HTML on the clipboard as another program does, and pastes it. */
export async function paste(page: Page, html: string) {
  await page.evaluate((html) => {
    const give = (event: ClipboardEvent) => {
      event.preventDefault()
      event.stopImmediatePropagation()
      event.clipboardData!.setData('text/html', html)
    }
    window.addEventListener('copy', give, { capture: true, once: true })
  }, html)
  await page.keyboard.press('Control+c')
  await page.keyboard.press('Control+v')
}

/** Taps with a finger on a laptop that also has a mouse. `tap()` needs a page that knows only fingers. */
export async function tapBesideMouse(page: Page, x: number, y: number) {
  const finger = await page.context().newCDPSession(page)
  await finger.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [{ x, y }] })
  await finger.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
}

/** Waits for the warning about a colleague's change, and as long as a click is no answer to it yet. */
export async function noticeChange(page: Page) {
  await expect(page.getByText('Dieser Datensatz wurde gerade von jemand anderem geändert')).toBeVisible({
    timeout: 15_000,
  })
  await page.waitForTimeout(1000)
}

/** Whether the browser would ask before a reload. */
export const isHeld = (page: Page) =>
  page.evaluate(() => !window.dispatchEvent(new Event('beforeunload', { cancelable: true })))

/**
 * Returns accessibility problems. The given colours are paler than the usual minimum of 4.5 : 1, so only text with less
 * contrast than the palest of them counts.
 */
export async function findings(page: Page) {
  // Animations that follow the scroll position never end.
  await page.evaluate(() => {
    const animations = document.getAnimations().filter(({ timeline }) => timeline === document.timeline)
    return Promise.allSettled(animations.map(({ finished }) => finished))
  })
  // Uses `evaluate`, because the content security policy forbids additional scripts.
  await page.evaluate(await readFile(createRequire(import.meta.url).resolve('axe-core'), 'utf8'))
  return page.evaluate(async () => {
    // A variable, because the types of `run` lack `checks`.
    const options = {
      // A menu over the page is outside its landmarks.
      rules: { region: { enabled: false } },
      checks: {
        'color-contrast': { options: { contrastRatio: { normal: { expected: 2.3 }, large: { expected: 2.3 } } } },
      },
    }
    const { violations } = await (window as unknown as { axe: typeof import('axe-core') }).axe.run(document, options)
    return violations.map(({ id, nodes }) => `${id}: ${nodes.map(({ html }) => html).join(' ')}`)
  })
}

/** The visible controls that react to a tap on less than 3rem in height, or in width. */
export const smallTargets = (page: Page, side: 'height' | 'width' = 'height') =>
  page.evaluate((side) => {
    const needed = 3 * Number.parseFloat(getComputedStyle(document.documentElement).fontSize)
    const controls = document.querySelectorAll<HTMLElement>('a[href], button:enabled, [role=tab]')
    return [...controls].flatMap((control) => {
      const { x, y, width, height } = control.getBoundingClientRect()
      const middle = { x: x + width / 2, y: y + height / 2 }
      const isHit = (by: number) => {
        const [right, down] = side === 'width' ? [by, 0] : [0, by]
        return control.contains(document.elementFromPoint(middle.x + right, middle.y + down))
      }
      // Controls at the edge of a scrolling area are partly covered.
      if (!isHit(0) || middle.y < needed / 2 || middle.y > innerHeight - needed * 2.5) return []
      const reach = (way: 1 | -1) => {
        let by = 0
        while (by < needed && isHit((by + 1) * way)) by++
        return by
      }
      const hit = reach(1) + reach(-1) + 1
      return hit < needed - 2 ? `${control.ariaLabel || control.innerText || control.title}: ${hit} px` : []
    })
  }, side)

interface Shifted {
  currentRect: DOMRect
  previousRect: DOMRect
}

/** How far parts of the page have moved down since it was opened, in pixels; negative: up. Not counted after input. */
export const shifts = (page: Page) =>
  page.evaluate(
    () =>
      new Promise<number[]>((resolve) => {
        const distances: number[] = []
        new PerformanceObserver((list) => {
          const sources = (list.getEntries() as (PerformanceEntry & { sources: Shifted[] })[]).flatMap((e) => e.sources)
          // A part that was out of sight has no previous place.
          const moved = sources.filter(({ previousRect }) => previousRect.height)
          distances.push(...moved.map(({ currentRect, previousRect }) => currentRect.y - previousRect.y))
        }).observe({ type: 'layout-shift', buffered: true })
        setTimeout(() => resolve(distances), 200)
      }),
  )
