import { useCallback, useEffect, useEffectEvent, useMemo, useState } from 'react'
import { SettingsCatalogue } from '../core/settings/catalogue.ts'
import { useSetting } from '../core/settings/SettingsProvider.tsx'
import { useLatest } from '../lib/useLatest.ts'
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

  const difference = () => tableInstance && columnLayoutOf(columnConfigs, tableInstance.state, stored)
  const isOnScreen = () => JSON.stringify(difference()) === JSON.stringify(stored)

  const [shown, show] = useState(() => ({ columnConfigs, stored, columns: applyColumnLayout(columnConfigs, stored) }))
  if (shown.columnConfigs !== columnConfigs || shown.stored !== stored) {
    // What this table has just saved is on screen already; else the layout was reset, or changed in another tab.
    const isOwn = shown.columnConfigs === columnConfigs && isOnScreen()
    show({ columnConfigs, stored, columns: isOwn ? shown.columns : applyColumnLayout(columnConfigs, stored) })
  }

  const arrange = useEffectEvent((columns: ColumnConfig[]) => {
    if (!tableInstance) return
    const { hiddenColumns } = tableInstance.state
    const hidden = columns.filter(({ id, defaultHidden }) => defaultHidden && isOwnColumn(id)).map(({ id }) => id)
    tableInstance.setHiddenColumns([...hiddenColumns.filter((id) => !isOwnColumn(id)), ...hidden])
    tableInstance.setColumnOrder(columns.map(({ id }) => id))
  })
  useEffect(() => arrange(shown.columns), [shown.columns])

  const save = useEffectEvent(() => {
    const changed = difference()
    if (changed && !isOnScreen()) void setting.set(changed)
  })
  const { columnOrder, hiddenColumns, columnResizing } = tableState ?? {}
  useEffect(() => {
    if (!columnOrder || !hiddenColumns || columnResizing?.isResizingColumn) return
    const timer = setTimeout(() => save(), SAVE_DELAY)
    return () => clearTimeout(timer)
  }, [columnOrder, hiddenColumns, columnResizing])

  // Popovers that offer it begin anew when it changes.
  const latest = useLatest(setting)
  const remove = useCallback(() => {
    // also what has not been saved yet
    show((before) => ({ ...before, columns: [...before.columnConfigs] }))
    void latest.current.delete()
  }, [latest])
  return [shown.columns, { remove }]
}
