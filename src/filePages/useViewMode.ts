import { type FileViewMode, SettingsCatalogue } from '../core/settings/catalogue.ts'
import { useSetting } from '../core/settings/SettingsProvider.tsx'
import { useScreenWidth } from '../lib/dom.ts'

/** The layout of the records on the page. Each width class has its own setting. */
export function useViewMode() {
  const modes = useSetting(SettingsCatalogue.fileViewMode())
  const width = useScreenWidth()
  return {
    viewMode: modes.value[width] ?? 'tiles',
    setViewMode: (mode: FileViewMode) => void modes.set({ ...modes.value, [width]: mode }),
  }
}
