import { REVISION } from '../../core/version.ts'

/** A script is missing; see `main`, which gives the failure its name. */
export const isChunkLoadError = (error: unknown) => (error as Error | null)?.name === 'ChunkLoadError'

const STORAGE_KEY = 'missing-chunks-retry'
const PAUSE = 60_000
let isReloading = false

/** Loads the page again, once a minute at most: false when this build was loaded just before and the script is still missing. */
export function reloadAfterChunkError() {
  if (isReloading) return true
  // Without a network the script is missing for another reason, and so would be the page.
  if (!navigator.onLine) {
    window.addEventListener('online', () => location.reload(), { once: true })
    return true
  }
  const last = readLastReload()
  if (last?.revision === REVISION && last.timestamp > Date.now() - PAUSE) return false
  isReloading = true
  localStorage.setItem(STORAGE_KEY, JSON.stringify({ revision: REVISION, timestamp: Date.now() }))
  location.reload()
  return true
}

function readLastReload(): { revision: string; timestamp: number } | null {
  try {
    return JSON.parse(localStorage.getItem(STORAGE_KEY) ?? 'null')
  } catch {
    return null
  }
}
