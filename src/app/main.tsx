import { bootApplication } from './boot.tsx'

/** How browsers and the build tool put it when a script or its style sheet is no longer there. */
const MISSING_FILE = /dynamically imported module|module script failed|preload CSS/i

// A newer build has replaced the file; the crash boundary knows the failure by this name.
addEventListener('vite:preloadError', ({ payload }) => {
  if (MISSING_FILE.test(payload.message)) payload.name = 'ChunkLoadError'
})

void bootApplication()
