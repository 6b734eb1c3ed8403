import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { reconnected } from '../data/apiClient.tsx'
import { useEntityChanged } from '../data/events.tsx'
import { useIsLocked } from '../data/locks.tsx'
import type { EntityType } from '../model/index.ts'
import type { FormSource } from './form.ts'
import { useMask } from './mask.tsx'

/** Follows what others do to the open record; answers whether it is gone. */
export function useRecordNews(entity: EntityType, objectType: string | undefined, { refetch }: FormSource) {
  const { id, isCreateMode } = useMask()
  const [isDeleted, setDeleted] = useState(false)
  useEntityChanged({
    disabled: isCreateMode,
    ...(objectType ? { objectsType: [objectType] } : { entity }),
    onEntityChanged: ({ objCode, objId, changeType }) => {
      if (![objCode, objId].some((changed) => String(changed) === String(id))) return
      if (changeType === 'ITEM_DELETED') setDeleted(true)
      else void refetch?.()
    },
  })

  // What happened while the connection was lost, or while somebody else held the record, may not have been heard.
  const locked = useIsLocked()
  const wasLocked = useRef(locked)
  const lookAgain = useEffectEvent(() => void refetch?.())
  useEffect(() => {
    if (wasLocked.current && !locked) lookAgain()
    wasLocked.current = locked
  }, [locked])
  useEffect(() => {
    const back = reconnected.subscribe(() => lookAgain())
    return () => back.unsubscribe()
  }, [])
  return isDeleted
}
