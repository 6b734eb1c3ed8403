import { SettingsCatalogue } from '../../core/settings/catalogue.ts'
import { useSetting } from '../../core/settings/SettingsProvider.tsx'
import { useScreenWidth } from '../../lib/dom.ts'
import type { TableLayout } from '../../ui/buttons/LayoutSwitch.tsx'

export type LayoutState = readonly [layout: TableLayout, setLayout: (layout: TableLayout) => void]

/** Table or cards. The choice is stored for each screen size. */
export function useTableLayout(): LayoutState {
  const setting = useSetting(descriptor)
  const size = useScreenWidth()
  return [
    setting.value[size] ?? defaults[size],
    (layout) => void setting.set({ ...defaults, ...setting.value, [size]: layout }),
  ]
}

const defaults = { sm: 'cards', md: 'cards', lg: 'cards', xl: 'table' } as const
const descriptor = SettingsCatalogue.tableLayout({ defaultValue: defaults })
