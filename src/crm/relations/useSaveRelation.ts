import { type SaveResult, useDataMutation } from '../../data/save.ts'
import { changesOf, directionOf, type RelationPair } from './relationPair.ts'

/** Returns a function that saves both directions of a relation. */
export function useSaveRelation(isCreateMode: boolean) {
  const [upsert] = useDataMutation({ entity: 'addressConnection', responseData: { id: null } })

  const create = ({ businessPartnerA, businessPartnerB, relation, reverseRelation }: RelationPair) =>
    upsert(
      directionOf(businessPartnerA, businessPartnerB, relation),
      // The server creates the reverse direction itself.
      { arguments: { reverseConnectionId: reverseRelation?.connection?.id } },
    )
  const change = async (pair: RelationPair, stored: RelationPair): Promise<SaveResult> => {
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
  return isCreateMode ? create : change
}
