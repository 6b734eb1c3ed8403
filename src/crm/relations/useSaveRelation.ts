import { isPassing } from '../../data/apiClient.tsx'
import { useEntityEventsContext } from '../../data/events.tsx'
import { useReadRecords } from '../../data/readRecords.ts'
import { useDataMutation } from '../../data/save.ts'
import { WHOLE_LIST } from '../../data/useDataProvider.ts'
import type { FormSaveResult } from '../../masks/record/form.ts'
import { useLostCreates } from '../../masks/saving/lostCreates.ts'
import type { Change } from '../../masks/saving/recordEditor.ts'
import { changesOf, directionOf, pairOf, type RelationPair } from './relationPair.ts'
import { type RelationRequest, relationsOf } from './useRelationFormData.ts'

const entity = 'addressConnection'

/** Returns a function that saves both directions of a relation. */
export function useSaveRelation({ isCreateMode, businessPartnerId }: RelationRequest) {
  const [upsert] = useDataMutation({ entity, responseData: { id: null } })
  const read = useReadRecords()
  const { emit } = useEntityEventsContext()
  const beginCreate = useLostCreates(entity, isCreateMode)

  async function create(pair: RelationPair): Promise<FormSaveResult> {
    const { businessPartnerA, businessPartnerB, relation, reverseRelation } = pair
    const sent = directionOf(businessPartnerA, businessPartnerB, relation)
    const find = beginCreate()
    // The server creates the reverse direction itself.
    const result = await upsert(sent, { arguments: { reverseConnectionId: reverseRelation?.connection?.id } })
    if (!result.failed || !isPassing(result.failed.error)) return result
    return {
      ...result,
      find: async () => {
        const id = await find(sent)
        if (typeof id !== 'number') return id
        const stored = pairOf(
          id,
          await read({ untyped: true, ...relationsOf(businessPartnerId) }, WHOLE_LIST).catch(() => []),
        )
        if (!stored) return 'unknown'
        emit({ type: 'upsert', entity, isNew: true, data: { id } })
        return { id, ...stored }
      },
    }
  }

  async function change(pair: RelationPair, stored: RelationPair): Promise<FormSaveResult> {
    const { forward, reverse } = changesOf(pair, stored)
    for (const [direction, changes] of [
      [stored.relation, forward],
      [stored.reverseRelation, reverse],
    ] as const) {
      const result = Object.keys(changes).length
        ? await upsert({ ...(direction && { id: direction.id }), ...changes })
        : undefined
      if (result?.failed) return result
    }
    return { saved: { id: stored.relation?.id } }
  }

  return ({ values, stored, foundId }: Change) =>
    isCreateMode && foundId === undefined ? create(values) : change(values, stored)
}
