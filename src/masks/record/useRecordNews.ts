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

/** Reports changes that others make to the record of a form. */
function useNews({ form, mask, onNews }: Options) {
  // Contacts of customers and suppliers can have the same id, so the type is compared too.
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

/** Loads the record again when others have changed it, even while the form is still being rendered. */
export function useRecordNews(form: FormDefinition, mask: MaskConfig, { refetch }: FormSource) {
  useNews({ form, mask, onNews: (isDeleted) => !isDeleted && void refetch?.() })
}

/** Returns whether the open record was deleted. Also loads the record again after a time without notifications. */
export function useIsGone(form: FormDefinition, { refetch }: FormSource) {
  const [isDeleted, setDeleted] = useState(false)
  useNews({ form, mask: useMask(), onNews: (isDeleted) => isDeleted && setDeleted(true) })

  // Notifications may be missing if the connection was lost or a colleague was editing the record.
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
