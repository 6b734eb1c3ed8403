import { Capacitor } from '@capacitor/core'
import { httpClient } from '../../core/http.ts'
import type { SessionUser } from '../../core/user.tsx'
import { APP_VERSION, BUILD } from '../../core/version.ts'

const APPLICATION_TYPE_BY_PLATFORM: Record<string, string | undefined> = {
  web: 'BrowserApp',
  android: 'AndroidApp',
  ios: 'IosApp',
}

/** Other values mean an invalid, current or higher version. */
const UPDATE_AVAILABLE = 2

/** Asks the server whether there is a newer client for this platform. */
export async function fetchSoftwareStatus({ baseUrl, token }: Pick<SessionUser, 'baseUrl' | 'token'>) {
  const platform = Capacitor.getPlatform()
  const applicationType = APPLICATION_TYPE_BY_PLATFORM[platform]
  if (!applicationType) throw new Error(`Unknown platform ${platform}`)
  const { data } = await httpClient
    .get<{ versionStatus?: number }>({
      url: `${baseUrl}/api/status/software`,
      params: { applicationType, currentVersion: `${APP_VERSION}.0` },
      headers: { authorization: `Bearer ${token}`, accept: 'application/json', 'x-tarnwell-apiurl': baseUrl },
    })
    .catch((cause: unknown) => {
      throw new Error('Could not fetch app version info', { cause })
    })
  return { isUpdateAvailable: data.versionStatus === UPDATE_AVAILABLE }
}

const SNOOZE_TIME = 7 * 24 * 3600 * 1000
const VERSION_KEY = 'appUpdates.version'
const TIME_KEY = 'appUpdates.lastNotification'

/** On phones, "remind me later" applies for seven days, or until the app is updated. */
export const isUpdateReminderSnoozed = () =>
  localStorage.getItem(VERSION_KEY) === APP_VERSION &&
  Date.parse(localStorage.getItem(TIME_KEY) ?? '') + SNOOZE_TIME >= Date.now()

export function snoozeUpdateReminder() {
  localStorage.setItem(VERSION_KEY, APP_VERSION)
  localStorage.setItem(TIME_KEY, new Date().toISOString())
}

const OFFERS_KEY = 'appUpdates.offers'

/**
 * What to tell the user about a newer build: offer to reload the page, or say that the reload has not helped, because
 * the new build is not installed yet. Each happens once per version of the server, as users can do nothing more.
 */
export function nextStepOfUpdate(serverVersion: string): 'offer' | 'explain' | undefined {
  const stored = JSON.parse(localStorage.getItem(OFFERS_KEY) ?? '{}') as {
    build?: string
    offers?: Record<string, { time: number; isExplained?: boolean }>
  }
  const offers = stored.build === BUILD ? (stored.offers ?? {}) : {}
  const last = offers[serverVersion]
  if (last?.isExplained) return undefined
  const wasReloaded = !!last && last.time < performance.timeOrigin
  offers[serverVersion] = { time: Date.now(), isExplained: wasReloaded }
  localStorage.setItem(OFFERS_KEY, JSON.stringify({ build: BUILD, offers }))
  return wasReloaded ? 'explain' : 'offer'
}
