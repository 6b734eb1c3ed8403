import type { ApolloClient } from '@apollo/client'
import { useApolloClient } from '@apollo/client/react'
import { useCallback, useMemo, useSyncExternalStore } from 'react'
import { createListeners } from '../../lib/listeners.ts'
import { type CommentDrafts, DraftsContext, type KeptDrafts, noDrafts } from '../history/drafts.ts'
import { EntityHistory } from '../history/EntityHistory.tsx'
import { useMask } from '../mask.tsx'

/** What has happened to the record, and the comments on it. Several records have none in common. */
export function PreviewHistory() {
  const { entity, id, objectType } = useMask()
  const kept = useKeptDrafts(`${objectType} ${id}`)
  if (!entity || !id || !objectType) return null
  return (
    <DraftsContext value={kept}>
      <EntityHistory isCompact subject={{ entity, objectType, id }} />
    </DraftsContext>
  )
}

/** Begun comments by record, for as long as somebody works in a company: he finds them when he comes back to the record. */
const kept = new WeakMap<ApolloClient, Map<string, CommentDrafts>>()
const { subscribe, tell } = createListeners()

/** A comment can arrive when its record was left and opened again: what is shown is always what is kept. */
function useKeptDrafts(record: string): KeptDrafts {
  const client = useApolloClient()
  const drafts = useSyncExternalStore(subscribe, () => kept.get(client)?.get(record) ?? noDrafts)
  const changeDrafts = useCallback(
    (changes: Partial<CommentDrafts>) => {
      const all = kept.get(client) ?? new Map<string, CommentDrafts>()
      kept.set(client, all.set(record, { ...(all.get(record) ?? noDrafts), ...changes }))
      tell()
    },
    [client, record],
  )
  return useMemo(() => ({ drafts, changeDrafts }), [drafts, changeDrafts])
}
