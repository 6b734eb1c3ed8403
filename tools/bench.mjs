// Measures what people feel: the built page in a real browser, the sandbox server in a process of its own.
// A new figure is one more entry of `figures`. They run in this order, each on the page that the one before has left.
import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { readdir, readFile } from 'node:fs/promises'
import { join } from 'node:path'
import { gzipSync } from 'node:zlib'
import { chromium } from '@playwright/test'

const figures = [
  {
    name: 'First rows after the click on a list of 100,000 records with 20 columns',
    unit: 'ms',
    budget: 300,
    measure: ({ page }) =>
      medianOf(5, async () => {
        await page.getByRole('link', { name: 'Lieferanten' }).click()
        await page.waitForURL(/suppliers/)
        await page.reload()
        await page.locator('[data-index] [role=gridcell]').first().waitFor()
        return page.evaluate(clickToRows, 'Kunden')
      }),
  },
  {
    name: 'Waiting for the next rows while the wheel turns at 1,000 px/s',
    unit: 'ms',
    budget: 1,
    measure: async ({ page }) => {
      const waited = page.evaluate(timeWithoutRows, 6000)
      await page.mouse.move(700, 500)
      for (let turn = 0; turn < 60; turn++) {
        await page.mouse.wheel(0, 100)
        await page.waitForTimeout(95)
      }
      return waited
    },
  },
  {
    name: 'Another sort: from the answer to its first rows',
    unit: 'ms',
    budget: 100,
    measure: ({ page }) => medianOf(3, (run) => page.evaluate(answerToRows, ['Ort', 'PLZ', 'Straße'][run])),
  },
  {
    name: 'Memory for 10,000 loaded rows',
    unit: 'MB',
    budget: 60,
    measure: async ({ page, heap }) => {
      const before = await heap()
      await page.evaluate(loadRows, 10_000)
      return (await heap()) - before
    },
  },
  {
    name: 'Script for one more page when 10,000 rows are loaded',
    unit: 'ms',
    budget: 10,
    measure: ({ page, scriptTime }) =>
      medianOf(5, async () => {
        // close enough to the end to ask for the next page, too far to see it
        await page.evaluate(scrollNearEnd, 25)
        const before = await scriptTime()
        await page.evaluate(nextPage)
        return (await scriptTime()) - before
      }),
  },
  {
    name: 'Longest frame while 10,000 rows scroll at 4,000 px/s',
    unit: 'ms',
    budget: 50,
    measure: ({ page }) => medianOf(3, () => page.evaluate(longestFrame, { speed: 4000, seconds: 5 })),
  },
  {
    name: 'From opening the address, signed in, to the frame',
    unit: 'ms',
    budget: 500,
    measure: ({ page }) => medianOf(7, () => timeUntil(page.context(), 'header nav')),
  },
  {
    name: 'From opening the address, signed in, to the first customers',
    unit: 'ms',
    budget: 1000,
    measure: ({ page }) => medianOf(7, () => timeUntil(page.context(), '[data-index] [role=gridcell]')),
  },
  {
    name: 'From opening the address to the sign-in page',
    unit: 'ms',
    budget: 300,
    measure: async ({ page }) => {
      const stranger = await page
        .context()
        .browser()
        .newContext({ baseURL: new URL(page.url()).origin })
      return medianOf(7, () => timeUntil(stranger, 'input[type=password]'))
    },
  },
  {
    name: 'Scripts of the sign-in page, compressed',
    unit: 'kB',
    budget: 250,
    measure: () => scriptSize('index', 'de'),
  },
  {
    name: 'Scripts of the signed-in frame, compressed',
    unit: 'kB',
    budget: 420,
    measure: () => scriptSize('index', 'de', 'AuthenticatedShell'),
  },
  {
    name: 'Hits of a picker after the last key',
    unit: 'ms',
    budget: 150,
    measure: async ({ page }) => {
      await page.goto('/t-1/customers/details/customer/1?openTab=erp')
      await page.getByRole('button', { name: 'Provisionär' }).click()
      await page.getByRole('option').first().waitFor()
      return medianOf(5, async (run) => {
        const name = ['ber', 'bus', 'köh', 'sch', 'mül'][run]
        await page.getByRole('combobox').fill(name.slice(0, -1))
        await page.waitForTimeout(500)
        await page.evaluate(watchKeyToHits)
        await page.keyboard.type(name.at(-1))
        return page.evaluate(() => window.hits)
      })
    },
  },
]

/** Opens the start page in a new tab and waits for something to be there. */
async function timeUntil(context, selector) {
  const tab = await context.newPage()
  await tab.addInitScript((wanted) => {
    const look = () => {
      if (document.querySelector(wanted)) window.seenAt ??= performance.now()
      else requestAnimationFrame(look)
    }
    look()
  }, selector)
  await tab.goto('/')
  const seenAt = await (await tab.waitForFunction(() => window.seenAt)).jsonValue()
  await tab.close()
  return seenAt
}

/** Of the built scripts with these names and all that they import at once. */
async function scriptSize(...names) {
  const folder = join(import.meta.dirname, '..', 'dist', 'assets')
  const files = (await readdir(folder)).filter((file) => file.endsWith('.js'))
  const wanted = new Set(names.map((name) => files.find((file) => file.replace(/-.{8}\.js$/, '') === name)))
  let size = 0
  for (const file of wanted) {
    const script = await readFile(join(folder, file), 'utf8')
    for (const [, imported] of script.matchAll(/(?:from|import)\s*["'`]\.\/([^"'`]+\.js)["'`]/g)) wanted.add(imported)
    size += gzipSync(script).length
  }
  return size / 1000
}

// What runs inside the page. Rows carry their place in the list in data-index; without cells they are still to come.

async function clickToRows(link) {
  const before = document.querySelector('[role=grid]')
  const start = performance.now()
  ;[...document.querySelectorAll('a')].find(({ textContent }) => textContent === link).click()
  const isThere = () => {
    const grid = document.querySelector('[role=grid]')
    return grid !== before && grid?.querySelector('[data-index] [role=gridcell]')
  }
  while (!isThere()) await new Promise(requestAnimationFrame)
  await new Promise((painted) => requestAnimationFrame(() => setTimeout(painted)))
  return performance.now() - start
}

async function timeWithoutRows(duration) {
  const grid = document.querySelector('[role=grid]').getBoundingClientRect()
  const end = performance.now() + duration
  let waited = 0
  let last = performance.now()
  while (last < end) {
    await new Promise(requestAnimationFrame)
    const now = performance.now()
    const isWaiting = [...document.querySelectorAll('[data-index]:not(:has([role=gridcell]))')].some(
      (row) => row.getBoundingClientRect().top < grid.bottom,
    )
    if (isWaiting) waited += now - last
    last = now
  }
  return waited
}

async function answerToRows(column) {
  const firstRow = () => document.querySelector('[data-index="0"]')?.textContent
  document.querySelector('[role=grid]').scrollTop = 0
  await new Promise((later) => setTimeout(later, 300))
  const before = firstRow()
  performance.clearResourceTimings()
  const asked = performance.now()
  const heading = [...document.querySelectorAll('[role=columnheader] button')].find((b) => b.textContent === column)
  heading.click()
  while (firstRow() === before) await new Promise(requestAnimationFrame)
  await new Promise((painted) => requestAnimationFrame(() => setTimeout(painted)))
  const answers = performance
    .getEntriesByType('resource')
    .filter(({ name, startTime }) => name.endsWith('/graphql') && startTime >= asked)
  return performance.now() - answers[0].responseEnd
}

async function loadRows(count) {
  const grid = document.querySelector('[role=grid]')
  while (Number(grid.ariaRowCount) < count) {
    grid.scrollTop = grid.scrollHeight
    await new Promise((later) => setTimeout(later, 20))
  }
}

async function scrollNearEnd(rows) {
  const grid = document.querySelector('[role=grid]')
  const height = document.querySelector('[data-index]').offsetHeight
  grid.scrollTop = grid.scrollHeight - grid.clientHeight - rows * height
  await new Promise((later) => setTimeout(later, 100))
}

/** Without looking again and again: that would be counted, too. */
async function nextPage() {
  await new Promise((arrived) => {
    const observer = new MutationObserver(arrived)
    observer.observe(document.querySelector('[role=grid]'), { attributeFilter: ['aria-rowcount'] })
  })
  await new Promise((later) => setTimeout(later, 100))
}

/** Leaves the answer in `window.hits`: the key comes later. */
function watchKeyToHits() {
  const isThere = (text) =>
    document.querySelector('[aria-busy=false] > [role=listbox] [role=option]')?.textContent.toLowerCase().includes(text)
  const typed = new Promise((done) => document.addEventListener('input', done, { once: true }))
  window.hits = typed.then(async ({ target }) => {
    const start = performance.now()
    do await new Promise(requestAnimationFrame)
    while (!isThere(target.value))
    return performance.now() - start
  })
}

async function longestFrame({ speed, seconds }) {
  const grid = document.querySelector('[role=grid]')
  grid.scrollTop = 0
  await new Promise((later) => setTimeout(later, 500))
  let last = await new Promise(requestAnimationFrame)
  const end = last + seconds * 1000
  let longest = 0
  while (last < end) {
    const now = await new Promise(requestAnimationFrame)
    longest = Math.max(longest, now - last)
    grid.scrollTop += ((now - last) / 1000) * speed
    last = now
  }
  return longest
}

async function medianOf(runs, measure) {
  const values = []
  for (let run = 0; run < runs; run++) values.push(await measure(run))
  return values.sort((a, b) => a - b)[Math.floor(runs / 2)]
}

/** Signs in and shows every column of the list, as a first visit does; that also warms everything up. */
async function prepare(page, origin) {
  await page.goto(origin)
  await page.getByRole('textbox').first().fill('demo@musterwerk.example')
  await page.locator('input[type=password]').fill('demo')
  await page.keyboard.press('Enter')
  await page.waitForURL(/\/t-\d+\//)
  await page.getByRole('link', { name: 'Kunden' }).click()
  await page.locator('[data-index] [role=gridcell]').first().waitFor({ timeout: 120_000 })
  await page.getByRole('button', { name: 'Spalten' }).click()
  const choice = page.locator('.MuiPopover-paper')
  const tickAll = async () => {
    const missing = choice.getByRole('checkbox', { checked: false })
    while (await missing.count()) await missing.first().check()
  }
  await tickAll()
  for (const group of ['ERP', 'Sonstiges']) {
    await choice.getByRole('button', { name: group }).click()
    await tickAll()
    await choice.getByRole('button', { name: 'Zurück' }).click()
  }
  await page.keyboard.press('Escape')
  await page.waitForTimeout(2500)
}

async function main() {
  const port = Number(process.env.PORT ?? 4879)
  const origin = `http://localhost:${port}`
  const vite = join(import.meta.dirname, '..', 'node_modules', '.bin', 'vite')
  const server = spawn(vite, ['preview', '--port', String(port), '--strictPort'], {
    env: { ...process.env, CUSTOMERS: '100000' },
    stdio: ['ignore', 'pipe', 'inherit'],
  })
  const browser = await chromium.launch({ executablePath: process.env.CHROMIUM ?? '/usr/bin/chromium' })
  try {
    const [code] = await Promise.race([once(server.stdout, 'data'), once(server, 'exit')])
    if (typeof code === 'number') throw new Error('The preview server did not start.')
    const context = await browser.newContext({
      baseURL: origin,
      viewport: { width: 1440, height: 900 },
      locale: 'de-DE',
    })
    const page = await context.newPage()
    const session = await page.context().newCDPSession(page)
    await session.send('Performance.enable')
    const metric = async (wanted) =>
      (await session.send('Performance.getMetrics')).metrics.find(({ name }) => name === wanted).value
    const tools = {
      page,
      scriptTime: async () => (await metric('ScriptDuration')) * 1000,
      heap: async () => {
        await session.send('HeapProfiler.collectGarbage')
        return (await metric('JSHeapUsedSize')) / 1e6
      },
    }
    await prepare(page, origin)
    const results = []
    for (const { name, unit, budget, measure } of figures) {
      const value = await measure(tools)
      results.push({
        figure: name,
        measured: `${value.toFixed(0)} ${unit}`,
        budget: `${budget} ${unit}`,
        ratio: (value / budget).toFixed(2),
      })
    }
    console.table(results)
  } finally {
    await browser.close()
    server.kill()
  }
}

await main()
