import { useCallback, useMemo } from 'react'
import { isAbout } from '../../data/entityChanges.ts'
import { useEntityChanged, useEntityEvents } from '../../data/events.tsx'
import { useKeptInput } from '../../ui/stack/leaving.ts'
import { EntityHistory } from '../history/EntityHistory.tsx'
import {
  hasUnsentComment,
  type KeptComments,
  noComments,
  type UnsentComments,
  UnsentCommentsContext,
} from '../history/unsentComments.ts'
import { useMask } from '../mask.tsx'
import { tellGone } from './unsentChanges.tsx'

/** The history and the comments of a record. Not shown for several records. */
export function PreviewHistory() {
  const { entity, id, objectType } = useMask()
  const kept = useKeptComments()
  if (!entity || !id || !objectType) return null
  return (
    <UnsentCommentsContext value={kept}>
      <EntityHistory isCompact subject={{ entity, objectType, id }} />
    </UnsentCommentsContext>
  )
}

/** Keeps unsent comments until the user returns to the record. */
function useKeptComments(): KeptComments {
  const { entity, id, objectType } = useMask()
  const { input: unsent = noComments, get, keep } = useKeptInput<UnsentComments>(`comment on ${objectType} ${id}`)
  useEntityEvents((event) => {
    // A comment on a deleted record can never be sent, and would ask before every reload.
    if (event.type === 'delete' && event.entity === entity && event.ids.map(String).includes(String(id)))
      keep(undefined)
  })
  useEntityChanged({
    entity,
    onEntityChanged: (info) => {
      if (info.changeType !== 'ITEM_DELETED' || !isAbout(info, id)) return
      if (hasUnsentComment(unsent)) tellGone({ comment: unsent.comment, correction: unsent.correction?.text })
      keep(undefined)
    },
  })
  const changeUnsent = useCallback(
    (changes: Partial<UnsentComments>) => {
      const after = { ...(get() ?? noComments), ...changes }
      keep(after, hasUnsentComment(after))
    },
    [get, keep],
  )
  return useMemo(() => ({ unsent, changeUnsent }), [unsent, changeUnsent])
}
