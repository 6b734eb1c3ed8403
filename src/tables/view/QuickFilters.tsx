import type { ReactNode } from 'react'
import type { GridColumn } from '../grid/types.ts'
import css from './QuickFilters.module.css'

/** What narrows a list down from the side: blocks with a title each. */
export const QuickFilters = ({ children }: { children: ReactNode }) => <div className={css.root}>{children}</div>

export const QuickFilterSection = ({ children }: { children: ReactNode }) => <section>{children}</section>

/** The title, with room for a button at its right. */
export const QuickFilterSectionHeader = ({ children }: { children: ReactNode }) => (
  <header className={css.header}>{children}</header>
)

/** Lets a picker of several values filter a column; emptied, it takes the filter away. */
export const makeColumnFilterSetter = (column: GridColumn | undefined) => (values: unknown[]) =>
  column?.setFilter(values.length && column.filterType ? { value: values, filterType: column.filterType } : null)
