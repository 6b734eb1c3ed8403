import { useT } from '../../i18n/texts.ts'
import { useBackOnline } from '../../lib/useBackOnline.ts'
import { BaseActionButton } from '../../ui/buttons/BaseActionButton.tsx'
import { AddIcon } from '../../ui/look/icons.tsx'
import { areRemovable, isFilterValueEmpty } from '../filters/filterKinds.ts'
import { FilterType } from '../filters/filterTypes.ts'
import { useTable, useTableValue } from '../grid/useTable.tsx'
import { UNREADABLE } from '../listSettings.ts'
import css from './TableNoResults.module.css'
import type { TableAction } from './types.ts'
import { leadsTo } from './useListActions.ts'

interface Props {
  /** Loads the rows again after a failure. */
  retry?: () => void
  /** The column whose filter cannot be sent to the server. */
  refused?: string
  add?: TableAction
}

/** Explains why a list is empty, and offers a way to change that. */
export function TableNoResults({ retry, refused, add }: Props) {
  const t = useT()
  const table = useTable()
  useBackOnline(retry)
  const isFiltered = useTableValue(({ columns }) => columns.some((column) => !isFilterValueEmpty(column)))
  const hasRemovable = useTableValue(({ state }) => areRemovable(state.filters))
  const isSearched = useTableValue(({ state }) => !!state.searchFilterText)
  const reason = isFiltered ? (isSearched ? 'FILTERS_AND_SEARCH' : 'FILTERS') : isSearched ? 'SEARCH' : 'DEFAULT'
  const column = refused ? table.columnsById[refused] : undefined
  const adding = add && leadsTo(add)
  const isUnreadable = refused === UNREADABLE || column?.filterValue?.filterType === FilterType.Unknown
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
        ? isUnreadable
          ? t('LISTS_PAGES.NO_RESULTS.UNREADABLE')
          : t('LISTS_PAGES.NO_RESULTS.REFUSED', { column: column?.title ?? refused })
        : t(`LISTS_PAGES.NO_RESULTS.${reason}`)}
      {hasRemovable ? (
        <BaseActionButton title={t('LISTS_PAGES.NO_RESULTS.BUTTON')} onClick={() => table.setAllFilters([])} />
      ) : isSearched ? (
        <BaseActionButton
          title={t('LISTS_PAGES.NO_RESULTS.CLEAR_SEARCH')}
          onClick={() => table.change({ searchFilterText: '' })}
        />
      ) : (
        adding &&
        !adding.disabled && (
          <BaseActionButton
            icon={<AddIcon size={20} />}
            title={t('COMMON.NEW')}
            href={adding.href}
            onClick={adding.onClick}
          />
        )
      )}
    </div>
  )
}
