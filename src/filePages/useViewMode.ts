import { type FileViewMode, SettingsCatalogue } from '../core/settings/catalogue.ts'
import { useSetting } from '../core/settings/SettingsProvider.tsx'
import { useScreenWidth } from '../lib/dom.ts'

/** How the records on the page are laid out, on screens as wide as this one. */
export function useViewMode() {
  const modes = useSetting(SettingsCatalogue.fileViewMode())
  const width = useScreenWidth()
  return {
    viewMode: modes.value[width] ?? 'tiles',
    setViewMode: (mode: FileViewMode) => void modes.set({ ...modes.value, [width]: mode }),
  }
}
