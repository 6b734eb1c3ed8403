// The history of a record with its comments. Mentioned users get a notification.
import { GraphQLError } from 'graphql'
import { EntityByObjectType } from '../../src/model/objectTypes.ts'
import { type Context, own } from '../context.ts'
import { definitionOf } from '../model.ts'
import type { Row } from '../store.ts'

export const entityOf = (objectType: string) =>
  EntityByObjectType[objectType] ?? (objectType.endsWith('ANSPRECHPARTNER') ? 'contact' : undefined)

const newestFirst = (a: Row, b: Row) => String(b.creationDate).localeCompare(String(a.creationDate))

/** The format of a mention is @(Anna Berg)[user:12]. */
function mention(comment: Row, before: string, { store, user }: Context) {
  const codes = (text: unknown) =>
    [...String(text).matchAll(/@\([^)]+\)\[user:(\d+)\]/g)].map(([, code]) => Number(code))
  const entity = entityOf(String(comment.objectType))
  const parentObject = entity ? store.get(entity, comment.objectId) : null
  for (const code of new Set(codes(comment.text)))
    if (code !== user.code && !codes(before).includes(code))
      store.put(
        'notification',
        {
          notificationType: 'MENTION',
          parentObjectType: comment.objectType,
          parentObjectCode: Number(comment.objectId) || null,
          parentObjectId: comment.objectId,
          ownerUserCode: code,
          fromUserCode: user.code,
          isRead: false,
          object: {
            __typename: 'Mention',
            id: crypto.randomUUID(),
            parentObjectType: comment.objectType,
            parentObjectCode: Number(comment.objectId) || null,
            parentObject,
            object: comment,
          },
        },
        { by: user.code },
      )
}

export default {
  getEvents: own(({ objectType, objectId, querySize, queryPage }, { store }) => {
    const isIts = (row: Row) => row.objectType === objectType && row.objectId === String(objectId)
    const entity = entityOf(objectType)
    const record = entity ? store.get(entity, objectId) : null
    const { creatorUserId, userId } = entity ? definitionOf(entity).fieldDefinitions : {}
    const created = record && {
      __typename: 'CreateEvent',
      id: `created-${objectType}-${objectId}`,
      creationDate: record.insertTime,
      objectType,
      objectId,
      user: store.get(
        'user',
        record[creatorUserId?.alias ?? ''] ?? record.createdByUserCode ?? record[userId?.alias ?? ''],
      ),
    }
    const events = [
      ...store.pointing('commentEvent', 'objectId', String(objectId)).filter(isIts),
      ...store.pointing('changeEvent', 'objectId', String(objectId)).filter(isIts),
      ...(created ? [created] : []),
    ].sort(newestFirst)
    const size = querySize || 100
    const page = queryPage ?? 0
    return { total: events.length, size, page, data: events.slice(page * size, (page + 1) * size) }
  }),

  addComment: own(({ codeOrId, objectType, comment }, context) => {
    const { store, user } = context
    const saved = store.put(
      'commentEvent',
      {
        id: crypto.randomUUID(),
        creationDate: new Date().toISOString(),
        objectType,
        objectId: String(codeOrId),
        userCode: user.code,
        text: comment,
      },
      { by: user.code },
    )
    mention(saved, '', context)
    return saved
  }),

  // Only the author can edit a comment.
  editComment: own('codeOrId String!, objectType ObjectType!, comment String!', ({ codeOrId, comment }, context) => {
    const { store, user } = context
    const old = store.get('commentEvent', codeOrId)
    if (!old) throw new GraphQLError('Den Kommentar gibt es nicht mehr.', { extensions: { code: 'NOT_FOUND' } })
    if (old.userCode !== user.code)
      throw new GraphQLError('Diesen Kommentar hat jemand anders geschrieben.', { extensions: { code: 'USER_RIGHTS' } })
    const saved = store.put('commentEvent', { ...old, text: comment }, { by: user.code })
    mention(saved, String(old.text), context)
    return saved
  }),
}
