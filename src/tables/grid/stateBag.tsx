import { createContext, type ReactNode, use, useMemo, useState } from 'react'
import { invariant } from '../../lib/invariant.ts'
import type { GridSurroundings, TableInitialState, TableState, TableStateBag } from './types.ts'

const TableStateBagContext = createContext<TableStateBag | undefined>(undefined)
const GridSurroundingsContext = createContext<GridSurroundings | undefined>(undefined)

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
  const surroundings = useMemo(
    () => ({
      report,
      underPressSelect,
      setUnderPressSelect,
      searchFilterText,
      setSearchFilterText,
      initialState: atStart,
    }),
    [underPressSelect, searchFilterText, atStart],
  )
  const bag = useMemo(() => ({ ...reported, ...surroundings }), [reported, surroundings])
  return (
    <GridSurroundingsContext value={surroundings}>
      <TableStateBagContext value={bag}>{children}</TableStateBagContext>
    </GridSurroundingsContext>
  )
}

const nothingYet = { tableState: null, tableInstance: null, columnsById: {}, visibleColumns: null }

export const useTableStateBag = () => use(TableStateBagContext)

/** The part of the bag for the grid and its cells: what the grid reports itself does not draw them again. */
export const useGridSurroundings = () => use(GridSurroundingsContext)

export function useTableState(): TableState | null {
  const bag = useTableStateBag()
  invariant(bag, 'bag is undefined. Make sure you wrapped your component with <TableStateBagProvider />')
  return bag.tableState
}
