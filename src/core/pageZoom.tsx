import { type ReactNode, useLayoutEffect } from 'react'
import { SettingsCatalogue } from './settings/catalogue.ts'
import { useSetting } from './settings/SettingsProvider.tsx'

/** Root font size by percent: every length of the page is a multiple of it. */
const fontSizes: Record<number, string | undefined> = { 80: '11.2px', 90: '12.8px', 100: '14px', 110: '15.2px' }

/** How large the user wants the page, in percent. */
export function usePageZoom() {
  const { value: zoomLevel, set: setZoomLevel } = useSetting(SettingsCatalogue.pageZoomLevel())
  return { zoomLevel, setZoomLevel }
}

export function PageZoomProvider({ children }: { children: ReactNode }) {
  const { zoomLevel } = usePageZoom()
  useLayoutEffect(() => {
    if (!zoomLevel) return
    // For what is measured in other lengths: texts with letters of their own.
    document.documentElement.style.setProperty('--zoom', String(zoomLevel / 100))
    for (const element of [document.documentElement, document.body])
      element.style.fontSize = fontSizes[zoomLevel] ?? '14px'
    // Lists that place their rows by the pixel do so anew.
    window.dispatchEvent(new Event('resize'))
  }, [zoomLevel])
  return children
}
