import { BUILD } from '../../core/version.ts'

/** The error messages of browsers and the build tool when a script or its style sheet cannot be loaded. */
const MISSING_FILE =
  /dynamically imported module|module script failed|(valid JavaScript|disallowed) MIME type|preload CSS/i

/** Whether code is missing because the network is down or a newer build has replaced the file. */
export const isMissingCode = (error: unknown) => error instanceof Error && MISSING_FILE.test(error.message)

const STORAGE_KEY = 'missing-chunks-retry'
const PAUSE = 60_000
let isReloading = false

/** Whether a reload may help because there is a newer build. Reloads the same build at most once a minute. */
export function mayReload() {
  if (isReloading) return true
  const last = readLastReload()
  return navigator.onLine && !(last?.build === BUILD && last.timestamp > Date.now() - PAUSE)
}

/** Reloads the page to get the newer build. Callers must make sure that no changes are lost. */
export function reloadForNewCode() {
  if (isReloading) return
  isReloading = true
  localStorage.setItem(STORAGE_KEY, JSON.stringify({ build: BUILD, timestamp: Date.now() }))
  location.reload()
}

function readLastReload(): { build: string; timestamp: number } | null {
  try {
    return JSON.parse(localStorage.getItem(STORAGE_KEY) ?? 'null')
  } catch {
    return null
  }
}
