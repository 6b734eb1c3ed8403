import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { useLocation, useNavigationType, useSearchParams } from 'react-router'
import { SettingsCatalogue } from '../core/settings/catalogue.ts'
import { useSetting } from '../core/settings/SettingsProvider.tsx'
import { useCustomFieldsContext } from '../data/customFieldsContext.ts'
import { useLatest } from '../lib/useLatest.ts'
import type { EntityType } from '../model/index.ts'
import { withCustomFields } from './columns.ts'
import type { ListDefinition } from './defineList.ts'
import { createTable } from './grid/table.ts'
import type { TableInputs } from './grid/types.ts'
import { useTable } from './grid/useTable.tsx'
import { decodeListSettings, encodeListSettings, readListSettings, settingsIn, toListSettings } from './listSettings.ts'

interface ListOptions {
  list: ListDefinition
  /** Whose forms, rights and settings belong to the rows. */
  entity: EntityType
}

interface Options extends ListOptions, Pick<TableInputs, 'rowId'> {
  /** The list is the page itself: its filters and sort stand in the address. */
  isPage: boolean
}

/**
 * The table of a list. On a page it begins with what the address says, so that a reload, a bookmark and a shared link
 * show the same; from then on `ListAddress` keeps the two together.
 */
export function useListTable({ list, entity, isPage, rowId }: Options) {
  const read = useSettingsReader({ list, entity })
  const latest = useLatest(read)
  const [table] = useState(() =>
    createTable(
      // Whether closed records are hidden is always said: when all filters are taken away, the user's own habit fills in.
      { entity, rowId, standingFilters: () => latest.current('').filters },
      read(isPage ? settingsIn(new URLSearchParams(location.search)) : ''),
    ),
  )
  return table
}

/** Reads the settings of an address as this list understands them. */
function useSettingsReader({ list, entity }: ListOptions) {
  const { customFields } = useCustomFieldsContext()
  const hidesClosed = useSetting(SettingsCatalogue.hideClosedEntities({ entityType: entity })).value
  const columns = withCustomFields(list.columns, customFields)
  return (text: string) => readListSettings(decode(text), columns, { defaultSort: list.defaultSort, hidesClosed })
}

function decode(text: string) {
  const settings = text ? decodeListSettings(text) : {}
  if (!settings) console.warn('Could not parse the settings param.')
  return settings ?? {}
}

/** Tells the address of a page what its list shows, and the list when the user goes to another address. Draws nothing. */
export function ListAddress(list: ListOptions) {
  const table = useTable()
  const read = useSettingsReader(list)
  const { pathname, key, state } = useLocation()
  const [query, setQuery] = useSearchParams()
  const settings = settingsIn(query)
  const isOwnChange = useNavigationType() === 'REPLACE' && !!state?.isTold
  const isCovered = pathname.includes('/details/')
  /** What the address said last, and what it was told: not every filter can be read from an address again. */
  const known = useRef({ settings, filters: table.state.filters, sortBy: table.state.sortBy })

  const tell = useEffectEvent(() => {
    const { filters, sortBy } = table.state
    if (filters === known.current.filters && sortBy === known.current.sortBy) return
    // The user is on the way to another page, which React is still drawing: this address would fetch them back.
    if (isCovered || window.location.pathname !== pathname) return
    const told = filters.length + sortBy.length > 0 ? encodeListSettings(toListSettings(table.state)) : ''
    Object.assign(known.current, { filters, sortBy })
    setQuery(
      (before) => {
        const query = new URLSearchParams(before)
        if (told) query.set('settings', told)
        else query.delete('settings')
        return query
      },
      { replace: true, state: { ...state, isTold: true } },
    )
  })
  useEffect(() => table.subscribe(() => tell()), [table])

  const hear = useEffectEvent(() => {
    if (isCovered) return
    const isNews = settings !== known.current.settings && !isOwnChange
    known.current.settings = settings
    if (!isNews) return tell()
    const next = read(settings)
    Object.assign(known.current, next)
    table.change(next)
  })
  // biome-ignore lint/correctness/useExhaustiveDependencies: every navigation has a key of its own
  useEffect(() => hear(), [key])
  return null
}
