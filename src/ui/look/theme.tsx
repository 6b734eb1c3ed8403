import './tokens.css'
import './page.css'
import { createContext, type ReactNode, use, useLayoutEffect, useMemo, useSyncExternalStore } from 'react'

type ThemeMode = 'auto' | 'light' | 'dark'
export type PageTheme = 'light' | 'dark'

const STORAGE_KEY = 'tarnwell.theme'

const storedMode = (): ThemeMode => {
  const stored = localStorage.getItem(STORAGE_KEY)
  return stored === 'light' || stored === 'dark' ? stored : 'auto'
}

interface PageThemeMode {
  value: ThemeMode
  set: (mode: ThemeMode) => void
  /** The resulting theme. */
  theme: PageTheme
}
const ThemeModeContext = createContext<PageThemeMode>({ value: 'auto', set: () => {}, theme: 'light' })

export const useThemeMode = () => use(ThemeModeContext)

/**
 * Sets the attribute data-theme of the page to the user's choice. The style sheets do the rest. Printouts are always
 * light.
 */
export function ThemeModeProvider({ children }: { children: ReactNode }) {
  const value = useSyncExternalStore(subscribeToMode, storedMode)
  const system = useSyncExternalStore(subscribeToSystem, systemTheme)
  const theme = value === 'auto' ? system : value
  useLayoutEffect(() => {
    const show = (shown: PageTheme) => () => {
      document.documentElement.dataset.theme = shown
    }
    const [onScreen, onPaper] = [show(theme), show('light')]
    onScreen()
    window.addEventListener('beforeprint', onPaper)
    window.addEventListener('afterprint', onScreen)
    return () => {
      window.removeEventListener('beforeprint', onPaper)
      window.removeEventListener('afterprint', onScreen)
    }
  }, [theme])
  const mode = useMemo(() => ({ value, set: setMode, theme }), [value, theme])
  return <ThemeModeContext value={mode}>{children}</ThemeModeContext>
}

const listeners = new Set<() => void>()

function setMode(mode: ThemeMode) {
  localStorage.setItem(STORAGE_KEY, mode)
  for (const listener of listeners) listener()
}

/** The browser sends its `storage` event only to the other tabs, so this tab needs its own listeners. */
function subscribeToMode(listener: () => void) {
  listeners.add(listener)
  window.addEventListener('storage', listener)
  return () => {
    listeners.delete(listener)
    window.removeEventListener('storage', listener)
  }
}

const darkSystem = window.matchMedia?.('(prefers-color-scheme: dark)')

const systemTheme = (): PageTheme => (darkSystem?.matches ? 'dark' : 'light')

function subscribeToSystem(listener: () => void) {
  darkSystem?.addEventListener('change', listener)
  return () => darkSystem?.removeEventListener('change', listener)
}
