import { useCallback } from 'react'
import { SettingsCatalogue } from '../core/settings/catalogue.ts'
import { useSetting } from '../core/settings/SettingsProvider.tsx'
import { useIsScreenFrom } from '../lib/dom.ts'

/** The collapsed widgets. Desktop and small screens have separate settings. */
export function useCollapsedWidgets() {
  const device = useIsScreenFrom('xl') ? 'desktop' : 'mobile'
  const { value: flags, set } = useSetting(SettingsCatalogue.homeCollapsedWidgets(device))
  return {
    isCollapsed: useCallback((id: string) => !!flags[id], [flags]),
    collapse: (id: string, isClosed: boolean) => void set({ ...flags, [id]: isClosed }),
  }
}
