import { useCallback, useMemo } from 'react'
import { useEntityEvents } from '../../data/events.tsx'
import { useKeptInput } from '../../ui/stack/leaving.ts'
import { type CommentDrafts, DraftsContext, isBegun, type KeptDrafts, noDrafts } from '../history/drafts.ts'
import { EntityHistory } from '../history/EntityHistory.tsx'
import { useMask } from '../mask.tsx'

/** The history and the comments of a record. Not shown for several records. */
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

/** Keeps unsent comments until the user returns to the record. */
function useKeptDrafts(): KeptDrafts {
  const { entity, id, objectType } = useMask()
  const { input: drafts = noDrafts, get, keep } = useKeptInput<CommentDrafts>(`comment on ${objectType} ${id}`)
  useEntityEvents((event) => {
    // A comment on a deleted record can never be sent, and would ask before every reload.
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
