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

export type FileType = 'customer' | 'supplier' | 'project'

/** The open file page of a customer, a supplier or a project. */
export interface BaseData {
  id: number | string
  type: FileType
  title?: string
  pending: boolean
  data?: Record<string, unknown> | null
  contactMetadata?: unknown
  activeView?: string
  onActiveViewChange?: (view: string) => void
}
export const BaseDataContext = createContext<BaseData | null>(null)
