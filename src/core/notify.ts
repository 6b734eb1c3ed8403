import { type ReactNode, useSyncExternalStore } from 'react'
import { t } from '../i18n/texts.ts'
import { createListeners } from '../lib/listeners.ts'

interface NoticeOptions {
  variant?: 'error' | 'info' | 'success'
  /** Milliseconds until the message closes; null keeps it open until the user closes it. */
  autoHideDuration?: number | null
  /** Renders a button or link beside the text. Receives the key that closes the message. */
  action?: (key: number) => ReactNode
  /** The error behind the message. The user can then copy a reference for support. */
  error?: Error
}

export interface Notice extends NoticeOptions {
  key: number
  text: string
}

interface State {
  notices: Notice[]
  /** Hides failed requests to the server (demo mode). */
  hideApiErrors: boolean
}

let state: State = { notices: [], hideApiErrors: false }
let lastKey = 0
const { subscribe, tell } = createListeners()

function change(next: Partial<State>) {
  state = { ...state, ...next }
  tell()
}

/**
 * Shows a message. Can be called outside React; `Snackbars` draws it. Returns the key that closes it. Replaces an open
 * message that contains only the first part of the new one.
 */
export function notify({ text, ...options }: { text: string } & NoticeOptions) {
  const notice = { key: ++lastKey, text, ...options }
  const others = state.notices.filter((open) => !text.startsWith(`${open.text} | `))
  change({ notices: [...others, notice] })
  return notice.key
}

/** Shows a message unless the same text is already open: all requests of a page may fail for the same reason. */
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

/** The messages for components, with the switch that hides failed requests. */
export function useAppSnackbar() {
  const hideApiErrors = useSyncExternalStore(subscribe, areApiErrorsHidden)
  return { enqueueSnackbar, closeSnackbar: closeNotice, hideApiErrors, setHideApiErrors }
}
