import { gql } from '@apollo/client'
import { useApolloClient } from '@apollo/client/react'
import { useCallback } from 'react'
import { useAutoInvalidation } from '../core/autoInvalidation.tsx'
import { t } from '../i18n/texts.ts'
import type { EntityType } from '../model/index.ts'
import { ObjectTypeByEntity } from '../model/objectTypes.ts'
import { useEntityEventsContext } from './events.tsx'
import { invalidateQueries } from './save.ts'

export interface DeleteRequest {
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

/** Deletes what may be deleted and says what was refused and why. A request that fails altogether rejects. */
export function useDeleteEntity(resetStore = true): [remove: (request: DeleteRequest) => Promise<DeleteResult>] {
  const client = useApolloClient()
  const { emit } = useEntityEventsContext()
  const { isAutoInvalidationDisabled } = useAutoInvalidation()
  const invalidates = resetStore && !isAutoInvalidationDisabled

  const remove = useCallback(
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
      const deleted = ids.filter((id) => !refused.some((refusal) => refusal.id === id))
      if (invalidates) invalidateQueries(client)
      if (deleted.length) emit({ type: 'delete', entity: type, ids: deleted })
      return { deleted, refused }
    },
    [client, emit, invalidates],
  )
  return [remove]
}

const duplicateSourceTypes: Partial<Record<EntityType, string>> = {
  task: 'TASK',
  appointment: 'APPOINTMENT',
  callMemo: 'CALL_MEMO',
  note: 'NOTE',
  salesOpportunities: 'SALES_OPPORTUNITY',
}

/** Copies an activity with its attachments. Answers the server's objection, if it has one. */
export function useDuplicateEntity() {
  const client = useApolloClient()
  return useCallback(
    async ({ id, entity }: { id: number | string; entity: EntityType }): Promise<string | null> => {
      const sourceEntityType = duplicateSourceTypes[entity]
      if (!sourceEntityType) throw new Error('Invalid source entity type')
      const { data } = await client.mutate<{ duplicateEntity: { errorMessage: string | null } }>({
        mutation: DUPLICATE,
        variables: {
          request: {
            sourceEntityCode: id,
            sourceEntityType,
            textSuffix: t('COMMON.CLONE_ENTITY_TEXT_SUFFIX'),
            includeAttachements: true,
          },
        },
      })
      return data?.duplicateEntity.errorMessage ?? null
    },
    [client],
  )
}

/** The ERP documents. */
export const erpEntityTypes: readonly EntityType[] = [
  'calculation',
  'productionContract',
  'offer',
  'contract',
  'invoice',
  'deliveryNote',
  'demand',
  'order',
  'inboundDeliveryNote',
  'inboundInvoice',
  'ra',
]
