import { type ReactNode, useEffect, useEffectEvent, useState } from 'react'
import { matchPath, useLocation, useNavigationType, useSearchParams } from 'react-router'
import { SettingsCatalogue } from '../core/settings/catalogue.ts'
import { useSetting } from '../core/settings/SettingsProvider.tsx'
import { parseTenantPath, useTenantLocation } from '../core/tenant.tsx'
import { useCustomFieldsContext } from '../data/customFieldsContext.ts'
import type { EntityType } from '../model/index.ts'
import { withCustomFields } from './columns.ts'
import type { ListDefinition } from './defineList.ts'
import { TableStateBagProvider, useTableHandle } from './grid/stateBag.tsx'
import type { TableInitialState, TableState } from './grid/types.ts'
import { decodeListSettings, encodeListSettings, readListSettings, toListSettings } from './listSettings.ts'

interface Props {
  list: ListDefinition
  entityType: EntityType
  /** The list is the page itself: its filters and sort stand in the address. */
  isPage: boolean
  initialState?: TableInitialState
  children: ReactNode
}

/**
 * Holds the state of a list. It begins with what the address says, so that a reload, a bookmark and a shared link show
 * the same; from then on the address is told, and heard again only when somebody goes to another one.
 */
export function TableStateUrlProvider({ list, entityType, isPage, initialState, children }: Props) {
  const { customFields } = useCustomFieldsContext()
  const hidesClosed = useSetting(SettingsCatalogue.hideClosedEntities({ entityType })).value
  const columns = withCustomFields(list.columns, customFields)
  const read = (text: string) => readListSettings(decode(text), columns, list.defaultSort, hidesClosed)
  const address = useListAddress()
  const [atStart] = useState(() => ({ ...initialState, ...read(isPage ? address.settings : '') }))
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

const listPaths = ['/:fileType', '/more/entity/:entityType', '/:fileType/:fileId/entity/:entityType']

function useListAddress() {
  const { pathname } = useTenantLocation()
  const [query, setQuery] = useSearchParams()
  return {
    pathname,
    /** Not while a form stands over the list. */
    isList: listPaths.some((pattern) => matchPath(pattern, pathname)),
    // A blank is what a plus sign becomes that nobody escaped.
    settings: query.get('settings')?.replaceAll(' ', '+') ?? '',
    setQuery,
  }
}

function AddressSync({ read }: { read: (text: string) => Pick<TableState, 'filters' | 'sortBy'> }) {
  const table = useTableHandle()
  const { pathname, isList, settings, setQuery } = useListAddress()
  const { key, state } = useLocation()
  const isOwnChange = useNavigationType() === 'REPLACE' && !!state?.isTold

  const tell = useEffectEvent(() => {
    // Somebody is on his way to another page, which React is still drawing: this address would fetch him back.
    if (!isList || parseTenantPath(window.location.pathname).restPath !== pathname) return
    const next = toListSettings(table.state)
    setQuery(
      (before) => {
        const query = new URLSearchParams(before)
        if (next.filter || next.sort) query.set('settings', encodeListSettings(next))
        else query.delete('settings')
        return query
      },
      { replace: true, state: { ...state, isTold: true } },
    )
  })
  useEffect(() => {
    let { filters, sortBy } = table.state
    return table.subscribe(() => {
      const next = table.state
      if (next.filters === filters && next.sortBy === sortBy) return
      filters = next.filters
      sortBy = next.sortBy
      tell()
    })
  }, [table])

  const hear = useEffectEvent(() => {
    if (!isList || isOwnChange) return
    const next = read(settings)
    const isSame = JSON.stringify(toListSettings(next)) === JSON.stringify(toListSettings(table.state))
    if (!isSame) table.change(next)
  })
  // biome-ignore lint/correctness/useExhaustiveDependencies: every navigation has a key of its own
  useEffect(() => hear(), [key])
  return null
}
