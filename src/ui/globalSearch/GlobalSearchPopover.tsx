import { type MouseEvent, type ReactNode, useId, useState } from 'react'
import { type TextKey, useT } from '../../i18n/texts.ts'
import { asTyped } from '../fields/fieldEntry.ts'
import { Popover } from '../layers/Popover.tsx'
import { useKeyboardListNavigation } from '../lists/listNavigation.ts'
import { SearchIcon } from '../look/icons.tsx'
import { TabRow } from '../look/TabRow.tsx'
import text from '../look/text.module.css'
import { ComingLines } from '../waiting/Coming.tsx'
import { FailedAlert } from '../waiting/FailedAlert.tsx'
import css from './GlobalSearch.module.css'
import { SearchHitItem } from './SearchHitItem.tsx'
import {
  type SearchableEntity,
  type SearchHit,
  type SearchItem,
  searchableEntities,
  useGlobalSearch,
} from './useGlobalSearch.ts'

type GlobalSearchTab = 'all' | SearchableEntity

export interface GlobalSearchProps {
  /** The tab that is selected first. */
  defaultEntity?: GlobalSearchTab
  /** Shown while the field is empty, newest first. */
  lastUsedItemsMap?: Partial<Record<SearchableEntity, readonly SearchItem[]>>
  /** Shown below the results of a tab. */
  footerMap?: Partial<Record<GlobalSearchTab, ReactNode>>
  onElementSelected?: (item: SearchItem, entity: SearchableEntity) => void
}

interface Props extends GlobalSearchProps {
  anchorEl: HTMLElement
  onClose: () => void
}

const labels: Record<GlobalSearchTab, TextKey> = {
  all: 'COMMON.ALL',
  customer: 'COMMON.CUSTOMER',
  supplier: 'COMMON.SUPPLIER',
  project: 'COMMON.PROJECT',
}

export function GlobalSearchPopover({
  defaultEntity = 'all',
  lastUsedItemsMap = {},
  footerMap = {},
  onElementSelected,
  anchorEl,
  onClose,
}: Props) {
  const t = useT()
  const id = useId()
  const [tab, setTab] = useState(defaultEntity)
  const [query, setQuery] = useState('')
  const { hits, isCurrent, isComplete, tryAgain } = useGlobalSearch(query)

  const allGroups = searchableEntities
    .map((entity) => ({
      entity,
      hits: query
        ? hits[entity]
        : (lastUsedItemsMap[entity] ?? []).map((item): SearchHit => ({ item, name: item.name })),
    }))
    .filter((group) => group.hits.length)
  const groupsOfTab = allGroups.filter(({ entity }) => tab === 'all' || tab === entity)
  // If the tab finds nothing, the results of the other kinds are shown.
  const isElsewhere = !!query && !groupsOfTab.length
  const groups = isElsewhere ? allGroups : groupsOfTab
  const rows = groups.flatMap(({ entity, hits }) => hits.map((hit) => ({ entity, hit })))
  const { active, setKeyboardLocation, onKeyDown, rowProps } = useKeyboardListNavigation(rows, isCurrent)

  return (
    <Popover
      open
      anchorEl={anchorEl}
      anchorOrigin={{ vertical: 'top', horizontal: 'right' }}
      transformOrigin={{ vertical: 'top', horizontal: 'right' }}
      onClose={onClose}
      slotProps={{
        paper: {
          className: css.popover,
          'aria-label': t('PICKER.SEARCH.DEFAULT'),
          // After a click on a tab, the user can continue typing. Results can be dragged.
          onMouseDown: (event: MouseEvent) => !(event.target as Element).closest('input, a') && event.preventDefault(),
        },
      }}
    >
      <div className={css.head}>
        <input
          // The user opens the popover to type.
          // biome-ignore lint/a11y/noAutofocus: see above
          autoFocus
          {...asTyped}
          className={css.input}
          autoComplete="off"
          placeholder={t('PICKER.SEARCH.DEFAULT')}
          role="combobox"
          aria-label={t('PICKER.SEARCH.DEFAULT')}
          aria-expanded={rows.length > 0}
          aria-controls={id}
          aria-activedescendant={rows.length ? `${id}-${active}` : undefined}
          value={query}
          onChange={(event) => {
            setQuery(event.target.value)
            setKeyboardLocation(0)
          }}
          onKeyDown={onKeyDown}
        />
        <SearchIcon color="currentColor" />
      </div>
      <TabRow
        className={css.tabs}
        items={(['all', ...searchableEntities] as const).map((id) => ({ id, name: t(labels[id]) }))}
        value={tab}
        onChange={(id) => {
          setTab(id)
          setKeyboardLocation(0)
        }}
      />
      <div className={css.results} id={id} role="listbox" aria-label={t(labels[tab])}>
        {groups.map(({ entity, hits }) => (
          <div key={entity} role="group" aria-label={t(labels[entity], { count: 2 })}>
            {(tab === 'all' || isElsewhere) && (
              <div className={`${css.group} ${text.caption}`} aria-hidden>
                {t(labels[entity], { count: query ? hits.length : 0 })}
              </div>
            )}
            {hits.map((hit) => {
              const index = rows.findIndex((row) => row.hit === hit)
              return (
                <SearchHitItem
                  key={`${hit.item.id}-${hit.contactId ?? ''}`}
                  {...rowProps(index)}
                  id={`${id}-${index}`}
                  aria-selected={index === active}
                  entity={entity}
                  hit={hit}
                  query={query}
                  onClick={() => {
                    onClose()
                    onElementSelected?.(hit.item, entity)
                  }}
                />
              )
            })}
          </div>
        ))}
      </div>
      {!!query.trim() && !isCurrent && !rows.length && <ComingLines />}
      {tryAgain && <FailedAlert text={t('SEARCH.FAILED')} onTryAgain={tryAgain} />}
      {isComplete && !rows.length && (
        <p className={css.nothing} role="status">
          {t('PICKER.NO_RESULTS_FOUND')}
        </p>
      )}
      {footerMap[tab] && (
        <div
          className={css.footer}
          // A button in the footer opens something else, which replaces the search.
          onClick={(event) => (event.target as Element).closest('button, a') && onClose()}
        >
          {footerMap[tab]}
        </div>
      )}
    </Popover>
  )
}
