import { SettingsCatalogue } from '../../core/settings/catalogue.ts'
import { useSetting } from '../../core/settings/SettingsProvider.tsx'
import type { GridColumn } from '../columns.ts'
import { useTable } from '../grid/useTable.tsx'
import { filterKinds } from './filterKinds.ts'
import { FilterType } from './filterTypes.ts'

/**
 * Sets a column's filter; an empty value removes it. The filter for closed records is stored for the next visit and
 * never removed: without it the list would hide closed records again.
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
