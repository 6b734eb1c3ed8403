import { SettingsCatalogue } from '../../core/settings/catalogue.ts'
import { useSetting } from '../../core/settings/SettingsProvider.tsx'
import type { GridColumn } from '../grid/types.ts'
import { useTable } from '../grid/useTable.tsx'
import { FilterType } from './filterTypes.ts'
import { filterKinds } from './kinds.ts'

/**
 * Sets the value of a column's filter; an empty one takes the filter away. Whether closed records are hidden is
 * remembered for the next visit and is never taken away: without a filter the list would hide them again.
 */
export function useFilterSetter(column: GridColumn | undefined) {
  const { entity } = useTable()
  const hideClosed = useSetting(SettingsCatalogue.hideClosedEntities({ entityType: entity ?? 'customer' }))
  return (value: unknown) => {
    if (!column?.filterType) return
    const { filterType } = column
    if (filterType === FilterType.ClosedStatus) {
      column.setFilter({ value: !!value, filterType })
      if (entity) void hideClosed.set(!!value)
    } else column.setFilter(value == null || filterKinds[filterType].isEmpty(value) ? null : { value, filterType })
  }
}
