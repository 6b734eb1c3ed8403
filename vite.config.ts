import { execFileSync } from 'node:child_process'
import react from '@vitejs/plugin-react'
import type { Plugin } from 'vite'
import { defineConfig } from 'vitest/config'
import { sandboxPlugin } from './sandbox/plugin.ts'
import { chunkGroups, readAtOnce, textsOfFirstLoad } from './tools/firstLoad.ts'
import { pdfViewerPage } from './tools/pdfViewerPage.ts'

const revision = () => {
  try {
    return execFileSync('git', ['rev-parse', 'HEAD'], { encoding: 'utf8', stdio: 'pipe' }).trim()
  } catch {
    return '0'.repeat(40)
  }
}

/** Names the configuration in the host page. The page's policy is for the built page: a development server writes inline scripts. */
const hostPage: Plugin = {
  name: 'host-page',
  transformIndexHtml: {
    order: 'pre',
    handler(html, { server }) {
      const name = process.env.CONFIGURATION ?? (server ? 'development' : '')
      const named = html.replace('"configuration": ""', `"configuration": "${name}"`)
      return server ? named.replace(/<meta\s+http-equiv="Content-Security-Policy"[^>]*>/, '') : named
    },
  },
}

/** The editor kit speaks 28 languages; the page speaks two. */
const editorLanguages: Plugin = {
  name: 'editor-languages',
  transform(code, id) {
    if (!id.includes('jodit/esm/languages.js')) return
    const spoken = code
      .replace(/import (?!de |en |keys |\{)\w+ from "\.\/langs\/.*/g, '')
      .replace(/exp = \{[^}]+\}/, 'exp = { de, en }')
    return { code: spoken, map: null }
  },
}

export default defineConfig({
  define: { __REVISION__: JSON.stringify(revision()), __BUILD_DATE__: JSON.stringify(new Date().toISOString()) },
  plugins: [
    react(),
    hostPage,
    editorLanguages,
    pdfViewerPage,
    textsOfFirstLoad(),
    readAtOnce,
    !process.env.VITEST &&
      sandboxPlugin({
        customers: Number(process.env.CUSTOMERS) || undefined,
        articles: Number(process.env.ARTICLES) || undefined,
      }),
  ],
  build: {
    sourcemap: true,
    chunkSizeWarningLimit: 1500,
    // Libraries tell a compiler that is not used here what to leave alone.
    rolldownOptions: {
      checks: { moduleLevelDirective: false },
      output: { codeSplitting: { groups: chunkGroups } },
    },
  },
  test: {
    environment: 'jsdom',
    // A worker loads jsdom once for all its files, each of which still has a page and modules of its own.
    pool: 'vmThreads',
    include: ['{src,sandbox}/**/*.test.{ts,tsx}'],
    setupFiles: ['tools/test-setup.ts'],
    restoreMocks: true,
    testTimeout: 60_000,
    retry: process.env.CI ? 2 : 0,
    // A library's timer that wakes up after its test's page is gone says nothing about the code.
    onUnhandledError: ({ message }) => message !== 'window is not defined',
  },
})
