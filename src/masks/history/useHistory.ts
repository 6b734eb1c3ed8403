import { gql } from '@apollo/client'
import { useApolloClient } from '@apollo/client/react'
import { useMemo } from 'react'
import { useDeleteAndTell } from '../../data/deleting.ts'
import { useEntityChangedRefetch, useEntityEventsContext } from '../../data/events.tsx'
import { useDataProvider } from '../../data/useDataProvider.ts'
import type { EntityType } from '../../model/index.ts'
import type { ObjectType } from '../../model/objectTypes.ts'
import { serializeMentions } from '../../ui/richText/mentions.ts'

export interface HistorySubject {
  entity: EntityType
  objectType: ObjectType
  id: number | string
}

interface Happened {
  id: string
  creationDate: string
  /** Nobody is named where the server did it itself. */
  user: { id: number; displayName: string } | null
}
export interface CommentEvent extends Happened {
  __typename: 'CommentEvent'
  /** HTML with mentions as they are stored. */
  text: string | null
  objectType: ObjectType
}
interface ChangeEvent extends Happened {
  __typename: 'ChangeEvent'
  changes: { propertyName: string; newValue: string | null }[]
}
interface CreateEvent extends Happened {
  __typename: 'CreateEvent'
}
export type HistoryEvent = CommentEvent | ChangeEvent | CreateEvent

const who = { id: null, creationDate: null, user: { id: null, displayName: null } } as const

/** Of other steps the server tells nothing but that they were. */
const shownTypes = ['CommentEvent', 'ChangeEvent', 'CreateEvent']

/** What happened to a record, newest first; comments of colleagues come by themselves. */
export function useHistory({ entity, objectType, id }: HistorySubject) {
  const history = useDataProvider({
    entity: 'event',
    operationName: 'GetHistory',
    data: {
      createEvent: who,
      changeEvent: { ...who, changes: [{ propertyName: null, newValue: null }] },
      commentEvent: { ...who, text: null, objectType: null },
    },
    vars: { objectType, objectId: String(id) },
    live: true,
  })
  // A saved record has a new entry.
  useEntityChangedRefetch({ entity, refetch: history.refetch })
  const events = useMemo(() => {
    const loaded = history.data.filter((event) => event !== null) as HistoryEvent[]
    return loaded.filter(({ __typename }) => shownTypes.includes(__typename))
  }, [history.data])
  return { ...history, events }
}

const ADD = gql`
  mutation AddComment($codeOrId: String!, $objectType: ObjectType!, $comment: String!) {
    saved: addComment(codeOrId: $codeOrId, objectType: $objectType, comment: $comment) { id }
  }
`
const EDIT = gql`
  mutation EditComment($codeOrId: String!, $objectType: ObjectType!, $comment: String!) {
    saved: editComment(codeOrId: $codeOrId, objectType: $objectType, comment: $comment) { id text }
  }
`

/** Each answers whether it was done; why not has been said. */
export function useComments() {
  const client = useApolloClient()
  const { change } = useEntityEventsContext()
  const remove = useDeleteAndTell()
  return useMemo(() => {
    const send = (mutation: typeof ADD, codeOrId: number | string, objectType: ObjectType, html: string) =>
      change(
        client.mutate<{ saved: { id: string } }>({
          mutation,
          variables: { codeOrId: String(codeOrId), objectType, comment: serializeMentions(html) },
        }),
        ({ data }) => ({ type: 'upsert', entity: 'event', data: data?.saved }),
      ).then(isDone, isFailed)
    return {
      add: ({ id, objectType }: HistorySubject, html: string) => send(ADD, id, objectType, html),
      edit: ({ id, objectType }: CommentEvent, html: string) => send(EDIT, id, objectType, html),
      remove: ({ id }: CommentEvent) => remove({ type: 'event', ids: [id] }),
    }
  }, [client, change, remove])
}

const isDone = () => true
const isFailed = () => false
