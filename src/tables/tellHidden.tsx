import { closeNotice, notify } from '../core/notify.ts'
import { t } from '../i18n/texts.ts'
import { BaseActionButton } from '../ui/buttons/BaseActionButton.tsx'
import { areRemovable } from './filters/filterKinds.ts'
import { FilterType } from './filters/filterTypes.ts'
import type { TableInstance } from './grid/types.ts'

/**
 * Tells the user that a new record is saved although the search or the filters hide it. `show` is called after the user
 * has removed them. The message closes when they change, because the record may then be visible.
 */
export function tellHidden(table: TableInstance, show: () => void) {
  const { searchFilterText, filters } = table.state
  const closed = table.columns.find(({ filterType }) => filterType === FilterType.ClosedStatus)
  const tell = (reason: 'SEARCH' | 'FILTERS', button: string, remove: () => void) => {
    const message = notify({
      text: t(`LISTS_PAGES.HIDDEN_BY_${reason}`),
      action: () => (
        <BaseActionButton
          title={button}
          onClick={() => {
            remove()
            show()
          }}
        />
      ),
    })
    const stop = table.subscribe(() => {
      if (table.state.filters === filters && table.state.searchFilterText === searchFilterText) return
      stop()
      closeNotice(message)
    })
  }
  if (searchFilterText.trim())
    tell('SEARCH', t('LISTS_PAGES.NO_RESULTS.CLEAR_SEARCH'), () => table.change({ searchFilterText: '' }))
  else if (areRemovable(filters)) tell('FILTERS', t('LISTS_PAGES.NO_RESULTS.BUTTON'), () => table.setAllFilters([]))
  else if (closed?.filterValue?.value)
    tell('FILTERS', t('MASK.SHOW_ALL'), () => closed.setFilter({ value: false, filterType: FilterType.ClosedStatus }))
}
