import { useCommentDraft, useMask } from '../mask.tsx'
import css from './EntityHistory.module.css'
import { EntityHistory } from './EntityHistory.tsx'

/** The history of the record that the form around edits. */
export function MaskHistoryTab() {
  const { entity, id, objectType } = useMask()
  const { commentHistoryValue, setCommentHistoryValue } = useCommentDraft()
  if (!entity || !id || !objectType) return null
  return (
    <div className={css.tab}>
      <EntityHistory
        subject={{ entity, objectType, id }}
        newComment={commentHistoryValue}
        onNewCommentChange={setCommentHistoryValue}
      />
    </div>
  )
}
