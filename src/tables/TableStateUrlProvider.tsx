import { type ReactNode, useEffect, useEffectEvent, useRef, useState } from 'react'
import { useLocation, useNavigationType, useSearchParams } from 'react-router'
import { SettingsCatalogue } from '../core/settings/catalogue.ts'
import { useSetting } from '../core/settings/SettingsProvider.tsx'
import { useCustomFieldsContext } from '../data/customFieldsContext.ts'
import type { EntityType } from '../model/index.ts'
import { withCustomFields } from './columns.ts'
import type { ListDefinition } from './defineList.ts'
import { TableStateBagProvider, useTableHandle } from './grid/stateBag.tsx'
import type { TableState } from './grid/types.ts'
import { decodeListSettings, encodeListSettings, readListSettings, settingsIn, toListSettings } from './listSettings.ts'

interface Props {
  list: ListDefinition
  entityType: EntityType
  /** The list is the page itself: its filters and sort stand in the address. */
  isPage: boolean
  children: ReactNode
}

/**
 * Holds the state of a list. It begins with what the address says, so that a reload, a bookmark and a shared link show
 * the same; from then on the address is told, and heard again only when somebody goes to another one.
 */
export function TableStateUrlProvider({ list, entityType, isPage, children }: Props) {
  const { customFields } = useCustomFieldsContext()
  const hidesClosed = useSetting(SettingsCatalogue.hideClosedEntities({ entityType })).value
  const columns = withCustomFields(list.columns, customFields)
  const read = (text: string) => readListSettings(decode(text), columns, { defaultSort: list.defaultSort, hidesClosed })
  const { settings } = useAddress()
  const [atStart] = useState(() => read(isPage ? settings : ''))
  return (
    <TableStateBagProvider initialState={atStart}>
      <StandingFilters filters={read('').filters} />
      {isPage && <AddressSync read={read} />}
      {children}
    </TableStateBagProvider>
  )
}

function decode(text: string) {
  const settings = text ? decodeListSettings(text) : {}
  if (!settings) console.warn('Could not parse the settings param.')
  return settings ?? {}
}

/** Whether closed records are hidden is always said: when all filters are taken away, the user's own habit fills in. */
function StandingFilters({ filters }: { filters: TableState['filters'] }) {
  useTableHandle().receive({ standingFilters: filters })
  return null
}

function useAddress() {
  const { pathname } = useLocation()
  const [query, setQuery] = useSearchParams()
  return { pathname, settings: settingsIn(query), setQuery }
}

function AddressSync({ read }: { read: (text: string) => Pick<TableState, 'filters' | 'sortBy'> }) {
  const table = useTableHandle()
  const { pathname, settings, setQuery } = useAddress()
  const { key, state } = useLocation()
  const isOwnChange = useNavigationType() === 'REPLACE' && !!state?.isTold
  const isCovered = pathname.includes('/details/')
  /** What the address said last, and what it was told: not every filter can be read from an address again. */
  const known = useRef({ settings, filters: table.state.filters, sortBy: table.state.sortBy })

  const tell = useEffectEvent(() => {
    const { filters, sortBy } = table.state
    if (filters === known.current.filters && sortBy === known.current.sortBy) return
    // Somebody is on his way to another page, which React is still drawing: this address would fetch him back.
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
