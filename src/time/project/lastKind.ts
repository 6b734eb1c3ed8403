export type TimeTrackingKind = 'VON_BIS' | 'ANZAHL'

const STORAGE_KEY = 'TIME_TRACKING_KIND_LS_KEY'

/** Whether the user's last entry had start and end times or an amount of hours. */
export const lastKind = (): TimeTrackingKind => (localStorage.getItem(STORAGE_KEY) === 'VON_BIS' ? 'VON_BIS' : 'ANZAHL')
export const rememberKind = (kind: TimeTrackingKind) => localStorage.setItem(STORAGE_KEY, kind)
