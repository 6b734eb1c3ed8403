import { useDataMutation } from '../../data/save.ts'
import { changesOf, type RelationPair, typeOf } from './relationPair.ts'

/** Returns a function that saves both directions of a relation and resolves to whether that succeeded. */
export function useSaveRelation(isCreateMode: boolean) {
  const [upsert] = useDataMutation({ entity: 'addressConnection', responseData: { id: null } })

  const create = async ({ businessPartnerA, businessPartnerB, relation, reverseRelation }: RelationPair) => {
    const { saved } = await upsert(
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
    return !!saved
  }
  const change = async (pair: RelationPair, stored: RelationPair) => {
    const { forward, reverse } = changesOf(pair, stored)
    for (const [id, changes] of [
      [stored.relation?.id, forward],
      [stored.reverseRelation?.id, reverse],
    ] as const) {
      if (Object.keys(changes).length && !(await upsert({ id, ...changes })).saved) return false
    }
    return true
  }
  return isCreateMode ? create : change
}
