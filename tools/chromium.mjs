// Finds or installs the browser for the tests and the bench.
import { spawnSync } from 'node:child_process'
import { existsSync } from 'node:fs'
import { delimiter, join } from 'node:path'
import { chromium } from '@playwright/test'

const names = ['chromium-headless-shell', 'chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable']

/** Uses CHROMIUM if it is set, otherwise a browser of the system or the one that Playwright has installed. */
export const findChromium = () =>
  [
    process.env.CHROMIUM,
    ...(process.env.PATH ?? '').split(delimiter).flatMap((folder) => names.map((name) => join(folder, name))),
    chromium.executablePath(),
  ].find((file) => file && existsSync(file))

export const isDebianRoot = existsSync('/etc/debian_version') && process.getuid?.() === 0

export const run = (command) => spawnSync(command, { shell: true, stdio: ['ignore', 'ignore', 'inherit'] }).status === 0

/** Debian's package includes the libraries that a browser needs. Other systems use Playwright's installer. */
export function installChromium() {
  console.log('Installing Chromium …')
  const debian = 'apt-get update -qq && (apt-get install -yqq chromium-headless-shell || apt-get install -yqq chromium)'
  if (!(isDebianRoot && run(debian))) run('npx playwright install chromium')
  if (findChromium()) return
  console.error('The browser tests need Chromium. Install it, or name its program in CHROMIUM.')
  process.exit(1)
}
