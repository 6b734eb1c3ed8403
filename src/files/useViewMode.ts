import { type FileViewMode, SettingsCatalogue } from '../core/settings/catalogue.ts'
import { useSetting } from '../core/settings/SettingsProvider.tsx'
import { useIsScreenFrom } from '../lib/dom.ts'

/** How the records on the page are laid out, on screens as wide as this one. */
export function useViewMode() {
  const modes = useSetting(SettingsCatalogue.fileViewMode())
  const isFrom = { xl: useIsScreenFrom('xl'), md: useIsScreenFrom('md'), sm: useIsScreenFrom('sm') }
  const width = isFrom.xl ? 'xl' : isFrom.md ? 'lg' : isFrom.sm ? 'md' : 'sm'
  return {
    viewMode: modes.value[width] ?? 'tiles',
    setViewMode: (mode: FileViewMode) => void modes.set({ ...modes.value, [width]: mode }),
  }
}
