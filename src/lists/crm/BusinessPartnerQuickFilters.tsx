import { useT } from '../../i18n/texts.ts'
import { CategoryTreePicker } from '../../pickers/CategoryTreePicker.tsx'
import { GroupsPicker } from '../../pickers/GroupPicker.tsx'
import { SavedListFilters } from '../../tables/filters/SavedListFilters.tsx'
import { useTableStateBag } from '../../tables/grid/stateBag.tsx'
import { makeColumnFilterSetter, QuickFilterSection, QuickFilters } from '../../tables/view/QuickFilters.tsx'
import { TitledDivider } from '../../ui/TitledDivider.tsx'
import { HideClosedSwitch } from '../HideClosedSwitch.tsx'

/** What is particular to customers and to suppliers. */
const kinds = {
  customer: {
    hideClosed: 'CUSTOMER.CLOSED_STATUS.HIDE_CLOSED',
    groups: 'customerGroup',
    categories: [{ isCustomerCategory: { $eq: true } }, { isPersonCategory: { $eq: false } }],
  },
  supplier: {
    hideClosed: 'SUPPLIER.CLOSED_STATUS.HIDE_CLOSED',
    groups: 'supplierGroup',
    categories: [{ isSupplierCategory: { $eq: true } }, { isPersonCategory: { $eq: false } }],
  },
} as const

/** Narrows the customers or suppliers down: without the closed ones, by group, by category, by what was saved. */
export function BusinessPartnerQuickFilters({ entity }: { entity: keyof typeof kinds }) {
  const t = useT()
  const { hideClosed, groups, categories } = kinds[entity]
  const columns = useTableStateBag()?.columnsById ?? {}
  const { groupId: group, 'categoryAssignmentList.categoryId': category } = columns
  return (
    <QuickFilters>
      <HideClosedSwitch column={columns.extinct} label={t(hideClosed)} />
      <QuickFilterSection>
        <TitledDivider title={t('COMMON.GROUPS')} />
        <GroupsPicker entity={groups} value={group?.filterValue?.value} onChange={makeColumnFilterSetter(group)} />
      </QuickFilterSection>
      <QuickFilterSection>
        <TitledDivider title={t('COMMON.CATEGORIES')} />
        <CategoryTreePicker
          filter={categories}
          value={category?.filterValue?.value}
          onChange={makeColumnFilterSetter(category)}
        />
      </QuickFilterSection>
      <SavedListFilters entity={entity} value={group?.filterValue ?? category?.filterValue} />
    </QuickFilters>
  )
}
