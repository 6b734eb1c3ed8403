import { useState } from 'react'
import { useEntityChanged } from '../data/events.tsx'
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
  return isDeleted
}
