import { defineConfig } from '@playwright/test'
import { findChromium } from './tools/chromium.mjs'

const longOnes = /(foreignTexts|story|whole\w+)\.spec\.ts$/

export default defineConfig({
  testDir: 'e2e',
  reporter: 'list',
  fullyParallel: true,
  // The longest begin first: otherwise one worker is still busy with them when all others are done.
  projects: [
    { name: 'long', testMatch: longOnes },
    { name: 'short', testIgnore: longOnes },
  ],
  // A shared machine may be slow at times; a fault fails every time.
  retries: process.env.CI ? 2 : 1,
  timeout: 60_000,
  expect: { timeout: 10_000 },
  // For a few files by hand; `npm test` takes the whole machine.
  workers: 3,
  use: {
    locale: 'de-DE',
    launchOptions: {
      executablePath: findChromium(),
      // A page lives for seconds here: to optimize its code costs a fifth of the work and never pays off.
      args: ['--js-flags=--no-opt --no-maglev'],
    },
  },
})
