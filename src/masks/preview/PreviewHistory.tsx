import { useCallback, useMemo } from 'react'
import { useEntityEvents } from '../../data/events.tsx'
import { useKeptWords } from '../../ui/stack/leaving.ts'
import { type CommentDrafts, DraftsContext, isBegun, type KeptDrafts, noDrafts } from '../history/drafts.ts'
import { EntityHistory } from '../history/EntityHistory.tsx'
import { useMask } from '../mask.tsx'

/** What has happened to the record, and the comments on it. Several records have none in common. */
export function PreviewHistory() {
  const { entity, id, objectType } = useMask()
  const kept = useKeptDrafts()
  if (!entity || !id || !objectType) return null
  return (
    <DraftsContext value={kept}>
      <EntityHistory isCompact subject={{ entity, objectType, id }} />
    </DraftsContext>
  )
}

/** Whoever comes back to the record finds what he has begun, and what has arrived meanwhile is gone. */
function useKeptDrafts(): KeptDrafts {
  const { entity, id, objectType } = useMask()
  const { words: drafts = noDrafts, get, keep } = useKeptWords<CommentDrafts>(`comment on ${objectType} ${id}`)
  useEntityEvents((event) => {
    // Nobody can send it any more, and it would hold the page for good.
    if (event.type === 'delete' && event.entity === entity && event.ids.map(String).includes(String(id)))
      keep(undefined)
  })
  const changeDrafts = useCallback(
    (changes: Partial<CommentDrafts>) => {
      const after = { ...(get() ?? noDrafts), ...changes }
      keep(after, isBegun(after))
    },
    [get, keep],
  )
  return useMemo(() => ({ drafts, changeDrafts }), [drafts, changeDrafts])
}
