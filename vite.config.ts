import { execFileSync } from 'node:child_process'
import react from '@vitejs/plugin-react'
import type { Plugin } from 'vite'
import { defineConfig } from 'vitest/config'
import { sandboxPlugin } from './sandbox/plugin.ts'
import { chunkGroups, filesOfPages, readAtOnce, textsOfFirstLoad } from './tools/firstLoad.ts'
import { hoverByMouse } from './tools/hoverByMouse.ts'
import { localBuild } from './tools/localBuild.mjs'
import { pdfViewerPage } from './tools/pdfViewerPage.ts'
import { phoneMedia } from './tools/phoneMedia.ts'

// The tests run in the same time zone everywhere, unless TZ names another one.
if (process.env.VITEST) process.env.TZ ??= 'UTC'

const revision = () => {
  try {
    return execFileSync('git', ['rev-parse', 'HEAD'], { encoding: 'utf8', stdio: 'pipe' }).trim()
  } catch {
    return '0'.repeat(40)
  }
}

/**
 * Sets the configuration in the host page. The development server removes the content security policy, because it uses
 * inline scripts.
 */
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

/** Removes the editor library's languages except German and English. */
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
    phoneMedia,
    textsOfFirstLoad(),
    readAtOnce,
    filesOfPages,
    !process.env.VITEST &&
      sandboxPlugin({
        customers: Number(process.env.CUSTOMERS) || undefined,
        articles: Number(process.env.ARTICLES) || undefined,
      }),
  ],
  css: { postcss: hoverByMouse },
  build: {
    outDir: process.env.CONFIGURATION === 'development' ? localBuild : 'dist',
    sourcemap: true,
    license: { fileName: 'licenses.md' },
    chunkSizeWarningLimit: 1500,
    // Some libraries contain directives for a compiler that is not used here.
    rolldownOptions: {
      checks: { moduleLevelDirective: false },
      output: { codeSplitting: { groups: chunkGroups } },
    },
  },
  test: {
    environment: 'jsdom',
    // A worker loads jsdom only once for all its files. Each file still has its own page and modules.
    pool: 'vmThreads',
    include: ['{src,sandbox}/**/*.test.{ts,tsx}'],
    setupFiles: ['tools/test-setup.ts'],
    restoreMocks: true,
    testTimeout: 60_000,
    retry: process.env.CI ? 2 : 0,
    // Ignores a timer of a library that fires after the page of its test was closed.
    onUnhandledError: ({ message }) => message !== 'window is not defined',
  },
})
