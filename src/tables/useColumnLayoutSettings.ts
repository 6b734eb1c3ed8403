import { useCallback, useMemo } from 'react'
import { SettingsCatalogue, type TableConfig } from '../core/settings/catalogue.ts'
import { useSetting } from '../core/settings/SettingsProvider.tsx'
import { useLatest } from '../lib/useLatest.ts'
import type { EntityType } from '../model/index.ts'
import type { TableLayout } from '../ui/buttons/LayoutSwitch.tsx'
import { readArrangement } from './arrangement.ts'

/** The user's column arrangement for each layout of a list. Null means the arrangement of the list definition. */
export function useColumnLayoutSettings({
  layout,
  entityType,
}: {
  layout: TableLayout
  /** The entity, or the name of a list with its own arrangement. */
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
