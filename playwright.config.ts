import { defineConfig } from '@playwright/test'

export default defineConfig({
  testDir: 'e2e',
  reporter: 'list',
  fullyParallel: true,
  workers: process.env.CI ? 4 : 3,
  use: { locale: 'de-DE', launchOptions: { executablePath: process.env.CHROMIUM ?? '/usr/bin/chromium' } },
})
