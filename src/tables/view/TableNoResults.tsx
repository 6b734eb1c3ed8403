import { use } from 'react'
import { useT } from '../../i18n/texts.ts'
import { useBackOnline } from '../../lib/useBackOnline.ts'
import { BaseActionButton } from '../../ui/buttons/BaseActionButton.tsx'
import { useTable } from '../grid/stateBag.tsx'
import { TableTroubleContext } from './contexts.tsx'
import css from './TableNoResults.module.css'

/** Says why a list is empty and offers the one thing that helps. */
export function TableNoResults() {
  const t = useT()
  const table = useTable()
  const { retry, refused } = use(TableTroubleContext)
  useBackOnline(retry)
  const isFiltered = table.state.filters.length > 0
  const isSearched = !!table.state.searchFilterText
  const reason = isFiltered ? (isSearched ? 'FILTERS_AND_SEARCH' : 'FILTERS') : isSearched ? 'SEARCH' : 'DEFAULT'
  if (retry)
    return (
      <div className={css.root} role="alert">
        {t('LISTS_PAGES.FAILED')}
        <BaseActionButton title={t('LISTS_PAGES.FAILED.BUTTON')} onClick={retry} />
      </div>
    )
  return (
    <div className={css.root} role="status">
      {refused
        ? t('LISTS_PAGES.NO_RESULTS.REFUSED', { column: table.columnsById[refused]?.title ?? refused })
        : t(`LISTS_PAGES.NO_RESULTS.${reason}`)}
      {isFiltered && (
        <BaseActionButton title={t('LISTS_PAGES.NO_RESULTS.BUTTON')} onClick={() => table.setAllFilters([])} />
      )}
    </div>
  )
}
