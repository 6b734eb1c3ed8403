import { useEffect, useMemo } from 'react'
import { useObjectLocks } from '../../data/locks.tsx'
import type { TableInstance, TableRecord } from '../grid/types.ts'
import { OBJECT_LOCK_COLUMN_ID } from '../schema.ts'

/** Rows that somebody is editing carry his id; the column that shows him is there while there is one. */
export function useLockedRows(
  data: readonly (TableRecord | null)[],
  instance: { current: TableInstance | null },
  noLockableEntity: boolean,
) {
  const { objectLocks } = useObjectLocks(noLockableEntity)
  const { rows, isAnyLocked } = useMemo(() => {
    // Under both spellings of an id: turning the ids of all rows into texts would cost more than the rest of a page.
    const holders = new Map<unknown, number>(
      noLockableEntity
        ? []
        : objectLocks.flatMap(({ entityId, userId }) => [
            [entityId, userId] as const,
            [Number(entityId), userId] as const,
          ]),
    )
    const rows = [...data]
    let isAnyLocked = false
    if (holders.size)
      data.forEach((record, index) => {
        const holder = holders.get(record?.id)
        if (holder === undefined) return
        rows[index] = { ...record, [OBJECT_LOCK_COLUMN_ID]: holder }
        isAnyLocked = true
      })
    return { rows: isAnyLocked ? rows : data, isAnyLocked }
  }, [data, objectLocks, noLockableEntity])

  useEffect(() => {
    const column = instance.current?.columns.find(({ id }) => id === OBJECT_LOCK_COLUMN_ID)
    if (column && column.isVisible !== isAnyLocked) instance.current?.toggleHideColumn(column.id, !isAnyLocked)
  })
  return rows
}
