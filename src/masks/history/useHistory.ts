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
  const read = useReadRecords()
  const userId = useUser()?.benutzerCode
  return useMemo(() => {
    const send = (
      mutation: typeof ADD,
      codeOrId: number | string,
      objectType: ObjectType,
      html: string,
      find?: () => Promise<object | undefined>,
    ) =>
      change(
        client.mutate<{ saved: { id: string } }>({
          mutation,
          variables: { codeOrId: String(codeOrId), objectType, comment: serializeMentions(html) },
          context: { find },
        }),
        ({ data }) => ({ type: 'upsert', entity: 'event', data: data?.saved }),
      ).then(isDone, isFailed)
    return {
      /** `before`: the events before the first attempt. An equal comment among them is an earlier one. */
      add: (subject: HistorySubject, html: string, before: readonly HistoryEvent[]) => {
        const isSent = (event: HistoryEvent) =>
          event.__typename === 'CommentEvent' &&
          event.user?.id === userId &&
          event.text === serializeMentions(html) &&
          !before.some(({ id }) => id === event.id)
        return send(ADD, subject.id, subject.objectType, html, async () => {
          const events = (await read({ untyped: true, ...requestOf(subject) })) as HistoryEvent[]
          const saved = events.find(isSent)
          return saved && { saved }
        })
      },
      edit: ({ id, objectType }: CommentEvent, html: string) => send(EDIT, id, objectType, html),
      remove: ({ id }: CommentEvent) => remove({ type: 'event', ids: [id] }),
    }
  }, [client, change, remove, read, userId])
}

const isDone = () => true
const isFailed = () => false
