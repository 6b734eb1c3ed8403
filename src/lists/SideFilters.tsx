import { type ComponentType, memo } from 'react'
import { findText, useT } from '../i18n/texts.ts'
import type { EntityType } from '../model/index.ts'
import { CategoryTreePicker } from '../pickers/CategoryTreePicker.tsx'
import { type GroupEntity, GroupsPicker } from '../pickers/GroupPicker.tsx'
import { FilterType } from '../tables/filters/filterTypes.ts'
import type { GridColumn, TableInstance } from '../tables/grid/types.ts'
import { useTable, useTableValue } from '../tables/grid/useTable.tsx'
import { makeColumnFilterSetter, QuickFilterSection, QuickFilters } from '../tables/view/QuickFilters.tsx'
import { TitledDivider } from '../ui/look/TitledDivider.tsx'
import { HideClosedSwitch } from './HideClosedSwitch.tsx'
import { SavedListFilters } from './SavedListFilters.tsx'

interface Props {
  /** Filters that only this list has. */
  own?: ComponentType
}

/**
 * The filters beside a list: closed records, groups, categories and saved filters. Selecting a row does not redraw
 * them.
 */
export const SideFilters = memo(function Filters({ own: Own }: Props) {
  const t = useT()
  const { entity } = useTable()
  const { closed, group, categories } = sideColumns(useTableValue((table) => table.columns))
  return (
    <QuickFilters>
      {closed && <HideClosedSwitch column={closed} label={findText(closed.filterParams?.closedTextKey ?? '') ?? ''} />}
      {group && (
        <QuickFilterSection>
          <TitledDivider size="part" title={t('COMMON.GROUPS')} />
          <GroupsPicker
            entity={group.filterParams!.entity as GroupEntity}
            value={group.filterValue?.value}
            onChange={makeColumnFilterSetter(group)}
          />
        </QuickFilterSection>
      )}
      {categories && (
        <QuickFilterSection>
          <TitledDivider size="part" title={t('COMMON.CATEGORIES')} />
          <CategoryTreePicker
            {...categoriesOf[entity!]}
            value={categories.filterValue?.value}
            onChange={makeColumnFilterSetter(categories)}
          />
        </QuickFilterSection>
      )}
      {Own && <Own />}
      <SavedListFilters />
    </QuickFilters>
  )
})

/** Whether a list has a switch for closed records or a tree of groups, which should stay visible. */
export function filtersAtSide({ columns }: TableInstance) {
  const { closed, group } = sideColumns(columns)
  return !!closed || !!group
}

function sideColumns(columns: GridColumn[]) {
  const pickedFrom = (...entities: string[]) =>
    columns.find(({ filterParams }) => entities.includes(filterParams?.entity ?? ''))
  return {
    closed: columns.find(({ filterType }) => filterType === FilterType.ClosedStatus),
    group: pickedFrom('customerGroup', 'supplierGroup', 'projectGroup', 'articleGroup'),
    categories: pickedFrom('categoryAssignment'),
  }
}

/** The categories offered for an entity; by default all of them. */
const categoriesOf = {
  customer: { filter: [{ isCustomerCategory: { $eq: true } }, { isPersonCategory: { $eq: false } }] },
  supplier: { filter: [{ isSupplierCategory: { $eq: true } }, { isPersonCategory: { $eq: false } }] },
  project: { entity: 'projectCategoryClass' },
} as const satisfies Partial<Record<EntityType, object>> as Partial<Record<EntityType, object>>
