import { gql } from '@apollo/client'
import { useApolloClient } from '@apollo/client/react'
import { useMemo } from 'react'
import { useUser } from '../../core/user.tsx'
import { useDeleteAndTell } from '../../data/deleting.ts'
import { useEntityChangedRefetch, useEntityEventsContext } from '../../data/events.tsx'
import { useReadRecords } from '../../data/readRecords.ts'
import { useDataProvider } from '../../data/useDataProvider.ts'
import type { EntityType } from '../../model/index.ts'
import type { ObjectType } from '../../model/server/objectTypeNames.ts'
import { serializeMentions } from '../../ui/richText/mentions.ts'
import type { SentComment } from './unsentComments.ts'

export interface HistorySubject {
  entity: EntityType
  objectType: ObjectType
  id: number | string
}

interface Happened {
  id: string
  creationDate: string
  /** Null if the server made the change itself. */
  user: { id: number; displayName: string } | null
}
export interface CommentEvent extends Happened {
  __typename: 'CommentEvent'
  /** HTML with mentions in their stored form. */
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

/** Events of other types have no content to show. */
const shownTypes = ['CommentEvent', 'ChangeEvent', 'CreateEvent']

const requestOf = ({ objectType, id }: HistorySubject) =>
  ({
    entity: 'event',
    operationName: 'GetHistory',
    data: {
      createEvent: who,
      changeEvent: { ...who, changes: [{ propertyName: null, newValue: null }] },
      commentEvent: { ...who, text: null, objectType: null },
    },
    vars: { objectType, objectId: String(id) },
  }) as const

/** The history of a record, newest first. Comments of colleagues appear automatically. */
export function useHistory(subject: HistorySubject) {
  const history = useDataProvider({ ...requestOf(subject), live: true })
  // Each save of the record adds an entry.
  useEntityChangedRefetch({ entity: subject.entity, refetch: history.refetch })
  const events = useMemo(() => {
    const loaded = history.data.filter((event) => event !== null) as HistoryEvent[]
    return loaded.filter(({ __typename }) => shownTypes.includes(__typename))
  }, [history.data])
  return { ...history, events }
}

/** Finds a comment of the user that was sent without an answer: among shown events, or on the server. */
export function useFindSent(subject: HistorySubject) {
  const read = useReadRecords()
  const userId = useUser()?.benutzerCode
  const findAmong = ({ texts, known }: SentComment, events: readonly HistoryEvent[]) => {
    const stored = texts.map(serializeMentions)
    return events.find(
      (event): event is CommentEvent =>
        event.__typename === 'CommentEvent' &&
        event.user?.id === userId &&
        !known.includes(event.id) &&
        stored.includes(event.text ?? ''),
    )
  }
  const findStored = async (sent: SentComment) =>
    findAmong(sent, (await read({ untyped: true, ...requestOf(subject) })) as HistoryEvent[])
  return { findAmong, findStored }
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

/** Functions that change comments. They return whether they succeeded; errors are already shown. */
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
