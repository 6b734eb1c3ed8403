import { REVISION } from '../../core/version.ts'

/** How browsers and the build tool put it when a script or its style sheet cannot be fetched. */
const MISSING_FILE = /dynamically imported module|module script failed|preload CSS/i

/** There is no network, or a newer build has replaced the file. */
export const isMissingCode = (error: unknown) => error instanceof Error && MISSING_FILE.test(error.message)

const STORAGE_KEY = 'missing-chunks-retry'
const PAUSE = 60_000
let isReloading = false

/** Whether a newer build may be the cause. The same build is not loaded twice within a minute. */
export function mayReload() {
  if (isReloading) return true
  const last = readLastReload()
  return navigator.onLine && !(last?.revision === REVISION && last.timestamp > Date.now() - PAUSE)
}

/** Gets the newer build; whoever calls it has made sure that nothing is lost. */
export function reloadForNewCode() {
  if (isReloading) return
  isReloading = true
  localStorage.setItem(STORAGE_KEY, JSON.stringify({ revision: REVISION, timestamp: Date.now() }))
  location.reload()
}

function readLastReload(): { revision: string; timestamp: number } | null {
  try {
    return JSON.parse(localStorage.getItem(STORAGE_KEY) ?? 'null')
  } catch {
    return null
  }
}
