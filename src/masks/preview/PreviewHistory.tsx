import { useWatch } from 'react-hook-form'
import { ObjectTypeByEntity } from '../../model/objectTypes.ts'
import { EntityHistory } from '../history/EntityHistory.tsx'
import { useCommentDraft, useMask } from '../mask.tsx'

/** What has happened to the record, and the comments on it. */
export function PreviewHistory() {
  const { entity } = useMask()
  // Several records have none in common.
  const id = useWatch({ name: 'id' })
  const { commentHistoryValue, setCommentHistoryValue } = useCommentDraft()
  const objectType = entity && ObjectTypeByEntity[entity]
  if (!entity || !id || !objectType) return null
  return (
    <EntityHistory
      isCompact
      subject={{ entity, objectType, id }}
      newComment={commentHistoryValue}
      onNewCommentChange={setCommentHistoryValue}
    />
  )
}
