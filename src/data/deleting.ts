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
  /** The server's object type for entities without a fixed one. */
  fallbackType?: string
}

export interface DeleteResult {
  /** The ids of the deleted records, as the caller passed them. */
  deleted: (number | string)[]
  /** The records that the server refused to delete, with the reason. */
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
    duplicateEntity(request: $request) { errorMessage duplicatedObjectCode duplicatedObjectId }
  }
`

interface DuplicateAnswer {
  duplicateEntity: {
    errorMessage: string | null
    duplicatedObjectCode?: number | null
    duplicatedObjectId?: string | null
  }
}

interface DeleteAnswer {
  deleteEntity: {
    deletedRecords: number
    errorMessages?: { primaryKey: string; message: string; type: string }[] | null
  }
}

/**
 * Deletes records and returns which ones the server has refused. Rejects when the whole request fails. Deleted records
 * no longer appear in the search history.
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

/** Deletes records and shows a message for the refused ones. Returns the ids of the deleted ones. */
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

/** Copies an activity with its attachments. Returns the server's error message, or null. */
export function useDuplicateEntity() {
  const client = useApolloClient()
  const { change, settled } = useEntityEventsContext()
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
      // The copy contains what the user has just typed in the preview.
      await settled()
      const { data } = await change(
        client.mutate<DuplicateAnswer>({
          mutation: DUPLICATE,
          variables: { request },
        }),
        ({ data }) => {
          const { errorMessage, duplicatedObjectCode, duplicatedObjectId } = data?.duplicateEntity ?? {}
          const id = duplicatedObjectCode ?? duplicatedObjectId
          return errorMessage ? undefined : { type: 'upsert', entity, ...(id && { isNew: true, data: { id } }) }
        },
      )
      return data?.duplicateEntity.errorMessage ?? null
    },
    [client, change, settled],
  )
}
