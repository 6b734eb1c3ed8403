import { use } from 'react'
import { useT } from '../../i18n/texts.ts'
import { BaseActionButton } from '../../ui/BaseActionButton.tsx'
import { useTableStateBag } from '../grid/stateBag.tsx'
import { TableRetryContext } from './contexts.tsx'
import css from './TableNoResults.module.css'

/** Says why a list is empty and offers the one thing that helps. */
export function TableNoResults() {
  const t = useT()
  const bag = useTableStateBag()
  const retry = use(TableRetryContext)
  const isFiltered = !!bag?.tableState?.filters.length
  const isSearched = !!bag?.searchFilterText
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
      {t(`LISTS_PAGES.NO_RESULTS.${reason}`)}
      {isFiltered && (
        <BaseActionButton
          title={t('LISTS_PAGES.NO_RESULTS.BUTTON')}
          onClick={() => bag.tableInstance?.setAllFilters([])}
        />
      )}
    </div>
  )
}
