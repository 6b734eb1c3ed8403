import { createContext, use } from 'react'
import type { EntityType } from '../../model/index.ts'

/** Whose records the list shows. */
export const TableEntityContext = createContext<{ entityType: EntityType } | null>(null)
export const useTableEntity = () => use(TableEntityContext)?.entityType

/** Why there are no rows: asking again may help, or the server cannot filter by a column. */
export const TableTroubleContext = createContext<{ retry?: () => void; refused?: string }>({})
