import { useEffect, useEffectEvent, useMemo, useState } from 'react'
import { SettingsCatalogue } from '../core/settings/catalogue.ts'
import { useSetting } from '../core/settings/SettingsProvider.tsx'
import type { EntityType } from '../model/index.ts'
import { applyColumnLayout, columnLayoutOf, isOwnColumn, readColumnLayout } from './columnLayout.ts'
import { useTableStateBag } from './grid/stateBag.tsx'
import type { ColumnConfig, TableLayout } from './schema.ts'

/** One column dragged or resized is one request to the server. */
const SAVE_DELAY = 1000

/** The columns as the person arranged them, remembered for each list and layout; `remove` brings back the schema's. */
export function useColumnLayoutSettings({
  layout,
  entityType,
  columnConfigs,
}: {
  layout: TableLayout
  entityType: EntityType
  columnConfigs: ColumnConfig[]
}): [ColumnConfig[], { remove: () => void }] {
  const setting = useSetting(SettingsCatalogue.tableConfig({ entityType, layout }))
  const stored = useMemo(() => readColumnLayout(setting.value), [setting.value])
  const { tableInstance, tableState } = useTableStateBag()!

  const [shown, show] = useState(() => ({ columnConfigs, columns: applyColumnLayout(columnConfigs, stored) }))
  if (shown.columnConfigs !== columnConfigs) show({ columnConfigs, columns: applyColumnLayout(columnConfigs, stored) })

  const difference = () => tableInstance && columnLayoutOf(columnConfigs, tableInstance.state, stored)
  const isOnScreen = () => JSON.stringify(difference()) === JSON.stringify(stored)

  // A layout that did not come from this table: it was reset, or changed in another tab.
  const followStored = useEffectEvent(() => {
    if (tableInstance && !isOnScreen()) show({ columnConfigs, columns: applyColumnLayout(columnConfigs, stored) })
  })
  useEffect(() => followStored(), [stored])

  const arrange = useEffectEvent((columns: ColumnConfig[]) => {
    if (!tableInstance) return
    const { hiddenColumns } = tableInstance.state
    const hidden = columns.filter(({ id, defaultHidden }) => defaultHidden && isOwnColumn(id)).map(({ id }) => id)
    tableInstance.setHiddenColumns([...hiddenColumns.filter((id) => !isOwnColumn(id)), ...hidden])
    tableInstance.setColumnOrder(columns.map(({ id }) => id))
  })
  useEffect(() => arrange(shown.columns), [shown])

  const save = useEffectEvent(() => {
    const changed = difference()
    if (changed && !isOnScreen()) setting.set(changed)
  })
  const { columnOrder, hiddenColumns, columnResizing } = tableState ?? {}
  useEffect(() => {
    if (!columnOrder || !hiddenColumns || columnResizing?.isResizingColumn) return
    const timer = setTimeout(() => save(), SAVE_DELAY)
    return () => clearTimeout(timer)
  }, [columnOrder, hiddenColumns, columnResizing])

  return [shown.columns, { remove: setting.delete }]
}
