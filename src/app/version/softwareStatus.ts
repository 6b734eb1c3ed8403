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

const OFFER_KEY = 'appUpdates.lastOffer'

/** Remembers that a page of this build has offered to reload. */
export const rememberOffer = () =>
  localStorage.setItem(OFFER_KEY, JSON.stringify({ build: BUILD, timestamp: Date.now() }))

/** Whether the page was loaded after the offer but is still the same build: the new one is not installed yet. */
export function wasReloadedInVain() {
  const { build, timestamp } = JSON.parse(localStorage.getItem(OFFER_KEY) ?? '{}')
  return build === BUILD && timestamp < performance.timeOrigin
}
