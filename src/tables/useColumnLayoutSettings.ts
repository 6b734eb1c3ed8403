import { useCallback, useMemo } from 'react'
import { SettingsCatalogue, type TableConfig } from '../core/settings/catalogue.ts'
import { useSetting } from '../core/settings/SettingsProvider.tsx'
import { useLatest } from '../lib/useLatest.ts'
import type { EntityType } from '../model/index.ts'
import type { TableLayout } from '../ui/buttons/LayoutSwitch.tsx'
import { readArrangement } from './arrangement.ts'

/** How the person arranged the columns of a list, for each of its layouts; null is as the list defines them. */
export function useColumnLayoutSettings({
  layout,
  entityType,
}: {
  layout: TableLayout
  /** Or the name of a list that is arranged for itself. */
  entityType: EntityType | 'PositionsArticle'
}) {
  const setting = useSetting(SettingsCatalogue.tableConfig({ entityType, layout }))
  const latest = useLatest(setting)
  const arrangement = useMemo(() => readArrangement(setting.value), [setting.value])
  const onArrange = useCallback(
    (next: TableConfig | null) => void (next ? latest.current.set(next) : latest.current.delete()),
    [latest],
  )
  return { arrangement, onArrange }
}
