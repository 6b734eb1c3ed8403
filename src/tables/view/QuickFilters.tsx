import type { ReactNode } from 'react'
import type { GridColumn } from '../columns.ts'
import css from './QuickFilters.module.css'

/** The filters beside a list, in blocks with a title each. */
export const QuickFilters = ({ children }: { children: ReactNode }) => <div className={css.root}>{children}</div>

export const QuickFilterSection = ({ children }: { children: ReactNode }) => <section>{children}</section>

/** The title of a block, with space for a button at the right. */
export const QuickFilterSectionHeader = ({ children }: { children: ReactNode }) => (
  <header className={css.header}>{children}</header>
)

/** Connects a picker for several values with a column's filter. An empty value removes the filter. */
export const makeColumnFilterSetter = (column: GridColumn | undefined) => (values: unknown[]) =>
  column?.setFilter(values.length && column.filterType ? { value: values, filterType: column.filterType } : null)
