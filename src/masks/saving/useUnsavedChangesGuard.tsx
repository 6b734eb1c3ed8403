import { use, useEffect, useEffectEvent } from 'react'
import { type TextKey, useT } from '../../i18n/texts.ts'
import { useOpenEntryState } from '../../ui/fields/openEntry.ts'
import { IsOpenContext } from '../../ui/layers/layers.tsx'
import { useStackPlace } from '../../ui/stack/StackProvider.tsx'
import { useHasComment, useMask } from '../mask.tsx'
import type { RecordEditor } from './recordEditor.ts'
import { useIsChanged } from './useIsDirty.ts'
import { RecordEditorContext, useIsSaving } from './useRecordEditor.ts'

/** Asks the user before a form with unsaved changes is closed, in any way. */
export function useUnsavedChangesGuard(
  isDirty: boolean,
  onDiscard = () => {},
  ending: RecordEditor['ending'] = async () => undefined,
  question: () => TextKey = () => 'ALERTS.UNSAVED_CHANGES',
) {
  const t = useT()
  const { setObjectionListener, confirm } = useStackPlace()
  const ask = useEffectEvent(async () => {
    const mayClose = await ending()
    if (mayClose !== undefined) return mayClose
    const discards = await confirm(t(question()))
    if (discards) onDiscard()
    return discards
  })
  const objects = use(IsOpenContext) && isDirty
  useEffect(() => {
    if (!objects) return
    setObjectionListener(() => ask())
    return () => setObjectionListener(null)
  }, [objects, setObjectionListener])
}

/** A separate component, so that a change of the form's state does not redraw the form. */
export function UnsavedChangesGuard({ onDiscard }: { onDiscard: () => void }) {
  const hasOpenEntries = !!useOpenEntryState()
  const isChanged = useIsChanged()
  const hasComment = useHasComment()
  // A save in progress stops when the form closes, so the user is asked then, too.
  const isSaving = useIsSaving()
  const editor = use(RecordEditorContext)
  const hasMore = hasOpenEntries || hasComment
  const { isCreateMode, params } = useMask()
  // The user has typed them in a smaller form.
  const hasTypedPresets = isCreateMode && !!params.isTyped
  const question = () =>
    isCreateMode && editor?.isAnswerLost() ? 'ALERTS.MAYBE_SAVED.DISCARD' : 'ALERTS.UNSAVED_CHANGES'
  useUnsavedChangesGuard(
    isChanged || hasTypedPresets || hasMore || isSaving,
    onDiscard,
    hasMore ? undefined : editor?.ending,
    question,
  )
  return null
}
