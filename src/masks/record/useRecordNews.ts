import { useEffect, useRef, useState } from 'react'
import { reconnected } from '../../data/apiClient.tsx'
import { isAbout } from '../../data/entityChanges.ts'
import { askLater, useEntityChanged } from '../../data/events.tsx'
import { useIsLocked } from '../../data/locks.tsx'
import { useLatest } from '../../lib/useLatest.ts'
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

/** Returns a function that loads the record again, and repeats that until the server answers. */
function useLookAgain(source: FormSource) {
  const latest = useLatest(source)
  const [looking] = useState(() => {
    let timer: ReturnType<typeof setTimeout> | undefined
    const stop = () => clearTimeout(timer)
    const look = async () => {
      stop()
      try {
        await latest.current.refetch?.()
      } catch (error) {
        timer = askLater(error, () => void look())
      }
    }
    return { look, stop }
  })
  useEffect(() => looking.stop, [looking])
  return looking.look
}

/** Loads the record again when others have changed it, even while the form is still being rendered. */
export function useRecordNews(form: FormDefinition, mask: MaskConfig, source: FormSource) {
  const lookAgain = useLookAgain(source)
  useNews({ form, mask, onNews: (isDeleted) => !isDeleted && void lookAgain() })
}

/** Returns whether the open record was deleted. Also loads the record again after a time without notifications. */
export function useIsGone(form: FormDefinition, source: FormSource) {
  const [isDeleted, setDeleted] = useState(false)
  const mask = useMask()
  useNews({ form, mask, onNews: (isDeleted) => isDeleted && setDeleted(true) })

  // Notifications may be missing if the connection was lost or a colleague was editing the record.
  const locked = useIsLocked()
  const wasLocked = useRef(locked)
  const lookAgain = useLookAgain(source)
  useEffect(() => {
    if (wasLocked.current && !locked) void lookAgain()
    wasLocked.current = locked
  }, [locked, lookAgain])
  useEffect(() => {
    const back = reconnected.subscribe(() => void lookAgain())
    return () => back.unsubscribe()
  }, [lookAgain])
  return isDeleted || (mask.isEditMode && source.state === 'missing')
}
