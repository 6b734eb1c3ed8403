import type { ApolloClient } from '@apollo/client'
import { useApolloClient } from '@apollo/client/react'
import { useState } from 'react'
import { EntityHistory } from '../history/EntityHistory.tsx'
import { useMask } from '../mask.tsx'

/** What has happened to the record, and the comments on it. Several records have none in common. */
export function PreviewHistory() {
  const { entity, id, objectType } = useMask()
  const [comment, setComment] = useKeptComment(`${objectType} ${id}`)
  if (!entity || !id || !objectType) return null
  return (
    <EntityHistory
      isCompact
      subject={{ entity, objectType, id }}
      newComment={comment}
      onNewCommentChange={setComment}
    />
  )
}

/** Begun comments by record, for as long as somebody works in a company: he finds them when he comes back to the record. */
const kept = new WeakMap<ApolloClient, Map<string, string>>()

function useKeptComment(record: string) {
  const client = useApolloClient()
  const comments = kept.get(client) ?? new Map<string, string>()
  const [comment, setComment] = useState(comments.get(record) ?? '')
  const keep = (html: string) => {
    kept.set(client, comments.set(record, html))
    setComment(html)
  }
  return [comment, keep] as const
}
