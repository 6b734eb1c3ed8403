import { type ReactNode, useLayoutEffect } from 'react'
import { SettingsCatalogue } from './settings/catalogue.ts'
import { useSetting } from './settings/SettingsProvider.tsx'

/** The root font size for each zoom level in percent. All lengths on the page are relative to it. */
const fontSizes: Record<number, string | undefined> = { 80: '11.2px', 90: '12.8px', 100: '14px', 110: '15.2px' }

/** The zoom level of the page, in percent. */
export function usePageZoom() {
  const { value: zoomLevel, set: setZoomLevel } = useSetting(SettingsCatalogue.pageZoomLevel())
  return { zoomLevel, setZoomLevel }
}

export function PageZoomProvider({ children }: { children: ReactNode }) {
  const { zoomLevel } = usePageZoom()
  useLayoutEffect(() => {
    if (!zoomLevel) return
    // For texts with their own font size, which are not measured in rem.
    document.documentElement.style.setProperty('--zoom', String(zoomLevel / 100))
    for (const element of [document.documentElement, document.body])
      element.style.fontSize = fontSizes[zoomLevel] ?? '14px'
    // Makes virtual lists and `useRemToPx` measure again.
    window.dispatchEvent(new Event('resize'))
  }, [zoomLevel])
  return children
}
