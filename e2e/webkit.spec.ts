import { spawn } from 'node:child_process'
import { expect, test } from '@playwright/test'
import { hasWebKit } from '../tools/webkit.mjs'
import { freePort, startServer } from './server.ts'

test.skip(!hasWebKit(), 'needs WebKit')

/** Starts Debian's WebKit on an invisible screen. Playwright only controls its own build, so this uses WebDriver. */
async function startWebKit() {
  const port = await freePort()
  const driver = spawn('xvfb-run', ['--auto-servernum', 'WebKitWebDriver', `--port=${port}`], {
    detached: true,
    stdio: 'ignore',
    // Makes the browser English.
    env: { ...process.env, LC_ALL: 'C' },
  })
  const sessions = `http://127.0.0.1:${port}/session`
  const send = async (address: string, body?: object) => {
    const answer = await fetch(address, body ? { method: 'POST', body: JSON.stringify(body) } : { method: 'DELETE' })
    const { value } = (await answer.json()) as { value: unknown }
    expect(answer.ok, JSON.stringify(value)).toBe(true)
    return value
  }
  await expect(async () => expect((await fetch(`http://127.0.0.1:${port}/status`)).ok).toBe(true)).toPass()
  const { sessionId } = (await send(sessions, { capabilities: {} })) as { sessionId: string }
  const session = `${sessions}/${sessionId}`
  const press = (value: string) => [
    { type: 'keyDown', value },
    { type: 'keyUp', value },
  ]
  return {
    open: (url: string) => send(`${session}/url`, { url }),
    read: (expression: string) => send(`${session}/execute/sync`, { script: `return ${expression}`, args: [] }),
    type: (keys: string) =>
      send(`${session}/actions`, { actions: [{ type: 'key', id: 'keys', actions: Array.from(keys, press).flat() }] }),
    close: () => send(session).finally(() => process.kill(-driver.pid!)),
  }
}

const TAB = '\uE004'
const ENTER = '\uE007'

test('in Safari, pages open by their address, and Enter begins a new line of a text', async () => {
  test.slow()
  const server = await startServer()
  const browser = await startWebKit()
  const shows = (text: string) =>
    expect.poll(() => browser.read('document.body.innerText'), { message: text, timeout: 30_000 }).toContain(text)
  try {
    await browser.open(server.origin)
    await shows('Password')
    await browser.type(`demo@musterwerk.example${TAB}demo${ENTER}`)
    await shows('Relevant today')
    for (const [path, text] of [
      ['/t-1/more/entity/offer', 'Kreiselpumpe'],
      ['/t-1/more/calendar', 'Work week'],
      ['/t-1/customers/7', 'Layout'],
      ['/t-1/more/entity/customer', 'Created on'],
      ['/t-1/empty/details/ticket/new', 'Enter text'],
    ] as const) {
      await browser.open(server.origin + path)
      await shows(text)
    }
    await browser.read(`document.querySelector('[aria-label="Problem description"]').focus()`)
    await browser.type(`First line${ENTER}Second line`)
    await shows('First line\nSecond line')
  } finally {
    await browser.close()
    server.close()
  }
})
