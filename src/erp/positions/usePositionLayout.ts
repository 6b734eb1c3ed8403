import { useCallback, useMemo } from 'react'
import { SettingsCatalogue, type TableConfig } from '../../core/settings/catalogue.ts'
import type { SettingDescriptor } from '../../core/settings/descriptor.ts'
import { useSetting } from '../../core/settings/SettingsProvider.tsx'
import { useStable } from '../../lib/equal.ts'
import { useLatest } from '../../lib/useLatest.ts'
import type { EntityType } from '../../model/index.ts'
import type { Column } from '../../tables/columns.ts'

/** The user's column settings for the positions of a kind of document. */
export const usePositionLayout = (entity: EntityType, columns: readonly Column[]) =>
  useColumnLayout(SettingsCatalogue.erpPositionsConfig(entity), columns)

type Layout = NonNullable<ReturnType<typeof SettingsCatalogue.erpPositionsConfig>['defaultValue']>

/** Whether a layout hides a column. Layouts of other versions do not name all columns: those are as in the preset. */
export function isHidden(id: string, stored: Layout, preset: Layout) {
  const { visibility } = stored.order.length && !stored.order.includes(id) ? preset : stored
  return visibility.length > 0 && !visibility.includes(id)
}

/** Columns with the order, widths and visibility from a setting. */
export function useColumnLayout(descriptor: SettingDescriptor<Layout | null>, columns: readonly Column[]) {
  const setting = useSetting(descriptor)
  const preset = useStable(descriptor.defaultValue!)
  const stored = setting.value ?? preset
  const latest = useLatest({ setting, stored, columns })
  return {
    /** Columns that cannot be hidden also have a stored width. */
    columns: useMemo(
      () =>
        columns.map((column) => ({
          ...column,
          width: (stored.width as Record<string, number>)[column.id] ?? column.width,
        })),
      [columns, stored],
    ),
    arrangement: useMemo<TableConfig>(
      () => ({
        order: stored.order,
        columns: Object.fromEntries(
          columns.map(({ id }) => {
            const width = (stored.width as Record<string, number>)[id]
            return [id, { hidden: isHidden(id, stored, preset), ...(width && { width }) }]
          }),
        ),
      }),
      [columns, stored, preset],
    ),
    onArrange: useCallback(
      (next: TableConfig | null) => {
        const { setting, stored, columns } = latest.current
        if (!next) return void setting.delete()
        const changed = Object.entries(next.columns ?? {})
        const width: Record<string, number> = { ...stored.width }
        for (const [id, change] of changed) if (change.width) width[id] = change.width
        void setting.set({
          order: keepPartsListAmountBeforeAmount(next.order?.length ? next.order : columns.map(({ id }) => id)),
          visibility: columns.flatMap(({ id }) => (next.columns?.[id]?.hidden ? [] : id)),
          width,
        })
      },
      [latest],
    ),
  }
}

/** The two columns are read together: "(3) 6 pieces". */
export function keepPartsListAmountBeforeAmount(order: readonly string[]): string[] {
  if (!order.includes('partsListAmount') || !order.includes('amount')) return [...order]
  return order.flatMap((id) => (id === 'partsListAmount' ? [] : id === 'amount' ? ['partsListAmount', 'amount'] : id))
}
