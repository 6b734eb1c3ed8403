import { createContext, type ReactNode, use } from 'react'
import type { DataFilter } from '../data/request.ts'
import { invariant } from '../lib/invariant.ts'

const TablePrefilterContext = createContext<{ prefilter: DataFilter | null } | null>(null)

/** What every list below it always filters by. */
export function TablePrefilterProvider({ prefilter, children }: { prefilter: DataFilter | null; children: ReactNode }) {
  return <TablePrefilterContext value={{ prefilter }}>{children}</TablePrefilterContext>
}

export function useTablePrefilter() {
  const value = use(TablePrefilterContext)
  invariant(value, 'context is null. Make sure you wrapped your component with <TablePrefilterProvider />')
  return value
}
