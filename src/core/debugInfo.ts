import { Capacitor } from '@capacitor/core'
import Bowser from 'bowser'
import { DateTime } from 'luxon'
import { language } from '../i18n/texts.ts'
import { APP_VERSION, REVISION } from './version.ts'

declare const __BUILD_DATE__: string

/** The label of a row is the text "DEBUG_INFO.KEYS." plus its key. */
export interface DebugInfoRow {
  key: string
  value: string
  /** Shown instead of a long value. */
  valueShort?: string
  canCopy?: boolean
}

interface Known {
  customerNumber?: number | string | null
  apiVersion?: string | null
  baseUrl?: string | null
}

/** The details that support needs first. */
export function getDebugInfo({ customerNumber, apiVersion, baseUrl }: Known): DebugInfoRow[] {
  const platform = Capacitor.getPlatform()
  const rows: DebugInfoRow[] = [
    { key: 'version', value: APP_VERSION },
    { key: 'revision', value: REVISION, valueShort: REVISION.slice(0, 7), canCopy: true },
    {
      key: 'build_date',
      value: __BUILD_DATE__,
      valueShort: DateTime.fromISO(__BUILD_DATE__).toRelative({ locale: language() }) ?? undefined,
    },
    { key: 'customer_number', value: String(customerNumber ?? '') },
    { key: 'platform', value: platform },
  ]
  if (apiVersion) rows.push({ key: 'api_version', value: apiVersion, canCopy: true })
  if (baseUrl) rows.push({ key: 'api_url', value: baseUrl })
  if (platform === 'web') {
    const { platform: device, browser, os } = Bowser.parse(navigator.userAgent)
    rows.push(
      { key: 'device_type', value: device.type ?? '' },
      { key: 'browser', value: browser.name ?? '' },
      { key: 'browser_version', value: browser.version ?? '' },
      { key: 'os', value: os.name ?? '' },
      { key: 'os_version', value: os.version ?? '' },
    )
  }
  return rows
}
