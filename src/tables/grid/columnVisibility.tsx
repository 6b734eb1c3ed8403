import { createContext, use, useCallback, useEffect, useMemo, useState } from 'react'
import { useLatest } from '../../lib/useLatest.ts'
import { SELECTION_COLUMN_ID } from '../schema.ts'
import type { TableInstance } from './types.ts'

interface ColumnVisibility {
  /** The column that has just been shown, for a moment. */
  toggledColumnId: string | undefined
  toggleColumnVisibility: (columnId: string) => void
  disabledColumns: string[]
}

const ColumnVisibilityContext = createContext<ColumnVisibility | undefined>(undefined)
export const ColumnVisibilityProvider = ColumnVisibilityContext
export const useColumnVisibilityContext = () => use(ColumnVisibilityContext)

interface Options {
  /** Answers the mounted grid. */
  getInstance: () => TableInstance | null
  onVisibilityChange?: (columnIds: string[]) => void
  orderColumns?: (columnIds: string[]) => string[]
  disabledColumns?: string[]
}

/** Shows and hides columns; one that comes back stands last and draws attention for a moment. */
export function useColumnVisibility(options: Options): ColumnVisibility {
  const latest = useLatest(options)
  const [toggledColumnId, setToggledColumnId] = useState<string>()
  useEffect(() => {
    if (!toggledColumnId) return
    const timer = setTimeout(() => setToggledColumnId(undefined), 300)
    return () => clearTimeout(timer)
  }, [toggledColumnId])

  const toggleColumnVisibility = useCallback(
    (columnId: string) => {
      const { getInstance, onVisibilityChange, orderColumns = (ids) => ids } = latest.current
      const instance = getInstance()
      const column = instance?.columns.find(({ id }) => id === columnId)
      if (!instance || !column) return
      const others = instance.visibleColumns.map(({ id }) => id).filter((id) => id !== columnId)
      instance.toggleHideColumn(columnId, column.isVisible)
      if (column.isVisible) {
        onVisibilityChange?.(others)
        return
      }
      setToggledColumnId(columnId)
      const order = orderColumns([...others, columnId])
      instance.setColumnOrder([SELECTION_COLUMN_ID, ...order.filter((id) => id !== SELECTION_COLUMN_ID)])
      onVisibilityChange?.(order)
    },
    [latest],
  )

  const listed = options.disabledColumns?.join('\n') ?? ''
  return useMemo(
    () => ({ toggledColumnId, toggleColumnVisibility, disabledColumns: listed ? listed.split('\n') : [] }),
    [toggledColumnId, toggleColumnVisibility, listed],
  )
}
