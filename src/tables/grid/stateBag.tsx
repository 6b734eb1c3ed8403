import { createContext, type ReactNode, use, useState, useSyncExternalStore } from 'react'
import { PrintBagProvider } from '../../core/printBag.tsx'
import { useRequired } from '../../lib/useRequired.ts'
import { createTable } from './table.ts'
import type { TableInstance, TableState } from './types.ts'

const TableContext = createContext<TableInstance | undefined>(undefined)

/** Holds one table for everything around it: toolbars, filters, previews and the loading of its data. */
export function TableStateBagProvider({
  initialState,
  children,
}: {
  initialState?: Partial<TableState>
  children: ReactNode
}) {
  const [table] = useState(() => createTable(initialState))
  return (
    <OwnTable table={table}>
      <PrintBagProvider>{children}</PrintBagProvider>
    </OwnTable>
  )
}

/** A table inside another, such as in a preview, is one of its own: its cells and rows look to it. */
export const OwnTable = ({ table, children }: { table: TableInstance; children: ReactNode }) => (
  <TableContext value={table}>{children}</TableContext>
)

/** What the table around a component shares with it, as it is now; undefined where there is none. */
export function useTableStateBag() {
  const tableInstance = use(TableContext)
  const tableState = useSyncExternalStore(tableInstance?.subscribe ?? never, () => tableInstance?.state)
  if (!tableInstance || !tableState) return undefined
  const { underPressSelect, searchFilterText } = tableState
  return {
    tableInstance,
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

/** The table that a toolbar or a list always has around it. */
export function useTable(): TableInstance {
  useTableStateBag()
  return useTableHandle()
}

/** The same for who only changes it, or is told by others when to look: a row that somebody selects does not draw him again. */
export const useTableHandle = (): TableInstance =>
  useRequired(TableContext, 'bag is undefined. Make sure you wrapped your component with <TableStateBagProvider />')

/** One thing about a table, for the many who would else be drawn with every change of it. */
export function useTableValue<T>(select: (state: TableState) => T): T | undefined {
  const table = use(TableContext)
  return useSyncExternalStore(table?.subscribe ?? never, () => table && select(table.state))
}

const never = () => () => {}
