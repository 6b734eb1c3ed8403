import { useT } from '../../i18n/texts.ts'
import { SavedListFilters } from '../../tables/filters/SavedListFilters.tsx'
import { useTableStateBag } from '../../tables/grid/stateBag.tsx'
import { QuickFilters } from '../../tables/view/QuickFilters.tsx'
import { HideClosedSwitch } from '../HideClosedSwitch.tsx'

/** Narrows the customers or suppliers down: without the closed ones, by group, by category, by what was saved. */
export function BusinessPartnerQuickFilters({ entity }: { entity: 'customer' | 'supplier' }) {
  const t = useT()
  const columns = useTableStateBag()?.columnsById ?? {}
  const chosen = columns.groupId?.filterValue?.value ?? columns['categoryAssignmentList.categoryId']?.filterValue?.value
  return (
    <QuickFilters>
      <HideClosedSwitch
        column={columns.extinct}
        label={t(entity === 'customer' ? 'CUSTOMER.CLOSED_STATUS.HIDE_CLOSED' : 'SUPPLIER.CLOSED_STATUS.HIDE_CLOSED')}
      />
      <SavedListFilters entity={entity} value={chosen} />
    </QuickFilters>
  )
}
