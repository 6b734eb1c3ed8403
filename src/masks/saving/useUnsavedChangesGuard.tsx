import { useEffect, useEffectEvent } from 'react'
import { useT } from '../../i18n/texts.ts'
import { useStackPlace } from '../../ui/stack/StackProvider.tsx'
import { useHasComment } from '../mask.tsx'
import { useIsChanged } from './useIsDirty.ts'
import { useIsSaving } from './useRecordEditor.ts'

/** Asks before a changed form is left, whichever way. */
export function useUnsavedChangesGuard(isDirty: boolean, onDiscard = () => {}) {
  const t = useT()
  const { setObjectionListener, confirm } = useStackPlace()
  const ask = useEffectEvent(async () => {
    const discards = await confirm(t('ALERTS.UNSAVED_CHANGES'))
    if (discards) onDiscard()
    return discards
  })
  useEffect(() => {
    if (!isDirty) return
    setObjectionListener(() => ask())
    return () => setObjectionListener(null)
  }, [isDirty, setObjectionListener])
}

/** Draws nothing, and so is all that is drawn again when the form becomes dirty. */
export function UnsavedChangesGuard({ onDiscard }: { onDiscard: () => void }) {
  const isChanged = useIsChanged()
  const hasComment = useHasComment()
  // What is on its way stops with the form: whoever has only pressed "Send" must not leave without knowing that.
  const isSaving = useIsSaving()
  useUnsavedChangesGuard(isChanged || hasComment || isSaving, onDiscard)
  return null
}
