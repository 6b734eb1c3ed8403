import { createContext, type ReactNode, use, useState, useSyncExternalStore } from 'react'
import { PrintBagProvider } from '../../core/printBag.tsx'
import { useRequired } from '../../lib/useRequired.ts'
import { createTable } from './table.ts'
import type { TableInitialState, TableInstance, TableState } from './types.ts'

interface Shared {
  tableInstance: TableInstance
  initialState: TableInitialState
}
const TableContext = createContext<Shared | undefined>(undefined)

/** Holds the state of one table for everything around it: toolbars, filters, previews and the loading of its data. */
export function TableStateBagProvider({
  initialState = {},
  children,
}: {
  initialState?: TableInitialState
  children: ReactNode
}) {
  const [shared] = useState(() => ({ tableInstance: createTable(initialState), initialState }))
  return (
    <TableContext value={shared}>
      <PrintBagProvider>{children}</PrintBagProvider>
    </TableContext>
  )
}

/** A table inside another, such as in a preview, is one of its own: its cells and rows look to it. */
export function OwnTable({ table, children }: { table: TableInstance; children: ReactNode }) {
  const outer = use(TableContext)
  const [own] = useState({ tableInstance: table, initialState: {} })
  return outer?.tableInstance === table ? children : <TableContext value={own}>{children}</TableContext>
}

/** What a table shares with the screen around it, as it is now; undefined outside of a provider. */
export function useTableStateBag() {
  const shared = use(TableContext)
  const tableState = useSyncExternalStore(shared?.tableInstance.subscribe ?? never, () => shared?.tableInstance.state)
  if (!shared || !tableState) return undefined
  const { tableInstance } = shared
  const { underPressSelect, searchFilterText } = tableState
  return {
    ...shared,
    tableState,
    get columnsById() {
      return tableInstance.columnsById
    },
    get visibleColumns() {
      return tableInstance.visibleColumns
    },
    underPressSelect,
    setUnderPressSelect: (underPressSelect: boolean) => tableInstance.change({ underPressSelect }),
    searchFilterText,
    setSearchFilterText: (searchFilterText: string) => tableInstance.change({ searchFilterText }),
  }
}
export type TableStateBag = NonNullable<ReturnType<typeof useTableStateBag>>

/** The table that a toolbar or a list always has around it. */
export function useTable(): TableInstance {
  useTableStateBag()
  return useTableHandle()
}

/** The same for who only changes it, or is told by others when to look: a row that somebody selects does not draw him again. */
export function useTableHandle(): TableInstance {
  const shared = useRequired(
    TableContext,
    'bag is undefined. Make sure you wrapped your component with <TableStateBagProvider />',
  )
  return shared.tableInstance
}

export const useTableState = (): TableState => useTable().state

/** One thing about a table, for the many who would else be drawn with every change of it. */
export function useTableValue<T>(select: (state: TableState) => T): T | undefined {
  const table = use(TableContext)?.tableInstance
  return useSyncExternalStore(table?.subscribe ?? never, () => table && select(table.state))
}

const never = () => () => {}
