import { createContext, use, useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react'
import { useLocation, useNavigationType, useSearchParams } from 'react-router'
import { SettingsCatalogue } from '../core/settings/catalogue.ts'
import { useSetting } from '../core/settings/SettingsProvider.tsx'
import { useCustomFieldsContext } from '../data/customFieldsContext.ts'
import { isEqual } from '../lib/equal.ts'
import { useLatest } from '../lib/useLatest.ts'
import type { EntityType } from '../model/index.ts'
import type { ListDefinition } from './defineList.ts'
import { createTable } from './grid/table.ts'
import type { TableInputs } from './grid/types.ts'
import { useTable } from './grid/useTable.tsx'
import { withCommonColumns } from './listColumns.ts'
import { keepListPlace, listPlaceOf, scrollListBack } from './listPlace.ts'
import { decodeOrRefuse, encodeListSettings, readListSettings, settingsIn, toListSettings } from './listSettings.ts'

/**
 * The encoded settings of a list page whose address contains none: below the address of a customer, the list shows only
 * their records. Empty for lists that belong to no record.
 */
export const PageSettingsContext = createContext('')

/** Stands in the address if the user has removed all filters of such a list. */
export const NO_SETTINGS = encodeListSettings({})

interface ListOptions {
  list: ListDefinition
  /** The entity whose forms, rights and settings apply to the rows. */
  entity: EntityType
}

interface Options extends ListOptions, Pick<TableInputs, 'rowId'> {
  /** The list is the page itself, so its filters and sort order are in the address. */
  isPage: boolean
}

/**
 * Makes the table of a list. On a page it starts with the filters and the sort order of the address, so that a reload, a
 * bookmark and a shared link show the same rows, and after Back with everything else that the user left there.
 * `ListAddress` keeps both up to date.
 */
export function useListTable({ list, entity, isPage, rowId }: Options) {
  const read = useSettingsReader({ list, entity })
  const latest = useLatest(read)
  const ofPage = use(PageSettingsContext)
  const [table] = useState(() => {
    const { top: _, ...place } = (isPage && listPlaceOf(history.state?.key)) || { top: 0 }
    return createTable(
      // The filter for closed records is never absent. When the user clears all filters, it returns to their last choice.
      { entity, rowId, standingFilters: () => latest.current(NO_SETTINGS).filters },
      { ...read(isPage ? settingsIn(new URLSearchParams(location.search)) || ofPage : ''), ...place },
    )
  })
  return table
}

/** Returns the function that reads the settings of an address for this list. */
function useSettingsReader({ list, entity }: ListOptions) {
  const { customFields } = useCustomFieldsContext()
  const hidesClosed = useSetting(SettingsCatalogue.hideClosedEntities({ entityType: entity })).value
  const columns = withCommonColumns(list.columns, customFields)
  return (text: string) =>
    readListSettings(decodeOrRefuse(text), columns, { defaultSort: list.defaultSort, hidesClosed })
}

/**
 * Writes the filters and the sort order of a list into the address, and applies them when the user goes to another
 * address. Keeps the rest of its state for the history entry. It is a component, so that a changed address does not redraw the list.
 */
export function ListAddress(list: ListOptions) {
  const table = useTable()
  const read = useSettingsReader(list)
  const { pathname, key, state } = useLocation()
  const [query, setQuery] = useSearchParams()
  const ofPage = use(PageSettingsContext)
  const settings = settingsIn(query) || ofPage
  const isOwnChange = useNavigationType() === 'REPLACE' && !!state?.isWritten
  const isCovered = pathname.includes('/details/')
  /** The last settings read and written, compared by identity. */
  const known = useRef({ settings, filters: table.state.filters, sortBy: table.state.sortBy })
  /** The key of the history entry whose list is shown. */
  const entry = useRef<string>(undefined)

  const writeAddress = useEffectEvent(() => {
    const { filters, sortBy } = table.state
    if (filters === known.current.filters && sortBy === known.current.sortBy) return
    // React is still drawing the next page. Writing this address now would bring the user back.
    if (isCovered || window.location.pathname !== pathname) return
    const isWritten = filters.length + sortBy.length > 0 || ofPage
    const written = isWritten ? encodeListSettings(toListSettings(table.state)) : ''
    Object.assign(known.current, { filters, sortBy })
    setQuery(
      (before) => {
        const query = new URLSearchParams(before)
        if (written) query.set('settings', written)
        else query.delete('settings')
        return query
      },
      { replace: true, state: { ...state, isWritten: true } },
    )
  })
  useEffect(() => table.subscribe(() => writeAddress()), [table])

  const changeEntry = useEffectEvent(() => {
    const isOther = entry.current !== key && !isOwnChange
    if (isOther && entry.current) keepListPlace(entry.current, table)
    entry.current = key
    return isOther ? listPlaceOf(key) : undefined
  })
  useLayoutEffect(() => {
    const leave = () => {
      if (entry.current) keepListPlace(entry.current, table)
    }
    window.addEventListener('pagehide', leave)
    return () => {
      window.removeEventListener('pagehide', leave)
      leave()
    }
  }, [table])

  const readAddress = useEffectEvent(() => {
    if (isCovered) return
    const place = changeEntry()
    const isOtherAddress = settings !== known.current.settings && !isOwnChange
    known.current.settings = settings
    if (isOtherAddress) {
      const next = read(settings)
      Object.assign(known.current, next)
      table.change(next)
    } else writeAddress()
    if (!place) return
    const { searchFilterText, groupBy, top, lastRow, ...selection } = place
    if (!isEqual(groupBy, table.state.groupBy)) table.setGroupBy(groupBy)
    // The selection belongs to these rows, so it comes last.
    table.change({ searchFilterText, ...selection })
    scrollListBack(table, { top, lastRow })
  })
  // biome-ignore lint/correctness/useExhaustiveDependencies: each navigation has its own key
  useEffect(() => readAddress(), [key])
  return null
}
