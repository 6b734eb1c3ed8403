import type { ComponentType } from 'react'
import { findText, useT } from '../../i18n/texts.ts'
import type { EntityType } from '../../model/index.ts'
import { CategoryTreePicker } from '../../pickers/CategoryTreePicker.tsx'
import { type GroupEntity, GroupsPicker } from '../../pickers/GroupPicker.tsx'
import { TitledDivider } from '../../ui/TitledDivider.tsx'
import { useTable } from '../grid/stateBag.tsx'
import type { GridColumn } from '../grid/types.ts'
import { makeColumnFilterSetter, QuickFilterSection, QuickFilters } from '../view/QuickFilters.tsx'
import { FilterType } from './filterTypes.ts'
import { HideClosedSwitch } from './HideClosedSwitch.tsx'
import { SavedListFilters } from './SavedListFilters.tsx'

interface Props {
  entity: EntityType
  /** What this list alone offers. */
  own?: ComponentType<{ entity: EntityType }>
}

/** What narrows a list down from the side: whether closed records show, its groups, its categories, what was saved. */
export function SideFilters({ entity, own: Own }: Props) {
  const t = useT()
  const { closed, group, categories } = sideColumns(useTable().columns)
  return (
    <QuickFilters>
      {closed && <HideClosedSwitch column={closed} label={findText(closed.filterParams?.closedTextKey ?? '') ?? ''} />}
      {group && (
        <QuickFilterSection>
          <TitledDivider title={t('COMMON.GROUPS')} />
          <GroupsPicker
            entity={group.filterParams!.entity as GroupEntity}
            value={group.filterValue?.value}
            onChange={makeColumnFilterSetter(group)}
          />
        </QuickFilterSection>
      )}
      {categories && (
        <QuickFilterSection>
          <TitledDivider title={t('COMMON.CATEGORIES')} />
          <CategoryTreePicker
            {...categoriesOf[entity]}
            value={categories.filterValue?.value}
            onChange={makeColumnFilterSetter(categories)}
          />
        </QuickFilterSection>
      )}
      {Own && <Own entity={entity} />}
      <SavedListFilters entity={entity} />
    </QuickFilters>
  )
}

/** The columns whose filters are trees and switches: these want to stay in sight. */
export function sideColumns(columns: GridColumn[]) {
  const pickedFrom = (...entities: string[]) =>
    columns.find(({ filterParams }) => entities.includes(filterParams?.entity ?? ''))
  return {
    closed: columns.find(({ filterType }) => filterType === FilterType.ClosedStatus),
    group: pickedFrom('customerGroup', 'supplierGroup', 'projectGroup', 'articleGroup'),
    categories: pickedFrom('categoryAssignment'),
  }
}

const categoriesOf = {
  customer: { filter: [{ isCustomerCategory: { $eq: true } }, { isPersonCategory: { $eq: false } }] },
  supplier: { filter: [{ isSupplierCategory: { $eq: true } }, { isPersonCategory: { $eq: false } }] },
  project: { entity: 'projectCategoryClass' },
} as const satisfies Partial<Record<EntityType, object>> as Partial<Record<EntityType, object>>
