import { defineConfig } from '@playwright/test'
import { findChromium } from './tools/chromium.mjs'

// The same time zone everywhere, unless TZ names another one.
process.env.TZ ??= 'UTC'

const longOnes = /\/(foreignTexts|story|whole\w+)\.spec\.ts$/

export default defineConfig({
  testDir: 'e2e',
  reporter: 'list',
  fullyParallel: true,
  // The longest tests start first, so that all workers finish at about the same time.
  projects: [
    { name: 'long', testMatch: longOnes },
    { name: 'short', testIgnore: longOnes },
  ],
  // A shared machine can be slow at times, but a real fault fails every time.
  retries: process.env.CI ? 2 : 1,
  timeout: 60_000,
  expect: { timeout: 10_000 },
  // For running some tests by hand. `npm test` uses more.
  workers: 3,
  use: {
    locale: 'de-DE',
    // The next test of a worker starts in the same browser process, which has already compiled the program. The runner
    // removes the data, routes and scripts of the last test, and `leave` in `e2e/support.ts` does the rest.
    reuseContext: true,
    launchOptions: {
      executablePath: findChromium(),
      // Each page lives only for seconds, so optimising its code would take a fifth of the CPU time without a benefit.
      // Scripts that are compiled while they load are not taken from the last test.
      args: ['--js-flags=--no-opt --no-maglev --no-script-streaming'],
      // Most users see scroll bars, which take space.
      ignoreDefaultArgs: ['--hide-scrollbars'],
    },
  },
})
