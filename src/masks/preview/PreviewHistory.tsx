import type { ApolloClient } from '@apollo/client'
import { useApolloClient } from '@apollo/client/react'
import { useCallback, useMemo, useState } from 'react'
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

function useKeptDrafts(record: string): KeptDrafts {
  const client = useApolloClient()
  const [drafts, setDrafts] = useState(kept.get(client)?.get(record) ?? noDrafts)
  const changeDrafts = useCallback(
    (changes: Partial<CommentDrafts>) =>
      setDrafts((before) => {
        const now = { ...before, ...changes }
        kept.set(client, (kept.get(client) ?? new Map()).set(record, now))
        return now
      }),
    [client, record],
  )
  return useMemo(() => ({ drafts, changeDrafts }), [drafts, changeDrafts])
}
