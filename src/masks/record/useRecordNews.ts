import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { reconnected } from '../../data/apiClient.tsx'
import { isAbout } from '../../data/entityChanges.ts'
import { useEntityChanged } from '../../data/events.tsx'
import { useIsLocked } from '../../data/locks.tsx'
import { type MaskConfig, useMask } from '../mask.tsx'
import type { FormDefinition, FormSource } from './form.ts'

interface Options {
  form: FormDefinition
  mask: MaskConfig
  onNews: (isDeleted: boolean) => void
}

/** Hears of what others do to the record of a form. */
function useNews({ form, mask, onNews }: Options) {
  // The contacts of customers and those of suppliers are numbered separately.
  const objectType = form.objectType?.(mask)
  useEntityChanged({
    disabled: mask.isCreateMode,
    entity: form.entity,
    onEntityChanged: (info) => {
      if (isAbout(info, mask.id) && (!objectType || info.objType === objectType))
        onNews(info.changeType === 'ITEM_DELETED')
    },
  })
}

/** Asks for the record again when others have changed it, be it while the form is still being drawn. */
export function useRecordNews(form: FormDefinition, mask: MaskConfig, { refetch }: FormSource) {
  useNews({ form, mask, onNews: (isDeleted) => !isDeleted && void refetch?.() })
}

/** Answers whether the open record is gone, and looks again after a time in which nothing could be heard of it. */
export function useIsGone(form: FormDefinition, { refetch }: FormSource) {
  const [isDeleted, setDeleted] = useState(false)
  useNews({ form, mask: useMask(), onNews: (isDeleted) => isDeleted && setDeleted(true) })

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
