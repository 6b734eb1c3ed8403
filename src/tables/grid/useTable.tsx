import { createContext, use, useEffect, useSyncExternalStore } from 'react'
import { invariant } from '../../lib/invariant.ts'
import type { TableInputs, TableInstance } from './types.ts'

/** The table of everything below: toolbars, filters, previews, cells. One inside another, as in a preview, is its own. */
export const TableContext = createContext<TableInstance | undefined>(undefined)

/** The table around a component, to change it or to ask it later. What the component shows comes from `useTableValue`. */
export function useTable(): TableInstance {
  const table = use(TableContext)
  invariant(table, NO_TABLE)
  return table
}
const NO_TABLE = 'There is no table here: wrap the component in <TableContext>.'

/**
 * One value of the table around a component, or of the given one. The component is drawn again when the value changes,
 * so `select` returns the same object while nothing in it has changed, as all members of a table do.
 */
export function useTableValue<T>(select: (table: TableInstance) => T, given?: TableInstance): T {
  const table = given ?? use(TableContext)
  invariant(table, NO_TABLE)
  return useSyncExternalStore(table.subscribe, () => select(table))
}

/**
 * Gives a table what it draws. Only its owner does so, the one component that has the data. What is drawn together with
 * the owner shows the new rows at once; all other parts hear of them when React is done.
 */
export function useTableInputs(table: TableInstance, inputs: Partial<TableInputs>) {
  const tell = table.receive(inputs)
  // Once React has noted what each part has drawn: else all of them would run again.
  useEffect(() => queueMicrotask(tell), [tell])
}
