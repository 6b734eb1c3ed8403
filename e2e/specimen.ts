import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { build, preview } from 'vite'

const PATH = '/src/ui/specimen/'

/** Builds and serves the page with all controls, which is not part of the application. */
export async function serveSpecimen() {
  const outDir = await mkdtemp(join(tmpdir(), 'specimen-'))
  const input = join(import.meta.dirname, '..', PATH, 'index.html')
  await build({
    configFile: false,
    logLevel: 'error',
    // This page loads all texts at once.
    plugins: [
      {
        name: 'no-other-texts',
        load: (id) => (id.endsWith('?others') ? { code: 'export default {}', moduleType: 'js' } : undefined),
      },
    ],
    define: { __REVISION__: '""', __BUILD_DATE__: '""' },
    build: { outDir, emptyOutDir: true, rollupOptions: { input } },
  })
  const server = await preview({ configFile: false, logLevel: 'error', build: { outDir }, preview: { port: 0 } })
  return {
    address: new URL(PATH, server.resolvedUrls?.local[0]).href,
    close: async () => {
      await server.close()
      await rm(outDir, { recursive: true })
    },
  }
}
