import { type ReactNode, useSyncExternalStore } from 'react'
import { t } from '../i18n/texts.ts'
import { createListeners } from '../lib/listeners.ts'

interface NoticeOptions {
  variant?: 'error' | 'info' | 'success'
  /** Milliseconds until it goes by itself; null keeps it until it is closed. */
  autoHideDuration?: number | null
  /** A button or link beside the text; gets the key that closes this message. */
  action?: (key: number) => ReactNode
  /** An error that the user may want to report: the message offers a reference for support. */
  error?: Error
}

export interface Notice extends NoticeOptions {
  key: number
  text: string
}

interface State {
  notices: Notice[]
  /** While true, failed requests to the server are not shown (demo mode). */
  hideApiErrors: boolean
}

let state: State = { notices: [], hideApiErrors: false }
let lastKey = 0
const { subscribe, tell } = createListeners()

function change(next: Partial<State>) {
  state = { ...state, ...next }
  tell()
}

/** Tells the user something, from anywhere. `Snackbars` draws it. Answers the key that closes it. */
export function notify({ text, ...options }: { text: string } & NoticeOptions) {
  const notice = { key: ++lastKey, text, ...options }
  change({ notices: [...state.notices, notice] })
  return notice.key
}

/** The same, once, however many come upon it: the requests of a whole page may fail for one reason. */
export const notifyOnce = (notice: Parameters<typeof notify>[0]) =>
  state.notices.find(({ text }) => text === notice.text)?.key ?? notify(notice)

export const notifyOffline = () =>
  notifyOnce({ text: t('ERROR.NO_INTERNET_CONNECTION'), variant: 'error', autoHideDuration: null })

/** Closes one message, or all of them. */
export const closeNotice = (key?: number) =>
  change({ notices: key === undefined ? [] : state.notices.filter((notice) => notice.key !== key) })

export const areApiErrorsHidden = () => state.hideApiErrors
const setHideApiErrors = (hideApiErrors: boolean) => change({ hideApiErrors })
const enqueueSnackbar = (text: string, options: NoticeOptions = {}) => notify({ text, ...options })

/** The open messages, oldest first. */
export const useNotices = () => useSyncExternalStore(subscribe, () => state.notices)

/** The same for screens, with the switch that hides failed requests. */
export function useAppSnackbar() {
  const hideApiErrors = useSyncExternalStore(subscribe, areApiErrorsHidden)
  return { enqueueSnackbar, closeSnackbar: closeNotice, hideApiErrors, setHideApiErrors }
}
