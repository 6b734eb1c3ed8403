import { BUILD } from '../../core/version.ts'
import { hasUnsavedInput } from '../stack/leaving.ts'

/** The error messages of browsers and the build tool when a script or its style sheet cannot be loaded. */
const MISSING_FILE =
  /dynamically imported module|module script failed|(valid JavaScript|disallowed) MIME type|preload CSS/i

/** Whether code is missing because the network is down or a newer build has replaced the file. */
export const isMissingCode = (error: unknown) => error instanceof Error && MISSING_FILE.test(error.message)

/**
 * Whether all style sheets have been loaded. Some browsers give a style sheet that could not be loaded no rules, others
 * no `sheet`.
 */
export const isPageStyled = () =>
  [...document.querySelectorAll<HTMLLinkElement>('link[rel=stylesheet][href^="/assets/"]')].every(
    ({ sheet }) => sheet?.cssRules.length,
  )

const STORAGE_KEY = 'missing-chunks-retry'
const PAUSE = 60_000
/** In ms. */
const TIME_LIMIT = 10_000
let reloading: Promise<void> | undefined

/** Whether a reload may help because there is a newer build. Each tab reloads the same build at most once a minute. */
export function mayReload() {
  const last = readLastReload()
  return !!reloading || (navigator.onLine && !(last?.build === BUILD && last.timestamp > Date.now() - PAUSE))
}

/** Reloads the page to get the newer build, if the code is still missing then. Resolves only if the page stays. */
export function reloadForNewCode(isStillMissing = () => true) {
  reloading ??= tryReload(isStillMissing).then(() => {
    reloading = undefined
  })
  return reloading
}

async function tryReload(isStillMissing: () => boolean) {
  // Without a server, the browser would replace the page with its own error page.
  const signal = AbortSignal.timeout(TIME_LIMIT)
  const hasAnswered = await fetch('/', { cache: 'no-store', signal }).then(({ ok }) => ok, no)
  if (!hasAnswered || hasUnsavedInput() || !isStillMissing()) return
  sessionStorage.setItem(STORAGE_KEY, JSON.stringify({ build: BUILD, timestamp: Date.now() }))
  location.reload()
  await new Promise(() => {})
}

const no = () => false

function readLastReload(): { build: string; timestamp: number } | null {
  try {
    return JSON.parse(sessionStorage.getItem(STORAGE_KEY) ?? 'null')
  } catch {
    return null
  }
}
