import { createContext, use, useEffect, useSyncExternalStore } from 'react'
import { invariant } from '../../lib/invariant.ts'
import type { TableInputs, TableInstance } from './types.ts'

/** The table that the toolbars, filters, cells and previews below belong to. */
export const TableContext = createContext<TableInstance | undefined>(undefined)

/**
 * The table around a component, for event handlers and for what never changes. It does not redraw the component: values
 * that are shown come from `useTableValue`.
 */
export function useTable(): TableInstance {
  const table = use(TableContext)
  invariant(table, NO_TABLE)
  return table
}
const NO_TABLE = 'There is no table here: wrap the component in <TableContext>.'

/**
 * Subscribes to one value of the table around a component, or of the given table. `select` must return the same object
 * while its content is the same, as all members of a table do.
 */
export function useTableValue<T>(select: (table: TableInstance) => T, given?: TableInstance): T {
  const table = given ?? use(TableContext)
  invariant(table, NO_TABLE)
  return useSyncExternalStore(table.subscribe, () => select(table))
}

/**
 * Gives a table its rows and columns. One component calls this for each table: the one that loads the data. It writes
 * during the render, so that the components below draw the new rows in the same pass; effects would draw them twice.
 * Subscribers that were not part of the pass are notified afterwards.
 */
export function useTableInputs(table: TableInstance, inputs: Partial<TableInputs>) {
  const tell = table.receive(inputs)
  // React stores what each subscriber has drawn in effects. Before that, every subscriber would run again.
  useEffect(() => queueMicrotask(tell), [tell])
}
