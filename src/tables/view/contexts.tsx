import { createContext, use } from 'react'
import type { EntityType } from '../../model/index.ts'
import type { GridColumn } from '../grid/types.ts'

/** Whose records the list shows. */
export const TableEntityContext = createContext<{ entityType: EntityType } | null>(null)
export const useTableEntity = () => use(TableEntityContext)?.entityType

/** Asks again for a list that could not be loaded; null while there is nothing to repeat. */
export const TableRetryContext = createContext<(() => void) | null>(null)

/** The columns that a chooser offers. */
export const VisibleColumnsContext = createContext<GridColumn[]>([])
