import { defineConfig } from '@playwright/test'
import { findChromium } from './tools/chromium.mjs'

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
    launchOptions: {
      executablePath: findChromium(),
      // Each page lives only for seconds, so optimising its code would take a fifth of the CPU time without a benefit.
      args: ['--js-flags=--no-opt --no-maglev'],
    },
  },
})
