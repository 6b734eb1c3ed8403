import { gql } from '@apollo/client'
import { useApolloClient } from '@apollo/client/react'
import { useCallback } from 'react'
import { notify } from '../core/notify.ts'
import { t } from '../i18n/texts.ts'
import type { EntityType } from '../model/index.ts'
import { descriptionOf } from '../model/kinds.ts'
import { ObjectTypeByEntity } from '../model/objectTypes.ts'
import { useEntityEventsContext } from './events.tsx'
import { useReadRecords } from './readRecords.ts'
import { useSearchHistory } from './searchHistory.ts'

interface DeleteRequest {
  type: EntityType
  ids: readonly (number | string)[]
  /** The server's object type for entities without a fixed one. */
  fallbackType?: string
  /** Reads the records that still exist, for kinds without a list. */
  readLeft?: () => Promise<readonly { id: number | string }[]>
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
 * Deletes records and returns which ones the server has refused. Records that do not exist any more count as deleted:
 * the answer to an earlier attempt was lost or is late, or a colleague was faster. Rejects when the whole request fails.
 * Deleted records no longer appear in the search history.
 */
export function useDeleteEntity(): [remove: (request: DeleteRequest) => Promise<DeleteResult>] {
  const client = useApolloClient()
  const { change } = useEntityEventsContext()
  const { forget } = useSearchHistory()
  const read = useReadRecords()

  const send = useCallback(
    async ({ type: entity, ids, fallbackType, readLeft }: DeleteRequest): Promise<DeleteResult> => {
      /** Without an answer, all records count as existing. */
      const stillThere = async (asked: DeleteRequest['ids']) => {
        const filter = [{ id: { $in: asked } }]
        const request = { untyped: true, entity, data: { id: null }, filter, background: true } as const
        const left = await (readLeft?.() ?? read(request, asked.length)).catch(() => undefined)
        return left ? asked.filter((id) => left.some((one) => String(one.id) === String(id))) : asked
      }
      const answer = await client.mutate<DeleteAnswer>({
        mutation: DELETE,
        variables: { objectType: ObjectTypeByEntity[entity] ?? fallbackType, keys: ids.map(String) },
        context: { find: async () => ((await stillThere(ids)).length ? undefined : { deleteEntity: {} }) },
      })
      const refusals = (answer.data?.deleteEntity.errorMessages ?? []).map(({ primaryKey, message, type }) => ({
        id: ids.find((id) => String(id) === String(primaryKey)) ?? primaryKey,
        message,
        type,
      }))
      const kept = refusals.length ? await stillThere(refusals.map(({ id }) => id)) : []
      return {
        deleted: ids.filter((id) => !kept.includes(id)),
        refused: refusals.filter(({ id }) => kept.includes(id)),
      }
    },
    [client, read],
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
