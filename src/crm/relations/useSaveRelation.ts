import { type SaveResult, useDataMutation } from '../../data/save.ts'
import { changesOf, type RelationPair, typeOf } from './relationPair.ts'

/** Returns a function that saves both directions of a relation. */
export function useSaveRelation(isCreateMode: boolean) {
  const [upsert] = useDataMutation({ entity: 'addressConnection', responseData: { id: null } })

  const create = ({ businessPartnerA, businessPartnerB, relation, reverseRelation }: RelationPair) =>
    upsert(
      {
        sdObjMemberIdA: businessPartnerA?.id,
        sdObjMemberIdB: businessPartnerB?.id,
        sdObjTypeA: typeOf(businessPartnerA),
        sdObjTypeB: typeOf(businessPartnerB),
        connectionId: relation?.connection?.id,
      },
      // The server creates the reverse direction itself.
      { arguments: { reverseConnectionId: reverseRelation?.connection?.id } },
    )
  const change = async (pair: RelationPair, stored: RelationPair): Promise<SaveResult> => {
    const { forward, reverse } = changesOf(pair, stored)
    for (const [id, changes] of [
      [stored.relation?.id, forward],
      [stored.reverseRelation?.id, reverse],
    ] as const) {
      const result = Object.keys(changes).length ? await upsert({ id, ...changes }) : undefined
      if (result?.failed) return result
    }
    return { saved: { id: stored.relation?.id } }
  }
  return isCreateMode ? create : change
}
