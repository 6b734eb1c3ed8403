import { type ComponentProps, type ComponentType, memo } from 'react'
import { findText, useT } from '../i18n/texts.ts'
import { CompanyCategoriesPicker, ProjectCategoriesPicker } from '../pickers/CategoryTreePicker.tsx'
import { companyCategories } from '../pickers/categoryClasses.ts'
import { type GroupEntity, GroupsPicker } from '../pickers/GroupPicker.tsx'
import type { GridColumn } from '../tables/columns.ts'
import { FilterType } from '../tables/filters/filterTypes.ts'
import type { TableInstance } from '../tables/grid/types.ts'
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
  const CategoriesPicker = categoryPickers[entity as keyof typeof categoryPickers]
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
      {categories && CategoriesPicker && (
        <QuickFilterSection>
          <TitledDivider size="part" title={t('COMMON.CATEGORIES')} />
          <CategoriesPicker value={categories.filterValue?.value} onChange={makeColumnFilterSetter(categories)} />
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

type CategoryProps = Omit<ComponentProps<typeof CompanyCategoriesPicker>, 'prefilter'>
/** Each list offers the categories that its forms can assign. */
const categoryPickers = {
  customer: (props: CategoryProps) => <CompanyCategoriesPicker {...props} prefilter={companyCategories.customer} />,
  supplier: (props: CategoryProps) => <CompanyCategoriesPicker {...props} prefilter={companyCategories.supplier} />,
  project: ProjectCategoriesPicker,
}
