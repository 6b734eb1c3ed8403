import { bootApplication } from './boot.tsx'

// A script file that a newer build has replaced; the crash boundary knows the failure by this name.
addEventListener('vite:preloadError', ({ payload }) => {
  payload.name = 'ChunkLoadError'
})

void bootApplication()
