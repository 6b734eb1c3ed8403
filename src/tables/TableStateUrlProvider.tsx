import { createContext, type ReactNode, useEffect, useEffectEvent, useRef, useState } from 'react'
import { matchPath, useSearchParams } from 'react-router'
import { SettingsCatalogue } from '../core/settings/catalogue.ts'
import { useSetting } from '../core/settings/SettingsProvider.tsx'
import { parseTenantPath, useTenantLocation } from '../core/tenant.tsx'
import type { EntityType } from '../model/index.ts'
import { FilterType } from './filters/filterTypes.ts'
import { deserializeFilter } from './filters/kinds.ts'
import { TableStateBagProvider, useTableStateBag } from './grid/stateBag.tsx'
import type { ColumnFilterEntry, TableInstance, TableState } from './grid/types.ts'
import { decodeListSettings, encodeListSettings, toListSettings } from './listSettings.ts'

/** False while a list has not taken over the filters of its address yet: until then it asks for nothing. */
export const ListRestoredContext = createContext(true)

const listPaths = ['/:fileType', '/more/entity/:entityType', '/:fileType/:fileId/entity/:entityType']

/**
 * Keeps a list's filters and sort in its address, so that a reload, a bookmark and a shared link show the same.
 * Lists in dialogs and panels leave the address alone.
 */
export function TableStateUrlProvider({ entityType, children }: { entityType: EntityType; children: ReactNode }) {
  return (
    <TableStateBagProvider>
      <AddressSync entityType={entityType}>{children}</AddressSync>
    </TableStateBagProvider>
  )
}

function AddressSync({ entityType, children }: { entityType: EntityType; children: ReactNode }) {
  const { tableInstance, tableState } = useTableStateBag()!
  const { pathname } = useTenantLocation()
  const [page = '', form] = pathname.split('/details/')
  const isListPage = listPaths.some((pattern) => matchPath(pattern, page))
  const isListAddress = isListPage && form === undefined
  const [query, setQuery] = useSearchParams()
  // A blank is what a plus sign becomes that nobody escaped.
  const settings = query.get('settings')?.replaceAll(' ', '+') ?? ''
  const hidesClosed = useSetting(SettingsCatalogue.hideClosedEntities({ entityType })).value
  const [isRestored, setRestored] = useState(false)
  /** What was written here and has not come back as the address yet. */
  const written = useRef<string[]>([])

  const read = useEffectEvent((table: TableInstance) => {
    // Behind a form that was opened by its own address the list begins as ever; later it is left as it is.
    if (isRestored && !isListAddress) return
    const own = written.current.indexOf(settings)
    if (own >= 0) written.current.splice(0, own + 1)
    else restoreListSettings(table, settings, hidesClosed)
    setRestored(true)
  })
  useEffect(() => {
    // The columns, which say what the address means, are known once the grid has mounted.
    // oxlint-disable-next-line react/set-state-in-effect
    if (tableInstance && isListPage) read(tableInstance)
  }, [tableInstance, isListAddress, isListPage, settings])

  const write = useEffectEvent((table: TableInstance) => {
    // Somebody is on his way to another page, which React is still drawing: this address would fetch him back.
    if (parseTenantPath(window.location.pathname).restPath !== pathname) return
    const filters = withClosedStatus(table, table.state.filters, hidesClosed)
    // All filters were taken away; what that means for closed records must not change with the next reload.
    if (filters !== table.state.filters) return table.setAllFilters(filters)
    const current = toListSettings(table.state)
    const text = Object.keys(current).length > 0 ? encodeListSettings(current) : ''
    if (text === (written.current.at(-1) ?? settings)) return
    written.current.push(text)
    setQuery(
      (before) => {
        const next = new URLSearchParams(before)
        if (text) next.set('settings', text)
        else next.delete('settings')
        return next
      },
      { replace: true },
    )
  })
  const { filters, sortBy } = tableState ?? {}
  useEffect(() => {
    if (tableInstance && isListAddress && isRestored) write(tableInstance)
  }, [tableInstance, isListAddress, isRestored, filters, sortBy])

  return <ListRestoredContext value={isRestored || !isListPage}>{children}</ListRestoredContext>
}

/** Sets what a text from an address says, as far as the list still has the columns; closed records hide unless it says otherwise. */
export function restoreListSettings(table: TableInstance, text: string, hidesClosed: boolean) {
  const settings = text ? decodeListSettings(text) : {}
  if (!settings) console.warn('Could not parse the settings param.')
  const { filter = [], sort = [] } = settings ?? {}
  const columns = new Map(table.columns.map((column) => [column.id, column]))

  const known = filter.flatMap((stored): ColumnFilterEntry[] => {
    const filterType = columns.get(stored.id)?.filterType
    const value = filterType && deserializeFilter(stored, filterType)
    return value ? [{ id: stored.id, value: { ...value, filterType } }] : []
  })

  const filters = withClosedStatus(table, known, hidesClosed)
  const sortBy = sort.filter(({ id }) => columns.get(id)?.canSort)

  // What is there already stays: new filters would take the selection away.
  const isNew = (next: Partial<TableState>) =>
    JSON.stringify(toListSettings({ ...table.state, ...next })) !== JSON.stringify(toListSettings(table.state))
  if (isNew({ filters })) table.setAllFilters(filters)
  if (sortBy.length > 0 && isNew({ sortBy })) table.setSortBy(sortBy)
}

/** Whether closed records are hidden is always said; the user's own habit fills in. */
function withClosedStatus({ columns }: TableInstance, filters: ColumnFilterEntry[], hidesClosed: boolean) {
  const { ClosedStatus: filterType } = FilterType
  const column = columns.find((column) => column.filterType === filterType)
  if (!column || filters.some(({ id }) => id === column.id)) return filters
  return [...filters, { id: column.id, value: { value: hidesClosed, filterType } }]
}
