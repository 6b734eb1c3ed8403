import { defineConfig } from '@playwright/test'

const port = Number(process.env.PORT) || 4790

export default defineConfig({
  testDir: 'e2e',
  reporter: 'list',
  timeout: 30_000,
  workers: process.env.CI ? 4 : undefined,
  use: {
    baseURL: process.env.BASE_URL ?? `http://localhost:${port}`,
    locale: 'de-DE',
    launchOptions: { executablePath: process.env.CHROMIUM },
  },
  // With BASE_URL the tests run against a server that is already there, for example `npm run dev`.
  webServer: process.env.BASE_URL
    ? undefined
    : { command: `vite preview --port ${port} --strictPort`, url: `http://localhost:${port}` },
})
