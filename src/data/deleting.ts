import { gql } from '@apollo/client'
import { useApolloClient } from '@apollo/client/react'
import { useCallback } from 'react'
import { notify } from '../core/notify.ts'
import { t } from '../i18n/texts.ts'
import type { EntityType } from '../model/index.ts'
import { descriptionOf } from '../model/kinds.ts'
import { ObjectTypeByEntity } from '../model/objectTypes.ts'
import { useEntityEventsContext } from './events.tsx'
import { useSearchHistory } from './searchHistory.ts'

interface DeleteRequest {
  type: EntityType
  ids: readonly (number | string)[]
  /** The server's object type for entities that have none of their own. */
  fallbackType?: string
}

export interface DeleteResult {
  /** The ids of the records that are gone, as they were given. */
  deleted: (number | string)[]
  /** The records that the server kept, and why. */
  refused: { id: number | string; message: string; type: string }[]
}

const DELETE = gql`
  mutation DeleteEntity($objectType: ObjectType!, $keys: [String]!) {
    deleteEntity(objectType: $objectType, keys: $keys) {
      deletedRecords
      errorMessages { primaryKey message type }
    }
  }
`
const DUPLICATE = gql`
  mutation DuplicateEntity($request: DuplicateRequest!) {
    duplicateEntity(request: $request) { errorMessage }
  }
`

interface DeleteAnswer {
  deleteEntity: {
    deletedRecords: number
    errorMessages?: { primaryKey: string; message: string; type: string }[] | null
  }
}

/**
 * Deletes what may be deleted and says what was refused and why. A request that fails altogether rejects. What is gone
 * is proposed no longer where records are searched.
 */
export function useDeleteEntity(): [remove: (request: DeleteRequest) => Promise<DeleteResult>] {
  const client = useApolloClient()
  const { change } = useEntityEventsContext()
  const { forget } = useSearchHistory()

  const send = useCallback(
    async ({ type, ids, fallbackType }: DeleteRequest): Promise<DeleteResult> => {
      const { data } = await client.mutate<DeleteAnswer>({
        mutation: DELETE,
        variables: { objectType: ObjectTypeByEntity[type] ?? fallbackType, keys: ids.map(String) },
      })
      const refused = (data?.deleteEntity.errorMessages ?? []).map(({ primaryKey, message, type }) => ({
        id: ids.find((id) => String(id) === String(primaryKey)) ?? primaryKey,
        message,
        type,
      }))
      return { deleted: ids.filter((id) => !refused.some((refusal) => refusal.id === id)), refused }
    },
    [client],
  )
  const remove = useCallback(
    async (request: DeleteRequest) => {
      const { type: entity } = request
      const result = await change(send(request), ({ deleted: ids }) =>
        ids.length ? { type: 'delete', entity, ids } : undefined,
      )
      forget(entity, result.deleted)
      return result
    },
    [send, change, forget],
  )
  return [remove]
}

/** For buttons that delete: what was refused is told, as the client tells that nothing was answered. Answers what is gone. */
export function useDeleteAndTell() {
  const [remove] = useDeleteEntity()
  return useCallback(
    async (request: DeleteRequest): Promise<DeleteResult['deleted']> => {
      const { deleted = [], refused = [] } = (await remove(request).catch(() => undefined)) ?? {}
      for (const text of new Set(refused.map(({ message }) => message))) notify({ text, variant: 'error' })
      return deleted
    },
    [remove],
  )
}

/** Copies an activity with its attachments. Answers the server's objection, if it has one. */
export function useDuplicateEntity() {
  const client = useApolloClient()
  const { change } = useEntityEventsContext()
  return useCallback(
    async ({ id, entity }: { id: number | string; entity: EntityType }): Promise<string | null> => {
      const sourceEntityType = descriptionOf(entity)?.copiedAs
      if (!sourceEntityType) throw new Error('Invalid source entity type')
      const request = {
        sourceEntityCode: id,
        sourceEntityType,
        textSuffix: t('COMMON.CLONE_ENTITY_TEXT_SUFFIX'),
        includeAttachements: true,
      }
      const { data } = await change(
        client.mutate<{ duplicateEntity: { errorMessage: string | null } }>({
          mutation: DUPLICATE,
          variables: { request },
        }),
        ({ data }) => (data?.duplicateEntity.errorMessage ? undefined : { type: 'upsert', entity }),
      )
      return data?.duplicateEntity.errorMessage ?? null
    },
    [client, change],
  )
}
