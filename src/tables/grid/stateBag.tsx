import { createContext, type ReactNode, use, useMemo, useState } from 'react'
import { invariant } from '../../lib/invariant.ts'
import type { TableInitialState, TableState, TableStateBag } from './types.ts'

const TableStateBagContext = createContext<TableStateBag | undefined>(undefined)

/** What one table shares with the toolbar, the filters and the data loading around it. The grid fills it once it has mounted. */
export function TableStateBagProvider({
  initialState,
  children,
}: {
  initialState?: TableInitialState
  children: ReactNode
}) {
  const [reported, report] = useState<Parameters<TableStateBag['report']>[0]>(nothingYet)
  const [underPressSelect, setUnderPressSelect] = useState(false)
  const [searchFilterText, setSearchFilterText] = useState('')
  const [atStart] = useState(initialState)
  const bag = useMemo(
    () => ({
      ...reported,
      report,
      underPressSelect,
      setUnderPressSelect,
      searchFilterText,
      setSearchFilterText,
      initialState: atStart,
    }),
    [reported, underPressSelect, searchFilterText, atStart],
  )
  return <TableStateBagContext value={bag}>{children}</TableStateBagContext>
}

const nothingYet = { tableState: null, tableInstance: null, columnsById: {}, visibleColumns: null }

export const useTableStateBag = () => use(TableStateBagContext)

export function useTableState(): TableState | null {
  const bag = useTableStateBag()
  invariant(bag, 'bag is undefined. Make sure you wrapped your component with <TableStateBagProvider />')
  return bag.tableState
}
