import { createContext, type ReactNode } from 'react'
import type { DataFilter } from '../data/request.ts'
import { useRequired } from '../lib/useRequired.ts'

const TablePrefilterContext = createContext<{ prefilter: DataFilter | null } | null>(null)

/** What every list below it always filters by. */
export function TablePrefilterProvider({ prefilter, children }: { prefilter: DataFilter | null; children: ReactNode }) {
  return <TablePrefilterContext value={{ prefilter }}>{children}</TablePrefilterContext>
}

export const useTablePrefilter = () =>
  useRequired(
    TablePrefilterContext,
    'context is null. Make sure you wrapped your component with <TablePrefilterProvider />',
  )
