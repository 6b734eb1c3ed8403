import { closeNotice, notify } from '../core/notify.ts'
import { t } from '../i18n/texts.ts'
import { BaseActionButton } from '../ui/buttons/BaseActionButton.tsx'
import { FilterType } from './filters/filterTypes.ts'
import type { TableInstance } from './grid/types.ts'

/**
 * Tells the user that a new record is saved although the search or the filters hide it. `show` is called after the user
 * has removed them.
 */
export function tellHidden(table: TableInstance, show: () => void) {
  const { searchFilterText, filters } = table.state
  const isSearched = !!searchFilterText.trim()
  const isFiltered = filters.some(({ value }) => value.filterType !== FilterType.ClosedStatus && !value.readOnly)
  if (!isSearched && !isFiltered) return
  const remove = () => (isSearched ? table.change({ searchFilterText: '' }) : table.setAllFilters([]))
  notify({
    text: t(isSearched ? 'LISTS_PAGES.HIDDEN_BY_SEARCH' : 'LISTS_PAGES.HIDDEN_BY_FILTERS'),
    action: (key) => (
      <BaseActionButton
        title={t(isSearched ? 'LISTS_PAGES.NO_RESULTS.CLEAR_SEARCH' : 'LISTS_PAGES.NO_RESULTS.BUTTON')}
        onClick={() => {
          closeNotice(key)
          remove()
          show()
        }}
      />
    ),
  })
}
