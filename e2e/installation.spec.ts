import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { cp, mkdtemp, readdir, readFile, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { Sandbox } from '../sandbox/sandbox.ts'
import { findNginx } from '../tools/nginx.mjs'
import { built, freePort } from './server.ts'
import { test as base, expect, listOf, signIn, signInByHand } from './support.ts'

const nginx = findNginx()

/** The build behind a real nginx with the documented configuration. */
const test = base.extend<{
  installation: { origin: string; sandbox: Sandbox; update: () => Promise<void>; logs: () => Promise<string> }
}>({
  own: ({ installation }, use) => use(installation),
  // biome-ignore lint/correctness/noEmptyPattern: the test runner reads the names of fixtures from this pattern
  installation: async ({}, use) => {
    const folder = await mkdtemp(join(tmpdir(), 'installation-'))
    const pages = join(folder, 'tarnwell')
    await cp(built, pages, { recursive: true })
    const html = await readFile(join(pages, 'index.html'), 'utf8')
    await writeFile(join(pages, 'index.html'), html.replace('"configuration": "development"', '"configuration": ""'))
    const sandbox = new Sandbox()
    const companyServer = await sandbox.listen()
    const port = await freePort()
    const site = await readFile(join(import.meta.dirname, '../docs/nginx.conf'), 'utf8')
    await writeFile(
      join(folder, 'site.conf'),
      site
        .replace('127.0.0.1:8080', new URL(companyServer.origin).host)
        .replace('client_max_body_size 500m', 'client_max_body_size 6m')
        .replaceAll(/(listen .*)80;/g, `$1${port};`)
        .replace('/var/www/tarnwell', pages)
        .replaceAll('/var/log/nginx', folder),
    )
    await writeFile(join(folder, 'nginx.conf'), mainConfiguration)
    const server = spawn(nginx!.program, ['-p', folder, '-c', 'nginx.conf'], { stdio: 'inherit' })
    const origin = `http://localhost:${port}`
    await expect(async () => expect((await fetch(origin)).ok).toBe(true)).toPass()

    const logs = async () => {
      const texts = ['access.log', 'error.log'].map((name) => readFile(join(folder, name), 'utf8'))
      return (await Promise.all(texts)).join('')
    }
    await use({ origin, sandbox, update: () => replaceWithNewerBuild(pages), logs })

    server.kill()
    await once(server, 'exit')
    await companyServer.close()
    await rm(folder, { recursive: true })
  },
})

/** The relevant parts of Debian's own nginx.conf. */
const mainConfiguration = `
  daemon off;
  worker_processes 1;
  ${process.getuid?.() === 0 ? 'user root;' : ''}
  pid nginx.pid;
  error_log stderr crit;
  events {}
  http {
    ${['client_body', 'proxy', 'fastcgi', 'uwsgi', 'scgi'].map((name) => `${name}_temp_path ${name};`).join(' ')}
    access_log off;
    include ${nginx?.types};
    default_type application/octet-stream;
    include site.conf;
  }`

/** Gives all scripts and styles other names, as a build with other content does. */
async function replaceWithNewerBuild(pages: string) {
  const assets = join(pages, 'assets')
  const renamed = (text: string) =>
    text.replace(/-([\w-]{4})([\w-]{4})(?=\.(?:js|css)\b)/g, (_, start: string, end: string) => `-${end}${start}`)
  for (const name of await readdir(assets)) {
    const file = join(assets, name)
    if (/\.(js|css)$/.test(name)) await writeFile(join(assets, renamed(name)), renamed(await readFile(file, 'utf8')))
    if (/\.(js|css)(\.gz)?$/.test(name)) await rm(file)
  }
  const html = join(pages, 'index.html')
  await writeFile(html, renamed(await readFile(html, 'utf8')))
}

test.skip(!nginx, 'needs nginx')
test.use({
  expectedErrors: [/404|413|Content Security Policy|dynamically imported module|could not be uploaded/],
  viewport: { width: 1440, height: 900 },
})

test('serves pages and files with the right status, compression and caching', async ({ installation: { origin } }) => {
  const html = await (await fetch(`${origin}/t-1/customers/7`)).text()
  const script = /type="module".*src="(\/assets\/index-.+\.js)"/.exec(html)![1]!
  const forever = 'public, max-age=31536000, immutable'
  for (const [path, ...expected] of [
    ['/', 200, 'text/html', 'gzip', 'no-cache'],
    ['/t-1/more/mails/<a@b.example>', 200, 'text/html', 'gzip', 'no-cache'],
    [script, 200, 'application/javascript', 'gzip', forever],
    ['/assets/pdf-viewer/web/viewer.html', 200, 'text/html', 'gzip', 'no-cache'],
    ['/assets/pdf-viewer/web/viewer.js', 200, 'application/javascript', 'gzip', 'no-cache'],
    [`/t-1/customers?settings=${'x'.repeat(30_000)}`, 200, 'text/html', 'gzip', 'no-cache'],
    ['/assets/index-AbCdEfGh.js', 404, 'text/html', null, null],
    ['/robots.txt', 404, 'text/html', null, null],
  ] as const) {
    const { status, headers } = await fetch(origin + path)
    const [type, encoding, caching] = ['content-type', 'content-encoding', 'cache-control'].map((name) =>
      headers.get(name),
    )
    expect([path, status, type?.split(';')[0], encoding, caching]).toEqual([path, ...expected])
  }
})

test('the logs name each request without its query, which can contain a token', async ({ installation }) => {
  const { origin, logs } = installation
  const address = `${origin}/api/file/inlinemailimage?auth=secret`
  await fetch(address, { method: 'POST', body: 'x' })
  const tooLarge = await fetch(address, { method: 'POST', body: 'x'.repeat(7_000_000) }).catch(() => undefined)
  expect(tooLarge?.status ?? 413).toBe(413)
  await expect(async () => expect(await logs()).toMatch(/"POST \/api\/file\/inlinemailimage HTTP\/1.1" 413/)).toPass()
  expect(await logs()).not.toContain('secret')
})

test('users upload large files, see changes of colleagues, and keep their text during an update', async ({
  page,
  installation,
}) => {
  test.slow()
  // Otherwise the browser loads the code of other screens in advance, and misses nothing after the update.
  await page.addInitScript(() => Object.assign(window, { requestIdleCallback: () => 0 }))
  await signInByHand(page)
  await page.getByRole('row', { name: /Andreas Busch/ }).waitFor()
  installation.sandbox.controls.put('customer', { code: 1, ort: 'Wittlich' })
  await expect(page.getByRole('row', { name: /Wittlich/ })).toBeVisible()

  await page.getByRole('row', { name: /Andreas Busch/ }).dblclick()
  const street = page.getByRole('textbox', { name: 'Straße' })
  await street.fill('Neue Straße 1')
  const build = () => page.locator('script[type=module]').first().getAttribute('src')
  const oldBuild = await build()
  await installation.update()
  // The script of the calendar is missing now, but a reload would lose the street.
  await page.getByRole('textbox', { name: 'Geburtsdatum' }).click()
  await expect(page.getByRole('alert')).toContainText('konnte nicht geladen werden')
  await page.keyboard.press('Escape')
  await expect(street).toHaveValue('Neue Straße 1')
  const saved = page.waitForResponse((response) => !!response.request().postData()?.includes('upsertKunde('))
  await page.getByRole('button', { name: /Speichern/ }).click()
  expect((await saved).ok()).toBe(true)

  // Nothing is unsaved any more, so the page reloads as soon as a script is missing. The next screen needs one.
  await expect(async () => {
    await page.keyboard.press('Escape')
    await page.getByRole('link', { name: 'Lieferanten' }).click({ timeout: 1000 })
  }).toPass()
  await expect(page.getByRole('combobox', { name: 'Lieferanten suchen' })).toBeVisible()
  expect(await build()).not.toBe(oldBuild)
  await page.goto(listOf('customer'))
  await expect(page.getByRole('row', { name: /Andreas Busch/ })).toContainText('Neue Straße 1')

  await page.goto(`${listOf('ticket')}/details/new?template=customer:1`)
  const form = page.getByRole('dialog').first()
  await form.getByRole('tab', { name: 'Anhänge' }).click()
  const upload = async (name: string, size: number) => {
    const chooser = page.waitForEvent('filechooser')
    await form.getByRole('button', { name: 'Hinzufügen', exact: true }).click()
    await (await chooser).setFiles({ name, mimeType: 'text/plain', buffer: Buffer.alloc(size, 'x') })
  }
  await upload('Plan.txt', 5_000_000)
  await expect(form.getByRole('row', { name: /Plan/ })).toBeVisible()
  await upload('Film.txt', 7_000_000)
  await expect(page.getByRole('alert')).toContainText('„Film.txt“ ist zu groß')
})

test('a stored file runs no script with the session of the user who opens it', async ({ page, installation }) => {
  const { sandbox, origin } = installation
  const attack = 'localStorage.setItem("attacked", "yes")'
  const files = [
    ['Angriff.html', 'text/html', `<script>${attack}</script><p onclick='${attack}'>Rechnung</p>`],
    ['Angriff.svg', 'image/svg+xml', `<svg xmlns="http://www.w3.org/2000/svg"><script>${attack}</script></svg>`],
  ] as const
  const addresses = files.map(([name, type, text], index) => {
    const fileInfos = sandbox.files.infos(sandbox.files.text(name, type, text))!
    const record = { notiz: name, name, dateiPfad: name, fileInfos, datum: '2099-01-01T00:00:00Z' }
    sandbox.controls.put('document', { ...record, code: 9300 + index, infofensterName: '' })
    return fileInfos
  })
  const attacked = () => page.evaluate(() => localStorage.getItem('attacked'))

  await signIn(page, undefined, listOf('document'))
  for (const [index, [name]] of files.entries()) {
    const download = page.waitForEvent('download')
    await page.getByRole('row').filter({ hasText: name }).dblclick()
    expect((await download).suggestedFilename()).toBe(name)
    const preview = page.getByRole('region', { name: 'Vorschau' })
    await expect(preview.getByRole('button', { name: 'Herunterladen' })).toBeVisible()
    await expect(preview.getByRole('link', { name: 'Extern öffnen' })).toHaveCount(0)

    // A user can still open the address of the file.
    const tab = await page.context().newPage()
    await tab.goto(addresses[index]!.downloadUrl.replace(/^https?:\/\/[^/]+/, origin))
    await tab.waitForLoadState()
    await tab.close()
    expect(await attacked()).toBeNull()
  }
})
